/*
 * Follows variations from their definition to the patches of a sheet. The helper draws a segment
 * for each test from the user id, unless one is forced or kept, and gathers the patches of
 * segments and languages by sheet. The service reads the definition file, publishes the patches
 * through globals, tells analytics the segments and loads a language's patches on demand. The
 * helper decides once a run and keeps forced and kept segments in the save, so the order of calls
 * matters.
 */
#include "game/content/variations/variation_service.h"

#include "engine/core/instances.h"
#include "game/core/env_model.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/provided.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"
#include "tests/support/shipped_sheets.h"
#include "tests/support/silent_analytics.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Helper = GetPatchesHelper;

class VariationsTest : public GameTest {
public:
    static ABTestVO TestOf(const char* json) { return FromJson<ABTestVO>(Json::Parse(json)); }
    // A null segment becomes "none", so that a comparison can name it.
    static std::string Chosen(const ABTestVO& test, int user, const std::string& labels = {}) {
        const TestSegmentVO* segment = Helper::getABTestSegment(test, user, labels);
        return segment ? segment->id : "none";
    }
    PersistenceModel& save = PersistenceModel::main();
    Helper& helper = Helper::Instance();
};

// Two segments of equal weight, one of them written as text, which is read like a number. User 0
// draws "a" and user 1 draws "b".
constexpr char kEven[] = R"({"id":"t","segments":[{"id":"a","weight":1},{"id":"b","weight":"1"}]})";

TEST_F(VariationsTest, ASegmentIsDrawnByWeightFromTheUserId) {
    // A negative id is widened to 64 bits with its sign and lowered by one: -1 becomes 2^64 - 2.
    // That is even, so with two equal weights user -1 draws "a".
    EXPECT_EQ(Helper::hashIntToULong(-1), 18446744073709551614u);
    EXPECT_EQ(Helper::hashIntToULong(INT32_MIN), 18446744071562067967u);
    const ABTestVO even = TestOf(kEven);
    EXPECT_EQ(Chosen(even, 0), "a");
    EXPECT_EQ(Chosen(even, 1), "b");
    EXPECT_EQ(Chosen(even, -1), "a");
    // Neither a weight of 0 nor a missing one can be drawn, so "b" gets every remainder of the
    // division by 5. Users 4 and 5 are the last remainder and the first one again.
    const ABTestVO one = TestOf(R"({"id":"t","segments":[{"id":"a","weight":0},{"id":"b","weight":5},{"id":"c"}]})");
    for (const int user : {0, 1, 4, 5, -7, INT32_MIN}) EXPECT_EQ(Chosen(one, user), "b") << user;
    // The weight is 2^64 - 2048, the largest double below 2^64. User -1 has the hash 2^64 - 2,
    // which leaves 2046 and so falls to "b". A sum kept in a smaller or signed type would go wrong
    // here.
    const ABTestVO largest = TestOf(R"({"id":"t","segments":[{"id":"a"},{"id":"b","weight":18446744073709549568}]})");
    EXPECT_EQ(Chosen(largest, -1), "b");
    EXPECT_THROW(TestOf(R"({"segments":[{"weight":-1}]})"), JsonError);

    // Weights that add up to nothing give no segment and an error. A test without segments gives
    // just a warning.
    EXPECT_EQ(Chosen(TestOf(R"({"id":"t","segments":[{"id":"a"}]})"), 3), "none");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("no weight")));
    EXPECT_EQ(Chosen(TestOf(R"({"id":"t"})"), 3), "none");
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("No segments found for ABTest: t"));
}

TEST_F(VariationsTest, AForcedSegmentWinsOverAKeptOneAndThatOverTheWeights) {
    ABTestVO test = TestOf(kEven);
    // By weight user 0 would draw "a"; the kept "b" wins.
    save.setString("abtests", "&t=b");
    EXPECT_EQ(Chosen(test, 0), "b");
    // A test that can update passes over the kept segment and draws anew. A forced one still wins
    // over that.
    test.canUpdate = true;
    EXPECT_EQ(Chosen(test, 0), "a");
    Helper::forceABTestSegment("t", "b");
    EXPECT_EQ(Chosen(test, 0), "b");
    // A forced segment that the test doesn't have is passed over with a warning, and the weights
    // decide again.
    Helper::forceABTestSegment("t", "gone");
    EXPECT_EQ(Chosen(test, 0), "a");
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                Contains("Attempting to force a test segment that doesn't exist in test. segmentID: gone testID: t"));
    Helper::forceABTestSegment("u", "x");
    // Taking the force away twice does no harm, and the one for "u" stays.
    Helper::dontForceABTestSegment("t");
    Helper::dontForceABTestSegment("t");
    EXPECT_EQ(save.getString("forced_abtests"), "&u=x");
    // This reads the kept segments, which still hold the "b" from the start: neither drawing nor
    // forcing has written to them.
    EXPECT_EQ(Helper::GetActiveSegmentIDForTestID("t"), "b");
    Helper::resetABTests();
    EXPECT_FALSE(save.hasValue("abtests") || save.hasValue("forced_abtests"));
}

TEST_F(VariationsTest, ATestRunsOnBuildsThatHaveAllItsLabels) {
    ABTestVO test = TestOf(kEven);
    test.label = "beta";
    test.defaultSegment = "b";
    // The build lacks the label "beta", so the default segment is given instead of the "a" that
    // user 0 would draw. Labels are split at spaces, a double one does no harm, and case counts.
    EXPECT_EQ(Chosen(test, 0, "android"), "b");
    EXPECT_EQ(Chosen(test, 0, "beta  android"), "a");
    EXPECT_EQ(Chosen(test, 0, "Beta"), "b");
    // Without a usable default the test runs by its weights after all, and an error is logged.
    for (const char* segment : {"", "gone"}) {
        test.defaultSegment = segment;
        EXPECT_EQ(Chosen(test, 0, "android"), "a");
    }
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("VARIATION: Missing default segment. Test: t",
                            "VARIATION: Default segment id does not exist. Test: t defaultSegment: gone"));
}

TEST_F(VariationsTest, SegmentsAreSavedAsAQuery) {
    EXPECT_EQ(Helper::dictToQueryString({{"test1", "a"}, {"test2", "b"}}), "&test1=a&test2=b");
    // Reading is lenient: empty parts and a name without "=" are left out, what follows a second
    // "=" is dropped, and of two values for one name the last stays.
    EXPECT_EQ(Helper::queryStringToDict("&x=1&&y=2=3&z&x=4"), (Helper::Segments{{"x", "4"}, {"y", "2"}}));
}

TEST_F(VariationsTest, PatchesAreDecidedOnceARun) {
    const auto variations = FromJson<VariationVO>(Json::Parse(R"({
        "Localization": {"English": [{"patch": "en", "sheetIDs": ["m", "n", "m"]}, {"patch": "none"}],
                         "Spanish": [{"patch": "es", "sheetIDs": ["m"]}]},
        "ABTests": [{"id": "t", "segments": [{"id": "a", "weight": 1, "patches": [{"patch": "x", "sheetIDs": ["m"]}]}]}]})"));
    // A language can't be added before the patches are decided, so this has no effect.
    EXPECT_TRUE(helper.setLocalizationVariationForLanguage("Spanish", variations).empty());
    const auto& patches = helper.determineAndComitPatches(variations, 0, "");
    // Patches of tests come before those of the language. "en" is there twice for "m" because the
    // sheet is listed twice, and the patch that names no sheets is left out with a warning.
    EXPECT_EQ(patches, (Helper::PatchMap{{"m", {"x", "en", "en"}}, {"n", {"en"}}}));
    EXPECT_EQ(save.getString("abtests"), "&t=a");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Patch file with no defined sheets detected."));

    // The second call gives the same map by reference, though the definition is empty this time.
    // The patches are neither decided anew nor cleared.
    EXPECT_EQ(&helper.determineAndComitPatches({}, 0, ""), &patches);
    EXPECT_FALSE(patches.empty());
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(HasSubstr("already done that.  Returning previous patches")));
    // Now that the patches are decided, Spanish is added behind what is there. The name has to
    // match in case.
    helper.setLocalizationVariationForLanguage("Spanish", variations);
    EXPECT_THAT(*patches.Find("m"), ElementsAre("x", "en", "en", "es"));
    helper.setLocalizationVariationForLanguage("spanish", variations);
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("No support for localization code: spanish"));

    EXPECT_THAT(Helper::getLocalPatchList(variations, "", "m"), ElementsAre("en", "en"));
    // The language is chosen like a test of the name "Languages". The last argument has everything
    // decided anew, so Spanish takes the place of English and "n" has no patches left.
    Helper::forceABTestSegment("Languages", "Spanish");
    EXPECT_EQ(helper.determineAndComitPatches(variations, 0, "", {}, true), (Helper::PatchMap{{"m", {"x", "es"}}}));
}

// Stands in for analytics and keeps the segments it was last given, so that a test can read them.
class Segments : public SilentAnalytics {
public:
    static Segments& Instance() { return Single<Segments>(); }
    void UpdateABTests(const Parameters& given) override { segments = given; }
    Parameters segments;
};

class VariationServiceTest : public GameTest {
public:
    VariationServiceTest() {
        // Has to come before a definition is loaded, since loading hands the segments to whatever
        // analytics is provided then.
        Provided<IAnalyticsService>::By<Segments>();
        shipped.AddText("language_data", R"([{"id": "english", "code": "en"}, {"id": "spanish", "code": "es"}])");
    }
    // Gives a callback that adds the word to the notes, which shows both whether and in which
    // order callbacks are called. It holds the fixture, so it must not be called after the test.
    Callback<void()> Noting(const std::string& what) {
        return Callback<void()>::Of([this, what] { notes.push_back(what); });
    }
    ShippedSheets shipped;
    VariationService& service = VariationService::Instance();
    std::vector<std::string> notes;
};

TEST_F(VariationServiceTest, TheUserIdFollowsFromTheDevice) {
    // The numbers are fixed because segments are drawn from them: another result for the same
    // device could put its user into another segment.
    EXPECT_EQ(VariationService::UserIdOf("abc"), 1099313834);
    EXPECT_EQ(VariationService::UserIdOf(""), 371857150);
    // Counting starts at 0, so 25 is the last letter. From 26 on the name is "N" and the number.
    EXPECT_EQ(VariationService::GetColumnName(25), "Z");
    EXPECT_EQ(VariationService::GetColumnName(26), "N26");
}

TEST_F(VariationServiceTest, WithoutAUsableDefinitionNothingIsPublished) {
    globals.AddListener("variations.patches", Noting("published"), false);
    // Ordered by how far loading gets: no file, an empty one, broken JSON, and JSON without main
    // patches. Each text replaces the one before it.
    const std::pair<const char*, const char*> cases[] = {
        {nullptr, "VARIATION: No variation file found."},
        {"", "VARIATION: Invalid variation file."},
        {"{", "VARIATION: Variation file format incorrect."},
        {"{}", "VARIATION: No main patch to load. Cannot proceed."},
    };
    for (const auto& [text, error] : cases) {
        if (text) shipped.AddText("variations", text);
        service.LoadVariationFile();
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(error));
    }
    EXPECT_THAT(notes, IsEmpty());
    // Without a definition the callback isn't called, and a sheet has just itself as its patch.
    service.ApplyNativePatches("English", Noting("applied"));
    EXPECT_THAT(service.getPatches("m"), ElementsAre("m"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("Empty data set")));
    EXPECT_THAT(notes, IsEmpty());
}

constexpr char kDefinition[] = R"({"mainPatches": ["m", "f"], "variations": {
    "Localization": {"English": [{"patch": "en_a", "sheetIDs": ["adv"]}],
                     "Spanish": [{"patch": "es_m", "sheetIDs": ["m"]}, {"patch": "es_more", "sheetIDs": ["m"]}]},
    "ABTests": [{"id": "t", "segments": [{"id": "a", "weight": 1, "patches": [{"patch": "x", "sheetIDs": ["m"]}]}]}]}})";

TEST_F(VariationServiceTest, EachSheetHasItsPatchesAndLanguagesAddTheirs) {
    shipped.AddText("variations", kDefinition);
    dispatcher.AddListener(VariationServiceEvents::VARIATION_DEFINITION_CHANGED, Noting("defined"));
    globals.AddListener("variations.patches", Noting("published"), false);
    // What the environment adds has to be set before loading. It comes behind the main patches of
    // the file and before those of the tests.
    EnvModel::Instance().mainPatches = {"extra"};
    service.LoadVariationFile();
    EXPECT_THAT(notes, ElementsAre("defined", "published"));
    // The English "en_a" is missing from this list, though the sheet "adv" has it below.
    EXPECT_THAT(*globals.Get<List<std::string>>("variations.patches"), ElementsAre("m", "f", "extra", "x"));
    EXPECT_THAT(*globals.Get<List<std::string>>("variations.options"), ElementsAre("English", "Spanish"));
    EXPECT_EQ(Segments::Instance().segments, (Segments::Parameters{{"t", "a"}}));
    // A sheet's own name comes first, then its patches. A sheet that the definition doesn't
    // mention has just its name.
    EXPECT_THAT(service.getPatches("adv"), ElementsAre("adv", "en_a"));
    EXPECT_THAT(service.getPatches("other"), ElementsAre("other"));
    service.SetNativePatches("Spanish");
    // The patches of the language go to the end of the list, and what "adv" had from English
    // stays.
    EXPECT_THAT(service.patches(), ElementsAre("m", "f", "extra", "x", "es_m", "es_more"));
    EXPECT_THAT(service.getPatches("adv"), ElementsAre("adv", "en_a"));
}

TEST_F(VariationServiceTest, ALanguagesPatchesAreLoadedAsABatch) {
    shipped.AddText("variations", kDefinition);
    // Spanish names two patches but just one is shipped. The missing one is logged and doesn't
    // keep the other from loading or the callback from being called.
    shipped.AddSheets({{"es_m", R"({"strings": [{"id": "hi", "es": "Hola"}]})"}});
    service.LoadVariationFile();
    // English brings nothing to load here, so the callback isn't called yet. It is kept, though,
    // and called with the next batch that finishes.
    service.ApplyNativePatches("English", Noting("never"));
    EXPECT_THAT(notes, IsEmpty());
    service.ApplyNativePatches("Spanish", Noting("first"));
    StepUntil(app, [&] { return !notes.empty(); });
    EXPECT_THAT(notes, ElementsAre("never", "first"));
    EXPECT_EQ(globals.Get<std::string>("sheet.strings.hi.es"), "Hola");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("PATCH FAIL: es_more ")));
    notes.clear();
    // Earlier callbacks stay registered: this batch calls the three given so far, in the order in
    // which they came.
    service.ApplyNativePatches("Spanish", Noting("second"));
    StepUntil(app, [&] { return !notes.empty(); });
    EXPECT_THAT(notes, ElementsAre("never", "first", "second"));
}

}  // namespace
