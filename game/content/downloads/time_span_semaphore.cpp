/*
 * Keeps the free places as a queue of release times, the oldest in front. A waiter takes one out,
 * then sleeps until its span is over.
 */
#include "game/content/downloads/time_span_semaphore.h"

#include <system_error>

namespace game {

TimeSpanSemaphore::TimeSpanSemaphore(int maximum, double resetSeconds)
    : resetSpan_(resetSeconds), free_(size_t(maximum), Time::min()) {}

void TimeSpanSemaphore::Wait(std::stop_token cancel) {
    std::unique_lock lock(mutex_);
    const bool isFree = changed_.wait(lock, cancel, [this] { return !free_.empty(); });
    if (isFree) {
        const Time released = free_.front();
        free_.pop_front();
        const Time due = released == Time::min() ? released : released + std::chrono::ceil<Time::duration>(resetSpan_);
        changed_.wait_until(lock, cancel, due, [] { return false; });
    }
    if (!cancel.stop_requested()) return;
    // Release locks the same mutex.
    lock.unlock();
    if (isFree) Release();
    throw std::system_error(std::make_error_code(std::errc::operation_canceled));
}

void TimeSpanSemaphore::Release() {
    {
        const std::lock_guard lock(mutex_);
        free_.push_back(std::chrono::steady_clock::now());
    }
    // Both waits share this condition. Waking a single thread could hit one that is waiting out
    // its span.
    changed_.notify_all();
}

}  // namespace game
