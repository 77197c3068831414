/*
 * Runs callbacks at due times out of a per-frame step. Adding, queuing and rescheduling set a due
 * time from `currentTime_`, the reading of the latest step, and lower `nextTime_` to it if it is
 * earlier, so that a frame before that time returns at once. A step that has work first gathers
 * the due callbacks in a list of its own, then calls them, then gives the repeating ones their
 * next time.
 */
#include "game/core/events/event_timer.h"

#include "engine/core/log.h"

namespace game {

void EventTimer::Created() {
    startingTime_ = engine::Clock::Instance().Now();
    nextTime_ = kEmptyDelay;
}

// Reads the clock anew, so it can be ahead of `currentTime_` within a frame.
double EventTimer::GetCurrentTime() const { return engine::Clock::Instance().Now() - startingTime_; }

// The pointer leads into `repeating_` and holds until an entry is added or erased.
EventTimer::Repeating* EventTimer::FindRepeating(const Callback& callback) {
    const auto found = std::ranges::find(repeating_, callback, &Repeating::callback);
    return found == repeating_.end() ? nullptr : &*found;
}

void EventTimer::Add(Callback callback, double interval, double delay) {
    if (FindRepeating(callback)) {
        engine::Log::Error("Eventtimer does not support multiple intervals for the same callback");
    } else if (interval < 0) {
        engine::Log::Error("Cannot have negative interval: {}", interval);
    } else if (delay < 0) {
        engine::Log::Error("Cannot have negative delay: {}", delay);
    } else {
        repeating_.push_back({std::move(callback), interval, currentTime_ + delay});
        Expect(currentTime_ + delay);
    }
}

void EventTimer::RunOnce(Callback callback, double delay) {
    runOnceQueue_.push_back({std::move(callback), currentTime_ + delay});
    Expect(currentTime_ + delay);
}

// `nextTime_` stays as it is. If it now stands too early, one step finds nothing due and sets it
// right.
void EventTimer::Remove(const Callback& callback) {
    if (const Repeating* repeating = FindRepeating(callback)) {
        repeating_.erase(repeating_.begin() + (repeating - repeating_.data()));
        return;
    }
    const auto queued = std::ranges::find(runOnceQueue_, callback, &Queued::callback);
    if (queued != runOnceQueue_.end())
        runOnceQueue_.erase(queued);
    else
        engine::Log::Error("Eventtimer does not contain callback being removed");
}

void EventTimer::RunManually(const Callback& callback) {
    // The new due time is set before the call, so it holds even if the callback throws.
    if (FindRepeating(callback))
        Reschedule(callback);
    else
        engine::Log::Warning("Eventtimer does not contain callback being RunManually");
    callback();
}

void EventTimer::Reschedule(const Callback& callback, size_t place) {
    const bool isThere = place < repeating_.size() && repeating_[place].callback == callback;
    Repeating* repeating = isThere ? &repeating_[place] : FindRepeating(callback);
    if (!repeating) return;
    // Counts from the step and not from the missed due time: with interval 2, due at 10 and served
    // at 15, the next is 17. Interval 0 makes it due again in the next step.
    repeating->next = currentTime_ + repeating->interval;
    Expect(repeating->next);
}

void EventTimer::Frame() {
    const double reading = GetCurrentTime();
    // Nothing waits for the hour by which the clock was set back, as when summer time ends.
    if (reading < currentTime_) startingTime_ = startingTime_.AddSeconds(reading - currentTime_);
    currentTime_ = std::max(currentTime_, reading);
    if (nextTime_ > currentTime_) return;
    // Reset before the scan and the calls, since both lower it again through `Expect`.
    nextTime_ = currentTime_ + kEmptyDelay;

    struct Due {
        Callback callback;
        size_t place;
    };
    // Callbacks may add or remove entries while they run, so the calls go through copies; `place`
    // is a mere hint that `Reschedule` checks.
    std::vector<Due> due;
    for (size_t i = 0; i < repeating_.size(); ++i) {
        if (repeating_[i].next <= currentTime_)
            due.push_back({repeating_[i].callback, i});
        else
            Expect(repeating_[i].next);
    }
    // Queued runs leave the queue before they are called, so one that throws isn't tried again.
    std::erase_if(runOnceQueue_, [&](const Queued& queued) {
        if (queued.due > currentTime_) {
            Expect(queued.due);
            return false;
        }
        due.push_back({queued.callback, 0});
        return true;
    });

    for (size_t i = 0; i < due.size(); ++i) {
        try {
            due[i].callback();
        } catch (...) {
            // The others don't run in this step, but those that repeat must be served again.
            for (; i < due.size(); ++i) Reschedule(due[i].callback, due[i].place);
            throw;
        }
        Reschedule(due[i].callback, due[i].place);
    }
}

}  // namespace game
