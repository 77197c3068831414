#include "engine/vendor/daily_timer.h"

#include <filesystem>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/files/files.h"
#include "engine/text/text.h"
#include "engine/vendor/session_bus.h"

namespace engine {

namespace {

constexpr char kManagerName[] = "org.freedesktop.systemd1";
constexpr BusObject kManager{kManagerName, "/org/freedesktop/systemd1", "org.freedesktop.systemd1.Manager", 5000};
constexpr BusObject kBus{"org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus"};
const std::string kService = "org.bramble.reminder.service", kTimer = "org.bramble.reminder.timer";

bool Ask(const char* operation, GVariant* arguments) {
    std::string why;
    if (CallSessionBus(kManager, operation, arguments, why)) return true;
    Log::Warning("The service manager doesn't take the reminder ({}): {}", operation, why);
    return false;
}

bool IsManagerThere() {
    std::string why;
    const BusReply reply = CallSessionBus(kBus, "NameHasOwner", g_variant_new("(s)", kManagerName), why);
    gboolean isThere = FALSE;
    if (reply) g_variant_get(reply.get(), "(b)", &isThere);
    return isThere;
}

GVariant* Names(const std::string& name) {
    const char* names[] = {name.c_str(), nullptr};
    return g_variant_new_strv(names, -1);
}

/// One argument in a unit's command line. No shell reads it, but the manager knows a few signs itself.
std::string Quoted(std::string_view text) {
    std::string quoted = "\"";
    for (char c : text) {
        if (uint8_t(c) < ' ') c = ' ';
        if (c == '"' || c == '\\') quoted += '\\';
        if (c == '%' || c == '$') quoted += c;
        quoted += c;
    }
    return quoted + '"';
}

std::string ServiceOf(const DailyTimer::Plan& plan) {
    // The text may hold markup.
    const std::unique_ptr<gchar, void (*)(gpointer)> text(g_markup_escape_text(plan.text.c_str(), -1), g_free);
    std::error_code error;
    const std::string game = std::filesystem::read_symlink("/proc/self/exe", error).string();
    return Format(
        "[Unit]\nConditionPathExists={}\n\n[Service]\nType=oneshot\n"
        "ExecStart=busctl --user -- call org.freedesktop.Notifications /org/freedesktop/Notifications "
        "org.freedesktop.Notifications Notify susssasa{{sv}}i {} 0 \"\" {} {} 0 0 -1\n",
        text::Replace(game, "%", "%%"), Quoted(plan.product), Quoted(plan.title), Quoted(text.get()));
}

std::string TimerOf(const DailyTimer::Plan& plan) {
    return Format("[Timer]\nOnCalendar=*-*-* {:02}:{:02}:00\nAccuracySec=1s\n\n[Install]\nWantedBy=timers.target\n",
                  plan.minuteOfDay / 60, plan.minuteOfDay % 60);
}

}  // namespace

void DailyTimer::Want(std::optional<Plan> plan) {
    {
        const std::lock_guard lock(wish_);
        wanted_ = std::move(plan);
    }
    Workers::Run([self = shared_from_this()] { self->Apply(); });
}

void DailyTimer::Apply() {
    const std::lock_guard working(work_);
    std::optional<Plan> wanted;
    {
        const std::lock_guard lock(wish_);
        wanted = wanted_;
    }
    isOffered_ = IsManagerThere();
    bool isKept = false;
    if (isOffered_ && wanted) Guarded("handing over the reminder", [&] { isKept = Keep(*wanted); });
    isKept_ = isKept;
    // One that can't be reached now may still have it.
    if (!wanted || (isOffered_ && !isKept)) Drop();
    // One that refuses is none.
    if (wanted) isOffered_ = isKept;
}

bool DailyTimer::Keep(const Plan& plan) const {
    bool isNew = false;
    for (const auto& [unit, content] : {std::pair{kService, ServiceOf(plan)}, {kTimer, TimerOf(plan)}}) {
        if (Files::Read(PathOf(unit)) == content) continue;
        Files::Replace(PathOf(unit), content);
        isNew = true;
    }
    if (!isNew && Ask("StartUnit", g_variant_new("(ss)", kTimer.c_str(), "replace"))) return true;
    return Ask("LinkUnitFiles", g_variant_new("(@asbb)", Names(PathOf(kService)), FALSE, TRUE)) &&
        Ask("EnableUnitFiles", g_variant_new("(@asbb)", Names(PathOf(kTimer)), FALSE, TRUE)) &&
        Ask("Reload", g_variant_new("()")) &&
        Ask("RestartUnit", g_variant_new("(ss)", kTimer.c_str(), "replace"));
}

void DailyTimer::Drop() const {
    if (!Files::Exists(PathOf(kTimer))) return;
    if (isOffered_) {
        Ask("StopUnit", g_variant_new("(ss)", kTimer.c_str(), "replace"));
        for (const std::string& unit : {kTimer, kService})
            Ask("DisableUnitFiles", g_variant_new("(@asb)", Names(unit), FALSE));
    }
    for (const std::string& unit : {kTimer, kService}) Files::Remove(PathOf(unit));
    if (isOffered_) Ask("Reload", g_variant_new("()"));
}

}  // namespace engine
