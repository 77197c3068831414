#pragma once

#include "engine/core/clock.h"
#include "engine/scene/component.h"

namespace game {

/// The timer behind `EventTimerService`.
class EventTimer : public engine::Component {
public:
    using Callback = engine::Callback<void()>;

    void Add(Callback callback, double interval, double delay);
    void RunOnce(Callback callback, double delay);
    void Remove(const Callback& callback);
    void RunManually(const Callback& callback);
    void Clear() { repeating_.clear(); }
    /// Seconds since the timer was created.
    double GetCurrentTime() const;

protected:
    void Created() override;
    void Frame() override;

private:
    /// How far ahead of the clock `nextTime_` stands while nothing is due.
    static constexpr double kEmptyDelay = 10'000'000;

    struct Repeating {
        Callback callback;
        double interval;
        double next;
    };
    struct Queued {
        Callback callback;
        double due;
    };

    Repeating* FindRepeating(const Callback& callback);
    /// It is probably at this place.
    void Reschedule(const Callback& callback, size_t place = 0);
    void Expect(double due) { nextTime_ = std::min(nextTime_, due); }

    std::vector<Repeating> repeating_;
    std::vector<Queued> runOnceQueue_;
    engine::DateTime startingTime_;
    /// The clock's reading at the latest step; due times count from it.
    double currentTime_ = 0;
    /// No step does any work before it.
    double nextTime_ = 0;
};

}  // namespace game
