#pragma once

#include "engine/core/enums.h"
#include "engine/vendor/push_messages.h"
#include "game/core/store/globals.h"
#include "game/learning/neighbours/i_messaging_service.h"

namespace game {

/// What a player can be addressed by. A topic goes by its member's name.
enum class MessagingTopics {
    REMOTE_ENABLED,
    NOT_REMOTE_ENABLED,
    INSTALLED,
    TUTORIAL,
    ADVENTURE,
    PRONUNCIATION,
    ASSESSMENT,
    LOGGED_IN = 10,
    NOT_LOGGED_IN
};
constexpr auto EnumMembers(MessagingTopics) {
    using engine::EnumMember;
    return std::array{EnumMember{"REMOTE_ENABLED", 0}, EnumMember{"NOT_REMOTE_ENABLED", 1}, EnumMember{"INSTALLED", 2},
                      EnumMember{"TUTORIAL", 3},       EnumMember{"ADVENTURE", 4},          EnumMember{"PRONUNCIATION", 5},
                      EnumMember{"ASSESSMENT", 6},     EnumMember{"LOGGED_IN", 10},         EnumMember{"NOT_LOGGED_IN", 11}};
}

/// Keys of the store.
struct MessageVariables {
    // The message that is shown.
    static constexpr std::string_view TITLE = "runtime.message.title";
    static constexpr std::string_view BODY = "runtime.message.body";
    /// A `Dictionary` of texts.
    static constexpr std::string_view DATA = "runtime.message.data";
    static constexpr std::string_view LINK = "runtime.message.link";
    static constexpr std::string_view NEXT_TEXT = "runtime.message.next_button_text";
    static constexpr std::string_view MESSAGE_AVAILABLE = "runtime.messaging.message_available";

    static constexpr std::string_view INITIALIZED = "runtime.messaging.initialized";
    static constexpr std::string_view APP_READY_FOR_MESSAGES = "runtime.messaging.app_ready";
    static constexpr std::string_view REQUESTING = "runtime.messaging.requesting_permissions";
    static constexpr std::string_view PERMISSIONS_REMOVED = "runtime.messaging.permissions_removed";
    static constexpr std::string_view DEFERRED_MESSAGE = "runtime.deferred.message";
    static constexpr std::string_view DEFERRED_TOPIC_EVENTS = "runtime.deferred.topic_events";

    // Saved; the token as a credential.
    static constexpr std::string_view SUBSCRIBED_TOPICS = "env.messaging.subscribed_topics";
    static constexpr std::string_view MESSAGING_TOKEN = "env.messaging.token";
    static constexpr std::string_view REMOTE_MESSAGING_ENABLED = "env.messaging.remote_enabled";
    static constexpr std::string_view PERMISSIONS_REQUEST = "env.messaging.permissions_request";
};

/// Events of the shared dispatcher, without payload.
struct MessagingEvents {
    static constexpr std::string_view MESSAGE_RECEIVED = "REMOTE_MESSAGE_RECEIVED";
    static constexpr std::string_view TOPIC_SUBSCRIBED = "TOPIC_SUBSCRIBED";
    static constexpr std::string_view TOPIC_UNSUBSCRIBED = "TOPIC_UNSUBSCRIBED";
    static constexpr std::string_view TOPIC_SUBSCRIBE_FAILED = "TOPIC_SUBSCRIBE_FAILED";
    static constexpr std::string_view TOPIC_UNSUBSCRIBE_FAILED = "TOPIC_UNSUBSCRIBE_FAILED";
};

/// Messages that a server pushes to the players of a topic. Nothing is asked of the push service before the player has
/// asked for messages; until then topics wait. A message waits until the map is there and no loading screen is, and only
/// the last one does.
class MessagingService : public IMessagingService {
public:
    static MessagingService& Instance();
    void Begin();

    /// The map can show messages.
    static void AppIsReady(bool ready);

    /// By which a server reaches this device. Empty when there is none; the player can then be asked to allow one.
    std::string GetMessagingToken(bool requestTokenIfMissing);
    void RequestNotificationPermissions();
    /// On or off, by what it is now.
    void TogglePermissions();

    /// With `exclusive`, the device first leaves the topics that say the opposite.
    void SubscribeToTopic(MessagingTopics topic, bool exclusive);
    void SubscribeToTopic(const std::string& topic);
    void UnsubscribeFromTopic(const std::string& topic);
    void SubscribeToLanguage() override;

private:
    using Message = engine::PushMessages::Message;
    using Outcome = engine::PushMessages::Outcome;
    struct MessagingTopicEvent {
        bool subscribes = false;
        std::string topic;
    };

    void InitializeMessaging(bool shouldInitialize);
    void RegisterCallbacks();
    void DeregisterCallbacks();

    void HandleNotificationPermissionRequest();
    /// Runs it after the wait time, unless the player has asked again or switched messages off by then.
    void GoOnLater(void (MessagingService::*step)());
    engine::Task<> AskForPermission();
    void NotificationsPermissionsFailed();
    void RemotePermissionsDisabled();
    void OnTokenReceived(const std::string& token);

    void ChangeTopic(const MessagingTopicEvent& event);
    static engine::Task<> Finish(engine::Task<Outcome> task, MessagingTopicEvent event);
    static void TopicTaskComplete(const Outcome& outcome, const MessagingTopicEvent& event);
    void RunDeferredTopicEvents_Initialized();

    void OnMessageReceived(const Message& message);
    static void ShowMessage(const Message& message);
    void RunDeferredMessage_Initialized();
    void RunDeferredMessage_Ready(bool ready);
    void RunDeferredMessage_Loading(bool loading);
    void RunDeferredMessage();

    bool initialized_ = false;
    /// The number of the player's last request for messages.
    int request_ = 0;
};

}  // namespace game
