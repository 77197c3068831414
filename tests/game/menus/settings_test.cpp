/*
 * Drives the settings menu by clicking its rows, then compares what the switch shows with the key
 * or model behind it and, where it matters, with the text in the save. The fixture sets up a
 * remote store and the saving of preferences before it opens the menu, so a test begins with the
 * rows on the screen. Rows are named by their path, and helpers read a switch, click it or answer
 * the question it raises. Menus and popups need time to come and go, so app.Run(0.5) stands
 * between an act and the look at its result. Two tests build on MenusTest directly and leave the
 * settings closed.
 */
#include "engine/assets/resources.h"
#include "engine/audio/audio.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/content/language_service.h"
#include "game/core/console/console_register_service.h"
#include "game/core/env_model.h"
#include "game/core/persistence/mock_persistence_strategy.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/string_table.h"
#include "game/learning/neighbours/i_notification_service.h"
#include "game/learning/prefs.h"
#include "game/learning/resources/resource_model.h"
#include "game/learning/settings_commands.h"
#include "game/loader/dev_commands.h"
#include "game/menus/manager_config_model.h"
#include "game/menus/settings/bram_ui_account_settings_view.h"
#include "game/menus/settings/set_daily_reminder_view.h"
#include "game/services/customer_engagement.h"
#include "game/services/permissions.h"
#include "game/services/qa_model.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/popups/popup_manager_service.h"
#include "tests/game/menus/menus_support.h"

using namespace engine;
using namespace game;

namespace {

/// A store that takes copies and never says a word.
struct SilentStore : MockPersistenceStrategy {
    // The row for online copies is offered on the strength of this answer. A later test puts the
    // plain mock in its place and the row goes.
    bool KeepsCopies() const override { return true; }
};

// Opens the settings for each test and gives the shorthand for reading and turning a row.
class SettingsTest : public MenusTest {
public:
    SettingsTest() {
        // Has to come before the menu opens, because the tests that change the store reopen the
        // menu before they look at its rows.
        save.setRemoteStrategy(std::make_shared<SilentStore>());
        // Ties the preference keys to the save. The tests that read a preference back with
        // save.getString rely on it.
        PersistenceShim::Instance().PersistAll(Prefs());
        Open();
        menus.SetSettingsMenuVisibility(true);
        app.Run(0.5);
    }
    // Looks at the part of the toggle that is shown for "on" and not at the key, so that a test
    // can hold the two against each other.
    bool IsOn(const std::string& row) { return Part("Settings", row + "/End/Control").Get<SettingsToggle>()->on->IsActiveSelf(); }
    void Turn(const std::string& row) { Click(Part("Settings", row + "/End/Control")); }
    bool SyncsByItself() { return save.getBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN); }
    /// To the question on the screen.
    void Answer(bool yes) {
        Object* question = Find("ChoiceWindow");
        // A failed ASSERT returns from this helper alone. The test that called it goes on, and its
        // later checks may then fail as well.
        ASSERT_TRUE(question);
        app.Run(0.5);
        // The two buttons aren't built alike: the click for yes goes to a child of the button, the
        // one for no to the button itself.
        Click(*question->Child(yes ? "Out/In/Page/Content/Buttons/Confirm/Ticket" : "Out/In/Page/Content/Buttons/Cancel"));
        app.Run(0.5);
    }

    // Set before the body of the constructor runs, which already uses it.
    PersistenceModel& save = PersistenceModel::main();
};

// Goes once through the chain from click to switch to key to save, and for the gender to the
// model.
TEST_F(SettingsTest, TheySayWhatTheyDoAndAreSaved) {
    // Just the first entry spells out std::pair. The type of the list is deduced from it and the
    // braces after it are converted.
    for (const auto& [row, key] : {std::pair{"Left/Voices", Prefs::voiceEnabled}, {"Left/Effects", Prefs::sfxEnabled}}) {
        EXPECT_TRUE(IsOn(row) && globals.Get<bool>(key)) << row;
        Turn(row);
        EXPECT_FALSE(IsOn(row) || globals.Get<bool>(key)) << row;
        // The save holds text, so a switched off preference reads "False" there, with a capital.
        EXPECT_EQ(save.getString(key), "False");
    }
    // Read before the turn, so the test holds whichever gender the game begins with. The switch
    // stands on for male.
    const bool wasMale = GameConfigModel::Instance().isMale();
    Turn("Right/Gender");
    EXPECT_EQ(GameConfigModel::Instance().isMale(), !wasMale);
    EXPECT_EQ(IsOn("Right/Gender"), !wasMale);
}

// Compares the beginning of what is heard with the beginning of the clip, sample by sample, for
// both directions of each switch.
TEST_F(SettingsTest, ASwitchSoundsAsItTurns) {
    Audio::Instance().KeepMix();
    // Called for its effect alone, since the result is dropped. It stands before the clicks that
    // should be heard.
    EffectSounds::Instance();
    /// From where it sets in, and of a mix its left side.
    const auto beginning = [](std::span<const float> sound, size_t sides) {
        // Skips the silence at the start in strides of a whole frame. The stride keeps to the left
        // side of a mix, where samples alternate left and right. In a silent mix of 8 samples it
        // goes 0, 2, 4, 6 and stops there, so it doesn't run past the end.
        size_t at = 0;
        while (at + sides < sound.size() && std::abs(sound[at]) < 0.001f) at += sides;
        std::vector<float> begins;
        // The cap of 2000 gives both sides of the comparison the same length, which Pointwise
        // demands. A clip with less than that after its silence would be compared with a longer
        // mix and fail.
        for (; at < sound.size() && begins.size() < 2000; at += sides) begins.push_back(sound[at]);
        return begins;
    };
    for (const char* row : {"Left/Voices", "Left/Effects", "Right/Gender"})
        for (int turn = 0; turn < 2; ++turn) {
            // Chosen before the turn: a switch that is on now is about to go off.
            const char* sound = IsOn(row) ? "toggle_off" : "toggle_on";
            // Lets the sound of the turn before die away, as it would otherwise be mixed into this
            // one.
            app.Run(0.5);
            // The result is dropped on purpose, so that the next TakeMix begins at the click.
            Audio::Instance().TakeMix();
            // Raised ahead of Turn, while the switch still stands as it did when the name of the
            // sound was picked.
            TouchEvents::Instance().onClick(&Part("Settings", std::string(row) + "/End/Control"));
            Turn(row);
            const auto heard = beginning(Audio::Instance().TakeMix(), 2);
            const auto clip = Resources::Instance().LoadClip(std::string("sound/effects/") + sound);
            // The mix is read with two sides and the clip with one. The tolerance of 0.01 leaves
            // room for small differences from mixing.
            EXPECT_THAT(heard, testing::Pointwise(testing::FloatNear(0.01f), beginning(clip->Samples(), 1)))
                << row << " " << sound;
        }
}

// Here the keys are changed behind the menu's back, and the switches must follow while it stays
// open.
TEST_F(SettingsTest, TheSwitchesFollowTheirKeys) {
    for (const char* gender : {"female", "male"}) {
        globals.Set(Prefs::gender, std::string(gender));
        // The std::string on the right makes this a comparison of texts. Two bare const char*
        // would compare addresses.
        EXPECT_EQ(IsOn("Right/Gender"), gender == std::string("male"));
    }
    for (const auto& [row, key] : {std::pair{"Left/Voices", Prefs::voiceEnabled}, {"Left/Effects", Prefs::sfxEnabled}})
        for (const bool on : {false, true}) {
            globals.Set(key, on);
            EXPECT_EQ(IsOn(row), on) << row;
        }
}

// Builds a row from text with a key that the fixture doesn't mention, to show that a new switch
// needs a template and the name of its variable, and no code of its own.
TEST_F(SettingsTest, ANewSwitchNeedsNoMoreThanItsKey) {
    const auto row = Template::Read(R"({"template": "menus/SettingRow", "children": [{"name": "End", "children": [
        {"template": "menus/SettingSwitch", "name": "Control",
         "components": [{"type": "SettingsToggle", "variable": "prefs.subtitles"}]}]}]})", "a row");
    Object& control = *row->Instantiate(&root).Child("End/Control");
    app.Step();
    // The key has no value yet and counts as off, so the first click gives true and the second
    // false.
    for (const bool isOn : {true, false}) {
        Click(control);
        EXPECT_EQ(globals.Get<bool>("prefs.subtitles"), isOn);
        EXPECT_EQ(control.Get<SettingsToggle>()->on->IsActiveSelf(), isOn);
    }
}

// Unlike a plain switch, this row opens a question, and the switch shows the answer.
TEST_F(SettingsTest, TheAnswerAboutDataCanBeChanged) {
    Permissions::Init();
    // Yes comes first, so that the no has something to overturn.
    for (const bool isYes : {true, false}) {
        Click(Part("Settings", "Left/Consent/End/Control"));
        Object* question = Find("Permissions_AnonymizedData");
        ASSERT_TRUE(question);
        app.Run(0.5);
        Click(*question->Child(isYes ? "Out/In/Page/Content/Buttons/Yes" : "Out/In/Page/Content/Buttons/No"));
        app.Run(0.5);
        EXPECT_EQ(Permissions::UserHasApproved(Permissions::PermissionTypes::ANONYMIZED_DATA), isYes);
        EXPECT_EQ(IsOn("Left/Consent"), isYes);
    }
}

TEST_F(SettingsTest, CopiesAreOfferedOnlyWhereThereIsAStore) {
    // These references are used again after the menu has been closed and reopened. That works
    // because closing hides the rows and doesn't destroy them.
    const Object &copy = Part("Settings", "Right/Copy"), &account = Part("Settings", "Right/Account");
    EXPECT_TRUE(copy.IsActive());
    EXPECT_FALSE(account.IsActive()) << "nobody can sign in";
    const Object& heading = Part("Settings", "Right/Journal");
    // Which rows are offered is looked at after a fresh opening. The test says nothing of a menu
    // that stays open while the store changes.
    const auto openAgain = [&] {
        menus.SetSettingsMenuVisibility(false);
        app.Run(0.5);
        menus.SetSettingsMenuVisibility(true);
        app.Run(0.5);
    };
    // With an address for signing in, the account row has a reason to be there. Its place is then
    // measured while the copy row still stands above it.
    globals.Set("env.authenticate_url", "https://example.com/sign-in");
    openAgain();
    const float below = account.LocalPosition().y;
    save.setRemoteStrategy(std::make_shared<MockPersistenceStrategy>());
    openAgain();
    EXPECT_FALSE(copy.IsActive());
    // Heights grow upwards, so a row that moves up gains 160.
    EXPECT_NEAR(account.LocalPosition().y, below + 160, 1) << "the rows below move up";
    EXPECT_TRUE(heading.IsActive());
    // Takes away the last reason for the account row. With the copy row gone too, the heading has
    // to go as well.
    globals.Delete("env.authenticate_url");
    openAgain();
    EXPECT_FALSE(heading.IsActive()) << "there is nothing below it";
}

TEST_F(SettingsTest, LettersAreOfferedOnlyWhereSomebodyTakesThem) {
    const auto isSeen = [&](const char* row) { return Part("Settings", row).IsActive(); };
    // A reference into the model, so the assignments in the loop change what the menu reads.
    std::string& feedback = EnvModel::Instance().reviewDivertURL;
    // Goes through the four combinations. The heading has to show in three of them and be gone
    // when both addresses are empty.
    for (const bool hasFeedback : {false, true})
        for (const bool hasList : {false, true}) {
            feedback = hasFeedback ? "https://example.com/feedback" : "";
            globals.Set("sheet.config.mailing_list_url.value", std::string(hasList ? "https://example.com/mail" : ""));
            menus.SetSettingsMenuVisibility(false);
            app.Run(0.5);
            menus.SetSettingsMenuVisibility(true);
            app.Run(0.5);
            EXPECT_EQ(isSeen("Right/Feedback"), hasFeedback);
            EXPECT_EQ(isSeen("Right/MailingList"), hasList);
            EXPECT_EQ(isSeen("Right/Letters"), hasFeedback || hasList);
        }
    // Command("close_popup") further down needs the commands registered first.
    ConsoleRegisterService::Instance().RegisterAll(Loader::DevCommands());
    // The last round of the loop has left both addresses set, so both buttons are there to click.
    // Their paths end differently, one in Control and one in default.
    for (const auto& [button, popup] : {std::pair{"Right/Feedback/End/Control", "ReviewPopup"},
                                        {"Right/MailingList/End/default", "MailingListPopup"}}) {
        Click(Part("Settings", button));
        EXPECT_TRUE(Find(popup));
        Command("close_popup");
        app.Run(0.5);
    }
    // The button goes while the menu is open, without the reopening that the addresses had above.
    globals.Set(CustomerEngagement::MAILING_LIST_STATE, "success");
    EXPECT_FALSE(isSeen("Right/MailingList/End/default")) << "who is on the list isn't asked again";
}

TEST_F(SettingsTest, TheRemindersTimeIsReadAsOnTheClocksOfTheLanguage) {
    // 3:05 in the afternoon, a time that reads differently on both kinds of clock: {time} gives
    // 3:05 and {time24} gives 3 + 12, so 15:05.
    Provided<INotificationService>::Instance().SetupDailyReminder(3, 5, "PM");
    const Label& time = *Part("Settings", "Left/Practice/Time").Get<Label>();
    // The language decides by the order of its placeholders whether the half of the day comes
    // before or after the time, and it can leave it out.
    const struct {
        std::string text, afternoon, shown;
    } clocks[] = {{"{time} {half}", "PM", "3:05 PM"}, {"{half} {time}", "오후", "오후 3:05"}, {"{time24}", "PM", "15:05"}};
    for (const auto& clock : clocks) {
        globals.Set(StringTable::KeyOf("clock_time"), clock.text);
        globals.Set(StringTable::KeyOf("clock_pm"), clock.afternoon);
        // The label begins with words of its own, so its end is compared. The space in front makes
        // sure that 3:05 isn't the tail of a longer number.
        EXPECT_THAT(time.Text(), testing::EndsWith(" " + clock.shown));
    }
}

TEST_F(SettingsTest, TheReminderAsksForItsTimeAndShowsWhetherItIsSet) {
    // Fixes the clock's texts here, so that the times expected below don't hang on a string sheet.
    for (const auto& [id, text] : {std::pair{"clock_time", "{time} {half}"}, {"clock_am", "AM"}, {"clock_pm", "PM"}})
        globals.Set(StringTable::KeyOf(id), text);
    EXPECT_FALSE(IsOn("Left/Practice"));
    // With no reminder set, the turn opens the prompt. The switch goes on after a time has been
    // chosen.
    Turn("Left/Practice");
    EXPECT_FALSE(IsOn("Left/Practice")) << "there is no time yet";
    Object* prompt = Find("SetDailyReminderPrompt");
    ASSERT_TRUE(prompt);
    app.Run(0.5);
    const auto& wheels = *prompt->Get<SetDailyReminderView>();
    // Reads the place anew at each call, so the same lambda serves before and after the alignment
    // changes. It measures the parent that holds the wheel.
    const auto at = [](const Ref<Wheel>& wheel) { return wheel->object().Parent()->Position().x; };
    EXPECT_TRUE(at(wheels.hour) < at(wheels.minute) && at(wheels.minute) < at(wheels.period));
    // For a script that runs from the right, the half of the day moves to the front, but hour and
    // minute stay in that order.
    globals.Set(Prefs::nativeTextAlignment, int(TextAlignment::Right));
    EXPECT_TRUE(at(wheels.period) < at(wheels.hour) && at(wheels.hour) < at(wheels.minute)) << "digits keep their order";
    globals.Set(Prefs::nativeTextAlignment, int(TextAlignment::Left));
    prompt->Get<SetDailyReminderView>()->SetTime();
    app.Run(0.5);
    EXPECT_TRUE(IsOn("Left/Practice"));
    // Minutes since midnight: 15 * 60 = 900 is 3:00 PM, where the wheels stand when nobody has
    // moved them.
    EXPECT_EQ(GameConfigModel::Instance().practiceReminderTime(), 900);
    const Label& time = *Part("Settings", "Left/Practice/Time").Get<Label>();
    EXPECT_THAT(time.Text(), testing::EndsWith(" 3:00 PM"));
    // 65 minutes are one hour and five, so 1:05 AM. The time changes first and the words after it,
    // and the label has to follow both.
    GameConfigModel::Instance().SetPracticeReminderTime(65);
    globals.Set("sheet.strings.settings_reminder_time.text", "Cada día a las");
    EXPECT_EQ(time.Text(), "Cada día a las 1:05 AM") << "it follows the language";
    // Going off needs no prompt. It clears the label along with the reminder.
    Turn("Left/Practice");
    EXPECT_FALSE(IsOn("Left/Practice") || GameConfigModel::Instance().practiceReminderEnabled());
    EXPECT_EQ(time.Text(), "");
}

// Confirming dialogs share the one event ConfirmParameters::OK. The menu may heed it just while
// its own question is open, or the yes to some other dialog would turn the online copy on.
TEST_F(SettingsTest, OnlyAYesToItsOwnQuestionTurnsTheOnlineCopyOn) {
    EXPECT_FALSE(IsOn("Right/Copy"));
    dispatcher.Dispatch(ConfirmParameters::OK);
    EXPECT_FALSE(SyncsByItself());
    Turn("Right/Copy");
    Answer(false);
    dispatcher.Dispatch(ConfirmParameters::OK);
    EXPECT_FALSE(SyncsByItself() || IsOn("Right/Copy")) << "that was another dialog's yes";
    Turn("Right/Copy");
    // Closing without an answer is a third way out of the question, and it too must end the
    // waiting for a yes.
    PopupManagerService::Instance().closePopup();
    dispatcher.Dispatch(ConfirmParameters::OK);
    EXPECT_FALSE(SyncsByItself()) << "the question went without an answer";

    Turn("Right/Copy");
    Answer(true);
    EXPECT_TRUE(SyncsByItself() && IsOn("Right/Copy"));
    // Copying once and copying at each sign-in are separate choices, so the key must outlast this
    // click.
    Click(Part("Settings", "Right/CopyNow/End/Control"));
    EXPECT_TRUE(SyncsByItself()) << "copying now leaves the switch alone";
    Turn("Right/Copy");
    EXPECT_FALSE(SyncsByItself() || IsOn("Right/Copy"));
}

// Follows one copy that the player asked for to its failure, and then a save that nobody asked
// for.
TEST_F(SettingsTest, ACopyThatFailsLateIsToldAndLaterOnesSayNothing) {
    Click(Part("Settings", "Right/CopyNow/End/Control"));
    Answer(true);
    // The loading succeeds and the failure comes after it, so a menu that stopped listening at the
    // first good news would miss it.
    dispatcher.Dispatch(PersistenceModel::REMOTE_LOAD_COMPLETE);
    dispatcher.Dispatch(PersistenceModel::REMOTE_FAIL);
    app.Run(0.5);
    ASSERT_TRUE(Find("AdvConfirmCancelWindow"));
    PopupManagerService::Instance().closePopup();
    app.Run(0.5);
    // The copy the player asked for is over by now. A save that completes later must not open a
    // window again.
    dispatcher.Dispatch(PersistenceModel::REMOTE_SAVE_COMPLETE);
    app.Run(0.5);
    EXPECT_FALSE(Find("AdvConfirmCancelWindow"));
}

// Fills words, preferences, reminder, language and a resource, then resets and looks for what is
// left of them.
TEST_F(SettingsTest, AResetAsksFirstAndLeavesAFreshGame) {
    const auto words = Share(Dictionary<std::string, int>{{"bench", 3}});
    // Tied to the save before the words are set, so the reset has a stored copy to clear as well.
    PersistenceShim::Instance().PersistAll(Progress::Words());
    globals.Set(Progress::Words::dict, words);
    globals.Set(Prefs::voiceEnabled, false);
    // A count that stands as bare text in both the save and the globals. The reset must clear it
    // though no resource in this test answers to the name.
    save.setString("progress.resources.never_asked_for", "1");
    globals.Set("progress.resources.never_asked_for", std::string("1"));
    Provided<INotificationService>::Instance().SetupDailyReminder(7, 15, "AM");
    LanguageService::Instance().Init();
    GameConfigModel::Instance().SetNativeLanguage("Korean");
    globals.Set("languages.ko.chosen", true);
    ResourceModel::Instance().getResourceByID("SOFT")->SetCurrentCount(40);
    Click(Part("Settings", "Reset"));
    // A no must leave things as they were, which the count of 40 shows.
    Answer(false);
    EXPECT_EQ(ResourceModel::Instance().getResourceValue("SOFT"), 40);

    Click(Part("Settings", "Reset"));
    Answer(true);
    EXPECT_EQ(ResourceModel::Instance().getResourceValue("SOFT"), 0);
    // The reset leaves an empty dictionary in place of the old one, not a missing one. This line
    // dereferences it without asking.
    EXPECT_TRUE((globals.Get<Dictionary<std::string, int>>(Progress::Words::dict)->empty()));
    EXPECT_TRUE(globals.Get<bool>(Prefs::voiceEnabled)) << "its default";
    EXPECT_EQ(GameConfigModel::Instance().nativeLanguage(), "");
    EXPECT_FALSE(globals.Get<bool>("languages.ko.chosen")) << "nothing is ticked where it is asked for again";
    // With the menu gone, the checks look at models and keys and no longer at rows.
    EXPECT_FALSE(menus.context()) << "the menus have gone";
    EXPECT_FALSE(menus.showSettingsMenu);
    EXPECT_FALSE(globals.Get<bool>(Prefs::practiceReminders));
    EXPECT_EQ(globals.Get<int>("progress.resources.never_asked_for"), 0);
    // What comes from now on is saved again.
    globals.Set(Prefs::voiceEnabled, false);
    // Shows that the tie between preferences and save outlives the reset. Without it the game
    // would play on and lose each later change.
    EXPECT_EQ(save.getString(Prefs::voiceEnabled), "False");
}

// Plays the start of the game twice with a restart in between. Both rounds must lift the loading
// screen and begin with the language.
TEST_F(MenusTest, AfterAResetTheFirstQuestionsComeAgain) {
    LoadCourse();
    // Gives the first question of the list that is on the screen, or an empty text when there is
    // none, which ends the loop below.
    const auto asked = [] {
        for (const char* question : {"LanguageSelectPopup", "GenderSelectPopup", "Permissions_AnonymizedData"})
            if (Find(question)) return std::string(question);
        return std::string();
    };
    for (const char* start : {"the first time", "after the reset"}) {
        LoadingService::Instance().Show();
        World::Instance().LoadAdditive("FirstTimeMenu").Drop();
        app.Run(0.5);
        EXPECT_FALSE(LoadingService::Instance().visible()) << start;
        EXPECT_EQ(asked(), "LanguageSelectPopup") << start;
        // Closing one question may bring up the next, so it asks again after each. The menu for
        // the first time has to unload itself once none is left.
        while (!asked().empty()) {
            PopupManagerService::Instance().closePopup();
            app.Run(0.5);
        }
        EXPECT_FALSE(modules.Contains("FirstTimeMenu")) << start;
        while (LoadingService::Instance().visible()) LoadingService::Instance().Hide();
        dispatcher.Dispatch(BramblewickEvent::RESTART);
    }
}

TEST_F(SettingsTest, TheLogOfTheSaveLeavesTheSignInOut) {
    // One entry that must stay out of the log and one that must appear in it. Without the second,
    // an empty log would pass.
    save.setString(Persist::ACCOUNT_TOKEN, "secret");
    save.setString("progress.note", "plain");
    // Takes away what was logged before the click, so the second TakeLog holds the list alone.
    TakeLog(LogLevel::Info);
    Click(Part("Settings", "Tools/Log"));
    const auto log = TakeLog(LogLevel::Info);
    EXPECT_THAT(log, testing::Contains(testing::HasSubstr("progress.note:plain\r\n")));
    EXPECT_THAT(log, testing::Each(testing::Not(testing::HasSubstr("secret"))));
}

TEST_F(SettingsTest, TheTestersSwitchesShowWhatIsOnAndGoOffAgain) {
    QAModel& model = QAModel::Instance();
    // The tools carry their toggle on the row itself, without End/Control, so IsOn doesn't fit
    // here.
    const auto isLit = [&](const char* tool) {
        return Part("Settings", std::string("Tools/") + tool).Get<SettingsToggle>()->on->IsActiveSelf();
    };
    // Kept since an earlier run, in which the tools were open.
    ToggleUnlockAll();
    // Staging and the unlocking are on before the first look, so the lamps must show a state that
    // no click of this test brought about.
    model.ForceStagingManifest = true;
    model.allowQATools = true;
    ManagerConfigModel::Instance().enableQAUIButton = true;
    EXPECT_TRUE(isLit("Unlock") && isLit("Staging"));
    EXPECT_FALSE(isLit("Overlay"));
    const struct {
        const char* tool;
        // The lambdas have different types, and std::function gives them a common one for the
        // array.
        std::function<bool()> isOn;
    } switches[] = {{"Unlock", [&] { return save.no_locks(); }},
                    {"Overlay", [&] { return model.qaUIVisible(); }},
                    {"Staging", [] {
                         // A second model that begins afresh shows what a next run would find, and
                         // not just what this one holds in memory.
                         QAModel next;
                         next.Begin();
                         return next.ForceStagingManifest;
                     }}};
    // Three turns bring a switch to the opposite of where it began: the overlay goes on, off, on
    // and ends lit, the other two end dark.
    for (const auto& [tool, isOn] : switches)
        for (int i = 0; i < 3; ++i) {
            const bool before = isLit(tool);
            Click(Part("Settings", std::string("Tools/") + tool));
            EXPECT_EQ(isOn(), !before) << tool;
            EXPECT_EQ(isLit(tool), !before) << tool;
        }
    EXPECT_TRUE(isLit("Overlay"));
    // Changed past the menu, and the lamp has to follow.
    model.SetQaUIVisible(false);
    EXPECT_FALSE(isLit("Overlay")) << "an adventure that ends switches it off";
}

TEST_F(SettingsTest, TheHiddenMenuOpensOnlyToQuickTaps) {
    const auto& menu = *Menu("SecretQa?menu=secret_qa").Get<BaseMenuView>();
    // Ten taps are twice as many as are needed below, but a second apart they don't add up. The
    // pause after the last keeps it out of the quick series.
    for (int i = 0; i < 10; ++i) {
        Click(Part("Settings", "Version"));
        app.Run(1);
    }
    EXPECT_FALSE(menu.Showing());
    for (int i = 0; i < 5; ++i) Click(Part("Settings", "Version"));
    EXPECT_TRUE(menu.Showing());
}

TEST_F(MenusTest, TheWheelsBeginAtTheTimeThatWasSet) {
    struct Case {
        int minutes;
        const char *hour, *minute, *period;
    };
    // The edges of a clock of twelve hours: minute 0 and minute 720 both read 12, and 780 is the
    // first to go back to 1. 545 is 9 * 60 + 5, and its minute is "5" without a zero in front.
    for (const Case& time : {Case{0, "12", "0", "AM"}, Case{59, "12", "59", "AM"}, Case{545, "9", "5", "AM"},
                             Case{720, "12", "0", "PM"}, Case{779, "12", "59", "PM"}, Case{780, "1", "0", "PM"}}) {
        GameConfigModel::Instance().SetPracticeReminderTime(time.minutes);
        // A new view for each time, so nothing of the case before stays on the wheels.
        SetDailyReminderView& view = With<SetDailyReminderView>(Object::New("Prompt", &root));
        view.InitSettings();
        EXPECT_EQ(view.GetHour(), time.hour) << time.minutes;
        EXPECT_EQ(view.GetMinute(), time.minute) << time.minutes;
        EXPECT_EQ(view.GetPeriod(), time.period) << time.minutes;
    }
}

}  // namespace
