#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/pose.h"

namespace engine {

/// A state that shows.
struct Animator::Shown {
    /// Of the round of steps: one foot passes the other, which is nearest to standing.
    static constexpr float kFirstStep = 0.25f;

    size_t state = 0;
    /// Rounds of the state, its seconds, and rounds of its steps.
    float rounds = 0, seconds = 0, steps = kFirstStep;
    float length = 0;
    /// How far it has come up over those before it, and how much more each second.
    float weight = 1, rise = 0;
    int32_t transition = 0;
};

/// A controller at work on a body: what it is made of, with this body's clips, and where it is.
struct Animator::Playing {
    struct Parameter {
        int32_t name;
        AnimatorController::Parameter::Kind kind;
        float value;
    };
    /// A motion of the controller with this body's clip.
    struct Node {
        const Motion* motion = nullptr;
        const Parameter* by = nullptr;
        std::vector<Node> motions;
        std::shared_ptr<const AnimationClip> clip;
        /// Its number in the pose, from the first time on that it shows.
        std::optional<size_t> bound;
        float part = 0;

        bool Steps() const { return motion->turn != 0 || motion->velocity != Vec3(); }
        float Length() const { return clip->length / std::max(0.01f, std::abs(motion->speed)); }
    };
    struct State {
        const AnimatorController::State* from;
        int32_t path, name, tag;
        Node motion;
        /// Of `motion` and what it blends, those with clips.
        std::vector<Node*> clips;
        std::shared_ptr<StateHandler> handler;
    };
    struct Condition {
        enum { On, Off, Above, Below, In, Out } test;
        const Parameter* parameter = nullptr;
        float limit = 0;
        /// For `In` and `Out`: a layer and the state that it is in, or on its way to.
        size_t layer = 0, state = 0;
    };
    struct Transition {
        const AnimatorController::Transition* from;
        /// -1 for any.
        int source, target;
        int32_t name;
        std::vector<Condition> when;
    };
    struct Layer {
        const AnimatorController::Layer* from;
        float weight;
        std::vector<State> states;
        std::vector<Transition> transitions;
        /// The last one is where it goes; more than one while it is on its way.
        std::vector<Shown> shown;
    };

    explicit Playing(Animator& animator) : animator(animator), pose(animator.object()) {}

    // animator_setup.cpp
    void Build();
    void BuildNode(Node& node, const Motion& motion, State& state);
    void Build(Layer& layer, const AnimatorController::Transition& transition);
    void TakeClips();
    Parameter* Find(int32_t name);
    std::optional<Condition> Parse(std::string_view text);

    // animator_playing.cpp
    void Update(float seconds);
    void Measure(float seconds);
    void Weigh(Node& node, float part);
    void Advance(Layer& layer, Shown& shown, float seconds);
    void Transit(size_t layer);
    bool Holds(const Condition& condition) const;
    void Blend(Layer& layer);
    void TellHandlers(size_t layer);

    AnimatorStateInfo Info(const Layer& layer, const Shown& shown) const;
    bool Find(int32_t state, size_t& layer, size_t& place) const;
    void Show(size_t layer, Shown shown);
    /// The first so many, which no longer show.
    void Drop(size_t layer, size_t count);

    Animator& animator;
    std::shared_ptr<const AnimatorController> controller = animator.controller_;
    Pose pose;
    std::vector<Parameter> parameters;
    std::vector<Layer> layers;

    // How the body really moves, in its own frame, and where it was.
    Vec3 velocity;
    float turn = 0;
    std::optional<Vec3> place;
    float heading = 0;
    /// How the clips would move it.
    Vec3 clipVelocity;
    float clipTurn = 0;
};

}  // namespace engine
