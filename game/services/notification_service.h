#pragma once

#include "game/learning/i_notification_service.h"

namespace game {

class NotificationService : public INotificationService {
public:
    static NotificationService& Instance();

    void SetupDailyReminder(int hour, int minutes, const std::string& ampm) override;
    void ClearDailyReminder() override;
};

}  // namespace game
