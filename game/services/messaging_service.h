#pragma once

#include "engine/core/enums.h"
#include "game/learning/i_messaging_service.h"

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

class MessagingService : public IMessagingService {
public:
    static MessagingService& Instance();

    /// By which a server reaches this device. Empty when there is none; the player can then be asked to allow one.
    std::string GetMessagingToken(bool requestTokenIfMissing);
    /// With `exclusive`, the device first leaves the topics that say the opposite.
    void SubscribeToTopic(MessagingTopics topic, bool exclusive);
    void SubscribeToLanguage() override;
};

}  // namespace game
