/*
 * Builds the table that ties command names to the classes behind them, and defines the commands
 * that nothing outside this table needs. `LoaderModel::StartServices` registers the table once at
 * the start, after which a name typed or run from content leads to a command's `Exec`. The
 * commands here turn their words into arguments and hand them to a service. The two popup commands
 * stay retained until the popup service calls back; the others are done when `Exec` returns.
 */
#include "game/loader/dev_commands.h"

#include "game/content/downloads/content_manifest.h"
#include "game/content/language_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/loader/stats_toggle_command.h"
#include "game/learning/settings_commands.h"
#include "game/loader/common_commands.h"
#include "game/services/all_analytics_services.h"
#include "game/services/customer_engagement.h"
#include "game/services/direct_sales.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using Args = std::vector<std::string>;
using engine::Log;

namespace {

/// "MODULE [PICTURE [HINT]]"
class CmdLineStartModuleCommand : public ShellCommand {
    void Exec(const Args& args) override {
        // Checked on its own first, because the usage message below reads `args[0]`.
        if (args.empty()) return Log::Error("Must provide args to CmdLineStartModuleCommand");
        // The size counts the command's name: 2 is the module alone, 3 adds the picture and 4 the
        // hint.
        if (args.size() < 2 || args.size() > 4)
            return Log::Error("Incorrect number of args\nUsage: {} [module] [image path]", args[0]);
        // Optional words that were left out become empty strings. "start Tutorial" ends in
        // `LoadModule("Tutorial", "", "")`.
        const auto word = [&](size_t at) { return at < args.size() ? args[at] : std::string(); };
        ModuleManagerService::Instance().LoadModule(args[1], word(2), word(3));
    }
};

/// "[CATEGORY [ACTION [LABEL]]]": an event to look for at the receivers.
class DevConsoleAnalyticsCommand : public ShellCommand {
    void Exec(const Args& args) override {
        if (args.empty()) return Log::Error("Must provide args to DevConsoleAnalyticsCommand");
        // Each word falls back to its own default, so arguments can only be left out from the end.
        // With "analytics shop buy" the category is "shop", the action is "buy" and the label
        // keeps its default. Words after the third are ignored.
        const auto word = [&](size_t at, const char* otherwise) { return at < args.size() ? args[at] : otherwise; };
        const std::string category = word(1, "testLabel1"), action = word(2, "testAction1"),
                          label = word(3, "testCategory1");
        // The same number is sent and logged, so the line in the log can be matched with what
        // arrives at a receiver.
        constexpr int kValue = 89;
        AllAnalyticsServices::Instance().LogEvent(category, action, label, kValue);
        Log::Info("analytics sent category:{} action: {} label: {} value: {}", category, action, label, kValue);
    }
};

/// "installation" or "login"
class DirectSalesReportingCommand : public ShellCommand {
    void Exec(const Args& args) override { DirectSales::ReportEvent(ArgParseWord(args)); }
};

/// "POPUP": runs until the popup has gone.
class GenericPopupCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const std::string popup = ArgParseWord(args);
        // Must come before `ShowPopup`, which may run its callback during the call when there is
        // no popup to show. The release would otherwise come before the retain it belongs to.
        Retain();
        PopupFactoryService::Instance().ShowPopup(popup, BindRelease());
    }
};
/// The same, but only the first time for this player.
class PopupOnceCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const std::string popup = ArgParseWord(args);
        Retain();
        // The command ends only when this callback runs. That holds for a popup that was shown
        // before as well: without the callback the command would stay retained.
        PopupFactoryService::Instance().ShowPopupOnce(popup, BindRelease());
    }
};

class ResetLanguageCommand : public ShellCommand {
    void Exec(const Args&) override { LanguageService::Instance().ResetLanguage(); }
};
class RetryContentManifest : public ShellCommand {
    void Exec(const Args&) override { ContentManifest::Instance().Retry(); }
};

/// "TITLE_KEY MESSAGE_KEY LABEL"
class ChallengeCommand : public ShellCommand {
    // The positions are those in the argument list, where 0 is the command's name. Changing one
    // changes what existing content has to write.
    struct MyArgs {
        std::string ChallengeTitle, ChallengeMessage, ChallengeAnalyticsLabel;
        static constexpr auto Fields() {
            return ListFields(
                engine::Field("ChallengeTitle", &MyArgs::ChallengeTitle, {.position = 1}),
                engine::Field("ChallengeMessage", &MyArgs::ChallengeMessage, {.position = 2}),
                engine::Field("ChallengeAnalyticsLabel", &MyArgs::ChallengeAnalyticsLabel, {.position = 3}));
        }
    };
    void Exec(const Args& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        // The first two arguments are passed on as keys, not as finished text; nothing is looked
        // up here.
        CustomerEngagement::IssueChallenge(myArgs.ChallengeTitle, myArgs.ChallengeMessage,
                                           myArgs.ChallengeAnalyticsLabel);
    }
};

/// "ACTIVITY STARS COMMAND LABEL": runs the command, with "|" for blanks, if the activity has so many stars.
class ScoreConditionalRunCommand : public ShellCommand {
    struct MyArgs {
        std::string AdventureID;
        // A float, so a threshold such as 2.5 can be given as well as whole stars.
        float RequiredScore = 0;
        std::string Command, ChallengeLabel;
        static constexpr auto Fields() {
            return ListFields(engine::Field("AdventureID", &MyArgs::AdventureID, {.position = 1}),
                              engine::Field("RequiredScore", &MyArgs::RequiredScore, {.position = 2}),
                              engine::Field("Command", &MyArgs::Command, {.position = 3}),
                              engine::Field("ChallengeLabel", &MyArgs::ChallengeLabel, {.position = 4}));
        }
    };
    void Exec(const Args& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        // The score isn't checked here; the condition and the command travel together and
        // `CustomerEngagement` decides. The entries are found by these key names, so renaming one
        // has to be done on both sides. The command is a single argument and keeps its bars: with
        // "A1 2 start|Tutorial first", "command" is "start|Tutorial", "requiredScore" is 2 and
        // "label" is "first".
        CustomerEngagement::RunIfChallengeAchieved(ChallengeTypes::SCORE, {{"adventure", myArgs.AdventureID},
                                                                           {"requiredScore", myArgs.RequiredScore},
                                                                           {"label", myArgs.ChallengeLabel},
                                                                           {"command", myArgs.Command}});
    }
};

}  // namespace

// The names are what content and buttons write, so renaming an entry breaks whatever still uses
// the old name, whereas a class can be renamed freely. The two often differ: "sleep" runs
// `WaitTime` and "print_dir" runs `DirCommand`. Each name stands here once, and a new command
// needs its own. `MakeCommand` is named without being called, so the table holds the means of
// making a command rather than a command that is shared between runs.
CommandTable Loader::DevCommands() {
    return {{"stop", MakeCommand<RemoveModuleCommand>},
            {"start", MakeCommand<CmdLineStartModuleCommand>},
            {"focus", MakeCommand<FocusModuleCommand>},
            {"analytics", MakeCommand<DevConsoleAnalyticsCommand>},
            {"dump_timer", MakeCommand<TimerDumpCommand>},
            {"print_var", MakeCommand<PrintVarCommand>},
            {"set_var", MakeCommand<SetVarCommand>},
            {"print_dir", MakeCommand<DirCommand>},
            {"send_direct_sales_event", MakeCommand<DirectSalesReportingCommand>},
            {"unlock_all", MakeCommand<UnlockAllCommand>},
            {"reset_save", MakeCommand<ResetSavedDataCommand>},
            {"stats", MakeCommand<StatsToggleCommand>},
            {"set_daily_reminder", MakeCommand<SetDailyReminderCommand>},
            {"clear_daily_reminder", MakeCommand<ClearDailyReminderCommand>},
            {"sleep", MakeCommand<WaitTime>},
            {"set_skill", MakeCommand<SetSkillLevelCommand>},
            {"apply_patch", MakeCommand<ApplyPatchCommand>},
            {"grant_resources", MakeCommand<GrantResourceCommand>},
            {"grant_words", MakeCommand<AddWordsToMeterCommand>},
            {"play_words", MakeCommand<PublishWordMeterListCommand>},
            {"play_video", MakeCommand<VideoCommand>},
            {"play_intro", MakeCommand<IntroVideoCommand>},
            {"show_popup", MakeCommand<GenericPopupCommand>},
            {"show_popup_once", MakeCommand<PopupOnceCommand>},
            {"choose_native_language", MakeCommand<ChooseNativeLanguageCommand>},
            {"set_gender", MakeCommand<SetGenderCommand>},
            {"sign_out", MakeCommand<SignOutCommand>},
            {"terms_of_use", MakeCommand<TermsOfUseCommand>},
            {"privacy_policy", MakeCommand<PrivacyPolicyCommand>},
            {"recover_password", MakeCommand<RecoveryCommand>},
            {"register", MakeCommand<RegisterCommand>},
            {"open_url", MakeCommand<OpenURLCommand>},
            {"reset_language", MakeCommand<ResetLanguageCommand>},
            {"begin_logout", MakeCommand<InitializeLogoutCommand>},
            {"close_popup", MakeCommand<ClosePopupShellCommand>},
            {"manage_account", MakeCommand<ManageAccountCommand>},
            {"copy_to_clipboard", MakeCommand<ClipboardCommand>},
            {"clear_browser_cache", MakeCommand<ClearBrowserCacheCommand>},
            {"review_divert", MakeCommand<ReviewDivertCommand>},
            {"review_app", MakeCommand<ReviewCommand>},
            {"mail_list", MakeCommand<MailListCommand>},
            {"challenge", MakeCommand<ChallengeCommand>},
            {"score_conditional_run", MakeCommand<ScoreConditionalRunCommand>},
            {"retry_content_manifest", MakeCommand<RetryContentManifest>}};
}

}  // namespace game
