#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <stop_token>

namespace game {

/// Lets so many callers through at once, and no more than that within any span of time, which counts from the end of an
/// earlier one. It blocks the calling thread; all of it works on any thread.
class TimeSpanSemaphore {
public:
    TimeSpanSemaphore(int maximum, double resetSeconds);

    /// Each wait that returns is followed by one `Release`. Throws `std::system_error` when it is cancelled.
    void Wait(std::stop_token cancel = {});
    void Release();
    template <class Function>
    void Run(Function function, std::stop_token cancel = {}) {
        struct Slot {
            TimeSpanSemaphore& semaphore;
            ~Slot() { semaphore.Release(); }
        };
        Wait(std::move(cancel));
        const Slot slot{*this};
        function();
    }

private:
    using Time = std::chrono::steady_clock::time_point;

    const std::chrono::duration<double> resetSpan_;
    std::mutex mutex_;
    std::condition_variable_any changed_;
    /// When each free place was last released.
    std::deque<Time> free_;
};

}  // namespace game
