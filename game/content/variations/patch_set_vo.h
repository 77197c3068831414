#pragma once

#include "engine/core/fields.h"
#include "game/core/store/collections.h"

namespace game {

/// A patch and the sheets that it applies to, all by name.
struct PatchSetVO {
    std::string patch;
    List<std::string> sheetIDs;

    static constexpr auto Fields() {
        return ListFields(engine::Field("patch", &PatchSetVO::patch), engine::Field("sheetIDs", &PatchSetVO::sheetIDs));
    }
};

}  // namespace game
