#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <variant>

#include "engine/core/clock.h"
#include "engine/core/enums.h"
#include "engine/core/math.h"
#include "engine/core/thing.h"

namespace engine {

/// The base of shared objects that are asked for by a base class: a `Value` that holds a `std::shared_ptr<Derived>` is
/// then also of kind Base.
class Polymorphic {
public:
    virtual ~Polymorphic() = default;
    Polymorphic() = default;
    Polymorphic(const Polymorphic&) = default;
    Polymorphic& operator=(const Polymorphic&) = default;
};

namespace detail {
struct SharedKind {
    std::type_index type;
    /// None for a type that isn't `Polymorphic`.
    Polymorphic* (*base)(void*);
};
template <class T>
const SharedKind& SharedKindOf() {
    static const SharedKind kind{typeid(T), [](void* object) -> Polymorphic* {
                                     if constexpr (std::is_base_of_v<Polymorphic, T>)
                                         return static_cast<T*>(object);
                                     else
                                         return nullptr;
                                 }};
    return kind;
}
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Type = T;
};
template <class T>
struct IsShared : std::false_type {};
template <class T>
struct IsShared<std::shared_ptr<T>> : std::true_type {
    using Type = T;
};
}  // namespace detail

/// Any value, its kind known at run time. Numbers, texts and the like are held by value; objects by shared reference
/// (`std::shared_ptr`) and never copied; things of the scene by `Ref`.
class Value {
public:
    /// An object with no content that equals only itself and its copies.
    struct Plain {
        uint64_t id = NextId();
        bool operator==(const Plain&) const = default;

    private:
        static uint64_t NextId();
    };
    struct Enum {
        const EnumInfo* info;
        int64_t number;
        bool operator==(const Enum&) const = default;
    };
    struct Shared {
        std::shared_ptr<void> object;
        const detail::SharedKind* kind;
        bool operator==(const Shared& o) const { return object == o.object; }
    };

    /// Null.
    Value() = default;
    Value(std::nullptr_t) {}
    // Compiled once: much is made of them for so many kinds.
    Value(const Value& o);
    Value(Value&& o) noexcept;
    Value& operator=(const Value& o);
    Value& operator=(Value&& o) noexcept;
    ~Value();
    Value(const char* text) : content_(std::string(text)) {}
    Value(std::string_view text) : content_(std::string(text)) {}
    template <class T>
        requires(!std::same_as<std::remove_cvref_t<T>, Value>)
    Value(T&& value) {
        using Bare = std::remove_cvref_t<T>;
        if constexpr (std::is_enum_v<Bare>) {
            content_ = Enum{&EnumInfoOf<Bare>(), int64_t(value)};
        } else if constexpr (detail::IsRef<Bare>::value) {
            if (value.IsSet()) content_ = Ref<Thing>(value);
        } else if constexpr (detail::IsShared<Bare>::value) {
            using Type = std::remove_const_t<typename detail::IsShared<Bare>::Type>;
            if (value) content_ = Shared{std::const_pointer_cast<Type>(value), &detail::SharedKindOf<Type>()};
        } else if constexpr (std::is_pointer_v<Bare>) {
            static_assert(std::is_base_of_v<Thing, std::remove_pointer_t<Bare>>, "objects are held by shared_ptr");
            if (value) content_ = Ref<Thing>(static_cast<Thing*>(value));
        } else {
            content_ = std::forward<T>(value);
        }
    }

    bool IsNull() const { return content_.index() == 0; }
    /// Its content as kind T, by the type it is held as: a number type, `std::string`, a vector, `Plain`, `Enum`, …
    template <class T>
    const T* If() const {
        return std::get_if<T>(&content_);
    }
    /// The shared object when it is of type T or, for `Polymorphic` types, derived from it; else none.
    template <class T>
    std::shared_ptr<T> Object() const {
        const Shared* shared = If<Shared>();
        if (!shared) return nullptr;
        if (shared->kind == &detail::SharedKindOf<T>() || shared->kind->type == typeid(T))
            return std::static_pointer_cast<T>(shared->object);
        if constexpr (std::is_base_of_v<Polymorphic, T>)
            if (Polymorphic* base = shared->kind->base(shared->object.get()))
                if (T* object = dynamic_cast<T*>(base)) return std::shared_ptr<T>(shared->object, object);
        return nullptr;
    }
    /// The living thing when it is a T; else none.
    template <class T>
    T* Scene() const {
        const Ref<Thing>* ref = If<Ref<Thing>>();
        return ref ? dynamic_cast<T*>(ref->Get()) : nullptr;
    }
    /// Is it of kind T, or derived from it? T as it is put in: `int`, `std::string`, an enumeration,
    /// `std::shared_ptr<Record>`, `Ref<View>`. Null is of no kind.
    template <class T>
    bool Is() const {
        if constexpr (std::is_enum_v<T>)
            return If<Enum>() && If<Enum>()->info == &EnumInfoOf<T>();
        else if constexpr (detail::IsShared<T>::value)
            return Object<typename detail::IsShared<T>::Type>() != nullptr;
        else if constexpr (detail::IsRef<T>::value)
            return Scene<typename detail::IsRef<T>::Type>() != nullptr;
        else
            return If<T>() != nullptr;
    }

    /// The same kind and content; for shared objects and things, the same one.
    bool operator==(const Value& o) const;

    using Content = std::variant<std::monostate, bool, char16_t, int32_t, int64_t, float, double, DateTime, Vec2, Vec3,
                                 Quat, Color, std::string, Enum, Plain, Shared, Ref<Thing>>;
    const Content& content() const { return content_; }

private:
    Content content_;
};

}  // namespace engine
