/*
 * Carries a layered state machine forward by a stretch of time and poses the body from it.
 * `Update` measures how the body really moves, then takes each layer in order through ageing its
 * states, dropping hidden ones, starting at most one transition and blending; the pose is written
 * after the last layer. The layers' `shown` lists are what these steps share, oldest state first;
 * `Show` and `Drop` change them and tell the handlers. `Advance` must come before `Blend`, which
 * reads the parts that `Weigh` has left in the nodes.
 */
#include "engine/animation/animator_playing.h"

namespace engine {

using Graph = AnimatorController;

namespace {

/// From one end of a fade to the other without a jerk.
float Smooth(float t) { return t * t * (3 - 2 * t); }

// Floor, not a cut towards zero: -0.25 gives 0.75, so the result is a place in a round for
// negative values too.
float Fraction(float value) { return value - std::floor(value); }

/// What a turn of one degree a second moves a foot, in metres a second.
constexpr float kStanceRadius = 0.15f * kDegreesToRadians;
/// How much slower and faster than they were made steps may be, to fit how the body really moves.
constexpr float kSlowest = 0.3f, kFastest = 1.7f;
/// In seconds: physics moves a body unevenly from frame to frame.
constexpr float kMeasureTime = 0.06f;
/// Whoever is faster than that, in metres a second, was put there.
constexpr float kTeleport = 15;
/// States of a layer that show at the same time.
constexpr size_t kMostShown = 4;

}  // namespace

void Animator::Playing::Update(float seconds) {
    Measure(seconds);
    clipVelocity = {};
    clipTurn = 0;
    for (size_t i = 0; i < layers.size(); ++i) {
        for (Shown& shown : layers[i].shown) Advance(layers[i], shown, seconds);
        // From the newest down: the first that has come up fully hides all before it, and those
        // go.
        for (size_t k = layers[i].shown.size(); k-- > 1;)
            if (layers[i].shown[k].weight >= 1) {
                Drop(i, k);
                break;
            }
        // After `Advance`, so that a new state begins at its own start instead of being moved on
        // by this update's seconds.
        Transit(i);
        Blend(layers[i]);
        pose.NextLayer();
    }
    pose.Write();
    // Only once the pose is written, so that what handlers do to the bones isn't overwritten in
    // this update.
    for (size_t i = 0; i < layers.size(); ++i) TellHandlers(i);
}

void Animator::Playing::Measure(float seconds) {
    const Object& body = animator.object();
    const Vec3 now = body.Position();
    const Vec3 ahead = body.Forward();
    const float nowHeading = std::atan2(ahead.x, ahead.z) * kRadiansToDegrees;
    // Without time there is no speed to measure, and the divisions below would be by 0. The first
    // call, with no place yet, only notes where the body is.
    if (place && seconds <= 0) return;
    if (place) {
        const Vec3 way = (now - *place) / seconds;
        // The short way round: from 179 to -179 degrees is a turn of 2, not of -358.
        const float turned = std::remainder(nowHeading - heading, 360.0f) / seconds;
        // Some 63% of a change is taken over in `kMeasureTime`, however many frames that took.
        const float share = 1 - std::exp(-seconds / kMeasureTime);
        if (way.Length() < kTeleport) {
            velocity += (body.Rotation().Inverse() * way - velocity) * share;
            turn += (turned - turn) * share;
        }
    }
    // After a teleport too, so that only the jump itself is left out and the next update measures
    // from the new place.
    place = now;
    heading = nowHeading;
}

void Animator::Playing::Weigh(Node& node, float part) {
    node.part = part;
    if (node.motions.empty()) return;
    const float value = node.by ? node.by->value : 0;
    // The motions must stand in rising order of `at`. With 0, 2 and 6, a value of 3 gives them 0,
    // 0.75 and 0.25: the first comes to -0.5, which is clamped. Beyond either end the outermost
    // motion has it all.
    for (size_t i = 0; i < node.motions.size(); ++i) {
        const auto at = [&](size_t place) { return node.motions[place].motion->at; };
        float share = 0;
        if (value == at(i))
            share = 1;
        else if (value < at(i))
            share = i == 0 ? 1 : (value - at(i - 1)) / (at(i) - at(i - 1));
        else
            share = i + 1 == node.motions.size() ? 1 : (at(i + 1) - value) / (at(i + 1) - at(i));
        Weigh(node.motions[i], part * Clamp01(share));
    }
}

void Animator::Playing::Advance(Layer& layer, Shown& shown, float seconds) {
    State& state = layer.states[shown.state];
    shown.weight = std::min(1.0f, shown.weight + shown.rise * seconds);
    shown.seconds += seconds;
    Weigh(state.motion, 1);

    float length = 0, parts = 0, steps = 0, stepParts = 0;
    // How far a round of the mixed steps would carry the body, and turn it.
    Vec3 way;
    float angle = 0;
    for (const Node* node : state.clips) {
        if (!node->clip || node->part <= 0) continue;
        length += node->Length() * node->part;
        parts += node->part;
        if (!node->Steps()) continue;
        steps += node->part / node->Length();
        stepParts += node->part;
        way += node->motion->velocity * (node->clip->length * node->part);
        angle += node->motion->turn * node->clip->length * node->part;
    }
    // With no clip that has a part the length is 0 and `rounds` stands still, so a transition's
    // `after` isn't reached by waiting.
    shown.length = parts > 0 ? length / parts : 0;
    if (shown.length > 0) shown.rounds += seconds / shown.length;
    // Hardly anything steps: the next steps begin afresh from near standing.
    if (stepParts < 0.01f) {
        shown.steps = Shown::kFirstStep;
        return;
    }
    // A planted foot goes back under the body just as fast as the body goes on.
    const float asMade = steps / stepParts;
    const float size = way.SquaredLength() + angle * angle * kStanceRadius * kStanceRadius;
    const float real = Dot(velocity, way) + turn * angle * kStanceRadius * kStanceRadius;
    // Rounds a second that fit the real motion. A walk of 1 second at 1.5 metres a second makes
    // `way` 1.5: a body at 1.8 gets 2.7 / 2.25 = 1.2, and one at 3 would get 2 but is held at 1.7.
    const float pace = size > 0 ? std::clamp(real / size, asMade * kSlowest, asMade * kFastest) : asMade;
    shown.steps = Fraction(shown.steps + seconds * pace);
}

bool Animator::Playing::Holds(const Condition& condition) const {
    // Layers move on in order, so a condition sees an earlier layer's transition in the same
    // update and a later layer's in the next. That layer must show a state already.
    const auto isIn = [&] { return layers[condition.layer].shown.back().state == condition.state; };
    switch (condition.test) {
        case Condition::On: return condition.parameter->value != 0;
        case Condition::Off: return condition.parameter->value == 0;
        case Condition::Above: return condition.parameter->value > condition.limit;
        case Condition::Below: return condition.parameter->value < condition.limit;
        case Condition::In: return isIn();
        case Condition::Out: return !isIn();
    }
    return false;
}

void Animator::Playing::Transit(size_t place) {
    Layer& layer = layers[place];
    // Each of them costs as much as the last.
    if (layer.shown.empty() || layer.shown.size() >= kMostShown) return;
    const Shown& now = layer.shown.back();
    for (const Transition& transition : layer.transitions) {
        // A way from any state is passed over while the layer is in its target, or it would start
        // the same state again and again.
        if (transition.source < 0 ? transition.target == int(now.state) : transition.source != int(now.state)) continue;
        if (now.rounds < transition.from->after) continue;
        if (!std::ranges::all_of(transition.when, [&](const Condition& when) { return Holds(when); })) continue;
        // Triggers are used up only now that everything holds; a transition that fails leaves them
        // set for others.
        for (const Condition& condition : transition.when)
            if (condition.parameter && condition.parameter->kind == Graph::Parameter::Kind::Trigger)
                Find(condition.parameter->name)->value = 0;
        Shown next{.state = size_t(transition.target), .transition = transition.name};
        // A fade of 0.25 rises by 4 a second. Without a fade the weight stays 1, and `Show` drops
        // the older states at once.
        if (transition.from->fade > 0) next.weight = 0, next.rise = 1 / transition.from->fade;
        Show(place, next);
        return;
    }
}

void Animator::Playing::Blend(Layer& layer) {
    float left = layer.weight;
    // The newest takes its share first and the oldest all that is left, so the shares add up to
    // the layer's weight. A new state at 0.25 gets 0.16 after smoothing, the one before it 0.84.
    for (size_t i = layer.shown.size(); i-- > 0 && left > 0;) {
        const Shown& shown = layer.shown[i];
        State& state = layer.states[shown.state];
        const float part = left * (i == 0 ? 1 : Smooth(shown.weight));
        left -= part;
        for (Node* node : state.clips) {
            if (!node->clip || node->part * part <= 0.001f) continue;
            // Bound once for this clip and the layer's bones; `TakeClips` clears it when the clip
            // changes.
            if (!node->bound) node->bound = pose.Bind(node->clip, layer.from->bones);
            const float length = node->clip->length;
            float time = 0;
            // A lone clip follows the state's rounds. In a blend, clips that step share one place
            // in the round, whatever their lengths, so that their feet agree; the others loop by
            // their own time.
            if (state.motion.motions.empty())
                time = (state.from->loop ? Fraction(shown.rounds) : std::min(1.0f, shown.rounds)) * length;
            else if (node->Steps())
                time = shown.steps * length;
            else if (length > 0)
                time = Fraction(shown.seconds * node->motion->speed / length) * length;
            pose.Blend(*node->bound, time, node->part * part);
            clipVelocity += node->motion->velocity * (node->motion->speed * node->part * part);
            clipTurn += node->motion->turn * node->motion->speed * node->part * part;
        }
    }
}

void Animator::Playing::TellHandlers(size_t place) {
    // They may go elsewhere from here.
    const size_t count = layers[place].shown.size();
    // States that a handler adds wait for the next update, and the size is checked again because
    // it may also have dropped some.
    for (size_t i = 0; i < count && i < layers[place].shown.size(); ++i) {
        const Shown& shown = layers[place].shown[i];
        // A copy, which keeps the handler alive through its own call.
        const auto handler = layers[place].states[shown.state].handler;
        if (handler) handler->Updated(animator, Info(layers[place], shown));
    }
}

AnimatorStateInfo Animator::Playing::Info(const Layer& layer, const Shown& shown) const {
    const State& state = layer.states[shown.state];
    return {state.path, state.tag, shown.rounds, shown.length};
}

bool Animator::Playing::Find(int32_t name, size_t& layer, size_t& place) const {
    for (layer = 0; layer < layers.size(); ++layer)
        for (place = 0; place < layers[layer].states.size(); ++place)
            if (layers[layer].states[place].path == name || layers[layer].states[place].name == name) return true;
    // `layer` is now past the end, so neither result may be used.
    return false;
}

void Animator::Playing::Show(size_t place, Shown shown) {
    Layer& layer = layers[place];
    State& state = layer.states[shown.state];
    // No time passes; this weighs the clips to get the length, from which the seconds follow. Half
    // a round of a 2 second state is 1 second.
    Advance(layer, shown, 0);
    shown.seconds = shown.rounds * shown.length;
    layer.shown.push_back(shown);
    const AnimatorStateInfo info = Info(layer, shown);
    if (const auto handler = state.handler) handler->Entered(animator, info);
    if (shown.weight >= 1) Drop(place, layer.shown.size() - 1);
}

void Animator::Playing::Drop(size_t place, size_t count) {
    Layer& layer = layers[place];
    // Copied and erased before anyone is told, so that a handler which asks for the layer's state
    // finds the new one. The caller must leave at least one state.
    const std::vector<Shown> left(layer.shown.begin(), layer.shown.begin() + ptrdiff_t(count));
    layer.shown.erase(layer.shown.begin(), layer.shown.begin() + ptrdiff_t(count));
    for (const Shown& shown : left)
        if (const auto handler = layer.states[shown.state].handler) handler->Left(animator, Info(layer, shown));
}

}  // namespace engine
