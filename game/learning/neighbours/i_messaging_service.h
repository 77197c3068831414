#pragma once

namespace game {

/// Push messages by topic.
class IMessagingService {
public:
    virtual ~IMessagingService() = default;
    /// Those for speakers of the native language, and of no other.
    virtual void SubscribeToLanguage() = 0;
};

}  // namespace game
