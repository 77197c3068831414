#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/core/thing.h"

namespace engine {

namespace detail {
/// The one way to write an argument type in a callback's signature: small values as values, the rest by reference.
template <class T>
struct CallbackArgument {
    using Bare = std::remove_cvref_t<T>;
    using type = std::conditional_t<std::is_lvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>>, T,
                                    std::conditional_t<std::is_scalar_v<Bare>, Bare, const Bare&>>;
};
template <class T>
using CallbackArgumentT = typename CallbackArgument<T>::type;
}  // namespace detail

template <class Signature>
class Callback;

/// An optional owner and an operation named at compile time: `Bind<&View::OnClick>(this)`. Two are equal when owner and
/// operation are the same, so one made afresh finds the one that was added before.
///
/// An owner that is a component or object is held weakly and is not called once it is dead. An owner given as a
/// `shared_ptr` is shared. Any other owner must outlive the callback, as a single instance does.
template <class R, class... Args>
class Callback<R(Args...)> {
public:
    using Thunk = R (*)(void*, Args...);

    Callback() = default;
    Callback(std::nullptr_t) {}
    Callback(Thunk thunk, void* owner, Ref<Thing> thing, std::shared_ptr<void> shared)
        : thunk_(thunk), owner_(owner), thing_(std::move(thing)), shared_(std::move(shared)) {}

    /// For a function object with state. It equals its own copies only.
    template <class Function>
    static Callback Of(Function function) {
        auto held = std::make_shared<Function>(std::move(function));
        void* owner = held.get();
        return {[](void* f, Args... args) -> R { return (*static_cast<Function*>(f))(std::forward<Args>(args)...); },
                owner,
                {},
                std::move(held)};
    }

    explicit operator bool() const { return thunk_ != nullptr; }
    /// False when the owner is a thing that was destroyed.
    bool IsOwnerAlive() const { return !thing_.IsSet() || thing_.Id()->IsAlive(); }

    /// Does nothing when it is empty or its owner is dead.
    R operator()(Args... args) const {
        if (!thunk_ || !IsOwnerAlive()) return R();
        return thunk_(owner_, std::forward<Args>(args)...);
    }

    bool operator==(const Callback& o) const { return thunk_ == o.thunk_ && owner_ == o.owner_ && thing_ == o.thing_; }

private:
    Thunk thunk_ = nullptr;
    void* owner_ = nullptr;
    Ref<Thing> thing_;
    std::shared_ptr<void> shared_;
};

namespace detail {
template <auto Operation, class Function>
struct Binder;

template <auto Operation, class R, class Owner, class... Args>
struct MemberBinder {
    using Type = Callback<R(CallbackArgumentT<Args>...)>;
    static R Call(void* owner, CallbackArgumentT<Args>... args) {
        return (static_cast<Owner*>(owner)->*Operation)(args...);
    }

    template <class Given>
    static Type Make(Given* owner) {
        Owner* target = owner;
        void* address = const_cast<std::remove_const_t<Owner>*>(target);
        if constexpr (std::is_base_of_v<Thing, Given>)
            return {&Call, address, Ref<Thing>(static_cast<Thing*>(const_cast<std::remove_const_t<Given>*>(owner))),
                    nullptr};
        else
            return {&Call, address, {}, nullptr};
    }
    template <class Given>
    static Type Make(std::shared_ptr<Given> owner) {
        Owner* target = owner.get();
        return {&Call,
                const_cast<std::remove_const_t<Owner>*>(target),
                {},
                std::const_pointer_cast<std::remove_const_t<Given>>(std::move(owner))};
    }
};

template <auto Operation, class R, class Owner, class... Args>
struct Binder<Operation, R (Owner::*)(Args...)> : MemberBinder<Operation, R, Owner, Args...> {};
template <auto Operation, class R, class Owner, class... Args>
struct Binder<Operation, R (Owner::*)(Args...) const> : MemberBinder<Operation, R, const Owner, Args...> {};
template <auto Operation, class R, class... Args>
struct Binder<Operation, R (*)(Args...)> {
    using Type = Callback<R(CallbackArgumentT<Args>...)>;
    static R Call(void*, CallbackArgumentT<Args>... args) { return Operation(args...); }
    static Type Make() { return {&Call, nullptr, {}, nullptr}; }
};
}  // namespace detail

/// `Bind<&Model::OnChange>(this)`, `Bind<&Model::OnChange>(sharedPointer)`, `Bind<&FreeFunction>()`. Class types are
/// taken as `const T&` in the callback's signature, numbers, pointers and enumerations as they are.
template <auto Operation, class... Owner>
auto Bind(Owner... owner) {
    return detail::Binder<Operation, decltype(Operation)>::Make(std::move(owner)...);
}

/// Callbacks in the order in which they were added. It is replaced on change, never edited, and may be changed
/// from any thread: a run calls what was there when it began. An exception ends the run and reaches whoever
/// started it. Callbacks of dead owners are skipped.
template <class Signature>
class CallbackList;

template <class... Args>
class CallbackList<void(Args...)> {
public:
    using Entry = Callback<void(Args...)>;

    void Add(Entry callback) {
        Change([&](std::vector<Entry>& entries) { entries.push_back(callback); });
    }
    /// Takes away the last equal one; false without one.
    bool Remove(const Entry& callback) {
        bool removed = false;
        Change([&](std::vector<Entry>& entries) {
            removed = false;
            for (size_t i = entries.size(); i-- > 0 && !removed;) {
                if (!(entries[i] == callback)) continue;
                entries.erase(entries.begin() + ptrdiff_t(i));
                removed = true;
            }
        });
        return removed;
    }
    bool Has(const Entry& callback) const {
        const auto entries = Now();
        return entries && std::find(entries->begin(), entries->end(), callback) != entries->end();
    }
    void Clear() { Swap(nullptr); }
    bool IsEmpty() const { return !Now(); }
    /// For `HeldSize`.
    int64_t SizeIn(auto& held) const { return held.Of(Now()); }

    void operator()(Args... args) const {
        const auto entries = Now();
        if (!entries) return;
        for (const Entry& entry : *entries) entry(args...);
    }

    CallbackList() = default;
    CallbackList(const CallbackList& o) : entries_(o.Now()) {}
    CallbackList& operator=(const CallbackList& o) {
        Swap(o.Now());
        return *this;
    }

private:
    using Entries = std::shared_ptr<const std::vector<Entry>>;

    Entries Now() const {
        const Lock lock(*this);
        return entries_;
    }
    void Swap(Entries entries) {
        const Lock lock(*this);
        entries_.swap(entries);
    }
    template <class Edit>
    void Change(const Edit& edit) {
        for (;;) {
            const Entries before = Now();
            auto after =
                before ? std::make_shared<std::vector<Entry>>(*before) : std::make_shared<std::vector<Entry>>();
            edit(*after);
            const Lock lock(*this);
            if (entries_ != before) continue;
            // What is replaced is let go by `before`, outside the lock.
            entries_ = after->empty() ? nullptr : Entries(std::move(after));
            return;
        }
    }

    struct Lock {
        explicit Lock(const CallbackList& list) : busy(list.busy_) {
            while (busy.test_and_set(std::memory_order_acquire)) {
            }
        }
        ~Lock() { busy.clear(std::memory_order_release); }
        std::atomic_flag& busy;
    };

    mutable std::atomic_flag busy_;
    Entries entries_;
};

}  // namespace engine
