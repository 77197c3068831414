/*
 * Looks members up by linear search, in both directions; where several match, the first in the
 * list wins.
 */
#include "engine/core/enums.h"

#include <algorithm>

namespace engine {

std::string_view EnumInfo::NameOf(int64_t number) const {
    for (const EnumMember& member : members)
        if (member.number == number) return member.name;
    return {};
}

std::optional<int64_t> EnumInfo::NumberOf(std::string_view name) const {
    // Folds ASCII letters only; other bytes must match exactly.
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    for (const EnumMember& member : members)
        if (std::ranges::equal(member.name, name, {}, lower, lower)) return member.number;
    return std::nullopt;
}

}  // namespace engine
