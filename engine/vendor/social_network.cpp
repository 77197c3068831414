/*
 * Answers through the main queue, so `done` runs after the request has returned, with the link as
 * it was when asked.
 */
#include "engine/vendor/social_network.h"

#include "engine/core/main_queue.h"

namespace engine {

void SocialNetworkStandIn::Initialize(Callback<void()> done) {
    MainQueue::Post([done] {
        // Looked up anew, as another service may be in use by then.
        if (auto* standIn = dynamic_cast<SocialNetworkStandIn*>(&Instance())) standIn->isInitialized = true;
        done();
    });
}

void SocialNetworkStandIn::FetchDeferredLink(Callback<void(const std::string&)> done) {
    MainQueue::Post([done, link = deferredLink] { done(link); });
}

void SocialNetworkStandIn::GetAppLink(Callback<void(const std::string&)> done) {
    MainQueue::Post([done, link = appLink] { done(link); });
}

}  // namespace engine
