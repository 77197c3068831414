#pragma once

#include <random>

#include "engine/scene/object.h"

namespace engine {

/// Makes the eyes of the body below its object alive: they blink, rest on one thing and then on another, and look at a
/// target, to which the head turns as well. It works on top of whatever the animator does.
///
/// The body has bones named `Head`, `EyeLeft`, `UpperLidLeft` and so on, whose own axes are the head's.
class EyeController : public Component {
public:
    /// After those that pose the body themselves.
    static constexpr int kLateOrder = 10;

    /// How often it looks at the target rather than past it, and how far the head turns with the eyes, 0..1.
    float lookAtAmount = 0.5f;
    bool looksAtTarget = false;
    /// Looked in the face where it has one. What is far off or behind isn't looked at.
    Ref<Object> target;
    /// Seconds between two movements of the eyes.
    float minimumGap = 1, maximumGap = 4;

    static constexpr auto Fields() {
        return ListFields(Field("lookAtAmount", &EyeController::lookAtAmount),
                          Field("looksAtTarget", &EyeController::looksAtTarget),
                          Field("target", &EyeController::target),
                          Field("minimumGap", &EyeController::minimumGap),
                          Field("maximumGap", &EyeController::maximumGap));
    }

    EyeController();

protected:
    void LateFrame() override;

private:
    /// To the right and up, in degrees.
    struct Gaze {
        float right = 0, up = 0;
    };
    /// A bone that is turned on top of what the animator made of it.
    struct Turned {
        Ref<Object> bone;
        Quat posed, turned;
        /// As the animator left it, whether it wrote the bone since or not.
        void Begin();
        void Set(const Quat& turn);
    };
    struct Eye {
        Turned ball;
        Ref<Object> upperLid, upperFold, lowerLid, lowerFold;
    };

    bool FindBones();
    /// What is looked at, while it is near and in front.
    std::optional<Vec3> Seen(Vec3 from);
    void TurnHead(const std::optional<Vec3>& seen, Vec3 from, float seconds);
    void MoveEyes(const std::optional<Vec3>& seen, float seconds);
    void MoveLids(float seconds);
    float Between(float least, float most);

    Turned head_, neck_;
    std::array<Eye, 2> eyes_;
    Ref<Object> face_, faceOf_;
    bool isSeen_ = false;

    /// How far the head has turned towards the target, and how fast it turns.
    Gaze headTurn_, headSpeed_;
    /// Past what it looks at.
    Gaze aside_;
    /// Where the eyes are.
    Gaze gaze_;
    float untilMove_ = 0, untilBlink_ = 0;
    /// The next movement may be past the target.
    bool mayStray_ = true;
    /// Seconds of the blink that is under way.
    float blink_ = 0;
    std::minstd_rand random_;
};

}  // namespace engine
