#pragma once

#include "engine/core/clock.h"
#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/tween.h"

namespace engine {

/// Beside the tweens that bring something in or take it out: it can't be touched while one of them plays, nor before
/// anybody could have seen what came.
class Entrance : public Component, public TouchGate {
public:
    /// Another thing stands there from now on, without a tween.
    void Renew() { cameAt_ = Clock::Instance().SinceStart(); }
    bool LetsTouchesIn() const override { return !IsPlaying() && Clock::Instance().SinceStart() >= cameAt_ + glance; }

    /// In seconds. Whoever goes on tapping for what was there before has stopped by then, and nobody reads and answers as
    /// fast. Where a tap only goes on, there is nothing to wait for.
    float glance = 0.3f;

    static constexpr auto Fields() { return ListFields(Field("glance", &Entrance::glance)); }

protected:
    void Enabled() override { Renew(); }
    void Frame() override {
        if (IsPlaying()) Renew();
    }

private:
    bool IsPlaying() const { return std::ranges::any_of(object().GetAll<Tween>(), &Tween::IsEnabled); }

    double cameAt_ = 0;
};

}  // namespace engine
