#pragma once

#include <array>

#include "engine/scene/object.h"

namespace engine {

/// Keeps the feet of the body below its object where they were put down, whatever the body does, until its animation
/// lifts them or they stand too far off, when they take a step. And it keeps them out of the ground, which is as high
/// as the object. It works on top of whatever the animator does.
///
/// The body has legs of the bones `LeftUpLeg`, `LeftLeg`, `LeftFoot` and `LeftToeBase`, and the same for the right.
class PlantedFeet : public Component {
public:
    /// After those that pose the body themselves.
    static constexpr int kLateOrder = 5;

    /// How high the ball of a standing foot's bone is, in metres.
    float soleHeight = 0.022f;

    static constexpr auto Fields() { return std::tuple(Field("soleHeight", &PlantedFeet::soleHeight)); }

protected:
    void LateFrame() override;
    void Enabled() override { legs_ = {}; }

private:
    struct Leg {
        Ref<Object> thigh, shin, foot, toes;
        /// Where its ball was put down; none while it is in the air.
        std::optional<Vec3> down;
        /// From where the animation has the ball to where it is, seen from above.
        Vec3 away;
        /// Seconds left of a step back to where the animation wants it.
        float step = 0;
    };

    bool FindLegs();
    void Move(Leg& leg, const Leg& other, float seconds);
    static void Reach(Leg& leg, Vec3 ankle);

    std::array<Leg, 2> legs_;
};

}  // namespace engine
