#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

/// The names of an enumeration's members, for text and scene data. Say them once beside the enumeration:
///
///     enum class Side { Left, Right };
///     constexpr auto EnumMembers(Side) { return std::array{EnumMember{"Left", 0}, EnumMember{"Right", 1}}; }
struct EnumMember {
    std::string_view name;
    int64_t number = 0;
};

struct EnumInfo {
    std::span<const EnumMember> members;
    /// None where no member has this number.
    std::string_view NameOf(int64_t number) const;
    /// Letter case ignored.
    std::optional<int64_t> NumberOf(std::string_view name) const;
};

namespace detail {
template <class E>
constexpr auto EnumMembersOf() {
    if constexpr (requires { EnumMembers(E{}); })
        return EnumMembers(E{});
    else
        return std::array<EnumMember, 0>{};
}
template <class E>
inline constexpr auto kEnumMembers = EnumMembersOf<E>();
template <class E>
inline const EnumInfo kEnumInfo{std::span<const EnumMember>(kEnumMembers<E>)};
}  // namespace detail

/// One address for each enumeration: two infos are the same kind exactly when their addresses are.
template <class E>
    requires std::is_enum_v<E>
const EnumInfo& EnumInfoOf() {
    return detail::kEnumInfo<E>;
}

}  // namespace engine
