#pragma once

#include <map>
#include <optional>
#include <ranges>
#include <unordered_set>

#include "engine/core/fields.h"
#include "engine/text/text.h"

namespace game {

/// Estimates where memory stays: what the program's types keep for the whole run, and what each kind of component holds
/// in its fields.
///
/// The estimate goes by what is reached, not by what was allocated. An object that several share counts in full where it
/// is met first, and as a reference from then on.
class LeakFinder {
public:
    /// Bytes of a reference.
    static constexpr int64_t PTR = sizeof(void*);
    /// By the type's name.
    using Sizes = std::map<std::string, int64_t>;

    /// Searches all that lives and logs the twenty largest of both kinds. The frame takes as long as that takes.
    static void FindLeaks();
    /// The largest first, a line each.
    static std::string GetTop(const Sizes& sizes, int count);

    /// Of a field's value, with all that can be reached through it.
    template <class T>
    int64_t ReportFieldRecursively(const T& value);

private:
    Sizes FindStaticFieldSizes();
    Sizes FindComponentFieldSizes();
    template <class T>
    int64_t ReportObjectInstanceRecursively(const T& object);

    std::unordered_set<const void*> seen_;
};

template <class T>
int64_t LeakFinder::ReportFieldRecursively(const T& value) {
    if constexpr (std::is_same_v<T, char>) {
        return PTR;
    } else if constexpr (std::is_arithmetic_v<T>) {
        return sizeof(T);
    } else if constexpr (std::is_same_v<T, std::string>) {
        return PTR + 2 * int64_t(engine::text::Utf16Length(value)) + 4;
    } else if constexpr (engine::detail::IsShared<T>::value) {
        return value && seen_.insert(value.get()).second ? ReportFieldRecursively(*value) : PTR;
    } else if constexpr (engine::detail::IsOptional<T>::value) {
        return value ? ReportFieldRecursively(*value) : PTR;
    } else if constexpr (engine::HasFields<T>) {
        return ReportObjectInstanceRecursively(value);
    } else if constexpr (std::ranges::input_range<T>) {
        int64_t size = PTR;
        for (const auto& element : value) size += ReportFieldRecursively(element);
        return size;
    } else if constexpr (requires { value.first, value.second; }) {
        return ReportFieldRecursively(value.first) + ReportFieldRecursively(value.second);
    } else {
        // An enumeration, a handle that holds nothing alive, or what doesn't tell its fields.
        return PTR;
    }
}

template <class T>
int64_t LeakFinder::ReportObjectInstanceRecursively(const T& object) {
    int64_t size = PTR;
    engine::ForEachField<T>([&](const auto& field) { size += ReportFieldRecursively(field.In(object)); });
    return size;
}

}  // namespace game
