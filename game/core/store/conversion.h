#pragma once

#include <optional>

#include "engine/core/value.h"
#include "game/core/store/collections.h"

namespace engine {
class Object;
}

namespace game {

/// Kinds that are held by value. Every other kind is an object: held by `shared_ptr`, or by `Ref` when it lives in a
/// scene.
template <class T>
concept BasicKind = std::is_enum_v<T> || std::same_as<T, bool> || std::same_as<T, char16_t> ||
    std::same_as<T, int32_t> || std::same_as<T, int64_t> || std::same_as<T, float> || std::same_as<T, double> ||
    std::same_as<T, engine::DateTime> || std::same_as<T, engine::Vec2> || std::same_as<T, engine::Vec3> ||
    std::same_as<T, engine::Quat> || std::same_as<T, engine::Color> || std::same_as<T, std::string>;

/// "True" or "False" in any case, white space around allowed; none for any other text.
std::optional<bool> ParseBool(std::string_view text);

namespace detail {
/// `List<int>` and `std::shared_ptr<List<int>>` name the same kind.
template <class T>
struct KindOf {
    using Type = T;
};
template <class T>
struct KindOf<std::shared_ptr<T>> {
    using Type = T;
};
template <class T>
inline constexpr bool kIsShared = !BasicKind<T> && !std::same_as<T, engine::Value> && !engine::detail::IsRef<T>::value;

// Each gives the kind's default for what doesn't convert.
void ConvertTo(const engine::Value& value, bool& to);
void ConvertTo(const engine::Value& value, char16_t& to);
void ConvertTo(const engine::Value& value, int32_t& to);
void ConvertTo(const engine::Value& value, int64_t& to);
void ConvertTo(const engine::Value& value, float& to);
void ConvertTo(const engine::Value& value, double& to);
void ConvertTo(const engine::Value& value, engine::DateTime& to);
void ConvertTo(const engine::Value& value, std::string& to);
/// The number of the member that the value's text names.
int64_t ConvertToEnum(const engine::Value& value, const engine::EnumInfo& info);

[[noreturn]] void HasNoDefault(const std::type_info& kind);
engine::Ref<engine::Object> NewSceneObject();
}  // namespace detail

/// How a value of kind T is handed out: `int` as it is, `List<std::string>` as `std::shared_ptr<List<std::string>>`.
template <class T>
using Held = std::conditional_t<detail::kIsShared<T>, std::shared_ptr<typename detail::KindOf<T>::Type>, T>;

/// What a missing value of kind T reads as, made afresh: false, zero, an empty text, a new empty list, a new record.
/// Throws `std::invalid_argument` for a kind that can't be made without arguments.
template <class T>
Held<T> GetDefault() {
    if constexpr (std::same_as<T, engine::Value>) {
        return engine::Value::Plain();
    } else if constexpr (std::same_as<T, engine::Ref<engine::Object>>) {
        return detail::NewSceneObject();
    } else if constexpr (!detail::kIsShared<T>) {
        return T{};
    } else {
        using Object = typename detail::KindOf<T>::Type;
        if constexpr (std::is_default_constructible_v<Object> && !std::is_abstract_v<Object>)
            return std::make_shared<Object>();
        else
            detail::HasNoDefault(typeid(Object));
    }
}

/// The value as kind T: the very object when it is one, else converted between numbers, texts, dates and enumerations.
/// What is missing or doesn't convert gives the default.
template <class T>
Held<T> Convert(const engine::Value& value) {
    if constexpr (std::same_as<T, engine::Value>) {
        return value.IsNull() ? GetDefault<T>() : value;
    } else if constexpr (std::is_enum_v<T>) {
        const auto* held = value.If<engine::Value::Enum>();
        if (held && held->info == &engine::EnumInfoOf<T>()) return T(held->number);
        const int64_t number = detail::ConvertToEnum(value, engine::EnumInfoOf<T>());
        return int64_t(T(number)) == number ? T(number) : T{};
    } else if constexpr (engine::detail::IsRef<T>::value) {
        const auto* held = value.If<engine::Ref<engine::Thing>>();
        if (!held) return GetDefault<T>();
        // What was destroyed is still its object, and reads as none.
        if (!*held) return nullptr;
        auto* thing = value.Scene<typename engine::detail::IsRef<T>::Type>();
        return thing ? T(thing) : GetDefault<T>();
    } else if constexpr (BasicKind<T>) {
        if (const T* same = value.If<T>()) return *same;
        T converted{};
        if constexpr (requires { detail::ConvertTo(value, converted); }) detail::ConvertTo(value, converted);
        return converted;
    } else {
        auto object = value.Object<typename detail::KindOf<T>::Type>();
        return object ? object : GetDefault<T>();
    }
}

}  // namespace game
