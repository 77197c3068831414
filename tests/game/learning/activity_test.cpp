/*
 * Checks how an activity reads the short texts in its table cells, for unlocking, practice words,
 * mode limits and gates, and how settings are kept for each activity. Text that cannot be read
 * gives no value and in most cases a log entry, so many tests compare the result and the log
 * together. Taking the log also empties it, which keeps one check from seeing the lines of
 * another.
 */
#include "game/learning/activities/activity_service.h"
#include "game/learning/activities/activity_vo.h"
#include "game/learning/button_state_machine.h"
#include "game/learning/expressions/global_var_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;

namespace {

class ActivityTest : public GameTest {
public:
    ActivityVO activity{"a1"};
};

TEST_F(ActivityTest, TheUnlockCellNamesAFlagThatMakesItAvailable) {
    EXPECT_EQ(activity.Available(), Value(true));
    // A name in this cell is looked up under progress.resources; with an empty cell the activity
    // is open.
    activity.unlock = "lesson2";
    EXPECT_EQ(activity.Available(), Value(false));
    globals.Set("progress.resources.lesson2", 1);
    EXPECT_EQ(activity.Available(), Value(true));
}

// A component that writes down each text it is told, so that the order of the changes can be
// compared.
struct Ear : Component {
    void OnText(const std::string& text) { heard.push_back(text); }
    std::vector<std::string> heard;
};

TEST_F(ActivityTest, ItsButtonFollowsAvailabilityAndHighlight) {
    globals.Set("id", "a1");
    // The arguments are names of globals: the one written to, then the highlighted id, the
    // button's own id and its availability.
    ButtonStateMachine::Create("button", "highlighted", "id", "available");
    auto& ear = Object::New("ear").Add<Ear>();
    globals.AddListener("button", Bind<&Ear::OnText>(&ear));
    globals.Set("available", true);
    globals.Set("highlighted", "a1");
    globals.Set("highlighted", "a2");
    globals.Set("available", false);
    // Four changes give five texts, because the listener is told the present state, disabled, as
    // soon as it is added. Highlighting a2 puts a1 back to active.
    EXPECT_THAT(ear.heard, ElementsAre("disabled", "active", "highlighted", "active", "disabled"));
}

TEST_F(ActivityTest, PracticeWordsAreReadFromTheirTable) {
    for (const auto& [id, word] : {std::pair("w1", "cup"), {"w2", "key"}, {"w3", "cup"}}) {
        globals.Set(std::string("sheet.practice_words.") + id + ".foreign", word);
        globals.Set(std::string("sheet.practice_words.") + id + ".native", std::string("native ") + id);
    }
    // Entries are parted by bars, with the id before the first @ and anything after a second @
    // ignored. Blank entries are skipped silently, while one without @ is warned about. Words are
    // keyed by their foreign text, so w3 replaces w1 under cup and two remain.
    activity.OnWordsLearnedChanged("w1@practice_words|w2@x| |bad||w3@practice_words@more");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Practice word bad is not formatted properly"));
    ASSERT_EQ(activity.words_learned.size(), 2u);
    EXPECT_EQ(activity.words_learned.Find("cup")->id, "w3");
    EXPECT_EQ(activity.words_learned.Find("key")->nativeWord, "native w2");
    // Each call replaces the whole list, so an empty text clears it.
    activity.OnWordsLearnedChanged("");
    EXPECT_THAT(activity.words_learned, IsEmpty());
}

TEST_F(ActivityTest, ModesTakeThreeLimits) {
    const struct {
        const char* cell;
        std::optional<std::array<int, 3>> speed;
        std::optional<std::array<float, 3>> accuracy;
        // Three numbers are needed: fewer give nothing without an error, and a fourth is ignored.
        // Accuracy limits are percentages, so 5 becomes 0.05. A part that is no number logs one
        // error for speed and one for accuracy, hence 2.
        size_t errors;
    } cases[] = {
        {"", {}, {}, 0},
        {"0", {}, {}, 0},
        {"5_10", {}, {}, 0},
        {"5_10_15", {{5, 10, 15}}, {{0.05f, 0.1f, 0.15f}}, 0},
        {"90_50_10_1", {{90, 50, 10}}, {{0.9f, 0.5f, 0.1f}}, 0},
        {"fast_10_15", {}, {}, 2},
        {"5__15", {}, {}, 2},
    };
    for (const auto& [cell, speed, accuracy, errors] : cases) {
        activity.speed_mod = activity.accuracy_mod = cell;
        EXPECT_EQ(activity.getSpeedMods(), speed) << cell;
        EXPECT_EQ(activity.getAccuracyMods(), accuracy) << cell;
        EXPECT_EQ(activity.AllowMods(), std::string_view(cell) != "0") << cell;
        EXPECT_EQ(TakeLog(LogLevel::Error).size(), errors) << cell;
    }
    // The accuracy cell still holds the text of the last case; modes are off only when both cells
    // are 0.
    activity.speed_mod = "0";
    EXPECT_TRUE(activity.AllowMods());
}

TEST_F(ActivityTest, AGateIsAKindWithParameters) {
    // The kind stands before the bracket and its parameters inside, parted by commas. Kinds are
    // compared in capitals, which is why the error below names LATER.
    activity.speed_mod_gate = "time(3600,x)";
    activity.accuracy_mod_gate = "later(1)";
    EXPECT_EQ(activity.getGateTypeForMod("SPEED"), ModGateType::TIME);
    EXPECT_THAT(activity.getGateParamsForMod("SPEED"), Optional(ElementsAre("3600", "x")));
    EXPECT_EQ(activity.getGateTypeForMod("DUAL"), ModGateType::NONE);
    EXPECT_EQ(activity.getGateParamsForMod("DUAL"), std::nullopt);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_EQ(activity.getGateTypeForMod("ACCURACY"), ModGateType::NONE);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not parse the mod gate string LATER as a ModGateType"));
    EXPECT_EQ(activity.getModGateParts("NORMAL"), std::nullopt);
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("ActivityVO::getGateForMod(): unknown modType NORMAL"));
    // Empty brackets give an empty list of parameters, whereas the empty cell above gave no list
    // at all.
    activity.dual_mod_gate = "()";
    EXPECT_EQ(activity.getGateTypeForMod("DUAL"), ModGateType::NONE);
    EXPECT_THAT(activity.getGateParamsForMod("DUAL"), Optional(IsEmpty()));
}

struct Settings {
    std::string module = "Adventure";
    int words = 3;
    std::string hint;
    // The list of fields is what lets AddAll go through the members and store each under its name
    // as text.
    static constexpr auto Fields() {
        return ListFields(Field("module", &Settings::module), Field("words", &Settings::words),
                          Field("hint", &Settings::hint));
    }
};

TEST_F(ActivityTest, SettingsAreKeptByActivity) {
    auto& service = ActivityService::Instance();
    service.AddAll("a1", Settings());
    EXPECT_EQ(service.Get("a1", "words"), "3");
    // The empty hint is left out, so two of the three fields are stored.
    EXPECT_THAT(service.GetAll("a1"), Optional(testing::SizeIs(2)));
    service.Add("a1", "words", "4");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Overwriting existing activity setting: words"));
    EXPECT_EQ(service.Get("a1", "words"), "4");
    EXPECT_TRUE(service.IsActivityUnlocked("a1"));
    // An empty id, an unknown activity and a missing setting each log one error, compared below in
    // this order.
    service.Add("", "a", "b");
    EXPECT_EQ(service.Get("a2", "words"), std::nullopt);
    EXPECT_EQ(service.Get("a1", "hint"), std::nullopt);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Activity cannot be null or empty, sorry.", "Activity does not exist: a2",
                            "Activity a1 does not contain setting: hint"));
}

TEST_F(ActivityTest, ASettingCanLockAnActivity) {
    auto& service = ActivityService::Instance();
    GlobalVarService::Instance().Set("level", 3);
    for (const auto& [unlock, isUnlocked] :
         {std::pair("", true), {"[level]>2", true}, {"[level]>3", false}, {"lesson2", false}}) {
        service.Add("a1", "unlock_requirements", unlock);
        EXPECT_EQ(service.IsActivityUnlocked("a1"), isUnlocked) << unlock;
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(testing::HasSubstr("\"lesson2\" can't be evaluated")));
}

}  // namespace
