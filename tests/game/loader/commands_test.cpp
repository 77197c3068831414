/*
 * Types lines into the game's developer console and checks what they log, store, report or show.
 * The fixture registers the loader's commands and offers Logged, which gives back what a single
 * line adds to the log. Single lines run at once through Command, with one frame after them, while
 * scripts are queued in a Shell and move on as frames run. Those tests therefore alternate app.Run
 * with looks at the store, where a variable set by the script tells how far it has come. Popups,
 * the browser, the device and the analytics are read back through their own objects after the line
 * has run.
 */
#include "engine/core/clock.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/widgets/ui_root.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_model.h"
#include "game/devtools/command_set.h"
#include "game/learning/activities/activity_vo.h"
#include "game/learning/activities/objectives_model.h"
#include "game/loader/dev_commands.h"
#include "game/loader/loader_model.h"
#include "game/services/permissions.h"
#include "tests/game/loader/loader_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LoaderCommandsTest : public LoaderTest {
public:
    // Registration may log too, so the Info log is emptied last and a test starts with a clean
    // one.
    LoaderCommandsTest() {
        ConsoleRegisterService::Instance().RegisterAll(Loader::DevCommands());
        TakeLog(LogLevel::Info);
    }
    /// What a line logs, besides what the engine always does.
    std::vector<std::string> Logged(const std::string& line, LogLevel level = LogLevel::Info) {
        // Taking the log also empties it. What is returned therefore holds this line's messages
        // and those of the one frame that Command steps after it, at the asked level.
        TakeLog(level);
        Command(line);
        return TakeLog(level);
    }
    // As a member with an initializer it is made before the constructor's body runs, so a UI root
    // exists before the first command is registered.
    Object& screen = UiRoot::New("UI");
};

TEST_F(LoaderCommandsTest, TheStoreIsReadAndSet) {
    EXPECT_THAT(Logged("set_var a.b hello"), IsEmpty());
    EXPECT_THAT(Logged("print_var a.b"), ElementsAre("hello"));
    // A key that was never set still gives one log entry with an empty text, not silence.
    EXPECT_THAT(Logged("print_var a.unset"), ElementsAre(""));
    Command("set_var a.c 2");
    // print_dir takes a prefix and puts all it finds into one entry, joined by line breaks.
    EXPECT_THAT(Logged("print_dir a."), ElementsAre(HasSubstr("a.b\na.c")));
}

TEST_F(LoaderCommandsTest, NobodysAccountIsPrinted) {
    // The mask has eight stars though "secret" has six letters, so it tells nothing of the length.
    for (const char* key : {"persist.account.token", "runtime.account.password_input"}) {
        globals.Set(key, "secret");
        EXPECT_THAT(Logged(std::string("print_var ") + key), ElementsAre("********"));
    }
}

TEST_F(LoaderCommandsTest, SleepHoldsTheNextLine) {
    Clock::Instance().SetWallClock(DateTime::From({.year = 2024}));
    const auto shell = Shell::New();
    // The first line waits half a second, so after 0.4 s nothing is set. At 0.6 s the wait is over
    // and the rest has run: the sleep without a number logs an error, sleep -1 doesn't wait
    // either, and a ends as 2.
    shell->Queue("sleep 0.5\nset_var a 1\nsleep\nsleep -1\nset_var a 2");
    app.Run(0.4);
    EXPECT_EQ(globals.Get<std::string>("a"), "");
    app.Run(0.2);
    EXPECT_EQ(globals.Get<std::string>("a"), "2") << "a wrong line holds nothing up";
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("SHELL ARGPARSE: Too few args supplied")));
}

TEST_F(LoaderCommandsTest, AModuleIsStartedWithPictureAndHint) {
    // No argument and four arguments are both refused. Three pass the check, as the next line
    // shows, though the usage text names two.
    for (const char* line : {"start", "start a b c d"})
        EXPECT_THAT(Logged(line, LogLevel::Error),
                    ElementsAre("Incorrect number of args\nUsage: start [module] [image path]"));
    EXPECT_THAT(Logged("start Nowhere picture hint", LogLevel::Error), Contains(HasSubstr("Nowhere must be added")));
    EXPECT_THAT(Logged("focus Nowhere", LogLevel::Error),
                ElementsAre("Trying to bring non-existent module to focus: Nowhere"));
    EXPECT_THAT(Logged("stop Nowhere", LogLevel::Error), ElementsAre("Trying to remove non-existent module: Nowhere"));
}

TEST_F(LoaderCommandsTest, AnalyticsFillInWhatIsMissing) {
    // Drops what starting up has reported, so that the last check sees just the events of the two
    // commands.
    TakeReports();
    // Arguments are filled in by position: with a and b given, label and value get their defaults,
    // and with nothing given all four do.
    EXPECT_THAT(Logged("analytics a b"),
                ElementsAre("analytics sent category:a action: b label: testCategory1 value: 89"));
    Command("analytics");
    EXPECT_THAT(TakeReports(), ElementsAre("a/b/testCategory1/89", "testLabel1/testAction1/testCategory1/89"));
}

TEST_F(LoaderCommandsTest, APopupHoldsTheScriptUntilItCloses) {
    const auto shell = Shell::New();
    // ComingSoon holds the script before a is set. Closing it lets a become 1, Nothing can't be
    // shown and is passed over, a becomes 2, and show_popup_once holds the script again. After the
    // second closing the repeated show_popup_once is skipped and a becomes 3.
    shell->Queue(
        "show_popup ComingSoon\nset_var a 1\nshow_popup Nothing\nset_var a 2\nshow_popup_once ComingSoon\n"
        "show_popup_once ComingSoon\nset_var a 3");
    app.Run(0.5);
    EXPECT_EQ(globals.Get<std::string>("a"), "");
    Command("close_popup");
    app.Run(0.5);
    EXPECT_EQ(globals.Get<std::string>("a"), "2") << "one that can't be shown holds nothing up";
    Command("close_popup");
    app.Run(0.5);
    EXPECT_EQ(globals.Get<std::string>("a"), "3") << "the second time it isn't shown";
    TakeLog(LogLevel::Error);
    // With no popup left, closing is quiet and not an error.
    EXPECT_THAT(Logged("close_popup", LogLevel::Error), IsEmpty());
}

TEST_F(LoaderCommandsTest, ClipboardBrowserAndStore) {
    // The arguments arrive split at blanks and are joined again with a single one, so two spaces
    // become one.
    EXPECT_THAT(Logged("copy_to_clipboard hello  world"), ElementsAre("Copied"));
    EXPECT_EQ(Device::Instance().Clipboard(), "hello world");
    EXPECT_THAT(Logged("copy_to_clipboard"), IsEmpty());
    EXPECT_THAT(Logged("clear_browser_cache"), ElementsAre("Clearing browser cache"));
    EXPECT_EQ(Browser::Instance().CacheClears(), 1);
    Command("open_url https://example.com/");
    EXPECT_THAT(Browser::Instance().Opened(), ElementsAre("https://example.com/"));
    // These keys must not be replaced by their values on the way out. The browser command gets the
    // bare key, which is no URL, and the clipboard receives the key's name instead of the secret.
    for (const std::string key : {"persist.account.token", "runtime.account.password_input", "env.messaging.token"}) {
        globals.Set(key, "https://example.com/secret");
        EXPECT_THAT(Logged("print_var " + key), ElementsAre("********"));
        EXPECT_THAT(Logged("open_url " + key, LogLevel::Warning), ElementsAre("Invalid URL passed: " + key));
        Command("copy_to_clipboard " + key);
        EXPECT_EQ(Device::Instance().Clipboard(), key);
    }
    // Still the one page opened before the loop.
    EXPECT_EQ(Browser::Instance().Opened().size(), 1u);
    // The address is read when the command runs, and it goes out as a link of the device, not
    // through the browser object.
    EnvModel::Instance().reviewURL = "https://example.com/review";
    Command("review_app");
    EXPECT_THAT(Device::Instance().OpenedLinks(), ElementsAre("https://example.com/review"));
}

TEST_F(LoaderCommandsTest, ResourcesAndTheSave) {
    Command("grant_resources 5 gems");
    EXPECT_EQ(PersistenceModel::main().getString("progress.resources.gems"), "5");
    // The count comes first. In the wrong order "gems" would have to be a number, and the command
    // ends with an error about its type.
    EXPECT_THAT(Logged("grant_resources gems 5", LogLevel::Error),
                ElementsAre(HasSubstr("Incompatible type for arg count")));
    Command("reset_save");
    EXPECT_EQ(PersistenceModel::main().getString("progress.resources.gems"), "");
}

TEST_F(LoaderCommandsTest, APatchThatFailsDoesntHoldTheScript) {
    const auto shell = Shell::New();
    shell->Queue("apply_patch nowhere\nset_var a 1");
    // How long the patch takes to fail isn't fixed, so frames run until the second line has had
    // its effect.
    EXPECT_TRUE(RunUntil([&] { return globals.Get<std::string>("a") == "1"; }));
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(testing::StartsWith("PATCH FAIL: nowhere ")));
}

TEST_F(LoaderCommandsTest, EnoughStarsRunACommand) {
    ObjectivesModel::Instance().activities["adv3"] = std::make_shared<ActivityVO>();
    globals.Set("progress.activities.adv3.stars", 2);
    TakeReports();
    // Bars take the place of blanks inside the command to run, which keeps it one argument. Two
    // stars are too few for 2.5, and adv4 has no activity, so even a threshold of 0 doesn't help
    // it. Two against 2 is enough, since equal counts.
    Command("score_conditional_run adv3 2.5 set_var|a|no quest");
    Command("score_conditional_run adv4 0 set_var|a|no quest");
    EXPECT_EQ(globals.Get<std::string>("a"), "");
    Command("score_conditional_run adv3 2 set_var|a|yes quest");
    EXPECT_EQ(globals.Get<std::string>("a"), "yes");
    // Three calls make two events: one of the two that ran nothing isn't reported. The value is 0
    // for failed and 1 for passed.
    EXPECT_THAT(TakeReports(), ElementsAre("MAP/CONDITIONAL/quest_failed/0", "MAP/CONDITIONAL/quest_passed/1"));
}

TEST_F(LoaderCommandsTest, AChallengeShowsTheTextsOfItsKeys) {
    // The name of the popup is itself read from the sheet, so it must be set before the command
    // runs.
    globals.Set("sheet.config.challenge_popup.value", "ComingSoon");
    globals.Set("sheet.strings.t.text", "Again?");
    TakeReports();
    // The first two arguments are keys, not texts. The second has no text here, and the challenge
    // is issued all the same.
    Command("challenge sheet.strings.t.text sheet.strings.m.text label");
    EXPECT_EQ(globals.Get<std::string>("runtime.challenge.title"), "Again?");
    EXPECT_THAT(TakeReports(), ElementsAre("popup_ComingSoon", "MAP/CHALLENGE_ISSUED/label/0"));
}

TEST_F(LoaderCommandsTest, TheLibraryRunsWhatASetNames) {
    auto& library = ConsoleCommands::CommandLibrary::Instance();
    library.Register<CommandSet>();
    library.Register("c", nullptr);
    TakeLog(LogLevel::Error);
    // Four lines but one message: an empty line, blanks alone and an unregistered name must not
    // add errors of their own.
    for (const char* line : {"", "  ", "d", " c  word"}) library.Execute(line);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Wooohooo! the command ran"));
    EXPECT_EQ(library.List(), "c");
}

TEST_F(LoaderCommandsTest, StatsAreSwitched) {
    Command("stats");
    EXPECT_TRUE(LoaderModel::Instance().showStats());
    Command("stats");
    EXPECT_FALSE(LoaderModel::Instance().showStats());
}

TEST_F(LoaderCommandsTest, ConsentIsAskedUntilThereIsAnAnswer) {
    constexpr auto kData = Permissions::PermissionTypes::ANONYMIZED_DATA;
    Permissions::Init();
    // Tells whether the request brought up its popup, and closes it so that the next call starts
    // without one. The argument is glued to the command's name, so it must bring its own leading
    // blank.
    const auto asks = [&](const std::string& line) {
        Command("anonymized_data_permission_requested" + line);
        const bool asked = Find("Permissions_AnonymizedData") != nullptr;
        Command("close_popup");
        return asked;
    };
    EXPECT_TRUE(asks(""));
    // Skipping is no answer and the question comes again. Declining is one, and after it the plain
    // request stays quiet, while an argument of true, in capitals too, asks once more. Two
    // arguments are refused with a warning.
    Command("anonymized_data_permission_skipped");
    EXPECT_TRUE(asks(" no"));
    Command("anonymized_data_permission_declined");
    EXPECT_FALSE(Permissions::UserHasApproved(kData));
    EXPECT_FALSE(asks(""));
    EXPECT_TRUE(asks(" TRUE"));
    EXPECT_FALSE(asks(" true true"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("Too many arguments for request permissions - anonymized data"));
    Command("anonymized_data_permission_granted");
    EXPECT_TRUE(Permissions::UserHasApproved(kData));
    EXPECT_FALSE(asks(" false"));
    EXPECT_EQ(PersistenceModel::main().getString("persist.permissions.anonymized_data.granted"), "True");
}

}  // namespace
