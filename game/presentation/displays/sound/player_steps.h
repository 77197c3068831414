#pragma once

#include "engine/animation/animator.h"
#include "game/core/store/collections.h"

namespace game {

/// The player's steps in a place, as its ground sounds. Others walk without a sound. It stands beside the component
/// that shows the place's model.
class PlayerSteps : public engine::Component {
public:
    /// "stone", "wood" or "grass", wherever nothing below lies.
    std::string ground = "stone";
    /// Names of things in the model that one walks on or in: a flat one counts by its outline, others by their box.
    List<std::string> stone, wood, grass;

    /// What somebody who stands there has underfoot.
    const std::string& GroundAt(engine::Vec3 position) const;

    static constexpr auto Fields() {
        using engine::Field;
        using Steps = PlayerSteps;
        return ListFields(Field("ground", &Steps::ground), Field("stone", &Steps::stone), Field("wood", &Steps::wood),
                          Field("grass", &Steps::grass));
    }

protected:
    void Frame() override;

private:
    /// Of the body that is seen; the player has two.
    engine::Ref<engine::Animator> figure_;
    /// Half a round of walking: a foot comes down at its beginning.
    int half_ = 0;
    engine::Vec3 last_;
    int count_ = 0;
};

}  // namespace game
