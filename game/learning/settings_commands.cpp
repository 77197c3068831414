/*
 * Translates the words of a shell command into calls on the services that own the player's
 * settings and account. Commands with several arguments read them by position into the small
 * structs below, those with one word take it as it is, and many ignore their arguments. The work
 * is done by the service called, and a command is over when Exec() returns, except for
 * SetSkillLevelCommand, which stays retained until the map releases it. ToggleUnlockAll() is
 * different in that it keeps two switches in step, one in the persistence model and one in the
 * store.
 */
#include "game/learning/settings_commands.h"

#include "engine/core/log.h"
#include "game/content/language_service.h"
#include "game/content/variations/get_patches_helper.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/learning/activities/progress.h"
#include "game/learning/neighbours/i_account.h"
#include "game/learning/neighbours/i_customer_engagement.h"
#include "game/learning/neighbours/i_manager_model.h"
#include "game/learning/neighbours/i_map_model.h"
#include "game/learning/neighbours/i_notification_service.h"
#include "game/learning/neighbours/i_word_meter.h"
#include "game/ui/util.h"

namespace game {

using engine::Field;

namespace {

using Args = std::vector<std::string>;

// Positions start at 1 here and in the structs below, because element 0 of the arguments is not a
// parameter; AddWordsToMeterCommand skips it too.
struct ForceABTestArgs {
    std::string testID;
    std::string segmentID;
    static constexpr auto Fields() {
        return ListFields(Field("testID", &ForceABTestArgs::testID, {.position = 1}),
                          Field("segmentID", &ForceABTestArgs::segmentID, {.position = 2}));
    }
};
// "7 30 pm" gives hour 7, minutes 30 and ampm "pm". They are handed on as given, with no
// conversion to a 24-hour clock on the way.
struct DailyReminderArgs {
    int hour = 0;
    int minutes = 0;
    std::string ampm;
    static constexpr auto Fields() {
        return ListFields(Field("hour", &DailyReminderArgs::hour, {.position = 1}),
                          Field("minutes", &DailyReminderArgs::minutes, {.position = 2}),
                          Field("ampm", &DailyReminderArgs::ampm, {.position = 3}));
    }
};
struct SkillLevelArgs {
    std::string firstAdventure;
    bool openAdventure = false;
    static constexpr auto Fields() {
        return ListFields(Field("firstAdventure", &SkillLevelArgs::firstAdventure, {.position = 1}),
                          Field("openAdventure", &SkillLevelArgs::openAdventure, {.position = 2}));
    }
};
// Takes a boolean only. SetGenderCommand relies on the parser throwing for other words.
struct IsMaleArgs {
    bool isMale = false;
    static constexpr auto Fields() { return ListFields(Field("isMale", &IsMaleArgs::isMale, {.position = 1})); }
};

}  // namespace

void ForceABTestCommand::Exec(const Args& args) {
    const auto test = ArgParse<ForceABTestArgs>(args);
    GetPatchesHelper::forceABTestSegment(test.testID, test.segmentID);
}
void DontForceABTestCommand::Exec(const Args& args) { GetPatchesHelper::dontForceABTestSegment(ArgParseWord(args)); }
void ResetForceABTestCommand::Exec(const Args&) { GetPatchesHelper::resetABTests(); }

void SetDailyReminderCommand::Exec(const Args& args) {
    const auto time = ArgParse<DailyReminderArgs>(args);
    Provided<INotificationService>::Instance().SetupDailyReminder(time.hour, time.minutes, time.ampm);
}
void ClearDailyReminderCommand::Exec(const Args&) { Provided<INotificationService>::Instance().ClearDailyReminder(); }

void SetSkillLevelCommand::Exec(const Args& args) {
    const auto level = ArgParse<SkillLevelArgs>(args);
    // Must come before the call, since the map may release the command at any time from then on,
    // even before SetSkillLevel() returns. The arguments are parsed earlier, so a bad one throws
    // while nothing is retained yet.
    Retain();
    Provided<IMapModel>::Instance().SetSkillLevel(level.firstAdventure, level.openAdventure, BindRelease());
}

void ChooseNativeLanguageCommand::Exec(const Args& args) {
    LanguageService::Instance().SetLanguage(ArgParseWord(args));
}

void SetGenderCommand::Exec(const Args& args) {
    bool isMale = false;
    try {
        // "true" and "false" are read here. A word such as "female" throws instead, and its first
        // letter decides below: "female" gives false, "male" gives true.
        isMale = ArgParse<IsMaleArgs>(args).isMale;
    } catch (const ShellArgException&) {
        isMale = !ArgParseWord(args).starts_with('f');
    }
    Provided<IManagerModel>::Instance().SetGender(isMale);
}

void AddWordsToMeterCommand::Exec(const Args& args) {
    // One element means that only the command's own name is there. The words passed on start
    // behind it, so "hello world" arrives as two entries.
    if (args.size() < 2) return engine::Log::Error("No phrase was passed to add words");
    Provided<IWordMeter>::Instance().AddWords(Args(args.begin() + 1, args.end()));
}
void PublishWordMeterListCommand::Exec(const Args&) { Provided<IWordMeter>::Instance().PlayWordList(); }

void SignOutCommand::Exec(const Args&) { Provided<IAccount>::Instance().SignOut(); }
void InitializeLogoutCommand::Exec(const Args&) { Provided<IAccount>::Instance().InitializeLogout(); }
void RegisterCommand::Exec(const Args&) { Provided<IAccount>::Instance().StartAccountCreation(); }
void ManageAccountCommand::Exec(const Args&) { Provided<IAccount>::Instance().Manage(); }
void RecoveryCommand::Exec(const Args&) { Util::OpenURLInBrowser("env.recovery_url"); }
void MailListCommand::Exec(const Args&) { Provided<ICustomerEngagement>::Instance().SubscribeToMailingList(); }
// This is a key in the form of those that RecharginResource listens to, not an address, so the
// page is chosen in the config sheet and not in the code.
void TermsOfUseCommand::Exec(const Args&) { Util::OpenURLInBrowser("sheet.config.terms_of_use_link.value"); }
void PrivacyPolicyCommand::Exec(const Args&) { Util::OpenURLInBrowser("sheet.config.privacy_policy_link.value"); }

// Turns the present state of the key around, so calling it twice restores what was there. From
// false, both the persistence model and the key become true.
void ToggleUnlockAll() {
    Globals& globals = Globals::Instance();
    const bool unlocked = !globals.Get<bool>(Progress::QA::unlock_all);
    // First, as those who hear of the key look at both.
    PersistenceModel::main().SetNoLocks(unlocked);
    globals.Set(Progress::QA::unlock_all, unlocked);
}

void UnlockAllCommand::Exec(const Args&) {
    // Logged at error level although nothing has failed. Calling ToggleUnlockAll() directly leaves
    // no such entry.
    engine::Log::Error("Unlock all command called");
    ToggleUnlockAll();
}

}  // namespace game
