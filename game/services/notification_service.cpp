/*
 * Schedules the daily reminder and passes what the device reports on to the rest of the game. The
 * chosen time lives in GameConfigModel as minutes since midnight, and planning reads it back from
 * there. A new time and a new language therefore take the same path: cancel everything, work out
 * the delay, schedule again. Device reports come in through the handlers that Begin attaches and
 * leave as dispatcher events.
 */
#include "game/services/notification_service.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/system_event_service.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/learning/game_config_model.h"
#include "game/learning/prefs.h"
#include "game/services/messaging_service.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::LocalNotifications;

namespace {

constexpr int kDay = 86'400;

LocalNotifications& Notifications() { return LocalNotifications::Instance(); }

/// The texts were written before the product had its name.
std::string ReminderText(const char* id) {
    return engine::text::Replace(StringTable::TextOf(id), "Orvalis", engine::Device::Instance().productName);
}

}  // namespace

NotificationService& NotificationService::Instance() { return engine::Single<NotificationService>(); }

// Both device handlers are attached before Initialize, so a registration or notification that it
// reports straight away still finds them.
void NotificationService::Begin() {
    Notifications().onRegistered.Add(Bind<&NotificationService::SendRegistrationId>(this));
    Notifications().onReceived.Add(Bind<&NotificationService::OnNotificationsReceived>(this));
    Notifications().Initialize({.handleReceived = true, .startId = 0, .incrementalIds = false});
    Globals::Instance().AddListener(Prefs::notificationsEnabled,
                                    Bind<&NotificationService::OnNotificationEnabledChanged>(this));
    // Nobody raises the event before somebody has asked for this one.
    SystemEventService::Instance();
    Dispatcher::Instance().AddListener(SystemEvents::RESUME, Bind<&NotificationService::OnResume>(this));
    OnResume();
    Dispatcher::Instance().AddListener(LanguageEvent::APPLIED, Bind<&NotificationService::OnLanguageApplied>(this));
    Globals::Instance().Set(REMINDER_OUTLIVES_GAME, Globals::CompositeVariable::Of([] {
        return engine::Value(Notifications().OutlivesGame());
    }));
}

void NotificationService::SetupDailyReminder(int hour, int minutes, const std::string& ampm) {
    // The remainder turns 12 into 0 before the afternoon offset is added: 12 am gives 0, 12 pm
    // gives 12 and 7 pm gives 19. A negative hour counts as 0, and any text other than "pm", in
    // upper or lower case, counts as morning.
    const int hour24 = std::max(hour, 0) % 12 + (engine::text::Lower(ampm) == "pm" ? 12 : 0);
    GameConfigModel::Instance().SetPracticeReminderEnabled(true);
    // Minutes since midnight, so 7:30 pm is stored as 30 + 19 * 60 = 1170. It has to be stored
    // before the planning below, which takes no arguments and reads the time from the model.
    GameConfigModel::Instance().SetPracticeReminderTime(std::clamp(minutes, 0, 59) + hour24 * 60);
    PlanDailyReminder();
}

void NotificationService::PlanDailyReminder() {
    // Without this, each change of time or language would add another repeating reminder beside
    // the old one.
    CancelAll();
    const int time = GameConfigModel::Instance().practiceReminderTime();
    const engine::DateTime now = engine::Clock::Instance().Now();
    const auto today = now.ToParts();
    // Splits the stored minutes again: 1170 / 60 is hour 19 and 1170 % 60 is minute 30, on today's
    // date. At 18:00 the delay is then 5400 seconds, at 20:00 it is -1800.
    const auto target = engine::DateTime::From(
        {.year = today.year, .month = today.month, .day = today.day, .hour = time / 60, .minute = time % 60});
    // Below 0 when it is past for today, which the device understands.
    const int delay = int(target - now);
    const std::string title = ReminderText(TextIds::dailyReminderTitle),
                      text = ReminderText(TextIds::dailyReminderText);
    engine::Log::Info("Setting Notification:\n{}\n{}", title, text);
    engine::Log::Info("First notification will occur in {} seconds", delay);
    CreateRepeatingNotification(title, text, delay, kDay);
}

// The reminder's texts are looked up when it is planned, so one that is already scheduled would
// keep the old language. The check keeps a language change from bringing back a reminder that is
// switched off.
void NotificationService::OnLanguageApplied() {
    if (GameConfigModel::Instance().practiceReminderEnabled()) PlanDailyReminder();
}

void NotificationService::ClearDailyReminder() {
    // Cancelling alone would not last, because the next language change plans the reminder again
    // while this flag is set.
    GameConfigModel::Instance().SetPracticeReminderEnabled(false);
    CancelAll();
}

void NotificationService::ShowDailyReminderPrompt(engine::Callback<void()> callback) {
    // Called for its side effect of asking for a missing token; the returned token is not used,
    // and the popup opens whatever it is.
    MessagingService::Instance().GetMessagingToken(true);
    PopupFactoryService::Instance().ShowPopup("SetDailyReminderPrompt", std::move(callback));
}

void NotificationService::CreateLocalNotification(const std::string& title, const std::string& text) {
    Notifications().Post({.title = title, .text = text});
}
void NotificationService::CreateScheduledNotification(const std::string& title, const std::string& text,
                                                      int delayInSeconds) {
    Notifications().Schedule(delayInSeconds, {.title = title, .text = text});
}
void NotificationService::CreateRepeatingNotification(const std::string& title, const std::string& text,
                                                      int delayInSeconds, int intervalInSeconds) {
    Notifications().ScheduleRepeating(delayInSeconds, intervalInSeconds, {.title = title, .text = text});
}
void NotificationService::IncrementBadge() { Notifications().SetBadge(Notifications().Badge() + 1); }
// Drops everything that is scheduled, not just the reminder, and sets the badge to 0. Planning the
// reminder comes through here too, so it also resets what IncrementBadge has counted.
void NotificationService::CancelAll() {
    Notifications().CancelAll();
    Notifications().SetBadge(0);
}
void NotificationService::HideNotification(int id) { Notifications().Hide(id); }
void NotificationService::HideAll() { Notifications().HideAll(); }

void NotificationService::SendRegistrationId(const std::string&, const std::string& registrationId) {
    // Stored before the event goes out, so a listener that calls token() gets the new value.
    token_ = registrationId;
    Dispatcher::Instance().Dispatch(NotificationEvents::TOKEN_CHANGED, registrationId);
}

void NotificationService::OnNotificationsReceived(const std::vector<LocalNotifications::Notification>& notifications) {
    // Raises one event for each notification, in the order of the batch; an empty batch raises
    // none.
    for (const auto& notification : notifications)
        Dispatcher::Instance().Dispatch(NotificationEvents::NOTIFICATION_RECEIVED, Share(notification));
}

void NotificationService::OnNotificationEnabledChanged(bool enabled) {
    // The device's switch is touched only when it differs from the player's setting, so a repeated
    // value causes no second call.
    if (enabled != Notifications().IsEnabled()) Notifications().SetEnabled(enabled);
    OnResume();
}

void NotificationService::OnResume() { engine::Log::Info("NotificationService resume"); }

}  // namespace game
