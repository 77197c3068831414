#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/core/thing.h"

namespace engine {

template <class T>
class Task;

namespace detail {

/// A coroutine that stands at a wait. It is resumed at most once; when nothing is left that could resume it, its frame
/// is cleaned up on the main thread.
class Suspended {
public:
    explicit Suspended(std::coroutine_handle<> handle);
    ~Suspended();
    Suspended(const Suspended&) = delete;

    void Resume();
    /// For the application's end: cleans up every coroutine that still waits.
    static void DropAll();

private:
    std::coroutine_handle<> Take();
    std::coroutine_handle<> handle_;
};

/// Resumes on the main thread, first in first out. Called on the main thread it happens before the outermost call of it
/// returns, else in the frame's step for posted work.
void Continue(std::vector<std::shared_ptr<Suspended>> waiting);

class TaskStateBase {
public:
    bool IsDone() const {
        const std::lock_guard lock(mutex_);
        return done_;
    }
    void Fail(std::exception_ptr error) {
        Complete([&] { error_ = std::move(error); });
    }
    /// False when it is done already: the coroutine must then go on by itself.
    bool Wait(std::coroutine_handle<> handle) {
        const std::lock_guard lock(mutex_);
        if (done_) return false;
        waiting_.push_back(std::make_shared<Suspended>(handle));
        return true;
    }
    bool HasFailed() const {
        const std::lock_guard lock(mutex_);
        return done_ && error_;
    }
    /// The coroutine went before it was done: what waits for it can never go on.
    void Abandon() {
        std::vector<std::shared_ptr<Suspended>> waiting;
        const std::lock_guard lock(mutex_);
        waiting.swap(waiting_);
    }

protected:
    ~TaskStateBase() {
        if (error_ && !seen_) Log::Exception(error_, "a task whose result nobody took");
    }
    template <class Set>
    void Complete(Set&& set) {
        std::vector<std::shared_ptr<Suspended>> waiting;
        {
            const std::lock_guard lock(mutex_);
            if (done_) return;
            set();
            done_ = true;
            waiting.swap(waiting_);
        }
        if (!waiting.empty()) Continue(std::move(waiting));
    }
    void Check() {
        const std::lock_guard lock(mutex_);
        if (!done_)
            throw std::logic_error("the task is not finished, and could never finish while it is waited for here");
        seen_ = true;
        if (error_) std::rethrow_exception(error_);
    }

private:
    mutable std::mutex mutex_;
    bool done_ = false;
    bool seen_ = false;
    std::exception_ptr error_;
    std::vector<std::shared_ptr<Suspended>> waiting_;
};

template <class T>
class TaskState : public TaskStateBase {
public:
    void Finish(T value) {
        Complete([&] { value_.emplace(std::move(value)); });
    }
    const T& Get() {
        Check();
        return *value_;
    }

private:
    std::optional<T> value_;
};

template <>
class TaskState<void> : public TaskStateBase {
public:
    void Finish() {
        Complete([] {});
    }
    void Get() { Check(); }
};

/// Holds the component whose member coroutine this is: its memory outlives the coroutine.
struct CoroutineOwner {
    CoroutineOwner() = default;
    template <class First, class... Rest>
    explicit CoroutineOwner(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Thing, std::remove_cvref_t<First>>)
            owner = Hold<Thing>(const_cast<std::remove_cvref_t<First>*>(&first));
    }
    Hold<Thing> owner;
};

template <class T>
struct TaskPromiseBase : CoroutineOwner {
    using CoroutineOwner::CoroutineOwner;
    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
    ~TaskPromiseBase() { state->Abandon(); }

    Task<T> get_return_object() { return Task<T>(state); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception() { state->Fail(std::current_exception()); }
};

template <class T>
struct TaskPromise : TaskPromiseBase<T> {
    using TaskPromiseBase<T>::TaskPromiseBase;
    template <class U>
    void return_value(U&& value) {
        this->state->Finish(T(std::forward<U>(value)));
    }
};
template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
    using TaskPromiseBase<void>::TaskPromiseBase;
    void return_void() { state->Finish(); }
};

}  // namespace detail

/// Work that finishes later. As a coroutine it starts at once on the caller's stack and runs to its first wait that is
/// not ready, so a chain without a real wait is done when the call returns. It goes on on the main thread. A dropped
/// task runs on; an error stays in it, and is logged if nobody looks.
///
/// Coroutines take parameters by value and are no lambdas with captures: both are gone after the first wait. A member
/// coroutine of a component keeps the component's memory.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = detail::TaskPromise<T>;

    /// Never finishes.
    Task() : state_(std::make_shared<detail::TaskState<T>>()) {}
    explicit Task(std::shared_ptr<detail::TaskState<T>> state) : state_(std::move(state)) {}

    bool IsDone() const { return state_->IsDone(); }
    bool HasFailed() const { return state_->HasFailed(); }
    /// The result of a finished task, or its error thrown. An unfinished one throws `std::logic_error`.
    decltype(auto) Get() const { return state_->Get(); }
    /// Says that nobody waits for this one.
    void Drop() const {}

    bool await_ready() const { return state_->IsDone(); }
    bool await_suspend(std::coroutine_handle<> handle) const {
        // Once the state has it, another thread may finish and this task object be gone.
        return state_->Wait(handle);
    }
    auto await_resume() const -> T { return state_->Get(); }

private:
    std::shared_ptr<detail::TaskState<T>> state_;
};

/// The other end of a task that no coroutine carries out: a request, a worker, a callback. The first result counts.
template <class T = void>
class TaskSource {
public:
    engine::Task<T> Task() const { return engine::Task<T>(state_); }
    /// From any thread.
    template <class... Value>
    void Finish(Value&&... value) const {
        state_->Finish(std::forward<Value>(value)...);
    }
    void Fail(std::exception_ptr error) const { state_->Fail(std::move(error)); }
    bool IsDone() const { return state_->IsDone(); }

private:
    std::shared_ptr<detail::TaskState<T>> state_ = std::make_shared<detail::TaskState<T>>();
};

/// Finishes so many milliseconds later, in a frame's step for posted work.
Task<void> Delay(double milliseconds);
/// For the frame loop: finishes the delays that are over. Dropping them is for the application's end.
void RunDelays();
void DropDelays();

/// Runs on a worker; the task finishes with what it returns or throws.
template <class Function>
auto RunOnWorker(Function function) -> Task<std::invoke_result_t<Function>> {
    using Result = std::invoke_result_t<Function>;
    TaskSource<Result> source;
    auto work = std::make_shared<Function>(std::move(function));
    Workers::Run([source, work] {
        try {
            if constexpr (std::is_void_v<Result>) {
                (*work)();
                source.Finish();
            } else {
                source.Finish((*work)());
            }
        } catch (...) {
            source.Fail(std::current_exception());
        }
    });
    return source.Task();
}

}  // namespace engine
