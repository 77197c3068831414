#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/core/held_size.h"

namespace engine {

/// The registry of all single instances of the running application. They are made at first use and kept until it ends,
/// newest gone first, so that a test starts from an empty application and leaves nothing behind.
///
///     static LoadingService& Instance() { return engine::Single<LoadingService>(); }
///
/// An instance is constructed, published, and then runs its `Begin()`, if it has one: there it may ask for others that
/// ask for it in turn. A private constructor needs `friend class engine::Instances`.
class Instances {
public:
    template <class T>
    static T& Get() {
        if (!slot<T>) Make<T>();
        return *slot<T>;
    }
    template <class T>
    static bool Exists() {
        return slot<T> != nullptr;
    }
    /// Destroys all, newest first. What one asks for while it goes is made afresh and destroyed too.
    static void Clear();

    struct Entry {
        const std::type_info* type;
        void* instance;
        void (*destroy)(void*);
    };
    /// The oldest first, without those that are being constructed or destroyed.
    static const std::vector<Entry>& All() { return entries_; }

private:
    /// Known to its own source alone.
    template <class T>
    static consteval bool IsHidden() {
        return std::string_view(__PRETTY_FUNCTION__).contains("(anonymous namespace)");
    }
    template <class T>
    static void Make() {
        T* instance = new T();
        slot<T> = instance;
        entries_.push_back({&typeid(T), instance, [](void* p) {
                                delete static_cast<T*>(p);
                                slot<T> = nullptr;
                            }});
        // Nobody else can.
        if constexpr (IsHidden<T>()) HeldSize::Learn<T>();
        if constexpr (requires { instance->Begin(); }) instance->Begin();
    }

    template <class T>
    static inline T* slot = nullptr;
    static inline std::vector<Entry> entries_;
};

template <class T>
T& Single() {
    return Instances::Get<T>();
}

}  // namespace engine
