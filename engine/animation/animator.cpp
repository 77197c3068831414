/*
 * Plays an AnimatorController on an object and answers questions about what is showing.
 * SetController builds a Playing from the controller, and nearly everything else reads or changes
 * that object. Without one, questions get empty or zero answers and commands do nothing. Each
 * layer keeps a list of shown states, the newest last; Play and CrossFade add to it through Show,
 * and Update moves it on. Handlers for states are made by name from a registry.
 */
#include "engine/animation/animator.h"

#include "engine/animation/animator_playing.h"
#include "engine/core/log.h"

namespace engine {

// StateHandlers

namespace {
// A static inside a function exists from its first use, so a handler can be registered while other
// files' globals are still being set up.
std::unordered_map<std::string, StateHandlers::Make>& Handlers() {
    static std::unordered_map<std::string, StateHandlers::Make> handlers;
    return handlers;
}
}  // namespace

// A second registration under the same name replaces the first.
void StateHandlers::Register(std::string_view name, Make make) { Handlers()[std::string(name)] = make; }

// Returns null for an unknown name, after logging it, so the caller must check.
std::unique_ptr<StateHandler> StateHandlers::New(const std::string& name) {
    const auto found = Handlers().find(name);
    if (found != Handlers().end()) return found->second();
    Log::Error("There is no state handler \"{}\"", name);
    return nullptr;
}

// Animator

Animator::Animator() = default;
Animator::~Animator() = default;

// A controller set earlier is already playing and isn't started again.
void Animator::Created() {
    if (!playing_) SetController(controller_, slots_);
}

// The same controller again only takes the new clips, and the Playing stays. A different one
// starts from nothing, and null leaves nothing playing.
void Animator::SetController(std::shared_ptr<const AnimatorController> controller, SlotClips slots) {
    const bool isSame = playing_ && controller == controller_;
    controller_ = std::move(controller);
    slots_ = std::move(slots);
    if (isSame) return playing_->TakeClips();
    playing_.reset();
    if (!controller_) return;
    playing_ = std::make_shared<Playing>(*this);
    // Handlers may set yet another one.
    const auto playing = playing_;
    playing->Build();
    for (size_t i = 0; i < playing->layers.size(); ++i)
        if (!playing->layers[i].states.empty()) playing->Show(i, {});
}

// A clip used by several nodes is listed once for each; nodes without a clip are left out.
std::vector<std::shared_ptr<const AnimationClip>> Animator::Clips() const {
    std::vector<std::shared_ptr<const AnimationClip>> all;
    if (playing_)
        for (const Playing::Layer& layer : playing_->layers)
            for (const Playing::State& state : layer.states)
                for (const Playing::Node* node : state.clips)
                    if (node->clip) all.push_back(node->clip);
    return all;
}

float Animator::GetFloat(int32_t parameter) const {
    const Playing::Parameter* found = playing_ ? playing_->Find(parameter) : nullptr;
    return found ? found->value : 0;
}
void Animator::SetFloat(int32_t parameter, float value) {
    if (Playing::Parameter* found = playing_ ? playing_->Find(parameter) : nullptr) found->value = value;
}
// Goes a share of the way that depends on the time passed, so two half steps end where one whole
// step does. With dampTime 0.1 and 0.05 seconds the share is 1 - e^-1, about 0.63. No dampTime
// means the whole way at once.
void Animator::SetFloat(int32_t parameter, float value, float dampTime, float seconds) {
    const float share = dampTime > 0 ? 1 - std::exp(-2 * seconds / dampTime) : 1;
    SetFloat(parameter, Lerp(GetFloat(parameter), value, share));
}

size_t Animator::LayerCount() const { return playing_ ? playing_->layers.size() : 0; }

// Counts back from the newest: 0 is the last shown, 1 the one before. Null if there is none. The
// pointer holds only until the list changes.
const Animator::Shown* Animator::ShownAt(size_t layer, size_t fromLast) const {
    if (layer >= LayerCount()) return nullptr;
    const auto& shown = playing_->layers[layer].shown;
    return fromLast < shown.size() ? &shown[shown.size() - 1 - fromLast] : nullptr;
}
// During a transition the newest is the one coming in, so the current state is the one before it.
AnimatorStateInfo Animator::State(size_t layer) const {
    const Shown* shown = ShownAt(layer, IsInTransition(layer) ? 1 : 0);
    return shown ? playing_->Info(playing_->layers[layer], *shown) : AnimatorStateInfo{};
}
AnimatorStateInfo Animator::NextState(size_t layer) const {
    return IsInTransition(layer) ? playing_->Info(playing_->layers[layer], *ShownAt(layer, 0)) : AnimatorStateInfo{};
}
// Two or more shown states make a transition. NextState, TransitionName and TransitionTime rely on
// this when they use ShownAt(layer, 0) without a check.
bool Animator::IsInTransition(size_t layer) const { return ShownAt(layer, 1) != nullptr; }
int32_t Animator::TransitionName(size_t layer) const {
    return IsInTransition(layer) ? ShownAt(layer, 0)->transition : 0;
}
float Animator::TransitionTime(size_t layer) const { return IsInTransition(layer) ? ShownAt(layer, 0)->weight : 0; }

void Animator::SetLayerWeight(size_t layer, float weight) {
    if (layer < LayerCount()) playing_->layers[layer].weight = Clamp01(weight);
}

bool Animator::Play(int32_t state, float normalizedTime) {
    size_t layer = 0, place = 0;
    if (!playing_ || !playing_->Find(state, layer, place)) return false;
    const auto playing = playing_;
    playing->Show(layer, {.state = place, .rounds = normalizedTime});
    return true;
}

bool Animator::CrossFade(int32_t state, float part, float normalizedTime) {
    size_t layer = 0, place = 0;
    if (!playing_ || !playing_->Find(state, layer, place)) return false;
    // The part is a share of the current state's length, not seconds: 0.25 of a 2 second state is
    // 0.5 seconds, a rise of 2 a second. A length of 0 would divide by zero below, so it becomes a
    // plain Play.
    const float seconds = part * State(layer).length;
    if (seconds <= 0) return Play(state, normalizedTime);
    const auto playing = playing_;
    // Names the members of Layer by position, so adding or reordering members there means changing
    // this line.
    const auto& [from, weight, states, transitions, shown] = playing->layers[layer];
    // Looks for the controller's own transition between the two states, to report its name; 0
    // stands for none.
    const auto known = std::ranges::find_if(transitions, [&](const Playing::Transition& transition) {
        return transition.source == int(shown.back().state) && transition.target == int(place);
    });
    playing->Show(layer, {.state = place,
                          .rounds = normalizedTime,
                          .weight = 0,
                          .rise = 1 / seconds,
                          .transition = known == transitions.end() ? 0 : known->name});
    return true;
}

// The clips' velocity is in the object's own space and is turned into the world's here.
Vec3 Animator::Velocity() const { return playing_ ? object().Rotation() * playing_->clipVelocity : Vec3(); }
Vec3 Animator::AngularVelocity() const {
    return playing_ ? object().Up() * (playing_->clipTurn * kDegreesToRadians) : Vec3();
}

void Animator::Update(float seconds) {
    // Holds the Playing for the whole call, even if playing_ is replaced during it.
    if (const auto playing = playing_) playing->Update(seconds);
}

}  // namespace engine
