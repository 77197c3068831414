#pragma once

#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/vendor/vendor.h"

namespace engine {

/// Notifications that the application itself posts on the device, now or later.
class LocalNotifications : public Vendor<LocalNotifications, class LocalNotificationsStandIn> {
public:
    struct Notification {
        std::string title;
        std::string text;
        int id = 0;
        /// -1 leaves the application's badge as it is.
        int badge = -1;
    };
    struct Settings {
        /// Received notifications come through `onReceived` and are not shown by the device alone.
        bool handleReceived = true;
        int startId = 0;
        bool incrementalIds = false;
    };

    /// The name of the provider and the id by which it knows the device.
    CallbackList<void(const std::string&, const std::string&)> onRegistered;
    CallbackList<void(const std::vector<Notification>&)> onReceived;

    virtual void Initialize(const Settings& settings) = 0;
    virtual void Post(const Notification& notification) = 0;
    virtual void Schedule(int seconds, const Notification& notification) = 0;
    /// First after so many seconds, then every interval. Of a first time that is past, the next one counts.
    virtual void ScheduleRepeating(int firstSeconds, int intervalSeconds, const Notification& notification) = 0;
    /// Does what comes daily come while the application isn't running?
    virtual bool OutlivesGame() const = 0;
    virtual void CancelAll() = 0;
    virtual int Badge() const = 0;
    virtual void SetBadge(int number) = 0;
    virtual void Hide(int id) = 0;
    virtual void HideAll() = 0;
    virtual bool IsEnabled() const = 0;
    virtual void SetEnabled(bool on) = 0;
};

/// Shows nothing; what would be shown or is scheduled can be read.
class LocalNotificationsStandIn : public LocalNotifications {
public:
    struct Scheduled {
        Notification notification;
        int firstSeconds = 0;
        /// 0 for one that doesn't repeat.
        int intervalSeconds = 0;
    };
    std::vector<Notification> shown;
    std::vector<Scheduled> scheduled;
    Settings settings;
    bool isInitialized = false;
    bool outlivesGame = true;

    void Initialize(const Settings& given) override;
    void Post(const Notification& notification) override;
    void Schedule(int seconds, const Notification& notification) override;
    void ScheduleRepeating(int firstSeconds, int intervalSeconds, const Notification& notification) override;
    bool OutlivesGame() const override { return outlivesGame; }
    void CancelAll() override { scheduled.clear(); }
    int Badge() const override { return badge_; }
    void SetBadge(int number) override { badge_ = number; }
    void Hide(int id) override;
    void HideAll() override { shown.clear(); }
    bool IsEnabled() const override { return isEnabled_; }
    void SetEnabled(bool on) override { isEnabled_ = on; }

private:
    int badge_ = 0;
    bool isEnabled_ = true;
};

}  // namespace engine
