/*
 * Posts the player's results as JSON to addresses looked up in the store. The two public senders
 * check the session first and then share Send, which logs the text, reads the address and starts
 * Upload as a routine, so the caller doesn't wait for the server.
 */
#include "game/services/dashboard.h"

#include "engine/core/log.h"
#include "engine/net/web.h"
#include "game/core/env.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/globals.h"
#include "game/services/permissions.h"

namespace game {

using engine::Log;

std::string Dashboard::session() {
    Globals& globals = Globals::Instance();
    const auto session = globals.Get<std::string>("runtime.dashboard.session");
    return session.empty() ? globals.Get<std::string>(Persist::ACCOUNT_TOKEN) : session;
}

void Dashboard::SendAdventureStats(const engine::Json& stats) {
    if (session().empty()) return Log::Error("No credentials available for sending");
    Send("Adventure", Env::dashboardSendAdventureData, stats);
}

void Dashboard::SendPronunciationStats(const engine::Json& stats) {
    // A session is enough by itself. The player's approval counts only when there is none, and the
    // post then carries an empty access_token.
    if (session().empty() && !Permissions::UserHasApproved(Permissions::PermissionTypes::ANONYMIZED_DATA)) return;
    Send("Pronunciation", Env::dashboardSendPronunciationData, stats);
}

void Dashboard::Send(std::string_view what, std::string_view endpoint, const engine::Json& stats) {
    const std::string text = stats.Dump();
    Log::Info("{} stats: {}", what, text);
    const auto address = Globals::Instance().Get<std::string>(endpoint);
    if (!address.empty()) EngineCallbacks::Instance().StartRoutine(Upload(address, text));
}

// Both strings are taken by value because the coroutine goes on after Send has returned and its
// locals are gone.
engine::Routine Dashboard::Upload(std::string address, std::string stats) {
    const engine::WebResponse response = co_await engine::Web::Instance().Post(
        address, stats, {{"Content-Type", "application/json"}, {"access_token", session()}});
    if (response.status >= 400) Log::Warning("The learning dashboard answered with {}", response.status);
    Log::Info("{}", response.body);
}

}  // namespace game
