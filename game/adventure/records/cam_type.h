#pragma once

#include "engine/core/enums.h"

namespace game {

/// How the camera looks while a script element runs.
enum class CamType { DEFAULT, FACE, OBJECT, FOLLOW, SIMPLE, STATIONARY };
constexpr auto EnumMembers(CamType) {
    using engine::EnumMember;
    return std::array{EnumMember{"DEFAULT", 0}, EnumMember{"FACE", 1},   EnumMember{"OBJECT", 2},
                      EnumMember{"FOLLOW", 3},  EnumMember{"SIMPLE", 4}, EnumMember{"STATIONARY", 5}};
}

}  // namespace game
