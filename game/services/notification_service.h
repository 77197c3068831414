#pragma once

#include "engine/vendor/local_notifications.h"
#include "game/core/store/globals.h"
#include "game/learning/neighbours/i_notification_service.h"

namespace game {

/// Events of the shared dispatcher.
struct NotificationEvents {
    /// With the `LocalNotifications::Notification`.
    static constexpr std::string_view NOTIFICATION_RECEIVED = "NOTIFICATION_RECEIVED";
    /// With the token.
    static constexpr std::string_view TOKEN_CHANGED = "TOKEN_CHANGED";
};

/// What the device shows while the game doesn't run: above all the daily reminder, the only thing that is ever
/// scheduled. The player's switch "prefs.notificationsEnabled" holds for all of it.
class NotificationService : public INotificationService {
public:
    /// Whether the daily reminder comes while the game isn't running.
    static constexpr std::string_view REMINDER_OUTLIVES_GAME = "runtime.reminder_outlives_game";

    static NotificationService& Instance();
    void Begin();

    /// By which the platform knows the device; empty until it has told.
    const std::string& token() const { return token_; }

    void SetupDailyReminder(int hour, int minutes, const std::string& ampm) override;
    void ClearDailyReminder() override;
    /// The player picks a time. Asks for push messages first, where they aren't allowed yet.
    static void ShowDailyReminderPrompt(engine::Callback<void()> callback = {});

    void CreateLocalNotification(const std::string& title, const std::string& text);
    void CreateScheduledNotification(const std::string& title, const std::string& text, int delayInSeconds);
    void CreateRepeatingNotification(const std::string& title, const std::string& text, int delayInSeconds,
                                     int intervalInSeconds);
    void IncrementBadge();
    void CancelAll();
    void HideNotification(int id);
    void HideAll();

private:
    /// At the time that the player has chosen, in the player's language.
    void PlanDailyReminder();
    void OnLanguageApplied();
    void SendRegistrationId(const std::string& providerName, const std::string& registrationId);
    void OnNotificationsReceived(const std::vector<engine::LocalNotifications::Notification>& notifications);
    void OnNotificationEnabledChanged(bool enabled);
    void OnResume();

    std::string token_;
};

}  // namespace game
