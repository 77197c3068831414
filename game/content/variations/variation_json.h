#pragma once

#include "game/content/variations/ab_test_vo.h"

namespace game {

struct VariationVO {
    /// By language id, what that language adds.
    Dictionary<std::string, List<PatchSetVO>> Localization;
    List<ABTestVO> ABTests;

    static constexpr auto Fields() {
        return ListFields(engine::Field("Localization", &VariationVO::Localization),
                          engine::Field("ABTests", &VariationVO::ABTests));
    }
};

/// The definition of the variations: which patches apply to which sheets.
struct VariationJSON {
    /// The main sheet, then the patches that it always has.
    List<std::string> mainPatches;
    VariationVO variations;

    static constexpr auto Fields() {
        return ListFields(engine::Field("mainPatches", &VariationJSON::mainPatches),
                          engine::Field("variations", &VariationJSON::variations));
    }
};

}  // namespace game
