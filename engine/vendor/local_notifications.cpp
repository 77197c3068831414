/*
 * Records notifications in lists and displays nothing. Posts go to `shown` and schedules to
 * `scheduled`; no step here moves an entry from one to the other when its time comes.
 */
#include "engine/vendor/local_notifications.h"

namespace engine {

void LocalNotificationsStandIn::Initialize(const Settings& given) {
    settings = given;
    isInitialized = true;
}

void LocalNotificationsStandIn::Post(const Notification& notification) {
    if (!isEnabled_) return;
    shown.push_back(notification);
    if (notification.badge >= 0) badge_ = notification.badge;
}

void LocalNotificationsStandIn::Schedule(int seconds, const Notification& notification) {
    scheduled.push_back({notification, seconds, 0});
}

void LocalNotificationsStandIn::ScheduleRepeating(int firstSeconds, int intervalSeconds,
                                                  const Notification& notification) {
    // C++ remainders keep the sign, hence the added interval: -100 with 60 gives -40, then 20. The
    // outer remainder turns -120 into 0, not 60.
    if (firstSeconds < 0 && intervalSeconds > 0)
        firstSeconds = (firstSeconds % intervalSeconds + intervalSeconds) % intervalSeconds;
    scheduled.push_back({notification, firstSeconds, intervalSeconds});
}

void LocalNotificationsStandIn::Hide(int id) {
    std::erase_if(shown, [id](const Notification& notification) { return notification.id == id; });
}

}  // namespace engine
