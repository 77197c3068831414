#pragma once

#include <ranges>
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

private:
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
        return value && seen_.insert(value.get()).second ? Of(*value) : kReference;
    } else if constexpr (detail::IsOptional<T>::value) {
        return value ? Of(*value) : kReference;
    } else if constexpr (HasFields<T>) {
        int64_t size = kReference;
        ForEachField<T>([&](const auto& field) {
            if constexpr (requires { field.In(value); }) size += Of(field.In(value));
        });
        return size;
    } else if constexpr (std::ranges::input_range<const T>) {
        int64_t size = kReference;
        for (const auto& element : value) size += Of(element);
        return size;
    } else if constexpr (requires { value.first, value.second; }) {
        return Of(value.first) + Of(value.second);
    } else {
        // An enumeration, a handle that holds nothing alive, or what doesn't tell its fields.
        return kReference;
    }
}

}  // namespace engine
