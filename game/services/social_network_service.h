#pragma once

#include "engine/vendor/social_network.h"

namespace game {

/// Tells the social network what the player has reached, if the player allows it and the build uses one
/// ("env.use_facebook"). The links by which its members come say which campaign brought them.
class SocialNetworkService {
public:
    static SocialNetworkService& Instance() { return engine::Single<SocialNetworkService>(); }
    void Begin();

    void LogTutorialCompletion(int completed);
    /// The type says what it was: "adventure", "assessment" or "pronunciation".
    void LogAdventureCompletion(const std::string& adventureID, const std::string& adventureName,
                                const std::string& type, int completed);
    void LogRegistration(const std::string& registrationMethod);
    void LogAppEvent(const std::string& eventName, double value, const engine::SocialNetwork::Parameters& parameters);

    /// Once a run, as soon as the player allows it.
    void ActivateApp();
    void DeepLinkCallback(const std::string& link);

private:
    void InitCallback();
    void ToggleCollectionPermissions(bool approved);

    bool activated_ = false;
};

}  // namespace game
