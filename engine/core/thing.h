#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

class Thing;

/// What remains of a thing while anybody refers to it: who it was, and whether it lives.
class Identity {
public:
    explicit Identity(Thing& thing) : thing_(&thing) {}

    bool IsAlive() const { return alive_.load(std::memory_order_relaxed); }
    Thing* Get() const { return IsAlive() ? thing_ : nullptr; }

    void Take() { uses_.fetch_add(1, std::memory_order_relaxed); }
    void Drop() {
        if (uses_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }

private:
    friend class Thing;
    std::atomic<uint32_t> uses_{1};
    std::atomic<bool> alive_{true};
    Thing* thing_;
};

/// The base of what lives in a scene: objects and their components.
class Thing {
public:
    virtual ~Thing();
    Thing(const Thing&) = delete;
    Thing& operator=(const Thing&) = delete;

    /// False from the moment it is destroyed, though its memory stays as long as something holds it.
    bool IsAlive() const { return identity_->IsAlive(); }
    /// True once `Destroy` was called for it or for something above it.
    virtual bool IsDoomed() const = 0;
    Identity& GetIdentity() const { return *identity_; }

protected:
    Thing() : identity_(new Identity(*this)) {}
    /// Marks it dead. Its memory goes at the end of a frame once nothing holds it.
    void Retire();

private:
    template <class T>
    friend class Hold;
    friend void FreeRetired();
    friend struct Twins;

    Identity* identity_;
    std::atomic<uint32_t> holds_{0};
    mutable Thing* twin_ = nullptr;
};

/// Frees the memory of retired things that nothing holds any more. Call it while no code of theirs runs.
void FreeRetired();

/// Keeps a thing's memory, not its life: for a call, a routine or a task of the thing that is under way.
template <class T>
class Hold {
public:
    Hold() = default;
    explicit Hold(T* thing) : thing_(thing) {
        if (thing_) Count().fetch_add(1, std::memory_order_relaxed);
    }
    Hold(const Hold& o) : Hold(o.thing_) {}
    Hold(Hold&& o) noexcept : thing_(std::exchange(o.thing_, nullptr)) {}
    Hold& operator=(Hold o) noexcept {
        std::swap(thing_, o.thing_);
        return *this;
    }
    ~Hold() {
        if (thing_) Count().fetch_sub(1, std::memory_order_acq_rel);
    }

    T* Get() const { return thing_; }
    T* operator->() const { return thing_; }
    T& operator*() const { return *thing_; }
    explicit operator bool() const { return thing_ != nullptr; }

private:
    std::atomic<uint32_t>& Count() const { return static_cast<Thing*>(thing_)->holds_; }
    T* thing_ = nullptr;
};

/// A weak handle to an object or component. Once the thing is gone it gives none, yet keeps its identity: equality and
/// hash stay, and no later thing gets them. T may be an interface that components implement.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : pointer_(thing) {
        if (!thing) return;
        if constexpr (std::is_base_of_v<Thing, T>)
            identity_ = &thing->GetIdentity();
        else
            identity_ = &dynamic_cast<Thing&>(*thing).GetIdentity();
        identity_->Take();
    }
    Ref(T& thing) : Ref(&thing) {}
    Ref(const Ref& o) : identity_(o.identity_), pointer_(o.pointer_) {
        if (identity_) identity_->Take();
    }
    template <class U>
        requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
    Ref(const Ref<U>& o) : identity_(o.identity_), pointer_(o.pointer_) {
        if (identity_) identity_->Take();
    }
    Ref(Ref&& o) noexcept
        : identity_(std::exchange(o.identity_, nullptr)), pointer_(std::exchange(o.pointer_, nullptr)) {}
    Ref& operator=(Ref o) noexcept {
        std::swap(identity_, o.identity_);
        std::swap(pointer_, o.pointer_);
        return *this;
    }
    ~Ref() {
        if (identity_) identity_->Drop();
    }

    /// The thing, or none when it was never set or no longer lives.
    T* Get() const { return identity_ && identity_->IsAlive() ? pointer_ : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    /// True for a handle that was given a thing, alive or not.
    bool IsSet() const { return identity_ != nullptr; }
    const Identity* Id() const { return identity_; }

    template <class U>
    bool operator==(const Ref<U>& o) const {
        return identity_ == o.identity_;
    }
    /// Compares with a thing that lives, or with none: true for a dead handle compared with none.
    bool operator==(const T* thing) const { return Get() == thing; }
    bool operator==(std::nullptr_t) const { return Get() == nullptr; }

private:
    template <class U>
    friend class Ref;
    Identity* identity_ = nullptr;
    T* pointer_ = nullptr;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const { return std::hash<const void*>()(ref.Id()); }
};
