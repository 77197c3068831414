#include "game/services/dashboard.h"

#include "engine/core/log.h"
#include "engine/net/web.h"
#include "game/core/engine_callbacks.h"
#include "game/core/globals.h"

namespace game {

using engine::Log;

std::string Dashboard::session() { return Globals::Instance().Get<std::string>("runtime.dashboard.session"); }

void Dashboard::SendAdventureStats(const engine::Json& stats) {
    if (session().empty()) return Log::Error("No credentials available for sending");
    const std::string text = stats.Dump();
    Log::Info("Adventure stats: {}", text);
    EngineCallbacks::Instance().StartRoutine(
        Upload(Globals::Instance().Get<std::string>("env.dashboard_adventure_data_endpoint"), text));
}

engine::Routine Dashboard::Upload(std::string address, std::string stats) {
    const engine::WebResponse response = co_await engine::Web::Instance().Post(
        address, stats, {{"Content-Type", "application/json"}, {"access_token", session()}});
    Log::Info("{}", response.body);
}

}  // namespace game
