#pragma once

#include "engine/widgets/button.h"
#include "game/ui/effect_sounds.h"

namespace game {

/// A switch that shows what its menu tells it, or what a key of the store holds.
class SettingsToggle : public engine::Component, public ISwitch {
public:
    engine::Ref<engine::Button> button;
    /// Shown while the setting is on, and while it is off.
    engine::Ref<engine::Object> on, off;
    /// The key, such as "prefs.subtitles"; may be empty. A tap turns it round, unless the button has commands of its
    /// own.
    std::string variable;

    bool IsOn() const override { return on && on->IsActiveSelf(); }
    void Show(bool isOn) {
        if (on) on->SetActive(isOn);
        if (off) off->SetActive(!isOn);
    }

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("button", &SettingsToggle::button), Field("on", &SettingsToggle::on),
                          Field("off", &SettingsToggle::off), Field("variable", &SettingsToggle::variable));
    }

protected:
    void Start() override;

private:
    void Turn();
};

}  // namespace game
