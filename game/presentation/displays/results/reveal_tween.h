#pragma once

#include "engine/widgets/tween.h"

namespace game {

/// Switches an object on at its end, so that a part of a page can't be touched before it is there.
class RevealTween : public engine::Tween {
public:
    engine::Ref<engine::Object> target;

    static constexpr auto Fields() {
        return CombinedFields(Tween::Fields(), ListFields(engine::Field("target", &RevealTween::target)));
    }

protected:
    void Show(float weight) override {
        if (target) target->SetActive(weight >= 1);
    }
};

}  // namespace game
