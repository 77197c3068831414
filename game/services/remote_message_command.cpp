/*
 * Carries out the command inside the push message whose data is in the store. The message is a
 * dictionary of texts: "command" picks the action, and "data" holds a JSON object, itself stored
 * as text, with the arguments. RunRemoteMessageData reports the command to analytics and hands the
 * data to one of the Open functions, which checks its arguments and then calls the map, the
 * lexicon or the browser.
 */
#include "game/services/remote_message_command.h"

#include <optional>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "game/core/store/provided.h"
#include "game/core/store/vars.h"
#include "game/learning/neighbours/i_lexicon.h"
#include "game/learning/neighbours/i_map_model.h"
#include "game/services/all_analytics_services.h"
#include "game/services/direct_sales.h"
#include "game/services/messaging_service.h"
#include "game/ui/util.h"

namespace game {

using engine::Json;
using engine::Log;

namespace {

std::string Text(std::string_view key) { return Globals::Instance().Get<std::string>(key); }

std::optional<Json> ReadPayload(const std::string* data) {
    std::optional<Json> payload;
    // The parse runs guarded, so malformed text leaves the payload empty instead of ending the
    // command with an exception. A null pointer, broken JSON and valid JSON that is no object,
    // such as a list, all end in the same warning.
    if (data) engine::Guarded("reading a push message's data", [&] { payload = Json::Parse(*data); });
    if (!payload || !payload->IsObject()) {
        Log::Warning("MessagingService-MessageCommand: message does not contain command data");
        return std::nullopt;
    }
    return payload;
}

void OpenLevel(const std::string& command, const std::string* data) {
    // Checked before the payload is read: a message must not pull the player out of an adventure
    // or a pronunciation lesson that is under way.
    if (Globals::Instance().Get<bool>(Vars::Adventure::IN_ADVENTURE) || !Text("runtime.pronunciation.sheet").empty())
        return Log::Warning("MessagingService-MessageCommand: player is already in an adventure");
    const auto payload = ReadPayload(data);
    if (!payload) return;
    if (!payload->Has("level"))
        return Log::Warning("MessagingService-MessageCommand: {} command does not contain level", command);
    const std::string level = (*payload)["level"].Text();
    // A level exists if its activity has an id in the store. For level "a1" the key is
    // "sheet.activities.a1.id", and an empty text there stops the command before the map is asked
    // to show it.
    if (Text("sheet.activities." + level + ".id").empty()) return Log::Warning("Couldn't find level: {}", level);
    if (command == "adventure")
        Provided<IMapModel>::Instance().ShowAdventurePlayConfirm(level);
    else
        Provided<IMapModel>::Instance().ShowPronunciationPlayConfirm(level);
}

void OpenWord(const std::string* data) {
    const auto payload = ReadPayload(data);
    if (!payload) return;
    if (!payload->Has("word"))
        Log::Warning("MessagingService-MessageCommand: dictionary command does not contain word");
    Provided<ILexicon>::Instance().OpenToWord((*payload)["word"].Text(), false);
}

void OpenLink(const std::string* data) {
    const auto payload = ReadPayload(data);
    if (!payload) return;
    std::string address = (*payload)["url"].Text();
    if (address.empty()) return Log::Warning("MessagingService-MessageCommand: link command does not contain url");
    // Before anybody takes it for the name of a key and reads that.
    if (!Util::ValidateURL(address)) return Log::Warning("Invalid URL passed: {}", address);
    // The sponsor's id is added only when there is one, so other links open with the address as it
    // was sent.
    if (const std::string sponsor = Text(DirectSalesVars::SPONSOR); !sponsor.empty())
        address = Util::CreateURLWithQueryString(address, {"aff_id=" + sponsor});
    Util::OpenURLInBrowser(address);
}

}  // namespace

void RunRemoteMessageData() {
    const auto message = Globals::Instance().Get<Dictionary<std::string, std::string>>(MessageVariables::DATA);
    const std::string* command = message->Find("command");
    if (!command) return Log::Warning("MessagingService-MessageCommand: message does not contain command");
    const std::string* data = message->Find("data");
    // Logged before the command is recognized, so unknown commands are counted as well; "link"
    // becomes "remote_command_link".
    AllAnalyticsServices::Instance().LogEvent("messaging", "message", "remote_command_" + *command, 1);
    if (*command == "adventure" || *command == "pronunciation") return OpenLevel(*command, data);
    if (*command == "dictionary") return OpenWord(data);
    if (*command == "link") return OpenLink(data);
    Log::Warning("Invalid command found: {}", *command);
}

}  // namespace game
