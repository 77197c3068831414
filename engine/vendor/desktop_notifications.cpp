/*
 * Keeps planned notifications in the preferences and posts those that have come due at the end of
 * a frame. Showing and closing run on workers, which call the desktop's notification service under
 * one lock, so the calling thread doesn't wait for the bus. The first plan that repeats every
 * 86,400 seconds also goes to the daily timer, and while the timer keeps it, `Ring` moves its time
 * on without posting. Changes to the plans or the switch only set `isNew_`; the next `Ring` passes
 * the result on.
 */
#include "engine/vendor/desktop_notifications.h"

#include <cmath>
#include <map>
#include <mutex>

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/vendor/daily_timer.h"
#include "engine/vendor/session_bus.h"

namespace engine {

namespace {

constexpr char kPlannedKey[] = "notifications.planned";
constexpr char kEnabledKey[] = "notifications.enabled";
constexpr int kDay = 86'400;

double Now() { return Clock::Instance().UtcNow().UnixSeconds(); }

/// By the clock on the wall; what is due a moment before a minute is meant for it.
int MinuteOfDay(double due) {
    // The distance to `due` is added to the local clock, and the 30 seconds round to the nearest
    // minute: 09:59:45 becomes 10:00:15 and so gives 600.
    const auto local = Clock::Instance().Now().AddSeconds(due - Now() + 30).ToParts();
    return local.hour * 60 + local.minute;
}

}  // namespace

/// Called by workers, one after another.
class DesktopNotifications::Desktop {
public:
    void Show(const Notification& notification, const std::string& product) {
        // Held during the bus call too, so that a later `Close` finds the number that this call
        // brings back.
        const std::lock_guard lock(mutex_);
        // Its text may hold markup.
        const std::unique_ptr<gchar, void (*)(gpointer)> text(g_markup_escape_text(notification.text.c_str(), -1), g_free);
        // A new id gets 0 from the map, which asks the service for a new notification; a number it
        // gave before replaces that one.
        const BusReply reply =
            Call("Notify", g_variant_new("(susssasa{sv}i)", product.c_str(), numbers_[notification.id], "",
                                         notification.title.c_str(), text.get(), nullptr, nullptr, -1));
        if (reply) g_variant_get(reply.get(), "(u)", &numbers_[notification.id]);
    }
    void Close(int id) {
        const std::lock_guard lock(mutex_);
        // Taking the entry out makes a second close of the same id do nothing, and a later `Show`
        // starts from 0 again.
        if (const auto number = numbers_.extract(id)) Call("CloseNotification", g_variant_new("(u)", number.mapped()));
    }

private:
    BusReply Call(const char* operation, GVariant* arguments) {
        static constexpr char kName[] = "org.freedesktop.Notifications";
        if (isMissing_) {
            // The arguments arrive floating and nobody else takes them on this path, so they are
            // sunk and released here.
            g_variant_unref(g_variant_ref_sink(arguments));
            return {nullptr, g_variant_unref};
        }
        std::string why;
        constexpr BusObject kDesktop{kName, "/org/freedesktop/Notifications", kName};
        BusReply reply = CallSessionBus(kDesktop, operation, arguments, why, true);
        if (reply) return reply;
        // One failure is final for this object: later calls return at once and don't wait for
        // another timeout.
        isMissing_ = true;
        Log::Warning("The desktop shows no notifications: {}", why);
        return reply;
    }

    std::mutex mutex_;
    /// By which the desktop knows them.
    std::map<int, guint32> numbers_;
    bool isMissing_ = false;
};

DesktopNotifications::DesktopNotifications()
    : desktop_(std::make_shared<Desktop>()), timer_(std::make_shared<DailyTimer>(Files::Instance().Persistent())) {
    // The base's version is called, as the override would write the setting back. Without a stored
    // value they are enabled.
    LocalNotificationsStandIn::SetEnabled(Preferences::Instance().GetInt(kEnabledKey, 1) != 0);
    Guarded("reading the planned notifications", [this] { Load(); });
    FrameSteps::Add(FramePhase::Finished, Bind<&DesktopNotifications::Ring>(this));
}

DesktopNotifications::~DesktopNotifications() = default;

void DesktopNotifications::Load() {
    const std::string text = Preferences::Instance().GetText(kPlannedKey);
    if (text.empty()) return;
    for (const Json& planned : Json::Parse(text).Items()) {
        const double due = planned["due"].Number();
        // An entry without a whole `minute` has it worked out from its due time.
        planned_.push_back({{.title = planned["title"].Text(), .text = planned["text"].Text()},
                            due,
                            int(planned["interval"].Integer()),
                            planned["minute"].IsInteger() ? int(planned["minute"].Integer()) : MinuteOfDay(due)});
    }
    const double now = Now();
    // Missed single ones must go before the loop below, which divides by the interval.
    std::erase_if(planned_, [now](const Planned& planned) { return planned.intervalSeconds <= 0 && planned.due < now; });
    // Missed repeats are skipped, not shown late: due 100, interval 60 and now 250 give ceil(2.5)
    // = 3 steps, so 280.
    for (Planned& planned : planned_)
        if (planned.due < now)
            planned.due += std::ceil((now - planned.due) / planned.intervalSeconds) * planned.intervalSeconds;
}

void DesktopNotifications::Save() const {
    Json::Array list;
    for (const Planned& planned : planned_)
        list.push_back(JsonObject{{"title", planned.notification.title},
                                  {"text", planned.notification.text},
                                  {"due", planned.due},
                                  {"interval", planned.intervalSeconds},
                                  {"minute", planned.minuteOfDay}});
    // An empty list is stored as empty text, which `Load` takes for no plans.
    Preferences::Instance().SetText(kPlannedKey, list.empty() ? "" : Json(std::move(list)).Dump());
}

void DesktopNotifications::Post(const Notification& notification) {
    if (!IsEnabled()) return;
    LocalNotificationsStandIn::Post(notification);
    // The worker holds copies and a share of the desktop, so it may finish after this object is
    // gone.
    Workers::Run([desktop = desktop_, notification, product = Device::Instance().productName] {
        desktop->Show(notification, product);
    });
}

void DesktopNotifications::ScheduleRepeating(int firstSeconds, int intervalSeconds, const Notification& notification) {
    LocalNotificationsStandIn::ScheduleRepeating(firstSeconds, intervalSeconds, notification);
    // The base must come first: it turns a negative first time into the next one, which is read
    // back here.
    const double due = Now() + scheduled.back().firstSeconds;
    planned_.push_back({notification, due, intervalSeconds, MinuteOfDay(due)});
    Save();
    isNew_ = true;
}

void DesktopNotifications::CancelAll() {
    LocalNotificationsStandIn::CancelAll();
    planned_.clear();
    Save();
    isNew_ = true;
}

void DesktopNotifications::Hide(int id) {
    LocalNotificationsStandIn::Hide(id);
    Workers::Run([desktop = desktop_, id] { desktop->Close(id); });
}

// Ends because `Hide` removes at least the last entry from `shown`.
void DesktopNotifications::HideAll() {
    while (!shown.empty()) Hide(shown.back().id);
}

// The plans stay in the list while it is off; the timer is told to drop its own at the next
// `Ring`.
void DesktopNotifications::SetEnabled(bool on) {
    LocalNotificationsStandIn::SetEnabled(on);
    Preferences::Instance().SetInt(kEnabledKey, on);
    isNew_ = true;
}

bool DesktopNotifications::OutlivesGame() const { return timer_->IsOffered(); }

void DesktopNotifications::HandOver() {
    const auto daily = std::ranges::find(planned_, kDay, &Planned::intervalSeconds);
    if (!IsEnabled() || daily == planned_.end()) return timer_->Want({});
    const auto& [title, text, id, badge] = daily->notification;
    timer_->Want(DailyTimer::Plan{daily->minuteOfDay, Device::Instance().productName, title, text});
}

void DesktopNotifications::Ring() {
    // Before the loop, so that several changes within a frame reach the timer as one.
    if (std::exchange(isNew_, false)) HandOver();
    const double now = Now();
    std::vector<Notification> due;
    for (Planned& planned : planned_) {
        if (planned.due > now) continue;
        if (planned.intervalSeconds != kDay || !timer_->IsKept()) due.push_back(planned.notification);
        // One step more than have passed, so the new time is later than now: due 100, interval 60
        // and now 220 give 3 steps, 280. What is still due below is therefore a single one.
        if (planned.intervalSeconds > 0)
            planned.due += (std::floor((now - planned.due) / planned.intervalSeconds) + 1) * planned.intervalSeconds;
    }
    if (due.empty()) return;
    std::erase_if(planned_, [now](const Planned& planned) { return planned.due <= now; });
    // Saved before posting, so that a run that ends in between doesn't show them again.
    Save();
    for (const Notification& notification : due) Post(notification);
}

}  // namespace engine
