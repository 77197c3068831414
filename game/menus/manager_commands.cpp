/*
 * Turns console commands into calls on the menus' model, the lexicon and a few services.
 * ManagerCommands pairs each name with a maker; a command's Exec reads its arguments by position
 * and hands them to one operation. Commands that set a truth value share two templates, which take
 * the operation as a template argument. The two popup commands outlive Exec and end through a
 * callback.
 */
#include "game/menus/manager_commands.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/learning/settings_commands.h"
#include "game/loader/loader_model.h"
#include "game/menus/lexicon/lexicon.h"
#include "game/menus/manager_model.h"
#include "game/services/notification_service.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Field;
using engine::Log;

namespace {

using Args = std::vector<std::string>;

// The lambdas below are template arguments and can't capture anything, so they fetch the model
// here each time they run.
ManagerModel& Menus() { return ManagerModel::Instance(); }

// Position 1 is the first word after the command's name, which is itself args[0].
struct SwitchArgs {
    bool on = false;
    static constexpr auto Fields() { return ListFields(Field("on", &SwitchArgs::on, {.position = 1})); }
};

class BramUIExpressionEngineCommand : public ShellCommand {
    void Exec(const Args& args) override {
        if (args.empty()) return Log::Error("Must provide args to TARN.QRT.Bram.Manager.BramUIExpressionEngineCommand");
        if (args.size() < 2) return Log::Error("Incorrect number of args\nUsage: {} [expression]...", args[0]);
        // The words after the name are joined with single spaces: {"ee", "a", ">", "1"} evaluates
        // "a > 1". What the evaluation throws isn't caught here.
        Menus().ExecuteExpression(engine::text::Join({args.begin() + 1, args.end()}, " "));
    }
};

// A ShellArgException leaves Exec before Operation runs, so an unreadable argument changes
// nothing; it doesn't count as the default false.
template <void (*Operation)(bool)>
class SwitchCommand : public ShellCommand {
    void Exec(const Args& args) override { Operation(ArgParse<SwitchArgs>(args).on); }
};

/// Without an argument that reads as a truth value it does the opposite of what is.
template <void (*Operation)(bool), bool (*IsOn)()>
class ToggleCommand : public ShellCommand {
    void Exec(const Args& args) override {
        // The opposite of the present state is worked out first and replaced only if parsing
        // succeeds. With the lexicon open, "show_lexicon" gives false, while "show_lexicon true"
        // sets it to true again. Other exceptions than the one caught pass through.
        bool on = !IsOn();
        try {
            on = ArgParse<SwitchArgs>(args).on;
        } catch (const ShellArgException&) {
        }
        Operation(on);
    }
};

using ShowDictionaryCommand = ToggleCommand<[](bool on) { Menus().showDictionaryMenu = on; },
                                            [] { return bool(Menus().showDictionaryMenu); }>;
using ShowLexiconCommand = ToggleCommand<[](bool on) { Lexicon::Instance().Show(on); },
                                         [] { return bool(Menus().showLexiconMenu); }>;
using UseNativeLexiconCommand = ToggleCommand<[](bool on) { Lexicon::Instance().SetLexiconLanguage(on); },
                                              [] { return Globals::Instance().Get<bool>(Lexicon::USE_NATIVE); }>;
using OpenProfileMenuCommand = ToggleCommand<[](bool on) { Menus().SetProfileMenuVisibility(on); },
                                             [] { return bool(Menus().showProfileMenu); }>;
using BramUIToggleGameMenuCommand = SwitchCommand<[](bool on) { Menus().ToggleGameMenu(on); }>;
using BramUIAccountSettingsVisibilityCommand = SwitchCommand<[](bool on) { Menus().SetSettingsMenuVisibility(on); }>;
using BramUISetVoiceCommand = SwitchCommand<[](bool on) { Menus().SetAudioVoice(on); }>;
using BramUISetSFXCommand = SwitchCommand<[](bool on) { Menus().SetAudioSFX(on); }>;
using BramUISetQAUIVisibleCommand = SwitchCommand<[](bool on) { Menus().QA_EnableQAMenu(on); }>;

class OpenLexiconToWord : public ShellCommand {
    struct MyArgs {
        std::string word;
        bool useTagState = false;
        static constexpr auto Fields() {
            return ListFields(Field("word", &MyArgs::word, {.position = 1}),
                              Field("useTagState", &MyArgs::useTagState, {.position = 2}));
        }
    };
    void Exec(const Args& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        Lexicon::Instance().OpenToWord(myArgs.word, myArgs.useTagState);
    }
};

class ReminderPopupCommand : public ShellCommand {
    void Exec(const Args&) override {
        // The command has to live until the popup is done with it, so it retains itself before it
        // hands out the callback that releases it.
        Retain();
        NotificationService::ShowDailyReminderPrompt(BindRelease());
    }
};

class PerfectPronunciationPopupCommand : public ShellCommand {
    void Exec(const Args&) override {
        // This return has to stay before Retain: without a popup nobody would call the release,
        // and the command would never end.
        if (Globals::Instance().Get<bool>("pronunciation_played")) return;
        Retain();
        PopupFactoryService::Instance().ShowPopup("PerfectPronunciationPopup", BindRelease());
    }
};

class BramUIToggleInventoryCommand : public ShellCommand {
    struct MyArgs {
        int parameter = 0;
        static constexpr auto Fields() {
            return ListFields(Field("parameter", &MyArgs::parameter, {.position = 1}));
        }
    };
    void Exec(const Args& args) override {
        // The number is cast without a range check: 0 is CLOSE, 1 OPEN, 2 CLOSE_UNLOCK and 3
        // OPEN_LOCK. ToggleInventory compares with the named states, so another number, say 7,
        // acts like CLOSE.
        Menus().ToggleInventory(InventoryUIState(ArgParse<MyArgs>(args).parameter));
    }
};

class BramUIChangeSkillLevelCommand : public ShellCommand {
    // The word has to equal a level's name exactly, capitals included; otherwise the model logs a
    // warning and keeps the level.
    void Exec(const Args& args) override { Menus().SetSkillLevel(ArgParseWord(args)); }
};
class BramUIExitCommand : public ShellCommand {
    // The model refuses this while only one module is left.
    void Exec(const Args&) override { Menus().QuitFocusedModule(); }
};
class CloseAppCommand : public ShellCommand {
    void Exec(const Args&) override { LoaderModel::Instance().CloseApp(); }
};

}  // namespace

// Built anew at each call. ManagerModel calls it once to register and again to unregister, so the
// names must not depend on anything that changes in between, or a command would stay behind after
// the menus have gone.
CommandTable ManagerCommands() {
    return {{"ee", MakeCommand<BramUIExpressionEngineCommand>},
            {"force_abtest", MakeCommand<ForceABTestCommand>},
            {"dont_force_abtest", MakeCommand<DontForceABTestCommand>},
            {"reset_force_abtest", MakeCommand<ResetForceABTestCommand>},
            {"show_dictionary", MakeCommand<ShowDictionaryCommand>},
            {"show_lexicon", MakeCommand<ShowLexiconCommand>},
            {"show_lexicon_word", MakeCommand<OpenLexiconToWord>},
            {"change_lexicon_language", MakeCommand<UseNativeLexiconCommand>},
            {"show_reminder_popup", MakeCommand<ReminderPopupCommand>},
            {"show_pronunciation_popup", MakeCommand<PerfectPronunciationPopupCommand>},
            {"close_app", MakeCommand<CloseAppCommand>},
            {"show_profile_menu", MakeCommand<OpenProfileMenuCommand>},
            {"toggle_game_menu", MakeCommand<BramUIToggleGameMenuCommand>},
            {"toggle_inventory", MakeCommand<BramUIToggleInventoryCommand>},
            {"open_account_menu", MakeCommand<BramUIAccountSettingsVisibilityCommand>},
            {"toggle_voice_audio", MakeCommand<BramUISetVoiceCommand>},
            {"toggle_sfx", MakeCommand<BramUISetSFXCommand>},
            {"enable_qa_menu", MakeCommand<BramUISetQAUIVisibleCommand>},
            {"set_skill_level", MakeCommand<BramUIChangeSkillLevelCommand>},
            {"quit_current_module", MakeCommand<BramUIExitCommand>}};
}

}  // namespace game
