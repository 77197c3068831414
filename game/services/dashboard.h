#pragma once

#include "engine/core/json.h"
#include "engine/core/routine.h"

namespace game {

/// The learning dashboard, where the player's results are collected. They are sent once, and nobody waits for it.
class Dashboard {
public:
    /// Sends nothing without a session, which is logged.
    static void SendAdventureStats(const engine::Json& stats);
    /// Without a session these go only if the player has agreed to anonymized data.
    static void SendPronunciationStats(const engine::Json& stats);
    /// The token of the player's session there: by default the account's. Empty for none.
    static std::string session();

private:
    static void Send(std::string_view what, std::string_view endpoint, const engine::Json& stats);
    static engine::Routine Upload(std::string address, std::string stats);
};

}  // namespace game
