#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/animation/animators.h"
#include "engine/scene/object.h"

namespace engine {

class Animator;

/// A state as it plays.
struct AnimatorStateInfo {
    /// Of "Layer.State".
    int32_t fullPath = 0;
    int32_t tag = 0;
    /// 1 is the end of its first round; it goes on from there.
    float normalizedTime = 0;
    /// Of a round, in seconds.
    float length = 0;
};

/// Hears of a state that names it as its handler. Each animator has one of its own.
class StateHandler {
public:
    virtual ~StateHandler() = default;
    virtual void Entered(Animator&, const AnimatorStateInfo&) {}
    /// At each update from then on, until the state no longer shows.
    virtual void Updated(Animator&, const AnimatorStateInfo&) {}
    virtual void Left(Animator&, const AnimatorStateInfo&) {}
};

/// The handler types that controllers may name.
class StateHandlers {
public:
    using Make = std::unique_ptr<StateHandler> (*)();
    template <class T>
    static void Register(std::string_view name) {
        Register(name, [] { return std::unique_ptr<StateHandler>(std::make_unique<T>()); });
    }
    static void Register(std::string_view name, Make make);
    /// None for an unknown name, which is logged.
    static std::unique_ptr<StateHandler> New(const std::string& name);
};

/// Moves the body below its object through the states of a controller, in game time. It writes the bones that its clips
/// have, in the frame's step for animators; what code sets after that is drawn.
///
/// Parameters, states, tags and transitions are named by their `NameHash`. What its controller hasn't got reads as 0
/// and isn't set.
class Animator : public Component, public Animating {
public:
    Animator();
    ~Animator() override;

    /// The body's own. Another body's clip in a slot is played as the one of the same name from here, if there is one.
    std::shared_ptr<const ClipSet> clips;
    float speed = 1;

    /// None for an animator that does nothing.
    const std::shared_ptr<const AnimatorController>& Controller() const { return controller_; }
    /// With clips for its slots. Another one begins in its first states, with its parameters' first values; the one
    /// that is there already leaves states, times and parameters as they are and takes over the clips only.
    void SetController(std::shared_ptr<const AnimatorController> controller, SlotClips slots = {});
    /// All that its controller plays, in that one's order.
    std::vector<std::shared_ptr<const AnimationClip>> Clips() const;

    float GetFloat(int32_t parameter) const;
    void SetFloat(int32_t parameter, float value);
    /// Comes near the value in about `dampTime`; call it once for each stretch of so many seconds.
    void SetFloat(int32_t parameter, float value, float dampTime, float seconds);
    bool GetBool(int32_t parameter) const { return GetFloat(parameter) != 0; }
    void SetBool(int32_t parameter, bool value) { SetFloat(parameter, value ? 1 : 0); }
    /// Stays set until a transition uses it up.
    void SetTrigger(int32_t parameter) { SetFloat(parameter, 1); }

    size_t LayerCount() const;
    /// While one state goes over into another, this is the first and `NextState` the second.
    AnimatorStateInfo State(size_t layer = 0) const;
    AnimatorStateInfo NextState(size_t layer = 0) const;
    bool IsInTransition(size_t layer = 0) const;
    /// Of the transition's own name, else of "Layer.From -> Layer.To"; 0 for a way that the controller hasn't.
    int32_t TransitionName(size_t layer = 0) const;
    /// How far it is, 0..1.
    float TransitionTime(size_t layer = 0) const;
    void SetLayerWeight(size_t layer, float weight);

    /// At once, from so many rounds on. The state is named by its path or by its own name; the first layer that has it
    /// takes it. False when there is none.
    bool Play(int32_t state, float normalizedTime = 0);
    /// The same over a part of the current state's length.
    bool CrossFade(int32_t state, float part, float normalizedTime = 0);

    /// How the playing clips would carry the body, in the world, in metres and radians a second. They don't.
    Vec3 Velocity() const;
    Vec3 AngularVelocity() const;

    /// Goes on by so many seconds and poses the body now; with 0 it shows what was changed.
    void Update(float seconds);
    void Animate(float seconds) override { Update(seconds * speed); }

    static constexpr auto Fields() {
        return ListFields(Field("clips", &Animator::clips), Field("speed", &Animator::speed),
                          Field("controller", &Animator::controller_));
    }

protected:
    void Created() override;
    void Enabled() override { Animators::Instance().Add(*this); }
    void Disabled() override { Animators::Instance().Remove(*this); }

private:
    struct Playing;
    struct Shown;
    /// The last state that came, or one of those before it; none where there is none.
    const Shown* ShownAt(size_t layer, size_t fromLast) const;

    std::shared_ptr<const AnimatorController> controller_;
    SlotClips slots_;
    std::shared_ptr<Playing> playing_;
};

}  // namespace engine
