#include "game/services/social_network_service.h"

#include "game/core/globals.h"
#include "game/services/permissions.h"

namespace game {

using engine::SocialNetwork;

void SocialNetworkService::LogTutorialCompletion(int completed) {
    LogAppEvent(SocialNetwork::Events::TutorialCompleted, 0, {{SocialNetwork::ParameterNames::Success, completed}});
}

void SocialNetworkService::LogAdventureCompletion(const std::string& adventureID, const std::string& adventureName,
                                                  const std::string& type, int completed) {
    using Names = SocialNetwork::ParameterNames;
    // Reports are read in English, whatever the player speaks.
    const auto name = Globals::Instance().Get<std::string>("sheet.strings." + adventureName + "_en.text");
    LogAppEvent(SocialNetwork::Events::LevelAchieved, 0,
                {{Names::Level, adventureID},
                 {Names::Description, name},
                 {Names::ContentType, type},
                 {Names::Success, completed}});
}

void SocialNetworkService::LogAppEvent(const std::string& eventName, double value,
                                       const SocialNetwork::Parameters& parameters) {
    SocialNetwork& network = SocialNetwork::Instance();
    if (network.IsInitialized() && Globals::Instance().Get<bool>("env.use_social_network") &&
        Permissions::UserHasApproved(Permissions::PermissionTypes::ANONYMIZED_DATA))
        network.LogEvent(eventName, value, parameters);
}

}  // namespace game
