#include "game/services/notification_service.h"

#include "engine/device/device.h"
#include "game/content/language_service.h"
#include "game/learning/prefs.h"
#include "tests/game/services/services_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class NotificationTest : public ServicesTest {
public:
    NotificationTest() {
        globals.Set(Prefs::notificationsEnabled, true);
        // The first word of this title is not the product name set below, yet the scheduled title
        // begins with the product name: the service swaps it in.
        globals.Set("sheet.strings.daily_reminder_title.text", std::string("Orvalis waits"));
        Clock::Instance().SetWallClock(
            DateTime::From({.year = 2024, .month = 5, .day = 6, .hour = 10, .minute = 15, .second = 42}));
        Device::Instance().productName = "Bramblewick";
    }
    LocalNotificationsStandIn& device = LocalNotifications::StandIn();
    NotificationService& service = NotificationService::Instance();
};

TEST_F(NotificationTest, TheReminderComesEveryDayAtItsTimeFromTheNextOneOn) {
    const struct {
        int hour, minutes;
        const char* half;
        // Now is second 36'942 of the day. 11:00 is second 39'600, hence 2'658. 12:30 AM is minute
        // 30 and already past, so it is 1'800 + 86'400 - 36'942 = 51'258. Minutes are held within
        // 0 and 59: 75 gives 11:59 and -5 gives 23:00. 10:15 began 42 seconds ago, so it waits
        // nearly a whole day.
        int minuteOfDay, delay;
    } cases[] = {{11, 0, "am", 660, 2'658},        {12, 30, "AM", 30, 51'258},  {12, 30, "pm", 750, 8'058},
                 {11, 75, "am", 719, 6'198},       {11, -5, "PM", 1380, 45'858}, {10, 15, "am", 615, 86'358}};
    for (const auto& [hour, minutes, half, minuteOfDay, delay] : cases) {
        SCOPED_TRACE(minuteOfDay);
        service.SetupDailyReminder(hour, minutes, half);
        EXPECT_EQ(globals.Get<int>(Prefs::practiceReminderTime), minuteOfDay);
        ASSERT_THAT(device.scheduled, SizeIs(1)) << "the one before is gone";
        EXPECT_EQ(device.scheduled[0].firstSeconds, delay);
        EXPECT_EQ(device.scheduled[0].intervalSeconds, 86'400);
        EXPECT_EQ(device.scheduled[0].notification.title, "Bramblewick waits");
    }
    // The badge is raised first so that clearing has something to reset.
    service.IncrementBadge();
    service.ClearDailyReminder();
    EXPECT_THAT(device.scheduled, IsEmpty());
    EXPECT_EQ(device.Badge(), 0);
    EXPECT_FALSE(globals.Get<bool>(Prefs::practiceReminders));
}

TEST_F(NotificationTest, APlannedReminderFollowsTheLanguage) {
    service.SetupDailyReminder(11, 0, "am");
    globals.Set("sheet.strings.daily_reminder_text.text", std::string("¿Cinco minutos?"));
    // The new text alone changes nothing on the device; this event makes the service plan again,
    // for the same time.
    dispatcher.Dispatch(LanguageEvent::APPLIED);
    ASSERT_THAT(device.scheduled, SizeIs(1));
    EXPECT_EQ(device.scheduled[0].notification.text, "¿Cinco minutos?");
    EXPECT_EQ(device.scheduled[0].firstSeconds, 2'658);
    service.ClearDailyReminder();
    // After clearing, the same event must not bring the reminder back.
    dispatcher.Dispatch(LanguageEvent::APPLIED);
    EXPECT_THAT(device.scheduled, IsEmpty());
}

TEST_F(NotificationTest, ItPassesOnWhatTheDeviceSays) {
    std::vector<std::string> tokens;
    dispatcher.AddListener(NotificationEvents::TOKEN_CHANGED,
                           Callback<void(const std::string&)>::Of([&](const std::string& token) { tokens.push_back(token); }));
    for (const char* token : {"one", "two"}) device.onRegistered("provider", token);
    EXPECT_THAT(tokens, ElementsAre("one", "two"));
    EXPECT_EQ(service.token(), "two");

    // Changing the preference is enough to switch the device off, without a call to the service.
    globals.Set(Prefs::notificationsEnabled, false);
    EXPECT_FALSE(device.IsEnabled());
    TakeLog(LogLevel::Info);
    app.Pause(true);
    app.Pause(false);
    EXPECT_THAT(TakeLog(LogLevel::Info), Contains("NotificationService resume"));
}

}  // namespace
