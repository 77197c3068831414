#pragma once

#include <filesystem>
#include <ranges>
#include <tuple>
#include <unordered_set>

#include "engine/core/fields.h"

namespace engine {

/// Estimates the bytes that values hold, with all that can be reached through their fields.
///
/// The estimate goes by what is reached, not by what was allocated. An object that several share counts in full where it
/// is met first, and as a reference from then on.
class HeldSize {
public:
    static constexpr int64_t kReference = sizeof(void*);

    template <class T>
    int64_t Of(const T& value);
    /// With all members of an object and of its bases, also those that nobody else may see. Who knows better what it
    /// holds has an `int64_t SizeIn(HeldSize&) const`.
    template <class T>
    int64_t OfMembers(const T& object);

private:
    /// Known well enough here to be looked into.
    template <class T>
    static constexpr bool kIsKnown = std::is_object_v<T> && requires { sizeof(T); };

    /// By its UTF-16 units.
    static int64_t OfText(std::string_view text) {
        int64_t units = 0;
        for (const char byte : text) units += ((byte & 0xC0) != 0x80) + (uint8_t(byte) >= 0xF0);
        return kReference + 2 * units + 4;
    }

    std::unordered_set<const void*> seen_;
};

template <class T>
int64_t HeldSize::Of(const T& value) {
    if constexpr (std::is_same_v<T, char>) {
        return kReference;
    } else if constexpr (std::is_arithmetic_v<T>) {
        return sizeof(T);
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) {
        return OfText(value);
    } else if constexpr (detail::IsShared<T>::value) {
        if constexpr (kIsKnown<typename T::element_type>)
            return value && seen_.insert(value.get()).second ? Of(*value) : kReference;
        else
            return kReference;
    } else if constexpr (detail::IsOptional<T>::value) {
        return value ? Of(*value) : kReference;
    } else if constexpr (HasFields<T>) {
        int64_t size = kReference;
        ForEachField<T>([&](const auto& field) {
            if constexpr (requires { field.In(value); }) size += Of(field.In(value));
        });
        return size;
    } else if constexpr (std::is_same_v<T, std::filesystem::path>) {
        // Made of paths, each of which is made of itself.
        return OfText(value.native());
    } else if constexpr (std::ranges::input_range<const T>) {
        int64_t size = kReference;
        if constexpr (kIsKnown<std::ranges::range_value_t<const T>>)
            for (const auto& element : value) size += Of(element);
        return size;
    } else if constexpr (requires { value.first, value.second; }) {
        return Of(value.first) + Of(value.second);
    } else if constexpr (std::is_class_v<T> && std::is_aggregate_v<T>) {
        return OfMembers(value);
    } else {
        // An enumeration, a handle that holds nothing alive, or what keeps its members to itself.
        return kReference;
    }
}

template <class T>
int64_t HeldSize::OfMembers(const T& object) {
    if constexpr (requires { object.SizeIn(*this); }) {
        return object.SizeIn(*this);
    } else {
        int64_t size = kReference;
        // The compiler calls this for each member: with a format for printing it, and behind some names its value or,
        // where it doesn't know how to print that, its address.
        const auto add = [&](std::string_view format, const auto&... printed) {
            if constexpr (sizeof...(printed) > 3) {
                const auto& member = std::get<sizeof...(printed) - 1>(std::tie(printed...));
                using Printed = std::remove_cvref_t<decltype(member)>;
                if constexpr (!std::is_pointer_v<Printed>) {
                    size += Of(member);
                } else if constexpr (kIsKnown<std::remove_pointer_t<Printed>>) {
                    size += format.contains("*%p") ? Of(*member) : kReference;
                } else {
                    size += kReference;
                }
            }
        };
        __builtin_dump_struct(&object, add);
        return size;
    }
}

}  // namespace engine
