/*
 * Plays a push service whose requests end with the preset `outcome`. Topics change at once and
 * only if that outcome is `Completed`, while the returned task finishes later through the main
 * queue.
 */
#include "engine/vendor/push_messages.h"

#include "engine/core/main_queue.h"
#include "engine/files/preferences.h"

namespace engine {

namespace {
constexpr char kTokenAtStartKey[] = "push.tokenAtStart";
}

bool PushMessagesStandIn::IsTokenAskedAtStart() const { return Preferences::Instance().GetInt(kTokenAtStartKey) != 0; }
void PushMessagesStandIn::SetTokenAskedAtStart(bool on) { Preferences::Instance().SetInt(kTokenAtStartKey, on); }

Task<PushMessages::Outcome> PushMessagesStandIn::FinishLater() const {
    const TaskSource<Outcome> source;
    // The outcome is copied when the request is made, so changing it afterwards affects later
    // requests only.
    MainQueue::Post([source, result = outcome] { source.Finish(result); });
    return source.Task();
}

Task<PushMessages::Outcome> PushMessagesStandIn::Subscribe(const std::string& topic) {
    if (outcome.kind == Outcome::Kind::Completed) topics.insert(topic);
    return FinishLater();
}

Task<PushMessages::Outcome> PushMessagesStandIn::Unsubscribe(const std::string& topic) {
    if (outcome.kind == Outcome::Kind::Completed) topics.erase(topic);
    return FinishLater();
}

Task<PushMessages::Outcome> PushMessagesStandIn::RequestPermission() {
    ++permissionRequests;
    return FinishLater();
}

}  // namespace engine
