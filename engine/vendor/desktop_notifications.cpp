#include "engine/vendor/desktop_notifications.h"

#include <gio/gio.h>

#include <cmath>
#include <map>
#include <mutex>

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/device/device.h"
#include "engine/files/preferences.h"

namespace engine {

namespace {

constexpr char kPlannedKey[] = "notifications.planned";
constexpr char kEnabledKey[] = "notifications.enabled";
constexpr int kPatienceMilliseconds = 2000;

double Now() { return Clock::Instance().UtcNow().UnixSeconds(); }

}  // namespace

/// Called by workers, one after another.
class DesktopNotifications::Desktop {
public:
    void Show(const Notification& notification, const std::string& product) {
        const std::lock_guard lock(mutex_);
        // Its text may hold markup.
        const std::unique_ptr<gchar, void (*)(gpointer)> text(g_markup_escape_text(notification.text.c_str(), -1), g_free);
        GVariant* reply = Call("Notify", g_variant_new("(susssasa{sv}i)", product.c_str(), numbers_[notification.id], "",
                                                       notification.title.c_str(), text.get(), nullptr, nullptr, -1));
        if (!reply) return;
        g_variant_get(reply, "(u)", &numbers_[notification.id]);
        g_variant_unref(reply);
    }
    void Close(int id) {
        const std::lock_guard lock(mutex_);
        const auto number = numbers_.extract(id);
        if (!number) return;
        if (GVariant* reply = Call("CloseNotification", g_variant_new("(u)", number.mapped()))) g_variant_unref(reply);
    }

private:
    GVariant* Call(const char* operation, GVariant* arguments) {
        g_variant_ref_sink(arguments);
        GError* error = nullptr;
        GDBusConnection* bus = isMissing_ ? nullptr : g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, &error);
        GVariant* reply = nullptr;
        if (bus) {
            // Else the game would end with the bus.
            g_dbus_connection_set_exit_on_close(bus, FALSE);
            constexpr char kName[] = "org.freedesktop.Notifications";
            reply = g_dbus_connection_call_sync(bus, kName, "/org/freedesktop/Notifications", kName, operation, arguments,
                                                nullptr, G_DBUS_CALL_FLAGS_NONE, kPatienceMilliseconds, nullptr, &error);
            g_object_unref(bus);
        }
        g_variant_unref(arguments);
        if (error) {
            isMissing_ = true;
            Log::Warning("The desktop shows no notifications: {}", error->message);
            g_error_free(error);
        }
        return reply;
    }

    std::mutex mutex_;
    /// By which the desktop knows them.
    std::map<int, guint32> numbers_;
    bool isMissing_ = false;
};

DesktopNotifications::DesktopNotifications() : desktop_(std::make_shared<Desktop>()) {
    LocalNotificationsStandIn::SetEnabled(Preferences::Instance().GetInt(kEnabledKey, 1) != 0);
    Guarded("reading the planned notifications", [this] { Load(); });
    FrameSteps::Add(FramePhase::Finished, Bind<&DesktopNotifications::Ring>(this));
}

DesktopNotifications::~DesktopNotifications() = default;

void DesktopNotifications::Load() {
    const std::string text = Preferences::Instance().GetText(kPlannedKey);
    if (text.empty()) return;
    for (const Json& planned : Json::Parse(text).Items())
        planned_.push_back({{.title = planned["title"].Text(), .text = planned["text"].Text()},
                            planned["due"].Number(),
                            int(planned["interval"].Integer())});
    const double now = Now();
    std::erase_if(planned_, [now](const Planned& planned) { return planned.intervalSeconds <= 0 && planned.due < now; });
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
                                  {"interval", planned.intervalSeconds}});
    Preferences::Instance().SetText(kPlannedKey, list.empty() ? "" : Json(std::move(list)).Dump());
}

void DesktopNotifications::Post(const Notification& notification) {
    if (!IsEnabled()) return;
    LocalNotificationsStandIn::Post(notification);
    Workers::Run([desktop = desktop_, notification, product = Device::Instance().productName] {
        desktop->Show(notification, product);
    });
}

void DesktopNotifications::ScheduleRepeating(int firstSeconds, int intervalSeconds, const Notification& notification) {
    LocalNotificationsStandIn::ScheduleRepeating(firstSeconds, intervalSeconds, notification);
    planned_.push_back({notification, Now() + scheduled.back().firstSeconds, intervalSeconds});
    Save();
}

void DesktopNotifications::CancelAll() {
    LocalNotificationsStandIn::CancelAll();
    planned_.clear();
    Save();
}

void DesktopNotifications::Hide(int id) {
    LocalNotificationsStandIn::Hide(id);
    Workers::Run([desktop = desktop_, id] { desktop->Close(id); });
}

void DesktopNotifications::HideAll() {
    while (!shown.empty()) Hide(shown.back().id);
}

void DesktopNotifications::SetEnabled(bool on) {
    LocalNotificationsStandIn::SetEnabled(on);
    Preferences::Instance().SetInt(kEnabledKey, on);
}

void DesktopNotifications::Ring() {
    const double now = Now();
    std::vector<Notification> due;
    for (Planned& planned : planned_) {
        if (planned.due > now) continue;
        due.push_back(planned.notification);
        if (planned.intervalSeconds > 0)
            planned.due += (std::floor((now - planned.due) / planned.intervalSeconds) + 1) * planned.intervalSeconds;
    }
    if (due.empty()) return;
    std::erase_if(planned_, [now](const Planned& planned) { return planned.due <= now; });
    Save();
    for (const Notification& notification : due) Post(notification);
}

}  // namespace engine
