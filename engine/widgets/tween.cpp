/*
 * Runs tweens frame by frame: time first uses up the delay, then moves `place_`, which the curve
 * turns into the weight for `Show`. Place, direction and time waited last between frames, so
 * playing, turning round and resetting only change these and the next frame goes on from there.
 * The setters at the end hand the value to panels, widgets or the object itself.
 */
#include "engine/widgets/tween.h"

#include "engine/core/clock.h"
#include "engine/device/screen.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/texture_view.h"

namespace engine {

namespace {

Ref<Tween> current;

/// A little less than a whole way is a whole one: sums of frame times are never exact.
constexpr float kNearly = 1e-5f;

}  // namespace

Tween* Tween::Current() { return current.Get(); }

// Place and direction stay, so one that was stopped halfway goes on from there, though it waits
// the whole delay again.
void Tween::Enabled() {
    waited_ = 0;
    startedIn_ = Clock::Instance().FrameNumber();
}

void Tween::Start() {
    // Else its object could be drawn once as it was before.
    if (delay <= 0) Show(curve(place_));
}

void Tween::Play(bool forward) {
    forward_ = forward;
    SetEnabled(true);
}
void Tween::PlayForward() { Play(true); }
void Tween::PlayBack() { Play(false); }
void Tween::Toggle() { Play(place_ <= 0 || !forward_); }

void Tween::ResetToBeginning() {
    forward_ = true;
    waited_ = 0;
    startedIn_ = Clock::Instance().FrameNumber();
    Sample(0);
}

void Tween::Sample(float place) {
    place_ = Clamp01(place);
    Show(curve(place_));
}

void Tween::FinishNow() {
    if (IsEnabled()) Finish();
}

void Tween::Frame() {
    const Clock& clock = Clock::Instance();
    const bool justStarted = startedIn_ == clock.FrameNumber();
    float step = justStarted ? 0 : ignoreTimeScale ? clock.UnscaledFrame() : clock.Frame();
    // A long frame counts for no more than `longestMove`, so a stall slows the tween down instead
    // of making it jump.
    step = std::min(step, Screen::Instance().longestMove);
    if (waited_ < delay) {
        waited_ += step;
        if (waited_ < delay - kNearly) return;
        // Time beyond the delay already moves it: with a delay of 0.5, 0.48 waited and a step of
        // 0.05, 0.03 is left. The maximum covers a wait that ended up to `kNearly` early.
        step = std::max(waited_ - delay, 0.0f);
        waited_ = delay;
    }
    if (justStarted)
        Show(curve(place_));
    else
        Advance(step);
}

void Tween::Advance(float seconds) {
    float place = place_;
    if (duration > 0)
        place += (forward_ ? seconds : -seconds) / duration;
    else
        place = forward_ ? 1 : 0;
    if (forward_ ? place < 1 - kNearly : place > kNearly) return Sample(place);
    switch (style) {
        case TweenStyle::Once:
            return Finish();
        case TweenStyle::Loop:
            if (rest > 0) {
                Sample(forward_ ? 1 : 0);
                // Jumps to the other end without showing it, so the end stays in view during the
                // rest. With a delay of 0.2 and a rest of 1, `waited_` becomes -0.8, which makes
                // the wait last 1 second.
                place_ = 1 - place_;
                waited_ = delay - rest;
                return;
            }
            // Keeps the overshoot: 1.03 goes on at 0.03 and, played back, -0.03 at 0.97.
            return Sample(duration > 0 ? place - std::floor(place) : place);
        case TweenStyle::PingPong: {
            // Along a way there and back of length 2.
            const float along = std::fmod(forward_ ? place : 2 - place, 2.0f);
            // Forward to 1.1 turns back at 0.9; back to -0.1 gives 2.1, wrapped to 0.1, and goes
            // forward.
            forward_ = along < 1;
            return Sample(along < 1 ? along : 2 - along);
        }
    }
}

void Tween::Finish() {
    // Off before the notices, so that they can start it again.
    SetEnabled(false);
    Sample(forward_ ? 1 : 0);
    // A notice may finish another tween, so the outer one has to be current again afterwards.
    struct Restore {
        Ref<Tween> before;
        ~Restore() { current = before; }
    } const restore{std::exchange(current, Ref<Tween>(this))};
    // Copied and cleared before any notice runs, so that what a notice adds waits for the next
    // end.
    const CallbackList<void()> once = onFinishedOnce;
    onFinishedOnce.Clear();
    onFinished();
    once();
}

void Tween::PlayGroup(const Object& root, int group, bool forward) {
    for (Tween* tween : root.GetAllBelow<Tween>()) {
        if (tween->group != group) continue;
        if (forward) tween->ResetToBeginning();
        tween->Play(forward);
    }
}

// Clamped per channel, because a curve may lead the weight outside 0..1.
Color Between(const Color& from, const Color& to, float weight) {
    const auto mix = [&](float a, float b) { return Clamp01(a + (b - a) * weight); };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

namespace {
// Each branch stops at its first panel or widget; an object with both changes only its panel.
void SetAlpha(const Object& object, float alpha) {
    if (Panel* panel = object.Get<Panel>()) return panel->SetAlpha(alpha);
    if (Widget* widget = object.Get<Widget>()) return widget->SetAlpha(alpha);
    for (const Object* child : object.Children()) SetAlpha(*child, alpha);
}
}  // namespace

void TweenAlpha::Set(const float& value) { SetAlpha(object(), Clamp01(value)); }

void TweenFill::Set(const float& value) {
    if (Sprite* sprite = Get<Sprite>()) return sprite->SetFillAmount(Clamp01(value));
    if (TextureView* view = Get<TextureView>()) view->SetFillAmount(Clamp01(value));
}

void TweenColor::Set(const Color& value) {
    if (Widget* widget = Get<Widget>()) widget->SetColor(value);
}
void TweenWidth::Set(const float& value) {
    if (Widget* widget = Get<Widget>()) widget->SetWidth(int(std::lround(value)));
}
void TweenHeight::Set(const float& value) {
    if (Widget* widget = Get<Widget>()) widget->SetHeight(int(std::lround(value)));
}

void TweenTransform::Show(float weight) {
    if (!from || !to) return;
    object().SetPosition(Between(from->Position(), to->Position(), weight));
    object().SetRotation(Slerp(from->Rotation(), to->Rotation(), weight));
    object().SetLocalScale(Between(from->LocalScale(), to->LocalScale(), weight));
}

}  // namespace engine
