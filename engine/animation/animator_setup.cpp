/*
 * Links a controller's data to one body so that it can play: names become hashes, pointers and
 * places in lists. `Build` goes from parameters to states, then transitions, then clips, because
 * each step looks up what the earlier ones made. Nodes and conditions keep pointers into these
 * lists, which must not grow or move afterwards. What can't be resolved is logged, and the rest
 * still plays. `TakeClips` can run again later to exchange clips without touching states or times.
 */
#include <charconv>

#include "engine/animation/animator_playing.h"
#include "engine/core/log.h"

namespace engine {

using Graph = AnimatorController;

void Animator::Playing::Build() {
    for (const Graph::Parameter& parameter : controller->parameters)
        parameters.push_back({NameHash(parameter.name), parameter.kind, parameter.value});
    for (const Graph::Layer& from : controller->layers) {
        Layer& layer = layers.emplace_back();
        layer.from = &from;
        layer.weight = from.weight;
        // `BuildNode` keeps pointers to nodes inside these states, which a growing list would
        // move. `layers` itself may grow, as a moved list keeps its elements where they are.
        layer.states.reserve(from.states.size());
        layer.shown.reserve(8);
        for (const Graph::State& state : from.states) {
            State& made = layer.states.emplace_back();
            made.from = &state;
            made.path = NameHash(from.name + "." + state.name);
            made.name = NameHash(state.name);
            made.tag = state.tag.empty() ? 0 : NameHash(state.tag);
            BuildNode(made.motion, state, made);
            if (!state.handler.empty()) made.handler = StateHandlers::New(state.handler);
        }
    }
    // Only after every layer has its states, since a condition may name a state of a later layer.
    for (Layer& layer : layers)
        for (const Graph::Transition& transition : layer.from->transitions) Build(layer, transition);
    TakeClips();
}

void Animator::Playing::BuildNode(Node& node, const Motion& motion, State& state) {
    node.motion = &motion;
    if (motion.motions.empty()) {
        // With neither clip nor slot it isn't listed, and so leaves the body to the layers below.
        if (!motion.clip.empty() || !motion.slot.empty()) state.clips.push_back(&node);
        return;
    }
    node.by = Find(NameHash(motion.by));
    // The blend still plays: `Weigh` takes the missing parameter as 0.
    if (!node.by) Log::Error("\"{}\" blends by \"{}\", which is no parameter", state.from->name, motion.by);
    // To full size before any child is built, because their addresses are kept.
    node.motions.resize(motion.motions.size());
    for (size_t i = 0; i < motion.motions.size(); ++i) BuildNode(node.motions[i], motion.motions[i], state);
}

void Animator::Playing::Build(Layer& layer, const Graph::Transition& transition) {
    const auto placeOf = [&](const std::string& name) {
        const auto found = std::ranges::find(layer.from->states, name, &Graph::State::name);
        return found == layer.from->states.end() ? -1 : int(found - layer.from->states.begin());
    };
    const std::string& layerName = layer.from->name;
    Transition made;
    made.from = &transition;
    made.source = placeOf(transition.from);
    made.target = placeOf(transition.to);
    // -1 as the source stands for any state, but only if `from` is empty; a misspelt name gives -1
    // too and must not turn into that.
    if (made.target < 0 || (made.source < 0 && !transition.from.empty())) {
        Log::Error("The layer \"{}\" can't go from \"{}\" to \"{}\": there is no such state", layerName,
                   transition.from, transition.to);
        return;
    }
    // From "Walk" to "Run" in "Base" this is "Base.Walk -> Base.Run"; from any state to "Sit" it
    // is "Base. -> Base.Sit".
    made.name = NameHash(transition.name.empty()
                             ? Format("{}.{} -> {}.{}", layerName, transition.from, layerName, transition.to)
                             : transition.name);
    for (const std::string& text : transition.when) {
        const auto condition = Parse(text);
        // One bad condition leaves out the whole transition, which would otherwise pass more
        // easily than its data says.
        if (!condition) return Log::Error("The layer \"{}\" has the condition \"{}\", which is none", layerName, text);
        made.when.push_back(*condition);
    }
    layer.transitions.push_back(std::move(made));
}

std::optional<Animator::Playing::Condition> Animator::Playing::Parse(std::string_view text) {
    const size_t space = text.find(' ');
    // Without a space it is a test for on or off, or for a state; a parameter goes before a state
    // of the same name.
    if (space == text.npos) {
        const bool isNot = text.starts_with('!');
        if (isNot) text.remove_prefix(1);
        if (const Parameter* parameter = Find(NameHash(text)))
            return Condition{.test = isNot ? Condition::Off : Condition::On, .parameter = parameter};
        size_t layer = 0, state = 0;
        if (!Find(NameHash(text), layer, state)) return std::nullopt;
        return Condition{.test = isNot ? Condition::Out : Condition::In, .layer = layer, .state = state};
    }
    const Parameter* parameter = Find(NameHash(text.substr(0, space)));
    const std::string_view rest = text.substr(space + 1);
    // In "MoveY > 0.5" the rest is "> 0.5": the sign, one space, and the number from the third
    // character on.
    if (!parameter || rest.size() < 3 || rest[1] != ' ' || (rest[0] != '>' && rest[0] != '<')) return std::nullopt;
    float limit = 0;
    const auto [end, error] = std::from_chars(rest.data() + 2, rest.data() + rest.size(), limit);
    // The number must reach the end of the text, so "0.5x" is refused.
    if (error != std::errc() || end != rest.data() + rest.size()) return std::nullopt;
    const auto test = rest[0] == '>' ? Condition::Above : Condition::Below;
    return Condition{.test = test, .parameter = parameter, .limit = limit};
}

void Animator::Playing::TakeClips() {
    const ClipSet* own = animator.clips.get();
    if (own) pose.Rest(own->rest);
    const auto ownClip = [&](const std::string& name) {
        const AnimationClip* found = own ? own->Find(name) : nullptr;
        // Points at the clip but shares ownership of the whole set, which therefore lives as long
        // as a node uses it.
        return found ? std::shared_ptr<const AnimationClip>(animator.clips, found) : nullptr;
    };
    for (Layer& layer : layers)
        for (State& state : layer.states)
            for (Node* node : state.clips) {
                const Motion& motion = *node->motion;
                const auto given = animator.slots_.find(motion.slot);
                std::shared_ptr<const AnimationClip> clip;
                // A filled slot goes before the motion's own clip. The body's clip of the same
                // name is preferred to the given one, and an empty slot falls back to
                // `motion.clip`.
                if (!motion.slot.empty() && given != animator.slots_.end() && given->second) {
                    clip = ownClip(given->second->name);
                    if (!clip) clip = given->second;
                } else if (!motion.clip.empty() && !(clip = ownClip(motion.clip))) {
                    Log::Error("\"{}\" has no clip \"{}\"", animator.Name(), motion.clip);
                }
                // The number in the pose belongs to the old clip; `Blend` binds the new one when
                // it first shows.
                if (clip != node->clip) node->bound.reset();
                node->clip = std::move(clip);
            }
}

// The pointer holds only while `parameters` doesn't grow. Of two with the same name the first is
// found.
Animator::Playing::Parameter* Animator::Playing::Find(int32_t name) {
    const auto found = std::ranges::find(parameters, name, &Parameter::name);
    return found == parameters.end() ? nullptr : &*found;
}

}  // namespace engine
