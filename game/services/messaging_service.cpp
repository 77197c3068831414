/*
 * Connects the push service with the game: asks for permission, joins and leaves topics, and shows
 * messages in a popup. Begin comes first and listens for PERMISSIONS_REQUEST; when that turns
 * true, InitializeMessaging sets everything up. Until then topic changes wait in a queue in the
 * store. A message also waits there while the game isn't ready or is loading. Listeners on the
 * store's keys pick up what has waited, and a request number keeps delayed steps of an old
 * permission request from acting.
 */
#include "game/services/messaging_service.h"

#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/content/language_service.h"
#include "game/core/console/console_register_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/services/all_analytics_services.h"
#include "game/services/remote_message_command.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::PushMessages;
using Keys = MessageVariables;

namespace {

constexpr std::string_view kLanguageTopicPrefix = "language_";

void Report(const std::string& action, const std::string& label, int64_t value = 1) {
    AllAnalyticsServices::Instance().LogEvent("messaging", action, label, value);
}

/// What the push service or the game behind it throws is logged and reported, and goes no further.
template <class Work>
void Try(Work work, bool isFatal = true) {
    // Only exceptions derived from std::exception are caught. The fatal flag just goes to the
    // analytics; the caller goes on after Try either way.
    try {
        work();
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        AllAnalyticsServices::Instance().LogException(error.what(), isFatal);
    }
}

// Takes a leading "NOT_" or "UN_" off to find the base, then returns the two of the three forms
// that differ from the topic. "NOT_REMOTE_ENABLED" has the base "REMOTE_ENABLED" and gives
// "REMOTE_ENABLED" and "UN_REMOTE_ENABLED".
List<std::string> GetOppositeTopics(const std::string& topic) {
    std::string base = topic;
    for (const std::string_view prefix : {"NOT_", "UN_"})
        if (topic.starts_with(prefix)) base = topic.substr(prefix.size());
    List<std::string> opposites;
    for (const char* prefix : {"", "NOT_", "UN_"})
        if (std::string opposite = prefix + base; opposite != topic) opposites.push_back(std::move(opposite));
    return opposites;
}

double WaitTime() { return Globals::Instance().Get<double>("sheet.config.notification_wait_time.value"); }

/// One who is there already isn't called twice.
template <class Listener>
void ListenOnce(std::string_view key, const Listener& listener) {
    if (!Globals::Instance().HasListener(key, listener)) Globals::Instance().AddListener(key, listener, false);
}

}  // namespace

MessagingService& MessagingService::Instance() { return engine::Single<MessagingService>(); }

void MessagingService::Begin() {
    PersistenceShim& shim = PersistenceShim::Instance();
    shim.Persist(Keys::SUBSCRIBED_TOPICS);
    shim.Persist(Keys::MESSAGING_TOKEN);
    shim.Persist(Keys::REMOTE_MESSAGING_ENABLED);
    shim.Persist(Keys::PERMISSIONS_REQUEST, false);
    // Messages are held from here on until AppIsReady is called with true.
    AppIsReady(false);
    ConsoleRegisterService::Instance().RegisterAll(
        {{"toggle_remote_message_permissions", Bind<&MessagingService::TogglePermissions>(this)},
         {"notification_permissions_failed", Bind<&MessagingService::NotificationsPermissionsFailed>(this)}});
    Globals::Instance().AddListener(Keys::PERMISSIONS_REQUEST, Bind<&MessagingService::InitializeMessaging>(this));
}

void MessagingService::AppIsReady(bool ready) { Globals::Instance().Set(Keys::APP_READY_FOR_MESSAGES, ready); }

// Runs on changes of PERMISSIONS_REQUEST until the setup has succeeded. A false value sets nothing
// up, but the INSTALLED topic is still asked for and waits in the queue.
void MessagingService::InitializeMessaging(bool shouldInitialize) {
    if (initialized_) return;
    if (shouldInitialize)
        Try(
            [this] {
                if (PushMessages::Instance().IsTokenAskedAtStart()) RegisterCallbacks();
                // Must be set before INITIALIZED goes to the store. The listeners on that key
                // return at once while this is false, and what has waited would stay where it is.
                initialized_ = true;
                ConsoleRegisterService::Instance().RegisterAll({{"remote_message", Bind<&RunRemoteMessageData>()}});
                Globals::Instance().RemoveListener(Keys::PERMISSIONS_REQUEST,
                                                   Bind<&MessagingService::InitializeMessaging>(this));
                Globals::Instance().Set(Keys::INITIALIZED, true);
            },
            false);
    // Stands outside Try, so it is reached even when the setup threw.
    SubscribeToTopic(MessagingTopics::INSTALLED, false);
}

void MessagingService::RegisterCallbacks() {
    // Taking both off first keeps a second call from adding them twice. That happens when
    // RequestNotificationPermissions sets off InitializeMessaging, which may register them, and
    // then registers them itself.
    DeregisterCallbacks();
    Try([this] {
        PushMessages::Instance().onMessage.Add(Bind<&MessagingService::OnMessageReceived>(this));
        PushMessages::Instance().onToken.Add(Bind<&MessagingService::OnTokenReceived>(this));
    });
}
void MessagingService::DeregisterCallbacks() {
    Try([this] {
        PushMessages::Instance().onMessage.Remove(Bind<&MessagingService::OnMessageReceived>(this));
        PushMessages::Instance().onToken.Remove(Bind<&MessagingService::OnTokenReceived>(this));
    });
}

// Returns what is stored now, even when it starts a request. A new token comes later, through
// OnTokenReceived.
std::string MessagingService::GetMessagingToken(bool requestTokenIfMissing) {
    const auto token = Globals::Instance().Get<std::string>(Keys::MESSAGING_TOKEN);
    if (initialized_ && token.empty() && requestTokenIfMissing) RequestNotificationPermissions();
    return token;
}

void MessagingService::RequestNotificationPermissions() {
    Report("permissions", "requested");
    Try([this] {
        PushMessages::Instance().SetTokenAskedAtStart(true);
        // If nothing is set up yet, this change is what makes InitializeMessaging run. The token
        // setting above comes first because InitializeMessaging reads it.
        Globals::Instance().Set(Keys::PERMISSIONS_REQUEST, true);
        Globals::Instance().Set(Keys::REQUESTING, true);
        RegisterCallbacks();
        // Steps of an earlier request that still wait for their time do nothing from now on.
        ++request_;
        GoOnLater(&MessagingService::HandleNotificationPermissionRequest);
    });
}

// The delayed step remembers the number of its request. If that was 1 and
// RemotePermissionsDisabled has since raised request_ to 2, the numbers differ and the step is
// dropped.
void MessagingService::GoOnLater(void (MessagingService::*step)()) {
    const auto goOn = [this, step, request = request_] {
        if (request == request_) (this->*step)();
    };
    EventTimerService::RunOnce(engine::Callback<void()>::Of(goOn), WaitTime());
}

void MessagingService::HandleNotificationPermissionRequest() {
    // The player had switched messages off in the game before, so they are switched on again
    // without a new question for the permission.
    if (Globals::Instance().Get<bool>(Keys::PERMISSIONS_REMOVED)) {
        Globals::Instance().Set(Keys::REMOTE_MESSAGING_ENABLED, true);
        return SubscribeToTopic(MessagingTopics::REMOTE_ENABLED, true);
    }
    // Not awaited: the question and the time limit run side by side. If AskForPermission or
    // OnTokenReceived clears REQUESTING in time, NotificationsPermissionsFailed returns without a
    // popup.
    AskForPermission().Drop();
    GoOnLater(&MessagingService::NotificationsPermissionsFailed);
}

engine::Task<> MessagingService::AskForPermission() {
    const Outcome outcome = co_await PushMessages::Instance().RequestPermission();
    // REQUESTING stays on after a refusal, so the time limit still brings the popup.
    if (outcome.kind != Outcome::Kind::Completed) {
        Globals::Instance().Set(Keys::REMOTE_MESSAGING_ENABLED, false);
        Log::Error("MessagingService: Could not gain notification permissions");
        co_return;
    }
    Report("permissions", "granted");
    Globals::Instance().Set(Keys::REQUESTING, false);
}

void MessagingService::NotificationsPermissionsFailed() {
    // The console can call this at any time, so it acts only while a request is open. REQUESTING
    // is cleared below, and a second call does nothing.
    if (!Globals::Instance().Get<bool>(Keys::REQUESTING)) return;
    Log::Error("MessagingService - Requesting permission timed out");
    PopupFactoryService::Instance().ShowPopup("NotificationPermissionsFailed");
    Globals::Instance().Set(Keys::REQUESTING, false);
    Report("permissions", "not_allowed");
}

void MessagingService::TogglePermissions() {
    if (Globals::Instance().Get<bool>(Keys::REMOTE_MESSAGING_ENABLED))
        RemotePermissionsDisabled();
    else
        RequestNotificationPermissions();
}

void MessagingService::RemotePermissionsDisabled() {
    Report("permissions", "disabled");
    // Without this, a waiting step of a running request could switch messages on again.
    ++request_;
    Globals::Instance().Set(Keys::PERMISSIONS_REQUEST, false);
    PushMessages::Instance().SetTokenAskedAtStart(false);
    Globals::Instance().Set(Keys::REMOTE_MESSAGING_ENABLED, false);
    // Makes the next request take the short way in HandleNotificationPermissionRequest.
    Globals::Instance().Set(Keys::PERMISSIONS_REMOVED, true);
    SubscribeToTopic(MessagingTopics::NOT_REMOTE_ENABLED, true);
    DeregisterCallbacks();
}

// A token counts as consent: it ends the open request, switches messages on and joins
// REMOTE_ENABLED. An empty one changes nothing in the store.
void MessagingService::OnTokenReceived(const std::string& token) {
    if (token.empty()) {
        Log::Error("MessagingService - Token is null");
        return AllAnalyticsServices::Instance().LogEvent("MESSAGINGSERVICE", "TokenReceived", "nullToken", 0);
    }
    Try([&] {
        Globals::Instance().Set(Keys::MESSAGING_TOKEN, token);
        Globals::Instance().Set(Keys::REQUESTING, false);
        PushMessages::Instance().SetTokenAskedAtStart(true);
        Globals::Instance().Set(Keys::REMOTE_MESSAGING_ENABLED, true);
        SubscribeToTopic(MessagingTopics::REMOTE_ENABLED, true);
    });
}

// The enum's name serves as the topic's name. If exclusive, the opposites are left first: for
// REMOTE_ENABLED these are NOT_REMOTE_ENABLED and UN_REMOTE_ENABLED.
void MessagingService::SubscribeToTopic(MessagingTopics topic, bool exclusive) {
    const std::string name(engine::EnumInfoOf<MessagingTopics>().NameOf(int64_t(topic)));
    if (exclusive)
        for (const std::string& opposite : GetOppositeTopics(name)) UnsubscribeFromTopic(opposite);
    SubscribeToTopic(name);
}
void MessagingService::SubscribeToTopic(const std::string& topic) { ChangeTopic({true, topic}); }
void MessagingService::UnsubscribeFromTopic(const std::string& topic) { ChangeTopic({false, topic}); }

void MessagingService::SubscribeToLanguage() {
    const LanguageService& languages = LanguageService::Instance();
    const std::string prefix(kLanguageTopicPrefix);
    // The current language may be among those left here, so joining it has to come last.
    for (const std::string& id : languages.GetLanguages()) UnsubscribeFromTopic(prefix + id);
    SubscribeToTopic(prefix + engine::text::Lower(languages.language()));
}

// Topic changes from the methods above come together here. Before the setup they are queued,
// afterwards they go to the push service, and Finish waits for its answer.
void MessagingService::ChangeTopic(const MessagingTopicEvent& event) {
    Globals& globals = Globals::Instance();
    if (!initialized_) {
        // The queue is copied, extended and put back as a new object, so whoever still holds the
        // old one sees no change.
        Queue<MessagingTopicEvent> waiting = *globals.Get<Queue<MessagingTopicEvent>>(Keys::DEFERRED_TOPIC_EVENTS);
        waiting.push_back(event);
        globals.Set(Keys::DEFERRED_TOPIC_EVENTS, Share(std::move(waiting)));
        return ListenOnce(Keys::INITIALIZED, Bind<&MessagingService::RunDeferredTopicEvents_Initialized>(this));
    }
    // Counts the request, not its outcome.
    Report(event.subscribes ? "topic_subscribed" : "topic_unsubscribed", event.topic, event.subscribes ? 1 : 0);
    Try([&] {
        PushMessages& messages = PushMessages::Instance();
        Finish(event.subscribes ? messages.Subscribe(event.topic) : messages.Unsubscribe(event.topic), event).Drop();
    });
}

// The event is taken by value because ChangeTopic has usually returned, and its argument may be
// gone, when the answer comes.
engine::Task<> MessagingService::Finish(engine::Task<Outcome> task, MessagingTopicEvent event) {
    const Outcome outcome = co_await task;
    TopicTaskComplete(outcome, event);
}

// SUBSCRIBED_TOPICS changes only once the push service has confirmed. After a failure or a
// cancelled task it stays as it was, and only the log and an event tell of it.
void MessagingService::TopicTaskComplete(const Outcome& outcome, const MessagingTopicEvent& event) {
    using Events = MessagingEvents;
    const auto& [subscribes, topic] = event;
    const char* type = subscribes ? "subscribe" : "unsubscribe";
    if (outcome.kind != Outcome::Kind::Completed) {
        if (outcome.kind == Outcome::Kind::Cancelled)
            Log::Warning("{} {} canceled", topic, type);
        else
            Log::Error("{} {} encountered an error.", topic, type);
        for (const auto& problem : outcome.problems)
            Log::Error("{}", problem.code.empty() ? problem.text : "Error." + problem.code + ": " + problem.text);
        return Dispatcher::Instance().Dispatch(subscribes ? Events::TOPIC_SUBSCRIBE_FAILED
                                                          : Events::TOPIC_UNSUBSCRIBE_FAILED);
    }
    Set<std::string> topics = *Globals::Instance().Get<Set<std::string>>(Keys::SUBSCRIBED_TOPICS);
    if (subscribes)
        topics.Add(topic);
    else
        topics.Remove(topic);
    Globals::Instance().Set(Keys::SUBSCRIBED_TOPICS, Share(std::move(topics)));
    Dispatcher::Instance().Dispatch(subscribes ? Events::TOPIC_SUBSCRIBED : Events::TOPIC_UNSUBSCRIBED);
}

void MessagingService::RunDeferredTopicEvents_Initialized() {
    if (!initialized_) return;
    Globals& globals = Globals::Instance();
    globals.RemoveListener(Keys::INITIALIZED, Bind<&MessagingService::RunDeferredTopicEvents_Initialized>(this));
    const auto waiting = globals.Get<Queue<MessagingTopicEvent>>(Keys::DEFERRED_TOPIC_EVENTS);
    // Emptied before the events run, so that anything queued again on the way lands in the new
    // queue. The old one lives on in `waiting`.
    globals.Set(Keys::DEFERRED_TOPIC_EVENTS, Share(Queue<MessagingTopicEvent>()));
    for (const MessagingTopicEvent& event : *waiting) ChangeTopic(event);
}

// A message has to pass three checks in turn: set up, ready, not loading. The first that fails
// stores it and listens on the key that will change.
void MessagingService::OnMessageReceived(const Message& message) {
    Globals& globals = Globals::Instance();
    const auto hold = [&](std::string_view key, const auto& listener) {
        // There is one place for it, so a newer message replaces one that still waits. It is
        // stored before the listener is added, which will look for it there.
        globals.Set(Keys::DEFERRED_MESSAGE, Share(message));
        ListenOnce(key, listener);
    };
    if (!initialized_) return hold(Keys::INITIALIZED, Bind<&MessagingService::RunDeferredMessage_Initialized>(this));
    if (!globals.Get<bool>(Keys::APP_READY_FOR_MESSAGES))
        return hold(Keys::APP_READY_FOR_MESSAGES, Bind<&MessagingService::RunDeferredMessage_Ready>(this));
    if (globals.Get<bool>(LoadingService::IS_LOADING))
        return hold(LoadingService::IS_LOADING, Bind<&MessagingService::RunDeferredMessage_Loading>(this));
    try {
        ShowMessage(message);
    } catch (const std::exception& error) {
        Log::Exception(std::current_exception(), "Couldn't parse the message");
        AllAnalyticsServices::Instance().LogException(error.what(), false);
    }
}

// ShowPopup gets only a name, so the texts are put into the store before it is called.
void MessagingService::ShowMessage(const Message& message) {
    Globals& globals = Globals::Instance();
    globals.Set(Keys::TITLE, message.title);
    globals.Set(Keys::BODY, message.body);
    Dictionary<std::string, std::string> data;
    // If a name comes twice, the last value stays.
    for (const auto& [name, value] : message.data) data[name] = value;
    globals.Set(Keys::DATA, Share(std::move(data)));
    globals.Set(Keys::LINK, message.link);
    globals.Set(Keys::NEXT_TEXT, StringTable::TextOf(TextIds::notificationPopupContinueButton));
    // Set after the other entries, so whoever listens for it finds them filled.
    globals.Set(Keys::MESSAGE_AVAILABLE, true);
    Report("message", "received");
    PopupFactoryService::Instance().ShowPopup("RemoteMessagePopup");
    Dispatcher::Instance().Dispatch(MessagingEvents::MESSAGE_RECEIVED);
}

void MessagingService::RunDeferredMessage_Initialized() {
    if (!initialized_) return;
    // Removed before going on. The message may have to wait again, and a removal afterwards could
    // take off a listener that was just added.
    Globals::Instance().RemoveListener(Keys::INITIALIZED, Bind<&MessagingService::RunDeferredMessage_Initialized>(this));
    RunDeferredMessage();
}
void MessagingService::RunDeferredMessage_Ready(bool ready) {
    if (!ready || !initialized_) return;
    Globals::Instance().RemoveListener(Keys::APP_READY_FOR_MESSAGES,
                                       Bind<&MessagingService::RunDeferredMessage_Ready>(this));
    RunDeferredMessage();
}
void MessagingService::RunDeferredMessage_Loading(bool loading) {
    // The other way round than for readiness: here false lets the message through.
    if (loading || !initialized_) return;
    Globals::Instance().RemoveListener(LoadingService::IS_LOADING,
                                       Bind<&MessagingService::RunDeferredMessage_Loading>(this));
    RunDeferredMessage();
}

void MessagingService::RunDeferredMessage() {
    const auto message = Globals::Instance().Get(Keys::DEFERRED_MESSAGE).Object<Message>();
    // Several listeners can wait for the same message. The first to get here takes it, and the
    // others find nothing.
    if (!message) return;
    // Shown once, whatever else it waited for. Waiting on, it comes back.
    Globals::Instance().Set(Keys::DEFERRED_MESSAGE, nullptr);
    // Goes through the checks again, since another may fail now: a message that waited for the
    // setup can go on to wait for the loading to end.
    OnMessageReceived(*message);
}

}  // namespace game
