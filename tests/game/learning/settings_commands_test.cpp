#include "game/learning/settings_commands.h"

#include "engine/core/clock.h"
#include "engine/device/browser.h"
#include "engine/vendor/local_notifications.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/provided.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/learning/neighbours/i_map_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class SettingsCommandsTest : public GameTest {
public:
    SettingsCommandsTest() {
        ConsoleRegisterService::Instance().RegisterAll({{"force_abtest", MakeCommand<ForceABTestCommand>},
                                                        {"dont_force_abtest", MakeCommand<DontForceABTestCommand>},
                                                        {"reset_force_abtest", MakeCommand<ResetForceABTestCommand>},
                                                        {"set_daily_reminder", MakeCommand<SetDailyReminderCommand>},
                                                        {"clear_daily_reminder", MakeCommand<ClearDailyReminderCommand>},
                                                        {"set_skill", MakeCommand<SetSkillLevelCommand>},
                                                        {"grant_words", MakeCommand<AddWordsToMeterCommand>},
                                                        {"play_words", MakeCommand<PublishWordMeterListCommand>},
                                                        {"set_gender", MakeCommand<SetGenderCommand>},
                                                        {"recover_password", MakeCommand<RecoveryCommand>},
                                                        {"terms_of_use", MakeCommand<TermsOfUseCommand>},
                                                        {"privacy_policy", MakeCommand<PrivacyPolicyCommand>},
                                                        {"unlock_all", MakeCommand<UnlockAllCommand>}});
    }
    void Run(const std::string& line) {
        // Queuing alone runs nothing; the step is what lets the shell take up the line.
        shell->Queue(line);
        app.Step(0.1);
    }
    std::shared_ptr<Shell> shell = Shell::New();
    PersistenceModel& save = PersistenceModel::main();
};

TEST_F(SettingsCommandsTest, AGenderIsATruthValueOrAWord) {
    // Both truth values and words are accepted, true meaning male. The words are compared with
    // their case, so "Female" isn't taken for "female" and ends as male.
    for (const auto& [word, gender] : {std::pair("false", "female"), {"true", "male"}, {"f", "female"}, {"m", "male"},
                                       {"female", "female"}, {"Female", "male"}}) {
        Run(std::string("set_gender ") + word);
        EXPECT_EQ(globals.Get<std::string>("prefs.gender"), gender) << word;
    }
    Run("set_gender f");
    // Empties the log, so the next check sees just the error for the missing argument. The gender
    // set before must survive it.
    TakeLog(LogLevel::Error);
    Run("set_gender");
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Not(IsEmpty()));
    EXPECT_EQ(globals.Get<std::string>("prefs.gender"), "female");
}

TEST_F(SettingsCommandsTest, SegmentsAreForcedAndFreed) {
    Run("force_abtest exp1 B");
    // Each forced segment is saved as "&name=segment" in one text.
    EXPECT_EQ(save.getString("forced_abtests"), "&exp1=B");
    Run("dont_force_abtest exp1");
    EXPECT_THAT(save.getString("forced_abtests"), testing::Not(HasSubstr("exp1")));
    Run("force_abtest exp2 A");
    Run("reset_force_abtest");
    // The reset removes the key itself instead of leaving an empty text behind.
    EXPECT_FALSE(save.hasValue("forced_abtests"));
}

TEST_F(SettingsCommandsTest, PagesThatTheContentNamesOpenInTheBrowser) {
    const Browser& browser = Browser::Instance();
    for (const auto& [command, key] : {std::pair("recover_password", "env.recovery_url"),
                                       {"terms_of_use", "sheet.config.terms_of_use_link.value"},
                                       {"privacy_policy", "sheet.config.privacy_policy_link.value"}}) {
        // The address comes from the content, so its kind is checked: a file address must open
        // nothing, which the unchanged number of opened pages shows, while a web address is opened
        // as it stands.
        const size_t opened = browser.Opened().size();
        globals.Set(key, "file:///etc/passwd");
        Run(command);
        EXPECT_EQ(browser.Opened().size(), opened) << command;
        const std::string address = std::string("https://example.org/") + command;
        globals.Set(key, address);
        Run(command);
        EXPECT_EQ(browser.Address(), address);
    }
}

TEST_F(SettingsCommandsTest, TheReminderComesEveryDay) {
    // The delays below are counted from 10:15:42 on this day.
    Clock::Instance().SetWallClock(DateTime::From({2026, 5, 4, 10, 15, 42}));
    auto& device = LocalNotifications::StandIn();
    // 11:00 is 660 minutes into the day and 44 minutes 18 seconds away, hence 2658. 12 AM is hour
    // 0, so 00:30 falls on the next day, 51258 seconds away. Minute 75 is limited to 59 and hour
    // -3 to 0. 9:59 has passed for today, so its delay is a day less 1002 seconds, 85398.
    const struct {
        const char* time;
        int minutes, delay;
    } cases[] = {{"11 0 am", 660, 2658}, {"12 30 AM", 30, 51258}, {"12 30 pm", 750, 8058}, {"9 75 am", 599, 85398}, {"-3 0 am", 0, 49458}};
    for (const auto& [time, minutes, delay] : cases) {
        Run(std::string("set_daily_reminder ") + time);
        EXPECT_EQ(GameConfigModel::Instance().practiceReminderTime(), minutes) << time;
        // A new time replaces the reminder set before; otherwise the list would grow with each
        // case.
        ASSERT_EQ(device.scheduled.size(), 1u) << time;
        EXPECT_NEAR(device.scheduled[0].firstSeconds, delay, 1) << time;
        // The first delay leads to the chosen time, and from then on it repeats after a full day.
        EXPECT_EQ(device.scheduled[0].intervalSeconds, 86'400);
    }
    Run("clear_daily_reminder");
    EXPECT_THAT(device.scheduled, IsEmpty());
    EXPECT_FALSE(GameConfigModel::Instance().practiceReminderEnabled());
}

TEST_F(SettingsCommandsTest, WordsCountByTheirFamily) {
    // The keys are words in lower case and the values are the families under which they are
    // counted.
    ObjectivesModel::Instance().wordMeterWords = {{"dogs", "dog"}, {"dog", "dog"}, {"don't", "do"}};
    Run("grant_words");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("No phrase was passed to add words"));
    // Case and outer punctuation are removed, while the apostrophe inside "Don't" stays. "Dogs,"
    // and "dog" both count for the family dog, making 2, "Don't!" counts for do, and the unknown
    // red is skipped with a warning.
    Run("grant_words Dogs, dog red Don't!");
    EXPECT_EQ((*globals.Get<Dictionary<std::string, int>>("progress.words.dict")),
              (Dictionary<std::string, int>{{"dog", 2}, {"do", 1}}));
    EXPECT_THAT(*globals.Get<List<std::string>>("progress.words.list"), ElementsAre("dog", "do"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("red not contained in the word data"));
    Run("play_words");
    EXPECT_EQ(globals.Get<int>("progress.words.state"), 1);
}

// Stands in for the map and keeps the callback instead of calling it, so the test decides when the
// map is ready.
struct Map : IMapModel {
    static Map& Instance() { return Single<Map>(); }
    void SetSkillLevel(const std::string& id, bool isOpen, const Callback<void()>& done) override {
        activity = id;
        open = isOpen;
        callback = done;
    }
    void ShowAdventurePlayConfirm(const std::string&, const Callback<void()>&) override {}
    void ShowPronunciationPlayConfirm(const std::string&, const Callback<void()>&) override {}
    std::string activity;
    bool open = false;
    Callback<void()> callback;
};

TEST_F(SettingsCommandsTest, TheNextCommandWaitsUntilTheMapIsThere) {
    // The map has to be provided before the command runs, since the command looks it up then.
    Provided<IMapModel>::By<Map>();
    Run("set_skill a1 true\nset_gender m");
    EXPECT_EQ(Map::Instance().activity, "a1");
    EXPECT_TRUE(Map::Instance().open);
    // Both lines are queued, but the second is held back until the first reports that it is done.
    EXPECT_EQ(globals.Get<std::string>("prefs.gender"), "");
    Map::Instance().callback();
    // The callback merely frees the queue; the waiting line runs in the next step.
    app.Step(0.1);
    EXPECT_EQ(globals.Get<std::string>("prefs.gender"), "male");
}

TEST_F(SettingsCommandsTest, AllLocksAreLiftedAndSetAgain) {
    // The command is a switch: the first call lifts the locks and the second restores them. The
    // key in the store and the flag in the save must change together.
    Run("unlock_all");
    EXPECT_TRUE(globals.Get<bool>("progress.QA.unlock_all") && save.no_locks());
    Run("unlock_all");
    EXPECT_FALSE(globals.Get<bool>("progress.QA.unlock_all") || save.no_locks());
}

}  // namespace
