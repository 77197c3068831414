#pragma once

#include <array>

#include "engine/scene/object.h"

namespace engine {

/// Keeps the feet of the body below its object where they were put down, whatever the body does, until its animation
/// lifts them or they stand too far off, when they take a step. Each stands on what is below it: on slopes and steps
/// the knees bend, and the hips go along. It works on top of whatever the animator does.
///
/// Below the bone of its hips the body has legs of the bones `LeftUpLeg`, `LeftLeg`, `LeftFoot` and `LeftToeBase`, and
/// the same for the right.
class PlantedFeet : public Component {
public:
    /// After those that pose the body themselves.
    static constexpr int kLateOrder = 5;

    /// How high the ball of a standing foot's bone is, in metres.
    float soleHeight = 0.022f;

    static constexpr auto Fields() { return ListFields(Field("soleHeight", &PlantedFeet::soleHeight)); }

protected:
    void LateFrame() override;
    void Enabled() override {
        legs_ = {};
        height_.reset();
    }

private:
    struct Leg {
        Ref<Object> thigh, shin, foot, toes;
        /// Where its ball was put down; none while it is in the air.
        std::optional<Vec3> down;
        /// From where the animation has the ball to where it is, seen from above.
        Vec3 away;
        /// In the air it goes over to where the animation has it: from how far away, and the seconds left and in all.
        Vec3 from;
        float left = 0, lasts = 1;
        /// It lifts itself for that, and not the animation.
        bool steps = false;
        /// How much higher than the body it finds the ground, and where it stood when it last looked.
        float rise = 0;
        std::optional<Vec3> looked;

        bool IsStepping() const { return steps && left > 0; }
    };

    bool FindLegs();
    /// Gives what is to be added to where the animation has the foot, on level ground.
    Vec3 Move(Leg& leg, const Leg& other, float seconds);
    void FindGround(Leg& leg, Vec3 ball, float seconds) const;
    /// `lower` is how much higher than the body the lower foot finds the ground.
    void MoveHips(float lower, float seconds);
    static void Reach(Leg& leg, Vec3 ankle);

    std::array<Leg, 2> legs_;
    /// How high the body shows: it doesn't jump when its object is lifted over a step. None before the first frame.
    std::optional<float> height_;
    /// Where the hips were put last, and where the animation had them then.
    Vec3 movedHips_, hips_;
};

}  // namespace engine
