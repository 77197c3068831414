/*
 * Builds small A/B definitions, lets GetPatchesHelper determine the patches of a user and compares
 * them with the expected ones. Start runs its cases one after another through testit, which logs
 * the first difference it finds and gives up on that case; the outcome is then logged as True or
 * False.
 */
#include "game/devtools/variations/variation_test_main.h"

#include <algorithm>

#include "engine/core/log.h"

namespace game {

using engine::Log;

namespace {

// Puts a comma before each sheet, so one sheet gives ",quest1" and none gives an empty text. The
// order counts: the same sheets in another order give another text.
std::string KeysOf(const VariationTestMain::Patches& patches) {
    std::string keys;
    for (const auto& [sheet, names] : patches) keys += "," + sheet;
    return keys;
}

bool Has(const List<std::string>& patches, const std::string& patch) { return std::ranges::count(patches, patch) > 0; }

}  // namespace

TestSegmentVO VariationTestMain::getTesSegmentVO(const std::string& id, int weight) {
    // The segment "cheap" gets the patch "justQuest1_cheap" for the sheet "quest1". Start puts its
    // expected names together with the same prefix, so the two have to change together.
    return {.id = id, .weight = {uint64_t(weight)}, .patches = {{.patch = "justQuest1_" + id, .sheetIDs = {"quest1"}}}};
}

VariationVO VariationTestMain::getBasicvarVO(int cheapWeight, int expensiveWeight) {
    VariationVO variations;
    // "Spanish" is the language testit asks for. The patch names no sheets, and the cases in Start
    // expect nothing from it.
    variations.Localization["Spanish"] = {{.patch = "localization_es_MX", .sheetIDs = {}}};
    variations.ABTests.push_back(
        {.id = "price",
         .canUpdate = true,
         .label = {},
         .defaultSegment = {},
         .segments = {getTesSegmentVO("cheap", cheapWeight), getTesSegmentVO("expensive", expensiveWeight)}});
    return variations;
}

VariationVO VariationTestMain::get2varVO(int cheapWeight, int expensiveWeight, int enabledWeight, int disabledWeight) {
    VariationVO variations = getBasicvarVO(cheapWeight, expensiveWeight);
    variations.ABTests.push_back(
        {.id = "frenzy",
         .canUpdate = true,
         .label = {},
         .defaultSegment = {},
         .segments = {getTesSegmentVO("enabled", enabledWeight), getTesSegmentVO("disabled", disabledWeight)}});
    return variations;
}

VariationVO VariationTestMain::get3varVO(int cheapWeight, int mediumWeight, int expensiveWeight) {
    VariationVO variations = getBasicvarVO(cheapWeight, expensiveWeight);
    // "price" is the only test so far, so front() is the right one. "medium" goes behind
    // "expensive", whatever the order of the parameters, and the cases for users 1 and 2 count on
    // that order.
    variations.ABTests.front().segments.push_back(getTesSegmentVO("medium", mediumWeight));
    return variations;
}

bool VariationTestMain::testit(const VariationVO& variations, const Patches& expectedPatches, int userID) {
    const Patches& result =
        GetPatchesHelper::Instance().determineAndComitPatches(variations, userID, "android", "Spanish", true);
    // The sheets have to agree before the patches are compared, as the result of Find below is
    // used without a check for null.
    if (const std::string found = KeysOf(result), expected = KeysOf(expectedPatches); found != expected) {
        Log::Error("Keys mismatch {} vs {}", found, expected);
        return false;
    }
    for (const auto& [sheet, expected] : expectedPatches) {
        const List<std::string>& found = *result.Find(sheet);
        // First everything expected must be found, then everything found must be expected. Has
        // only asks for presence, so order and repetition don't matter.
        for (const std::string& patch : expected) {
            if (Has(found, patch)) continue;
            Log::Error("Patches at {}  should but does not contain {}", sheet, patch);
            return false;
        }
        for (const std::string& patch : found) {
            // An empty name ends this check; names after it aren't compared.
            if (patch.empty()) break;
            if (Has(expected, patch)) continue;
            Log::Error("Patches at {}  shouldn't but does contain {}", sheet, patch);
            return false;
        }
    }
    return true;
}

void VariationTestMain::Start() {
    const auto check = [](std::string_view name, const VariationVO& variations, int userID,
                          const List<std::string>& segments) {
        Patches expected;
        // Without segments the sheet isn't created either, so "nullTest" expects an empty map.
        for (const std::string& segment : segments) expected["quest1"].push_back("justQuest1_" + segment);
        const bool isRight = testit(variations, expected, userID);
        Log::Info("VariationTestMain {}: {}", name, isRight ? "True" : "False");
    };
    check("nullTest", {}, 0, {});
    // A weight of 0 must never be drawn, so the other segment is expected for any user.
    check("oneZeroTest", get2varVO(1, 0, 1, 0), 0, {"cheap", "enabled"});
    check("zeroOneExpectedTest", get2varVO(0, 1, 0, 1), 0, {"expensive", "disabled"});
    check("zeroOneUserID1ExpectedTest", get2varVO(0, 1, 0, 1), 1, {"expensive", "disabled"});
    // A user draws the same number in every test.
    check("oneOneTest", get2varVO(1, 1, 1, 1), 0, {"cheap", "enabled"});
    check("oneOneUserID1Test", get2varVO(1, 1, 1, 1), 1, {"expensive", "disabled"});
    // The expected segments follow the user id modulo the total weight, here 3: users 0, 1 and 2
    // get the first, second and third segment, and user 3 starts over with the first.
    check("oneOneOneTest", get3varVO(1, 1, 1), 0, {"cheap"});
    check("oneOneOneUSerID1Test", get3varVO(1, 1, 1), 1, {"expensive"});
    check("oneOneOneUSerID2Test", get3varVO(1, 1, 1), 2, {"medium"});
    check("oneOneOneUSerID2Test", get3varVO(1, 1, 1), 3, {"cheap"});
}

}  // namespace game
