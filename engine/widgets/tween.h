#pragma once

#include "engine/core/callback.h"
#include "engine/widgets/curve.h"
#include "engine/widgets/widget.h"

namespace engine {

enum class TweenStyle { Once, Loop, PingPong };
constexpr auto EnumMembers(TweenStyle) {
    return std::array{EnumMember{"Once", 0}, EnumMember{"Loop", 1}, EnumMember{"PingPong", 2}};
}

/// Leads something from a beginning to an end in time. It plays while it is enabled, so that enabling starts it, and
/// each start waits for the delay first. At the end it disables itself and gives its notices; they may start it again.
///
/// Nothing ends inside the call that starts it: a duration of 0 ends in the next frame.
class Tween : public Component {
public:
    float duration = 1;
    float delay = 0;
    Curve curve;
    /// Only `Once` ever ends by itself.
    TweenStyle style = TweenStyle::Once;
    /// A `Loop` stands at its end for so long before it begins anew.
    float rest = 0;
    int group = 0;
    /// Goes on while the game is paused or slowed down.
    bool ignoreTimeScale = false;

    /// Called at each end, whichever way it played.
    CallbackList<void()> onFinished;
    /// The same, forgotten before they are called.
    CallbackList<void()> onFinishedOnce;
    /// The tween whose notices run now; none outside of them.
    static Tween* Current();

    /// From where it stands.
    void PlayForward();
    void PlayBack();
    /// Turns round; one that stands at its beginning plays forward.
    void Toggle();
    /// Shows its beginning at once and will play forward from there, after the delay. Whether it plays stays as it is.
    void ResetToBeginning();
    /// Goes to the end of its way and gives its notices inside this call. One that doesn't play stays as it is.
    void FinishNow();
    /// Shows it at 0..1 of its time, and goes on from there.
    void Sample(float place);
    /// 0..1 of its time.
    float Place() const { return place_; }

    /// Starts all tweens of a group on active objects from an object down: forward from their beginning, or back from
    /// where they stand.
    static void PlayGroup(const Object& root, int group, bool forward = true);

    static constexpr auto Fields() {
        return ListFields(Field("duration", &Tween::duration), Field("delay", &Tween::delay),
                          Field("curve", &Tween::curve), Field("style", &Tween::style), Field("rest", &Tween::rest),
                          Field("group", &Tween::group), Field("ignoreTimeScale", &Tween::ignoreTimeScale));
    }

protected:
    /// Shows it so far on its way: 0 the beginning, 1 the end, and beyond them where the curve goes there.
    virtual void Show(float weight) = 0;

    void Enabled() override;
    void Start() override;
    void Frame() override;

private:
    void Play(bool forward);
    void Advance(float seconds);
    void Finish();

    float place_ = 0;
    float waited_ = 0;
    bool forward_ = true;
    uint64_t startedIn_ = 0;
};

template <class T>
T Between(const T& from, const T& to, float weight) {
    return from + (to - from) * weight;
}
Color Between(const Color& from, const Color& to, float weight);

/// A tween of one value of its object.
template <class T>
class ValueTween : public Tween {
public:
    T from{};
    T to{};

    static constexpr auto Fields() {
        return CombinedFields(Tween::Fields(),
                              ListFields(Field("from", &ValueTween::from), Field("to", &ValueTween::to)));
    }

protected:
    virtual void Set(const T& value) = 0;
    void Show(float weight) final { Set(Between(from, to, weight)); }
};

/// Of the object's panel, else of its widget, else of the first panels and widgets below it.
class TweenAlpha : public ValueTween<float> {
public:
    TweenAlpha() { from = to = 1; }

protected:
    void Set(const float& value) override;
};

/// How much of a sprite or texture view is filled.
class TweenFill : public ValueTween<float> {
public:
    TweenFill() { from = to = 1; }

protected:
    void Set(const float& value) override;
};

class TweenColor : public ValueTween<Color> {
protected:
    void Set(const Color& value) override;
};

class TweenWidth : public ValueTween<float> {
protected:
    void Set(const float& value) override;
};

class TweenHeight : public ValueTween<float> {
protected:
    void Set(const float& value) override;
};

/// Below its parent.
class TweenPosition : public ValueTween<Vec3> {
protected:
    void Set(const Vec3& value) override { object().SetLocalPosition(value); }
};

/// In degrees about each axis, so that a whole turn is one.
class TweenRotation : public ValueTween<Vec3> {
protected:
    void Set(const Vec3& value) override { object().SetLocalEuler(value); }
};

class TweenScale : public ValueTween<Vec3> {
public:
    TweenScale() { from = to = Vec3::One(); }

protected:
    void Set(const Vec3& value) override { object().SetLocalScale(value); }
};

/// Between two other objects: their place and turn in the world, and their local scale. They may move meanwhile. While
/// one is missing the object stays where it is.
class TweenTransform : public Tween {
public:
    Ref<Object> from;
    Ref<Object> to;

    static constexpr auto Fields() {
        return CombinedFields(Tween::Fields(),
                              ListFields(Field("from", &TweenTransform::from), Field("to", &TweenTransform::to)));
    }

protected:
    void Show(float weight) override;
};

}  // namespace engine
