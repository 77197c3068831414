#pragma once

#include "game/characters/movement/nav_controller.h"

namespace game {

/// Moves a body straight along its way, whatever its figure does.
class NavRaw : public NavController {
public:
    /// Units a second.
    float navSpeed = 2;
    /// Radians a second.
    float turnSpeed = 2;

    std::shared_ptr<AnimatorContext> GetAnimatorContext() const override { return nullptr; }

    static constexpr auto Fields() {
        using engine::Field;
        return CombinedFields(NavController::Fields(), ListFields(Field("navSpeed", &NavRaw::navSpeed),
                                                                  Field("turnSpeed", &NavRaw::turnSpeed)));
    }

protected:
    void Frame() override;
};

}  // namespace game
