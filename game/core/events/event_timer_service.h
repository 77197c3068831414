#pragma once

#include "engine/core/callback.h"

namespace game {

class EventTimer;

/// The application's timer, in seconds of the wall clock. A callback runs in the first frame at or after its due time,
/// which counts from the latest frame and not from the call; what a callback adds runs in the next frame at the
/// earliest.
class EventTimerService {
public:
    using Callback = engine::Callback<void()>;

    /// Repeats it every `interval`, first after `delay`. Periods that were missed are not made up. A callback repeats
    /// with one interval only; adding it again, a negative interval or a negative delay is logged and changes nothing.
    static void Add(Callback callback, double interval, double delay);
    static void RunOnce(Callback callback, double delay);
    /// Takes away the repeating callback, or else one queued run of it.
    static void Remove(const Callback& callback);
    /// Runs it now, and its interval begins anew.
    static void RunManually(const Callback& callback);
    /// Takes away every repeating callback; queued runs stay.
    static void Clear();

    static EventTimer& Timer();
};

}  // namespace game
