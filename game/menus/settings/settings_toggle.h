#pragma once

#include "engine/widgets/button.h"

namespace game {

/// A switch that shows what its menu tells it.
class SettingsToggle : public engine::Component {
public:
    engine::Ref<engine::Button> button;
    /// Shown while the setting is on, and while it is off.
    engine::Ref<engine::Object> on, off;

    void Show(bool isOn) const {
        if (on) on->SetActive(isOn);
        if (off) off->SetActive(!isOn);
    }

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("button", &SettingsToggle::button), Field("on", &SettingsToggle::on),
                          Field("off", &SettingsToggle::off));
    }
};

}  // namespace game
