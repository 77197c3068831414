/*
 * Carries out the shell commands that any shell can offer, each as an override of `Exec`. The
 * arguments include the command's own name at index 0, so what the user typed begins at 1.
 * Single-word commands read it with `ArgParseWord`, others describe their fields in a local
 * `MyArgs`, and the work then goes to a service. `WaitTime` and `ApplyPatchCommand` outlast
 * `Exec`: they call `Retain()` and end with a later `Release()`.
 */
#include "game/loader/common_commands.h"

#include "engine/core/log.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "game/content/variations/variation_service.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/events/timing_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/core/store/secret_keys.h"
#include "game/learning/neighbours/i_manager_model.h"
#include "game/learning/resources/resource_model.h"
#include "game/services/customer_engagement.h"
#include "game/ui/popups/popup_manager_service.h"
#include "game/ui/util.h"

namespace game {

using Args = std::vector<std::string>;
using engine::Log;

void RemoveModuleCommand::Exec(const Args& args) { ModuleManagerService::Instance().Quit(ArgParseWord(args)); }
void FocusModuleCommand::Exec(const Args& args) { ModuleManagerService::Instance().Focus(ArgParseWord(args)); }

void PrintVarCommand::Exec(const Args& args) {
    const std::string key = ArgParseWord(args);
    // The key is tested before the store is read, so a secret's value is never fetched here, and
    // the mask looks the same whether or not a value is set.
    Log::Info("{}", IsSecretKey(key) ? "********" : Globals::Instance().Get<std::string>(key));
}

void SetVarCommand::Exec(const Args& args) {
    struct MyArgs {
        std::string variable, value;
        static constexpr auto Fields() {
            return ListFields(engine::Field("variable", &MyArgs::variable, {.position = 1}),
                              engine::Field("value", &MyArgs::value, {.position = 2}));
        }
    };
    const auto myArgs = ArgParse<MyArgs>(args);
    // The value goes in as a string, even if the text looks like a number or a truth value.
    Globals::Instance().Set(myArgs.variable, myArgs.value);
}

void DirCommand::Exec(const Args& args) { Log::Info("{}", Util::GetDirectoryContents(ArgParseWord(args))); }

void TimerDumpCommand::Exec(const Args&) { TimingService::Instance().Print(); }
void ResetSavedDataCommand::Exec(const Args&) { PersistenceModel::main().reset(); }

void GrantResourceCommand::Exec(const Args& args) {
    struct MyArgs {
        int count = 0;
        std::string resourceId;
        static constexpr auto Fields() {
            return ListFields(engine::Field("count", &MyArgs::count, {.position = 1}),
                              engine::Field("resourceId", &MyArgs::resourceId, {.position = 2}));
        }
    };
    const auto myArgs = ArgParse<MyArgs>(args);
    // The count is typed first but passed second: "5 gem" becomes `GrantResource("gem", 5)`.
    ResourceModel::GrantResource(myArgs.resourceId, myArgs.count);
}

void WaitTime::Exec(const Args& args) {
    struct MyArgs {
        float time = 0;
        static constexpr auto Fields() { return ListFields(engine::Field("time", &MyArgs::time, {.position = 1})); }
    };
    const float time = ArgParse<MyArgs>(args).time;
    // Retained only after the arguments are parsed, so a parse that throws leaves nothing
    // retained. It must precede the timer, whose callback is the matching release.
    Retain();
    EventTimerService::RunOnce(BindRelease(), time);
}

void ApplyPatchCommand::Exec(const Args& args) {
    const std::string sheet = ArgParseWord(args);
    Retain();
    // The returned handle is dropped because the end is reported through `FinishApplyPatch`, which
    // must run for the command to finish.
    VariationService::Instance().ApplyNativePatchAsync(sheet, BindSelf<&ApplyPatchCommand::FinishApplyPatch>()).Drop();
}
void ApplyPatchCommand::FinishApplyPatch(const std::string&) { Release(); }

void VideoCommand::Exec(const Args& args) { Util::PlayVideo(ArgParseWord(args)); }
void IntroVideoCommand::Exec(const Args&) { Provided<IManagerModel>::Instance().PlayIntro(); }
void OpenURLCommand::Exec(const Args& args) { Util::OpenURLInBrowser(ArgParseWord(args)); }

void ClearBrowserCacheCommand::Exec(const Args&) {
    Log::Info("Clearing browser cache");
    engine::Browser::Instance().ClearCache();
}

void ClipboardCommand::Exec(const Args& args) {
    // Index 0 is the command's name, so fewer than two entries means there is nothing to copy, and
    // the clipboard keeps its content. With "a" and "b" after the name, "a b" is copied.
    if (args.size() < 2) return;
    if (Util::CopyToClipboard(engine::text::Join(Args(args.begin() + 1, args.end()), " ")))
        Log::Info("Copied");
    else
        Log::Warning("Not copied");
}

void ClosePopupShellCommand::Exec(const Args&) {
    try {
        PopupManagerService::Instance().closePopup();
    } catch (const std::exception&) {
        // There is none, which is what was wanted.
    }
}

void ReviewCommand::Exec(const Args&) { CustomerEngagement::LaunchPlatformAppReview(); }
void ReviewDivertCommand::Exec(const Args&) { CustomerEngagement::SendFeedback(); }

}  // namespace game
