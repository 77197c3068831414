#pragma once

#include <memory>

#include "engine/vendor/local_notifications.h"

namespace engine {

/// The notifications of the desktop that the game runs on. What is scheduled outlives a run. The user's service manager
/// shows what comes daily, also between two runs; all else, and that too where there is no such manager, is shown only
/// while one is under way, and a time that passes between two is skipped. A desktop that shows none is told about in
/// the log, once, and then this is the stand-in that it derives from.
class DesktopNotifications : public LocalNotificationsStandIn {
public:
    DesktopNotifications();
    ~DesktopNotifications() override;

    void Post(const Notification& notification) override;
    void Schedule(int seconds, const Notification& notification) override { ScheduleRepeating(seconds, 0, notification); }
    void ScheduleRepeating(int firstSeconds, int intervalSeconds, const Notification& notification) override;
    void CancelAll() override;
    void Hide(int id) override;
    void HideAll() override;
    void SetEnabled(bool on) override;
    bool OutlivesGame() const override;

private:
    class Desktop;
    struct Planned {
        Notification notification;
        /// Since 1970.
        double due = 0;
        int intervalSeconds = 0;
        int minuteOfDay = 0;
    };

    void Load();
    void Save() const;
    /// Shows what is due, once a frame.
    void Ring();
    void HandOver();

    std::vector<Planned> planned_;
    /// The timer hasn't heard of it yet. It does once a frame, as a plan that changes goes first and then comes again.
    bool isNew_ = true;
    /// Of its own, so that a desktop that hangs holds nobody up.
    std::shared_ptr<Desktop> desktop_;
    std::shared_ptr<class DailyTimer> timer_;
};

}  // namespace engine
