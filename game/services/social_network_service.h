#pragma once

#include "engine/vendor/social_network.h"

namespace game {

/// Tells the social network what the player has reached, if the player allows it and the build uses one.
class SocialNetworkService {
public:
    static SocialNetworkService& Instance() { return engine::Single<SocialNetworkService>(); }

    void LogTutorialCompletion(int completed);
    /// The type says what it was: "adventure", "assessment" or "pronunciation".
    void LogAdventureCompletion(const std::string& adventureID, const std::string& adventureName,
                                const std::string& type, int completed);
    void LogAppEvent(const std::string& eventName, double value, const engine::SocialNetwork::Parameters& parameters);
};

}  // namespace game
