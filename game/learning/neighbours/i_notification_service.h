#pragma once

#include <string>

namespace game {

/// The reminder to practise, which the device shows every day.
class INotificationService {
public:
    virtual ~INotificationService() = default;
    /// `ampm` is "am" or "pm" in any case; the hour 12 counts as 0.
    virtual void SetupDailyReminder(int hour, int minutes, const std::string& ampm) = 0;
    virtual void ClearDailyReminder() = 0;
};

}  // namespace game
