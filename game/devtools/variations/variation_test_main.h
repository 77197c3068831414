#pragma once

#include "engine/scene/component.h"
#include "game/content/variations/get_patches_helper.h"

namespace game {

/// Checks the choice of A/B segments with definitions of its own when it starts, and logs a line for each. It leaves
/// the last one's segments as the player's.
class VariationTestMain : public engine::Component {
public:
    using Patches = GetPatchesHelper::PatchMap;

    // A definition has the tests "price", with cheap and expensive segments, and "frenzy".
    static TestSegmentVO getTesSegmentVO(const std::string& id, int weight);
    static VariationVO getBasicvarVO(int cheapWeight, int expensiveWeight);
    static VariationVO get2varVO(int cheapWeight, int expensiveWeight, int enabledWeight, int disabledWeight);
    static VariationVO get3varVO(int cheapWeight, int mediumWeight, int expensiveWeight);

    /// Does a user get exactly these patches, the sheets in this order? Else logs what differs.
    static bool testit(const VariationVO& variations, const Patches& expectedPatches, int userID);

protected:
    void Start() override;
};

}  // namespace game
