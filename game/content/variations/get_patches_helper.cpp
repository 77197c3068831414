/*
 * Chooses a segment for each A/B test and gathers, by sheet, the patches that follow from the
 * choice and the language. determineAndComitPatches runs the chain: getUsingABTests asks
 * getABTestSegment about one test after the other, addToDict files the patches, and the choice is
 * saved. The preferences hold two dictionaries as query strings, the forced segments and those of
 * the last decision. Forcing and resetting change only these, not returnPatches_, which keeps the
 * first result until test mode decides again or a language is added.
 */
#include "game/content/variations/get_patches_helper.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

using engine::Log;

namespace {

// It shares the forced dictionary with the test ids, so no test may have this id.
constexpr std::string_view kForcedLanguage = "Languages";

const TestSegmentVO* FindSegment(const ABTestVO& test, const std::string& id) {
    const auto found = std::ranges::find(test.segments, id, &TestSegmentVO::id);
    return found == test.segments.end() ? nullptr : &*found;
}

// Cuts the range below total into one stretch per segment, as long as its weight. With weights 1
// and 3 and user id 6, drawn is 6 % 4 = 2; the sums are 1 and 4, and 4 is the first above 2, so
// the second segment wins. A weight of 0 is never drawn.
const TestSegmentVO* DrawByWeight(const ABTestVO& test, int userId) {
    uint64_t total = 0;
    for (const TestSegmentVO& segment : test.segments) total += segment.weight.value;
    if (total == 0) {
        Log::Error("VARIATION: The segments have no weight. Test: {}", test.id);
        return nullptr;
    }
    const uint64_t drawn = GetPatchesHelper::hashIntToULong(userId) % total;
    uint64_t sum = 0;
    for (const TestSegmentVO& segment : test.segments)
        if ((sum += segment.weight.value) > drawn) return &segment;
    return nullptr;
}

}  // namespace

void ReadJson(const engine::Json& json, TestSegmentVO::Weight& weight) {
    // Above the largest signed number it is read as one with a fraction.
    constexpr double kEnd = 18446744073709551616.0;
    // kEnd is 2 to the 64th, the first value that uint64_t can't hold; converting it or anything
    // larger would be undefined.
    if (const double* large = json.If<double>(); large && *large >= 0 && *large < kEnd) {
        weight.value = uint64_t(*large);
        return;
    }
    const auto whole = engine::FromJson<int64_t>(json);
    if (whole < 0) throw engine::JsonError("a weight can't be negative");
    weight.value = uint64_t(whole);
}

GetPatchesHelper& GetPatchesHelper::Instance() { return engine::Single<GetPatchesHelper>(); }

const GetPatchesHelper::PatchMap& GetPatchesHelper::determineAndComitPatches(const VariationVO& variations, int userId,
                                                                             const std::string& systemLabels,
                                                                             const std::string& language,
                                                                             bool testMode) {
    if (isCommitted_ && !testMode) {
        Log::Warning(
            "This is only suppose to run once during the lifetime of the app and it has already done that.  "
            "Returning previous patches");
        return returnPatches_;
    }
    const List<PatchSetVO> ofLanguage = getLocalization(variations, language);
    returnPatches_ = getUsingABTests(variations.ABTests, userId, systemLabels);
    isCommitted_ = true;
    addToDict(returnPatches_, ofLanguage);
    // Saved only now, since getABTestSegment reads the former record under the same key. The new
    // text replaces it whole, so a test that is no longer listed loses its segment.
    PersistenceModel::main().setString(ABTEST_KEY, dictToQueryString(ActiveABTests));
    return returnPatches_;
}

GetPatchesHelper::PatchMap GetPatchesHelper::getUsingABTests(const List<ABTestVO>& tests, int userId,
                                                             const std::string& systemLabels) {
    ActiveABTests.clear();
    PatchMap patches;
    for (const ABTestVO& test : tests) {
        const TestSegmentVO* segment = getABTestSegment(test, userId, systemLabels);
        if (!segment) continue;
        addToDict(patches, segment->patches);
        ActiveABTests[test.id] = segment->id;
    }
    return patches;
}

// The first source that names an existing segment wins: the forced entry, the saved one unless
// canUpdate, the default for a build whose labels don't match, then the draw. As the saved one
// comes before the labels, a change of labels doesn't move a device that has one.
const TestSegmentVO* GetPatchesHelper::getABTestSegment(const ABTestVO& test, int userId,
                                                        const std::string& systemLabels) {
    if (test.segments.empty()) {
        Log::Warning("No segments found for ABTest: {}", test.id);
        return nullptr;
    }
    const Segments forced = getDictFromPrefKey(FORCED_ABTEST_KEY);
    if (const std::string* id = forced.Find(test.id)) {
        if (const TestSegmentVO* segment = FindSegment(test, *id)) return segment;
        Log::Warning("Attempting to force a test segment that doesn't exist in test. segmentID: {} testID: {}", *id,
                     test.id);
    }
    // A saved id that the test no longer has is passed over, and the choice is made anew.
    if (!test.canUpdate) {
        const Segments recorded = getDictFromPrefKey(ABTEST_KEY);
        if (const std::string* id = recorded.Find(test.id))
            if (const TestSegmentVO* segment = FindSegment(test, *id)) return segment;
    }
    // Without a usable default the error is logged and the test is drawn by weight, whatever the
    // labels say.
    if (!test.label.empty()) {
        const TestSegmentVO* segment = FindSegment(test, test.defaultSegment);
        if (test.defaultSegment.empty())
            Log::Error("VARIATION: Missing default segment. Test: {}", test.id);
        else if (!segment)
            Log::Error("VARIATION: Default segment id does not exist. Test: {} defaultSegment: {}", test.id,
                       test.defaultSegment);
        else if (!LabelMatches(test.label, systemLabels))
            return segment;
    }
    return DrawByWeight(test, userId);
}

// Whole words are compared, in any order and with letter case: "beta ios" matches "ios beta dev"
// but not "ios". A label without words matches every build.
bool GetPatchesHelper::LabelMatches(const std::string& testLabel, const std::string& systemLabels) {
    const auto labels = engine::text::Split(systemLabels, " ", engine::text::Empty::Drop);
    return std::ranges::all_of(engine::text::Split(testLabel, " ", engine::text::Empty::Drop),
                               [&](const std::string& label) { return std::ranges::count(labels, label) > 0; });
}

// Gives 6 for 6, and for -1 the complement of 1, 18446744073709551614. Widening comes before the
// minus sign, because the lowest int has no positive counterpart in int. Another formula would
// move users between the segments that are drawn.
uint64_t GetPatchesHelper::hashIntToULong(int number) {
    return number >= 0 ? uint64_t(number) : ~uint64_t(-int64_t(number));
}

List<PatchSetVO> GetPatchesHelper::getLocalization(const VariationVO& variations, const std::string& language) {
    if (const auto* sets = variations.Localization.Find(language.empty() ? getActiveLanguage() : language))
        return *sets;
    Log::Warning("No support for localization code: {}", language);
    return {};
}

// A set that lists the sheet twice gives its patch twice, as addToDict does.
List<std::string> GetPatchesHelper::getLocalPatchList(const VariationVO& variations, const std::string& language,
                                                      const std::string& sheet) {
    List<std::string> patches;
    if (const auto* sets = variations.Localization.Find(language.empty() ? getActiveLanguage() : language))
        for (const PatchSetVO& set : *sets)
            patches.insert(patches.end(), size_t(std::ranges::count(set.sheetIDs, sheet)), set.patch);
    return patches;
}

const GetPatchesHelper::PatchMap& GetPatchesHelper::setLocalizationVariationForLanguage(const std::string& language,
                                                                                        const VariationVO& variations) {
    const auto* sets = variations.Localization.Find(language);
    if (!sets)
        Log::Warning("No support for localization code: {}", language);
    else if (isCommitted_)
        addToDict(returnPatches_, *sets);
    return returnPatches_;
}

void GetPatchesHelper::addToDict(PatchMap& patches, const List<PatchSetVO>& sets) {
    for (const PatchSetVO& set : sets) {
        if (set.sheetIDs.empty()) Log::Warning("Patch file with no defined sheets detected.");
        // Later sets go behind earlier ones, so the order of the calls decides the order of a
        // sheet's patches.
        for (const std::string& sheet : set.sheetIDs) patches[sheet].push_back(set.patch);
    }
}

std::string GetPatchesHelper::getActiveLanguage() {
    const Segments forced = getDictFromPrefKey(FORCED_ABTEST_KEY);
    const std::string* language = forced.Find(kForcedLanguage);
    return language ? *language : "English";
}

void GetPatchesHelper::forceABTestSegment(const std::string& test, const std::string& segment) {
    // The whole dictionary is read, changed and written back, so the other forced entries survive.
    Segments forced = getDictFromPrefKey(FORCED_ABTEST_KEY);
    forced[test] = segment;
    PersistenceModel::main().setString(FORCED_ABTEST_KEY, dictToQueryString(forced));
}

void GetPatchesHelper::dontForceABTestSegment(const std::string& test) {
    Segments forced = getDictFromPrefKey(FORCED_ABTEST_KEY);
    if (forced.Remove(test)) PersistenceModel::main().setString(FORCED_ABTEST_KEY, dictToQueryString(forced));
}

void GetPatchesHelper::resetABTests() {
    for (const std::string_view key : {FORCED_ABTEST_KEY, ABTEST_KEY})
        if (PersistenceModel::main().hasValue(key)) PersistenceModel::main().clearValue(key);
}

std::string GetPatchesHelper::GetActiveSegmentIDForTestID(const std::string& test) {
    const Segments recorded = getDictFromPrefKey(ABTEST_KEY);
    const std::string* segment = recorded.Find(test);
    return segment ? *segment : std::string();
}

// Ids are written as they are, so they must hold neither "&" nor "=" to be read back whole.
std::string GetPatchesHelper::dictToQueryString(const Segments& segments) {
    std::string text;
    for (const auto& [test, segment] : segments) text += "&" + test + "=" + segment;
    return text;
}

GetPatchesHelper::Segments GetPatchesHelper::queryStringToDict(const std::string& text) {
    Segments segments;
    // The leading "&" gives an empty part, which is dropped. A part without "=" is skipped, and
    // "a=b=c" is read as a with the value b.
    for (const std::string& part : engine::text::Split(text, "&", engine::text::Empty::Drop)) {
        const auto pieces = engine::text::Split(part, "=");
        if (pieces.size() > 1) segments[pieces[0]] = pieces[1];
    }
    return segments;
}

GetPatchesHelper::Segments GetPatchesHelper::getDictFromPrefKey(std::string_view key) {
    return queryStringToDict(PersistenceModel::main().getString(key));
}

}  // namespace game
