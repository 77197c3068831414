#pragma once

#include <memory>

#include "engine/vendor/local_notifications.h"

namespace engine {

/// The notifications of the desktop that the game runs on. What is scheduled outlives a run, yet is shown only while
/// one is under way: a time that passes between two runs is skipped. A desktop that shows none is told about in the
/// log, once, and then this is the stand-in that it derives from.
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

private:
    class Desktop;
    struct Planned {
        Notification notification;
        /// Since 1970.
        double due = 0;
        int intervalSeconds = 0;
    };

    void Load();
    void Save() const;
    /// Shows what is due, once a frame.
    void Ring();

    std::vector<Planned> planned_;
    /// Of its own, so that a desktop that hangs holds nobody up.
    std::shared_ptr<Desktop> desktop_;
};

}  // namespace engine
