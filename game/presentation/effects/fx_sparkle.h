#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// Takes a button's size when it is first shown, and keeps it.
class FX_Sparkle : public engine::Component {
public:
    engine::Ref<engine::Object> button;
    bool isSet = false;

    void SetTransform(const engine::Widget& widget);

    static constexpr auto Fields() { return ListFields(engine::Field("button", &FX_Sparkle::button)); }

protected:
    void Enabled() override;
};

}  // namespace game
