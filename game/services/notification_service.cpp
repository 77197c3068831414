#include "game/services/notification_service.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "engine/vendor/local_notifications.h"
#include "game/core/globals.h"
#include "game/learning/game_config_model.h"

namespace game {

namespace {
constexpr int kDay = 86'400;
}

NotificationService& NotificationService::Instance() { return engine::Single<NotificationService>(); }

void NotificationService::SetupDailyReminder(int hour, int minutes, const std::string& ampm) {
    auto& notifications = engine::LocalNotifications::Instance();
    notifications.CancelAll();
    const int time =
        (std::max(hour, 0) % 12 + (engine::text::Lower(ampm) == "pm" ? 12 : 0)) * 60 + std::clamp(minutes, 0, 59);
    const auto now = engine::Clock::Instance().Now().ToParts();
    // A time that is past for today comes tomorrow.
    const int delay = (time * 60 - (now.hour * 3600 + now.minute * 60 + now.second) + kDay) % kDay;
    GameConfigModel::Instance().SetPracticeReminderEnabled(true);
    GameConfigModel::Instance().SetPracticeReminderTime(time);
    const auto text = [](const char* key) { return Globals::Instance().Get<std::string>(key); };
    notifications.ScheduleRepeating(delay, kDay,
                                    {.title = text("sheet.strings.daily_reminder_title.text"),
                                     .text = text("sheet.strings.daily_reminder_text.text")});
}

void NotificationService::ClearDailyReminder() {
    GameConfigModel::Instance().SetPracticeReminderEnabled(false);
    engine::LocalNotifications::Instance().CancelAll();
}

}  // namespace game
