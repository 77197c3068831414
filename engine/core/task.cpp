/*
 * Parks coroutines at their waits and resumes them on the main thread. A `Suspended` enters a
 * registry under one mutex and gives up its handle once, whether to be resumed, cleaned up or
 * dropped. `Continue` queues waiters and resumes them in order. A delay is a task source in a
 * list, which `RunDelays` finishes once its time has come.
 */
#include "engine/core/task.h"

#include <algorithm>
#include <deque>
#include <unordered_set>

#include "engine/core/clock.h"

namespace engine {

namespace detail {

namespace {

struct Registry {
    std::mutex mutex;
    std::unordered_set<Suspended*> waiting;
};
Registry& TheRegistry() {
    static Registry registry;
    return registry;
}

/// Destroys the frame when it goes, whether the post that carries it runs or is dropped.
struct Frame {
    std::coroutine_handle<> handle;
    explicit Frame(std::coroutine_handle<> handle) : handle(handle) {}
    ~Frame() { handle.destroy(); }
    Frame(const Frame&) = delete;
};

}  // namespace

Suspended::Suspended(std::coroutine_handle<> handle) : handle_(handle) {
    const std::lock_guard lock(TheRegistry().mutex);
    TheRegistry().waiting.insert(this);
}

Suspended::~Suspended() {
    // The last owner may let go on another thread, so the frame travels to the main thread in a
    // closure; the shared pointer keeps that closure copyable.
    if (const auto handle = Take()) MainQueue::Post([frame = std::make_shared<Frame>(handle)] {});
}

// Erasing and clearing under one lock lets a single caller get the handle; later ones get null.
std::coroutine_handle<> Suspended::Take() {
    const std::lock_guard lock(TheRegistry().mutex);
    TheRegistry().waiting.erase(this);
    return std::exchange(handle_, nullptr);
}

void Suspended::Resume() {
    if (const auto handle = Take()) handle.resume();
}

void Suspended::DropAll() {
    for (;;) {
        std::coroutine_handle<> handle;
        {
            // The lock must end before `destroy`: a frame's locals may own other `Suspended`
            // objects, whose destructors lock this same mutex.
            const std::lock_guard lock(TheRegistry().mutex);
            if (TheRegistry().waiting.empty()) return;
            Suspended* suspended = *TheRegistry().waiting.begin();
            TheRegistry().waiting.erase(suspended);
            handle = std::exchange(suspended->handle_, nullptr);
        }
        if (handle) handle.destroy();
    }
}

void Continue(std::vector<std::shared_ptr<Suspended>> waiting) {
    if (!MainQueue::IsMainThread()) {
        MainQueue::Post([waiting = std::move(waiting)] { Continue(waiting); });
        return;
    }
    static std::deque<std::shared_ptr<Suspended>> ready;
    static bool running = false;
    ready.insert(ready.end(), waiting.begin(), waiting.end());
    waiting.clear();
    // A resumed coroutine can finish another task and come back here; its waiters then join the
    // outer loop's queue instead of deepening the stack.
    if (running) return;
    running = true;
    while (!ready.empty()) {
        const std::shared_ptr<Suspended> next = std::move(ready.front());
        ready.pop_front();
        next->Resume();
    }
    running = false;
}

}  // namespace detail

namespace {

struct Due {
    /// Seconds since the start: the clock on the wall may be set meanwhile.
    double at;
    TaskSource<> source;
};
std::vector<Due>& Delays() {
    static std::vector<Due> delays;
    return delays;
}

}  // namespace

Task<void> Delay(double milliseconds) {
    TaskSource<> source;
    const auto begin = [milliseconds, source] {
        Delays().push_back({Clock::Instance().SinceStart() + milliseconds / 1000, source});
    };
    if (MainQueue::IsMainThread())
        begin();
    else
        MainQueue::Post(begin);
    return source.Task();
}

void RunDelays() {
    if (Delays().empty()) return;
    const double now = Clock::Instance().SinceStart();
    std::vector<Due> due;
    // Due entries leave the list before any is finished, because a coroutine resumed by `Finish`
    // may call `Delay` and grow the list.
    std::erase_if(Delays(), [&](const Due& delay) {
        if (delay.at > now) return false;
        due.push_back(delay);
        return true;
    });
    std::stable_sort(due.begin(), due.end(), [](const Due& a, const Due& b) { return a.at < b.at; });
    for (const Due& delay : due) delay.source.Finish();
}

void DropDelays() { Delays().clear(); }

}  // namespace engine
