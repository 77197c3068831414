/*
 * Checks how spreadsheet JSON becomes the game's records, whether it is loaded with its patches,
 * patched afterwards or handed over as text. OverrideJSON, LoadSheet and PatchAsync end in the
 * same state: the tables are rebuilt, the cells are readable as "sheet." keys in globals, and the
 * model is ready and no longer loading. A load that fails has to leave the earlier sheet in place
 * and raise no event, while a bad row or cell is logged and the rest is still used. The fixture
 * gathers the model's events, and the log is drained with TakeLog, so each check sees what
 * happened since the last one.
 */
#include "game/learning/activities/objectives_model.h"

#include "game/content/variations/variation_service.h"
#include "game/learning/config_data_service.h"
#include "game/learning/process_data_service.h"
#include "game/learning/resources/resource_model.h"
#include "tests/support/game_test.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// The list names the sheets to load: the main one and then the patch that is laid over it.
constexpr char kVariations[] = R"({"mainPatches": ["objectives", "patch"]})";
// A column such as "name@strings" holds the id of a row in another table, and a cell may name the
// table itself, as "w1@practice_words" does. The stray spaces and the unknown zz in the activities
// list are deliberate: the first must be trimmed, the second logged and left out.
constexpr char kSheet[] = R"({
    "strings": [{"id": "name_o1", "text": "Arrival"}, {"id": "hint", "text": "Look around."}],
    "activities": [{"id": "a1", "loading_hint@strings": "hint", "background_color": "FF8000"},
                   {"id": "a2", "unlock_requirements": "lesson2", "words_learned": "w1@practice_words"}],
    "objectives": [{"id": "o1", "name@strings": "name_o1", "@activities": " a1 ,a2,zz"}],
    "practice_words": [{"id": "w1", "foreign": "cup", "native": "taza"}]})";
// One new row and one row with a known id: a3 is added, while a1 gains a module and keeps the
// cells that the patch doesn't mention.
constexpr char kPatch[] = R"({"activities": [{"id": "a3"}, {"id": "a1", "module": "Adventure"}]})";

class ObjectivesModelTest : public GameTest {
public:
    ObjectivesModelTest() {
        shipped.AddText("env", "");
        shipped.AddText("language_data", "[]");
        shipped.AddText("build_settings", "{}");
        for (const auto event : {ObjectivesModelEvents::READY, ObjectivesModelEvents::JSON_CHANGED,
                                 ObjectivesModelEvents::SPREADSHEET_CHANGED})
            dispatcher.AddListener(event, Callback<void()>::Of([this, event] { events.emplace_back(event); }));
    }
    // Hands over the list and leaves it empty, so that a later check sees just the events raised
    // after this call.
    std::vector<std::string> Take(std::vector<std::string>& list) { return std::exchange(list, {}); }
    // Keeps the errors that begin with the parse prefix and cuts off its 25 characters, trailing
    // space included. Errors of other kinds are taken from the log as well and dropped.
    std::vector<std::string> TakeParseErrors() {
        std::vector<std::string> errors = TakeLog(LogLevel::Error);
        std::erase_if(errors, [](const std::string& text) { return !text.starts_with("SPREADSHEET PARSE ERROR: "); });
        for (std::string& error : errors) error.erase(0, 25);
        return errors;
    }

    ObjectivesModel& model = ObjectivesModel::Instance();
    std::vector<std::string> events;
    ShippedSheets shipped;
};

// The order matters: the two change events come before READY, and each is expected once per load.
const auto kAllEvents = ElementsAre("Objectives.SPREADSHEET_CHANGED", "Objectives.JSON_CHANGED", "Objectives.READY");

TEST_F(ObjectivesModelTest, TheSheetLoadsWithItsPatches) {
    shipped.AddText("variations", kVariations);
    shipped.AddSheets({{"objectives", kSheet}, {"patch", kPatch}});
    model.LoadSheet();
    EXPECT_FALSE(model.loading);
    EXPECT_THAT(Take(events), kAllEvents);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find activity: zz for objective: o1"));

    // a1 and a2 come from the main sheet and a3 from the patch; a second a1 would make it four.
    ASSERT_EQ(model.activities.size(), 3u);
    const ActivityVO& activity = **model.activities.Find("a1");
    // The activity keeps the id "hint" and the text is looked up through the store, whereas the
    // objective's name below is already the resolved text.
    EXPECT_EQ(globals.Get<std::string>("sheet.strings." + activity.loadingHint + ".text"), "Look around.");
    EXPECT_EQ(activity.module, "Adventure");
    // FF8000 is read as red 255, green 128 and blue 0, each divided by 255, with an alpha of 1
    // since the cell gives none.
    EXPECT_EQ(activity.backgroundColor, (Color{1, 128 / 255.0f, 0, 1}));
    const ObjectiveVO& objective = **model.objectives.Find("o1");
    EXPECT_EQ(objective.name, "Arrival");
    EXPECT_THAT(objective.activities, ElementsAre(*model.activities.Find("a1"), *model.activities.Find("a2")));
    EXPECT_EQ(globals.Get<std::string>("sheet.objectives.o1.name"), "Arrival");
    // The learned words are found by the foreign word, "cup", and not by the row id w1.
    EXPECT_EQ((*model.activities.Find("a2"))->words_learned.Find("cup")->nativeWord, "taza");
}

TEST_F(ObjectivesModelTest, AnEmptyListOfPatchesIsWaitedOut) {
    shipped.AddSheets({{"objectives", kSheet}, {"patch", kPatch}});
    // No variations text has been added yet, so the load has no list of sheets and stays pending.
    // The second call is refused, not queued.
    model.LoadSheet();
    model.LoadSheet();
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Spreadsheet loading is already in-progress, bug."));
    // The waiting load hears of the new list, logs that it is empty and goes on waiting for a
    // usable one.
    globals.Set("variations.patches", Share(List<std::string>()));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("No patches provided by the variation service!"));
    // While a load is pending, these three calls are each turned away with one error, which makes
    // the three counted below.
    model.OverrideJSON("{}");
    model.Clear();
    model.PatchAsync("patch").Drop();
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 3u);
    EXPECT_TRUE(model.loading);
    shipped.AddText("variations", kVariations);
    VariationService::Instance().LoadVariationFile();
    // Providing the list once more must not run the finished load again, or the events would
    // appear twice.
    VariationService::Instance().LoadVariationFile();
    EXPECT_THAT(events, kAllEvents);
}

TEST_F(ObjectivesModelTest, AFailedLoadKeepsWhatWasThere) {
    shipped.AddText("variations", kVariations);
    shipped.AddSheets({{"objectives", kSheet}, {"broken", "{"}, {"list", "[]"}});
    model.OverrideJSON(kSheet);
    // Drops the events of the successful load, so that the emptiness check below speaks of the
    // failed ones alone.
    Take(events);
    const std::string before = model.json();
    // Compares the flags, the JSON, the record count and the events with the state before the
    // failures. HasFailure covers the whole test so far, so after one mismatch the later calls
    // return false too.
    const auto isAsBefore = [&] {
        EXPECT_FALSE(model.loading);
        EXPECT_TRUE(model.ready());
        EXPECT_EQ(model.json(), before);
        EXPECT_EQ(model.activities.size(), 2u);
        EXPECT_THAT(events, IsEmpty());
        return !HasFailure();
    };
    // One sheet can't be found, one isn't valid JSON, and one is valid JSON but an array where an
    // object is needed.
    for (const char* sheet : {"missing", "broken", "list"}) {
        model.PatchAsync(sheet).Drop();
        EXPECT_TRUE(isAsBefore()) << sheet;
    }
    // The "objectives" sheet is there but "patch" is not. The load is given up as a whole instead
    // of publishing the main sheet without its patch.
    model.LoadSheet();
    EXPECT_TRUE(isAsBefore()) << "a patch of the main list is missing";
    TakeLog(LogLevel::Error);
    for (const char* text : {"", "{", "[]", "\"text\""}) {
        model.OverrideJSON(text);
        EXPECT_TRUE(isAsBefore()) << text;
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Error de-serializing spreadsheet."));
    }
    model.PatchAsync("").Drop();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Must provide a sheet id."));
    EXPECT_TRUE(isAsBefore());
}

TEST_F(ObjectivesModelTest, AListenerThatThrowsLeavesNothingLoading) {
    const auto fail = Callback<void()>::Of([] { throw std::runtime_error("no"); });
    dispatcher.AddListener(ObjectivesModelEvents::SPREADSHEET_CHANGED, fail);
    dispatcher.AddListener(ObjectivesModelEvents::JSON_CHANGED, fail);
    // Storing the cells notifies listeners of single keys as well, so a third place that can throw
    // in the middle of a load is covered.
    globals.AddListener("sheet.strings.hint.text", fail, false);
    // The exceptions must not escape from here, nor keep the loading flag set, which would make
    // the model refuse later loads.
    model.OverrideJSON(kSheet);
    EXPECT_FALSE(model.loading);
    EXPECT_TRUE(model.ready());
    EXPECT_EQ(model.activities.size(), 2u);
}

TEST_F(ObjectivesModelTest, APatchIsMergedOverTheCurrentSheet) {
    shipped.AddSheets({{"patch", kPatch}});
    model.PatchAsync("patch").Drop();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Must download the spreadsheet before patching on anything."));
    model.OverrideJSON(kSheet);
    model.PatchAsync("patch").Drop();
    EXPECT_EQ(model.activities.size(), 3u);
    EXPECT_TRUE(model.ready());
    // a1 is loaded, but this lookup doesn't answer for the activities table; the other tests reach
    // activities through Find.
    EXPECT_EQ(model.getVOByID("a1", "activities"), nullptr);
}

TEST_F(ObjectivesModelTest, WhatWasCompletedOnAnotherDayCountsAsTrue) {
    // As the save has it.
    globals.Set("progress.activities.a1.complete_count", "2");
    model.OverrideJSON(kSheet);
    EXPECT_TRUE(globals.Get<bool>("progress.activities.a1.complete_count"));
    EXPECT_FALSE(globals.Get<bool>("progress.activities.a2.complete_count"));
}

TEST_F(ObjectivesModelTest, AvailabilityAndProgressAreComputedKeys) {
    model.OverrideJSON(kSheet);
    // The raw value is compared to show that the store holds a real bool and not a text that
    // converts to one.
    EXPECT_EQ(globals.GetRaw("progress.activities.a1.available"), Value(true));
    EXPECT_EQ(globals.Get<std::string>("state.activities.a1.button"), "active");
    // a2 requires lesson2, which hasn't been granted yet, while a1 has no requirement and is
    // active at once.
    EXPECT_EQ(globals.Get<std::string>("state.activities.a2.button"), "disabled");
    std::vector<std::string> heard;
    globals.AddListener("state.activities.a2.button",
                        Callback<void(const std::string&)>::Of([&](const std::string& state) { heard.push_back(state); }),
                        false);
    // Nobody writes the button key itself. Granting the resource meets the requirement of a2, and
    // the change travels through the computed keys to the listener, which hears it once.
    globals.Set("progress.resources.lesson2", 1);
    EXPECT_THAT(heard, ElementsAre("active"));
    // Completed goals make the activity continuable through another computed key, and the count
    // itself goes into the save.
    globals.Set("progress.activities.a2.completegoals", 2);
    EXPECT_TRUE(globals.Get<bool>("progress.activities.a2.cancontinue"));
    EXPECT_EQ(PersistenceModel::main().getInt("progress.activities.a2.completegoals"), 2);
}

TEST_F(ObjectivesModelTest, ASecondSheetReplacesTheFirst) {
    constexpr char kShop[] = R"json({
        "resources": [{"id": "coins", "tags": "hard()"}], "progression": [{"id": "p"}],
        "purchasable": [{"id": "offer", "cost_soft": "5*coins"}], "config": [{"id": "c", "value": "1"}],
        "word_meter_data": [{"word": "Run", "family": "running"}, {"word": "run"}, {"word": "Sun"}]})json";
    // Loading the same sheet twice shows that the tables are replaced: appended rows would give
    // sizes of 2 or errors about duplicate ids.
    for (int i = 0; i < 2; ++i) {
        model.OverrideJSON(kShop);
        EXPECT_EQ(ResourceModel::Instance().resources.size(), 1u);
        EXPECT_EQ(ResourceModel::Instance().progressions.size(), 1u);
        EXPECT_EQ((*ResourceModel::Instance().purchasables.Find("offer"))->softCount, 5);
        // Words are keyed in lower case. The first row for "run" sets the family and the second
        // doesn't overwrite it; "Sun" has no family, so it stands for itself as written.
        EXPECT_EQ(model.wordMeterWords, (Dictionary<std::string, std::string>{{"run", "running"}, {"sun", "Sun"}}));
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
    // A sheet without these tables empties them instead of leaving the old rows.
    model.OverrideJSON("{}");
    EXPECT_TRUE(model.wordMeterWords.empty());
    EXPECT_TRUE(ResourceModel::Instance().purchasables.empty());
}

TEST_F(ObjectivesModelTest, BadRowsAndCellsAreLoggedAndTheRestWorks) {
    // The errors are listed in the order in which they must be logged. For the tables with ids,
    // each case has an empty or absent id, a good row and a duplicate. An empty colour is no error
    // while "red" is, and a number too large for its field gives two messages, one naming the cell
    // and one the value.
    const struct {
        const char* sheet;
        std::vector<std::string> errors;
    } cases[] = {
        {R"({"activities": [{"id": ""}, {"id": "a1"}, {"id": "a1"}, {"id": "a2"}]})",
         {"Must provide id for all activities.", "Activity id must be unique. Detected duplicate id: a1"}},
        {R"({"objectives": [{"map": "m"}, {"id": "o"}, {"id": "o"}]})",
         {"Must provide id for all objectives.", "Objective id must be unique. Detected duplicate id: o"}},
        {R"({"vocab": [{"id": ""}, {"id": "v"}, {"id": "v"}]})",
         {"Must provide id for all vocab.", "Vocab id must be unique. Detected duplicate id: v"}},
        {R"({"languages": [{"id": ""}, {"id": "l"}, {"id": "l"}]})",
         {"Must provide id for all language choices.", "Foreign Choice id must be unique. Detected duplicate id: l"}},
        {R"({"purchasable": [{"id": ""}, {"id": "p"}, {"id": "p"}]})",
         {"Must provide id for all purchasables.", "Purchasable id must be unique. Detected duplicate id: p"}},
        {R"({"resources": [{"id": ""}, {"id": "r"}, {"id": "r"}]})",
         {"Must provide id for all resources.", "Resources id must be unique. Detected duplicate id: r"}},
        {R"({"progression": [{"id": ""}, {"id": "p"}, {"id": "p"}]})",
         {"Must provide id for all progressions.", "Progression id must be unique. Detected duplicate id: p"}},
        {R"({"skill_level": [{"id": ""}, {"id": "s"}, {"id": "s"}]})",
         {"Must provide id for all skill levels.", "Skill level id must be unique. Detected duplicate id: s"}},
        {R"({"activities": [{"id": "a1", "background_color": "red"}], "skill_level": [{"id": "s", "background_color": ""}]})",
         {"red is no colour"}},
        {R"({"vocab": [7, {"id": "v"}, null]})",
         {"sheet.vocab holds something that is no object", "sheet.vocab holds something that is no object"}},
        {R"({"activities": [{"id": "a1", "reset_on_start": "maybe"}]})", {"activities, row a1, reset_on_start: \"maybe\""}},
        {R"({"activities": [{"id": "a1", "unique_word_count": 99999999999}]})",
         {"activities, row a1, unique_word_count: 99999999999", "99999999999 is too large"}},
        {R"({"vocab": "words"})", {"vocab is no table"}},
        {R"({"strings": [{"id": "s", "text@strings": "s"}], "objectives": [{"id": "o", "name@strings": "s"}]})",
         {"There is an infinite redirect loop"}},
    };
    for (const auto& [sheet, errors] : cases) {
        const std::string last = R"(, "config": [{"id": "last", "value": "there"}]})";
        const std::string text = sheet;
        // Cuts off the closing brace and appends a config table, so {"vocab": "words"} becomes
        // {"vocab": "words", "config": [...]}. Reading "last" afterwards proves that the bad table
        // didn't stop the load.
        model.OverrideJSON(text.substr(0, text.rfind('}')) + last);
        EXPECT_TRUE(model.ready() && !model.loading) << sheet;
        EXPECT_EQ(ConfigDataService::Instance().Get("last"), "there") << sheet;
        const std::vector<std::string> logged = TakeParseErrors();
        // The loop below indexes both lists, so a difference in length has to end the test here.
        ASSERT_EQ(logged.size(), errors.size()) << sheet << testing::PrintToString(logged);
        for (size_t i = 0; i < errors.size(); ++i) EXPECT_THAT(logged[i], HasSubstr(errors[i])) << sheet;
    }
}

TEST_F(ObjectivesModelTest, ASoftCostIsExactlyOneResource) {
    // "two" names two resources and "bad" lacks a count, so both are refused. The empty cost of
    // "none" means there is no soft price and is no error.
    model.OverrideJSON(R"json({"resources": [{"id": "coins"}, {"id": "gems", "tags": "hard()"}], "purchasable": [
        {"id": "one", "cost_soft": "5*coins"}, {"id": "two", "cost_soft": "2*coins;1*gems"},
        {"id": "none", "cost_soft": ""}, {"id": "bad", "cost_soft": "coins"},
        {"id": "huge", "cost_soft": "-2147483648*coins"}]})json");
    const auto& purchasables = ResourceModel::Instance().purchasables;
    EXPECT_EQ((*purchasables.Find("one"))->softCount, 5);
    EXPECT_EQ((*purchasables.Find("one"))->softResource->id(), "coins");
    EXPECT_EQ((*purchasables.Find("two"))->softCount, 0);
    // The magnitude of -2147483648 is one more than an int32 can hold, so the count is capped at
    // 2147483647.
    EXPECT_EQ((*purchasables.Find("huge"))->softCount, INT32_MAX);
    // The hard currency comes from the hard() tag and not from the offer's row, so offers with a
    // refused soft cost have it too.
    for (const auto& [id, purchasable] : purchasables) EXPECT_EQ(purchasable->hardResource->id(), "gems") << id;
    const auto errors = TakeLog(LogLevel::Error);
    for (const char* id : {"two", "bad"})
        EXPECT_THAT(errors, Contains(Format("Couldn't process soft cost for purchasable: {} We support exactly 1 soft "
                                            "resource cost.", id)));
    EXPECT_THAT(errors, testing::Not(Contains(HasSubstr("purchasable: none"))));
}

TEST_F(ObjectivesModelTest, SkillLevelsAndLexiconComeAsTheyAre) {
    model.OverrideJSON(R"({"skill_level": [{"id": "s", "objectives": "o1, o2,", "background_color": "0x1100FF00"}],
                           "lexicon": [{"id": "cup"}, {"id": "key"}, {"id": "cup"}]})");
    // The list is split at the commas without trimming, unlike the activities of an objective, so
    // the space before o2 stays. The empty piece after the last comma is dropped.
    EXPECT_THAT(model.skillLevels.front()->objectives, ElementsAre("o1", " o2"));
    // Of the eight digits the last six give the colour, 00FF00; the leading 11 doesn't become the
    // alpha, which is 1.
    EXPECT_EQ(model.skillLevels.front()->backgroundColor, (Color{0, 1, 0, 1}));
    EXPECT_EQ(*globals.Get<Set<std::string>>("lexicon.keys"), (Set<std::string>{"cup", "key"}));
}

}  // namespace
