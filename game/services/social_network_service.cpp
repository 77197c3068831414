/*
 * Reports progress to the social network, provided that the build uses it and the player has
 * approved anonymized data. Begin starts the network, and its callback then listens for changes of
 * permission and for resumes, and asks for the links that may have brought the player here. Both
 * conditions are checked again at each report, so a withdrawn permission takes effect at once.
 * Parameters of a link end up in the store as saved analytics values.
 */
#include "game/services/social_network_service.h"

#include "engine/text/text.h"
#include "game/core/env.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/vars.h"
#include "game/learning/neighbours/i_loader_model.h"
#include "game/services/permissions.h"

namespace game {

using engine::Bind;
using engine::SocialNetwork;

namespace {

bool IsUsed() { return Globals::Instance().Get<bool>(Env::UseFacebook); }
bool IsAllowed() { return Permissions::UserHasApproved(Permissions::PermissionTypes::ANONYMIZED_DATA); }

void StopAutoLogging() {
    SocialNetwork& network = SocialNetwork::Instance();
    // Before initialization there is nothing to switch off, and ActivateApp sets the right state
    // once the network is up.
    if (network.IsInitialized()) network.SetAutoLogging(false);
}

}  // namespace

void SocialNetworkService::Begin() {
    if (!IsUsed()) return engine::Log::Info("The social network is not enabled for this build");
    SocialNetwork& network = SocialNetwork::Instance();
    // Skips InitCallback, so calling Begin again adds no second listener and does not ask for the
    // links again.
    if (network.IsInitialized()) return ActivateApp();
    network.Initialize(Bind<&SocialNetworkService::InitCallback>(this));
}

void SocialNetworkService::InitCallback() {
    if (!IsUsed()) return;
    Globals::Instance().AddListener(Vars::Permissions::Persist::ANONYMIZED_DATA_GRANTED,
                                    Bind<&SocialNetworkService::ToggleCollectionPermissions>(this), false);
    auto& resume = EngineCallbacks::Instance().OnApplicationResume;
    // Removing first keeps a single registration on resume, however often this callback runs.
    resume.Remove(Bind<&SocialNetworkService::ActivateApp>(this));
    resume.Add(Bind<&SocialNetworkService::ActivateApp>(this));
    ActivateApp();
    SocialNetwork& network = SocialNetwork::Instance();
    network.FetchDeferredLink(Bind<&SocialNetworkService::DeepLinkCallback>(this));
    network.GetAppLink(Bind<&SocialNetworkService::DeepLinkCallback>(this));
}

void SocialNetworkService::ActivateApp() {
    if (!IsUsed()) return;
    if (!IsAllowed()) return StopAutoLogging();
    SocialNetwork& network = SocialNetwork::Instance();
    if (!network.IsInitialized()) return engine::Log::Error("The social network failed to initialize");
    // Also after the player has changed their mind twice.
    network.SetAutoLogging(true);
    // The exchange returns the old flag and sets it in one step, so later resumes and renewed
    // permission switch logging on but don't report another activation.
    if (!std::exchange(activated_, true)) network.ActivateApp();
}

void SocialNetworkService::ToggleCollectionPermissions(bool approved) {
    if (!IsUsed()) return;
    approved ? ActivateApp() : StopAutoLogging();
}

void SocialNetworkService::DeepLinkCallback(const std::string& link) {
    if (link.empty()) return;
    // The source is entered before the link is read. As the first value for a name wins, a
    // "utm_source" in the link cannot replace it.
    Dictionary<std::string, std::string> pairs{{"utm_source", SocialNetwork::kSource}};
    std::string_view query = link;
    if (const size_t scheme = query.find("://"); scheme != query.npos) query.remove_prefix(scheme + 3);
    if (const size_t mark = query.find('?'); mark != query.npos) query.remove_prefix(mark + 1);
    for (const std::string& piece : engine::text::Split(query, "&")) {
        const auto pair = engine::text::Split(piece, "=");
        if (pair.size() >= 2 && !pairs.Has(pair[0])) pairs[pair[0]] = pair[1];
    }
    for (const auto& [name, value] : pairs) {
        const std::string key = "env.analytics." + name;
        // The key is marked for saving before its value is set; the name a comes out as
        // "env.analytics.a".
        PersistenceShim::Instance().Persist(key);
        Globals::Instance().Set(key, value);
    }
    // Comes last, so that the loader finds the link's values in the store. It is also told about a
    // link without parameters, for which just the source is stored.
    Provided<ILoaderModel>::Instance().HandleFacebookDeepLink();
}

void SocialNetworkService::LogTutorialCompletion(int completed) {
    LogAppEvent(SocialNetwork::Events::TutorialCompleted, 0, {{SocialNetwork::ParameterNames::Success, completed}});
}

void SocialNetworkService::LogAdventureCompletion(const std::string& adventureID, const std::string& adventureName,
                                                  const std::string& type, int completed) {
    using Names = SocialNetwork::ParameterNames;
    // Reports are read in English, whatever the player speaks.
    const auto name = StringTable::TextOf(adventureName + "_en");
    // The adventure's name arrives as a text id, to which the lookup above adds the language: "x"
    // is read as "x_en".
    LogAppEvent(SocialNetwork::Events::LevelAchieved, 0,
                {{Names::Level, adventureID},
                 {Names::Description, name},
                 {Names::ContentType, type},
                 {Names::Success, completed}});
}

void SocialNetworkService::LogRegistration(const std::string& registrationMethod) {
    using Names = SocialNetwork::ParameterNames;
    LogAppEvent(SocialNetwork::Events::RegistrationCompleted, 0,
                {{Names::RegistrationMethod, registrationMethod}, {Names::Success, 1}});
}

void SocialNetworkService::LogAppEvent(const std::string& eventName, double value,
                                       const SocialNetwork::Parameters& parameters) {
    SocialNetwork& network = SocialNetwork::Instance();
    // An event that fails one of these checks is dropped, not kept for later, so progress made
    // before the player's approval is not reported afterwards.
    if (network.IsInitialized() && IsUsed() && IsAllowed()) network.LogEvent(eventName, value, parameters);
}

}  // namespace game
