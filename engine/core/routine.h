#pragma once

#include <coroutine>
#include <functional>

#include "engine/core/task.h"

namespace engine {

class Component;

/// Waits of a routine.
struct NextFrame {};
struct EndOfFrame {};
/// Of game time. The routine goes on in a later frame, for 0 seconds too.
struct Seconds {
    double seconds = 0;
};
/// Until it gives true; asked once a frame.
struct Until {
    std::function<bool()> condition;
};
/// Moves the routine to a worker thread, where it may only do what works on any thread, and back.
struct ToWorker {};
struct ToMain {};

namespace detail {
class RoutineState;
struct RoutinePromise;
}  // namespace detail

/// Work that resumes once a frame, as a coroutine hosted by a component: `component.Run(Blink())`.
///
/// The part up to the first wait runs inside the call that starts it. It waits with `co_await` for one of the waits
/// above, a `Task`, or another routine, whose error then reaches the one that waits. It ends when its host's object is
/// deactivated or destroyed; the step then running finishes first. Its locals are always cleaned up.
class [[nodiscard]] Routine {
public:
    using promise_type = detail::RoutinePromise;

    explicit Routine(std::shared_ptr<detail::RoutineState> state) : state_(std::move(state)) {}

    /// For the callers that start or await it.
    const std::shared_ptr<detail::RoutineState>& State() const { return state_; }

private:
    std::shared_ptr<detail::RoutineState> state_;
};

/// A routine that was started. Dropping the handle changes nothing.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<detail::RoutineState> state) : state_(std::move(state)) {}

    /// Ends it; called from inside, its running step finishes first. Ending it again changes nothing.
    void Stop() const;
    /// True once it has ended in any way, and for an empty handle.
    bool IsDone() const;

private:
    std::shared_ptr<detail::RoutineState> state_;
};

namespace detail {

class RoutineState : public std::enable_shared_from_this<RoutineState> {
public:
    ~RoutineState();

    void Start(Component* host);
    void Stop();
    bool IsDone() const { return !frame_; }

    enum class Phase { Frame, EndOfFrame };
    /// Goes on if its wait is over in this phase.
    void Poll(Phase phase);

    void WaitFrames(Phase phase);
    void WaitUntil(std::function<bool()> condition);
    void WaitFor(std::shared_ptr<RoutineState> child);
    /// Before the start, too: the routine then begins there.
    void MoveToWorker();
    void MoveToMain();

    Component* host() const { return host_; }

    std::exception_ptr error;
    bool stopped = false;

private:
    friend struct RoutinePromise;
    void Resume();
    void End();

    std::coroutine_handle<> frame_;
    Component* host_ = nullptr;
    bool started_ = false;
    bool running_ = false;
    bool onWorker_ = false;
    Phase phase_ = Phase::Frame;
    uint64_t since_ = 0;
    std::function<bool()> condition_;
    std::shared_ptr<RoutineState> child_;
    std::weak_ptr<RoutineState> parent_;
};

struct RoutineAwait {
    RoutineState* state;
    bool ready = false;
    bool await_ready() const { return ready; }
    void await_suspend(std::coroutine_handle<>) const {}
    void await_resume() const {}
};

struct RoutinePromise : CoroutineOwner {
    using CoroutineOwner::CoroutineOwner;
    std::shared_ptr<RoutineState> Made() {
        auto made = std::make_shared<RoutineState>();
        made->frame_ = std::coroutine_handle<RoutinePromise>::from_promise(*this);
        state = made.get();
        return made;
    }
    RoutineState* state = nullptr;

    Routine get_return_object() { return Routine(Made()); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { state->error = std::current_exception(); }
    void return_void() {}

    RoutineAwait await_transform(NextFrame) {
        state->WaitFrames(RoutineState::Phase::Frame);
        return {state};
    }
    RoutineAwait await_transform(EndOfFrame) {
        state->WaitFrames(RoutineState::Phase::EndOfFrame);
        return {state};
    }
    RoutineAwait await_transform(Seconds wait);
    RoutineAwait await_transform(Until wait) {
        state->WaitUntil(std::move(wait.condition));
        return {state};
    }
    RoutineAwait await_transform(ToWorker) {
        if (state->onWorker_) return {state, true};
        state->MoveToWorker();
        return {state};
    }
    RoutineAwait await_transform(ToMain) {
        state->MoveToMain();
        return {state};
    }
    auto await_transform(Routine routine) {
        struct Await {
            RoutineState* state;
            std::shared_ptr<RoutineState> child;
            bool await_ready() const { return child->IsDone(); }
            void await_suspend(std::coroutine_handle<>) const { state->WaitFor(child); }
            void await_resume() const {
                if (child->error) std::rethrow_exception(std::exchange(child->error, nullptr));
            }
        };
        routine.State()->parent_ = state->weak_from_this();
        routine.State()->Start(state->host());
        return Await{state, routine.State()};
    }
    template <class T>
    auto await_transform(Task<T> task) {
        struct Await {
            RoutineState* state;
            Task<T> task;
            bool await_ready() const { return task.IsDone(); }
            void await_suspend(std::coroutine_handle<>) const {
                state->WaitUntil([task = task] { return task.IsDone(); });
            }
            T await_resume() const { return task.Get(); }
        };
        return Await{state, std::move(task)};
    }
};

}  // namespace detail

/// For the frame loop and the application's end.
class Routines {
public:
    static void Poll(detail::RoutineState::Phase phase);
    static void StopAll();
    static void StopAllOf(const Component& host);
    static bool AtEndOfFrame() { return atEndOfFrame_; }

private:
    friend class detail::RoutineState;
    static inline bool atEndOfFrame_ = false;
    static inline std::vector<std::shared_ptr<detail::RoutineState>> running_;
};

}  // namespace engine
