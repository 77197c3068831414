/*
 * Links the question about anonymized data to console commands, which open the popup or hand the
 * player's answer to Permissions. The console knows the commands only after RegisterCommands.
 * ChooseQuestion decides which text stands under QUESTION in the store, so it has to run before
 * the popup shows it.
 */
#include "game/services/anonymized_data.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/console/console_register_service.h"
#include "game/core/env.h"
#include "game/core/store/redirect.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/services/permissions.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;

namespace {
constexpr auto kPermission = Permissions::PermissionTypes::ANONYMIZED_DATA;
}

void AnonymizedData::RegisterCommands() {
    ConsoleRegisterService::Instance().RegisterAll({{Commands::REQUESTED, Bind<&AnonymizedData::RequestPermissions>()},
                                                    {Commands::GRANTED, Bind<&AnonymizedData::GrantPermissions>()},
                                                    {Commands::DECLINED, Bind<&AnonymizedData::DeclinePermissions>()},
                                                    {Commands::SKIPPED, Bind<&AnonymizedData::SkipPermissions>()}});
}

void AnonymizedData::ChooseQuestion() {
    // Looks at the setting only at the time of the call, so the environment must be loaded before,
    // and a later change needs another call.
    const bool isVoiceSent = !Globals::Instance().Get<std::string>(Env::voiceServer).empty();
    Redirect::Create(StringTable::KeyOf(isVoiceSent ? TextIds::consentTextVoice : TextIds::consentText),
                     std::string(QUESTION));
}

void AnonymizedData::RequestPermissions(const List<std::string>& args) {
    // The first entry is the command itself, so two entries mean one argument.
    if (args.size() > 2) return engine::Log::Warning("Too many arguments for request permissions - anonymized data");
    // "anonymized_data_permission_requested TRUE" forces the question, as case doesn't matter;
    // another word is accepted but has no effect.
    const bool force = args.size() == 2 && engine::text::EqualsIgnoringCase(args[1], "true");
    if (Permissions::ShouldRequestPermissions(kPermission, force))
        PopupFactoryService::Instance().ShowPopup("Permissions_AnonymizedData");
}

void AnonymizedData::GrantPermissions() { Permissions::PermissionGranted(kPermission); }
void AnonymizedData::DeclinePermissions() { Permissions::PermissionDeclined(kPermission); }

}  // namespace game
