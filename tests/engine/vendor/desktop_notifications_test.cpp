/*
 * Plays whole runs of the game against a desktop on a private D-Bus, and checks which
 * notifications reach it. FakeDesktop answers for the notification service and, if told to, the
 * systemd manager from a thread of its own, and notes the calls under a mutex. Session starts the
 * app with a folder and a wall clock; Sessions that share a folder act as one run after another. A
 * test schedules a reminder, lets app time pass, then takes the notes. FakeDesktop must come
 * first, since its bus becomes the session bus of the process.
 */
#include "engine/vendor/desktop_notifications.h"

#include <gio/gio.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <condition_variable>
#include <thread>

#include "engine/app/application.h"
#include "engine/core/clock.h"
#include "engine/core/main_queue.h"
#include "engine/files/files.h"
#include "tests/support/temporary_folder.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A desktop on a bus of its own. It notes what it is asked to show, and what its service manager is asked for.
class FakeDesktop {
public:
    // Missing: nobody owns the manager's name on the bus. Refuses: calls arrive and are denied.
    // Takes: calls arrive and succeed.
    enum class Manager { Missing, Refuses, Takes };

    explicit FakeDesktop(Manager manager = Manager::Missing) : manager_(manager) {
        // Sets the address of the session bus in the environment, so it comes before the thread
        // starts and before anything connects.
        g_test_dbus_up(bus_);
        thread_ = std::thread([this] { Serve(); });
        // Without the wait a test could send its first notification before the service has its
        // name. The flag covers the case that the name came before the wait began.
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [this] { return isThere_; });
    }
    ~FakeDesktop() {
        // A quit has no effect on a loop that has not started. This one runs by now: the
        // constructor waited for OnName, which is called from inside the loop. The join comes
        // next, because Serve uses the loop and context until it returns.
        g_main_loop_quit(loop_);
        thread_.join();
        g_main_loop_unref(loop_);
        g_main_context_unref(context_);
        g_test_dbus_stop(bus_);
        g_object_unref(bus_);
    }
    std::vector<std::string> TakeShown() { return Take(shown_); }
    std::vector<std::string> TakeAsked() { return Take(asked_); }

private:
    // Waits for background work before it locks: the callbacks need the mutex to note a call, so
    // waiting with the lock held could hang a worker that wants its answer.
    std::vector<std::string> Take(std::vector<std::string>& notes) {
        while (Workers::IsBusy()) std::this_thread::yield();
        const std::lock_guard lock(mutex_);
        return std::exchange(notes, {});
    }
    void Serve() {
        // GDBus delivers calls and name changes to the context that is the thread's default at
        // registration. Without this they would go to the global one, which this thread does not
        // run.
        g_main_context_push_thread_default(context_);
        GDBusConnection* connection = g_dbus_connection_new_for_address_sync(
            g_test_dbus_get_bus_address(bus_),
            GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                 G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION),
            nullptr, nullptr, nullptr);
        GDBusNodeInfo* node = g_dbus_node_info_new_for_xml(R"(
            <node><interface name="org.freedesktop.Notifications">
              <method name="Notify">
                <arg type="s" direction="in"/><arg type="u" direction="in"/><arg type="s" direction="in"/>
                <arg type="s" direction="in"/><arg type="s" direction="in"/><arg type="as" direction="in"/>
                <arg type="a{sv}" direction="in"/><arg type="i" direction="in"/><arg type="u" direction="out"/>
              </method>
            </interface></node>)", nullptr);
        const GDBusInterfaceVTable calls{&OnCall, nullptr, nullptr, {}};
        g_dbus_connection_register_object(connection, "/org/freedesktop/Notifications", node->interfaces[0], &calls, this,
                                          nullptr, nullptr);
        GDBusNodeInfo* units = g_dbus_node_info_new_for_xml(R"(
            <node><interface name="org.freedesktop.systemd1.Manager">
              <method name="StartUnit"><arg type="s" direction="in"/><arg type="s" direction="in"/></method>
              <method name="RestartUnit"><arg type="s" direction="in"/><arg type="s" direction="in"/></method>
              <method name="StopUnit"><arg type="s" direction="in"/><arg type="s" direction="in"/></method>
              <method name="LinkUnitFiles">
                <arg type="as" direction="in"/><arg type="b" direction="in"/><arg type="b" direction="in"/>
              </method>
              <method name="EnableUnitFiles">
                <arg type="as" direction="in"/><arg type="b" direction="in"/><arg type="b" direction="in"/>
              </method>
              <method name="DisableUnitFiles"><arg type="as" direction="in"/><arg type="b" direction="in"/></method>
              <method name="Reload"/>
            </interface></node>)", nullptr);
        const GDBusInterfaceVTable unitCalls{&OnUnitCall, nullptr, nullptr, {}};
        g_dbus_connection_register_object(connection, "/org/freedesktop/systemd1", units->interfaces[0], &unitCalls, this,
                                          nullptr, nullptr);
        // Zero is never given out as an owner id, so below it means that no name was taken. The
        // manager's object is registered either way; without the name, calls addressed to it find
        // nobody.
        guint managerName = 0;
        if (manager_ != Manager::Missing)
            managerName = g_bus_own_name_on_connection(connection, "org.freedesktop.systemd1", G_BUS_NAME_OWNER_FLAGS_NONE,
                                                       nullptr, nullptr, this, nullptr);
        // Asked for last, since its grant releases the constructor: by then both objects are
        // registered, and the manager's name was requested earlier on the same connection.
        const guint name = g_bus_own_name_on_connection(connection, "org.freedesktop.Notifications",
                                                        G_BUS_NAME_OWNER_FLAGS_NONE, &OnName, nullptr, this, nullptr);
        g_main_loop_run(loop_);
        g_bus_unown_name(name);
        if (managerName) g_bus_unown_name(managerName);
        g_dbus_node_info_unref(node);
        g_dbus_node_info_unref(units);
        g_object_unref(connection);
        g_main_context_pop_thread_default(context_);
    }
    static void OnName(GDBusConnection*, const gchar*, gpointer self) {
        auto& desktop = *static_cast<FakeDesktop*>(self);
        const std::lock_guard lock(desktop.mutex_);
        desktop.isThere_ = true;
        desktop.changed_.notify_all();
    }
    static void OnCall(GDBusConnection*, const gchar*, const gchar*, const gchar*, const gchar*, GVariant* arguments,
                       GDBusMethodInvocation* call, gpointer self) {
        auto& desktop = *static_cast<FakeDesktop*>(self);
        const gchar *title = nullptr, *text = nullptr;
        guint32 replaced = 0;
        // Arguments 1, 3 and 4 of Notify are the id to replace, the title and the text. "&s"
        // borrows from the arguments, which is why the strings are copied into the note.
        g_variant_get_child(arguments, 1, "u", &replaced);
        g_variant_get_child(arguments, 3, "&s", &title);
        g_variant_get_child(arguments, 4, "&s", &text);
        {
            // Noted before the reply, so that a caller who has its answer finds the note in place.
            const std::lock_guard lock(desktop.mutex_);
            desktop.shown_.push_back(std::string(title) + "|" + text + "|" + std::to_string(replaced));
        }
        g_dbus_method_invocation_return_value(call, g_variant_new("(u)", 7));
    }

    static void OnUnitCall(GDBusConnection*, const gchar*, const gchar*, const gchar*, const gchar* operation, GVariant*,
                           GDBusMethodInvocation* call, gpointer self) {
        auto& desktop = *static_cast<FakeDesktop*>(self);
        {
            const std::lock_guard lock(desktop.mutex_);
            desktop.asked_.emplace_back(operation);
        }
        if (desktop.manager_ == Manager::Takes)
            g_dbus_method_invocation_return_value(call, nullptr);
        else
            g_dbus_method_invocation_return_dbus_error(call, "org.freedesktop.DBus.Error.AccessDenied", "no");
    }

    const Manager manager_;
    GTestDBus* bus_ = g_test_dbus_new(G_TEST_DBUS_NONE);
    GMainContext* context_ = g_main_context_new();
    GMainLoop* loop_ = g_main_loop_new(context_, FALSE);
    std::thread thread_;
    std::mutex mutex_;
    std::condition_variable changed_;
    bool isThere_ = false;
    std::vector<std::string> shown_, asked_;
};

/// Runs of the game, one after another, at a time of day.
class Session {
public:
    // The app is a member and stands before this body runs; folder and clock are set ahead of the
    // notifications, so these find them from the start.
    Session(const std::string& folder, int day, int hour, int minute) {
        Files::Instance().SetPersistent(folder);
        Clock::Instance().SetWallClock(DateTime::From({.year = 2024, .month = 5, .day = day, .hour = hour, .minute = minute}));
        LocalNotifications::Use(std::make_unique<DesktopNotifications>());
    }
    Application app;
};

TEST(DesktopNotificationsTest, AReminderRingsEachDayInEveryRunThatIsUnderWay) {
    FakeDesktop desktop;
    const TemporaryFolder folder;
    {
        Session run(folder.Path(), 6, 18, 0);
        // At half past six.
        LocalNotifications::Instance().ScheduleRepeating(1800, 86'400, {.title = "Bramble", .text = "Tea & <b>cake</b>?"});
        // 18:00 plus 1790 seconds is ten short of the reminder; the next twenty carry it past.
        run.app.Run(1790, 1);
        EXPECT_THAT(desktop.TakeShown(), IsEmpty());
        run.app.Run(20, 1);
        EXPECT_THAT(desktop.TakeShown(), ElementsAre("Bramble|Tea &amp; &lt;b&gt;cake&lt;/b&gt;?|0"));
    }
    {
        // A day later: what has passed meanwhile is past.
        Session run(folder.Path(), 7, 18, 31);
        run.app.Run(1);
        EXPECT_THAT(desktop.TakeShown(), IsEmpty());
    }
    {
        Session run(folder.Path(), 8, 18, 29);
        run.app.Run(61, 1);
        EXPECT_THAT(desktop.TakeShown(), testing::SizeIs(1));
        LocalNotifications::Instance().CancelAll();
        run.app.Step(0.02);
    }
    // The same folder a day after the cancel: silence shows that the cancel outlived its run.
    Session run(folder.Path(), 9, 18, 29);
    run.app.Run(61, 1);
    EXPECT_THAT(desktop.TakeShown(), IsEmpty());
}

TEST(DesktopNotificationsTest, TheServiceManagerShowsADailyReminderWhetherTheGameRunsOrNot) {
    FakeDesktop desktop(FakeDesktop::Manager::Takes);
    const TemporaryFolder folder;
    const auto unit = [&](const char* kind) {
        return Files::Read(folder / (std::string("org.bramble.reminder.") + kind)).value_or("");
    };
    {
        Session run(folder.Path(), 6, 18, 0);
        // A moment before half past six.
        LocalNotifications::Instance().ScheduleRepeating(
            1799, 86'400, {.title = "5 % \"off\"", .text = "Tea & $HOME\nor \\ `cake`"});
        run.app.Run(1);
        EXPECT_THAT(desktop.TakeAsked(), ElementsAre("LinkUnitFiles", "EnableUnitFiles", "Reload", "RestartUnit"));
        EXPECT_TRUE(LocalNotifications::Instance().OutlivesGame());
        // 18:00 plus 1799 seconds is 18:29:59, which is written as the full minute.
        EXPECT_THAT(unit("timer"), HasSubstr("OnCalendar=*-*-* 18:30:00\n"));
        // In a unit file % and $ have meanings of their own and are doubled, quotes and
        // backslashes are escaped, and the line break becomes a space. The & is escaped as markup,
        // as a notification's text may carry some.
        EXPECT_THAT(unit("service"), HasSubstr(R"( "5 %% \"off\"" "Tea &amp; $$HOME or \\ `cake`" )"));
        run.app.Run(1810, 1);
        EXPECT_THAT(desktop.TakeShown(), IsEmpty()) << "the manager does that";
    }
    Session run(folder.Path(), 7, 18, 0);
    run.app.Run(1);
    // The units from the earlier run are still in place, so they are not linked anew; starting is
    // enough.
    EXPECT_THAT(desktop.TakeAsked(), ElementsAre("StartUnit"));
    LocalNotifications::Instance().CancelAll();
    run.app.Run(1);
    EXPECT_THAT(desktop.TakeAsked(), ElementsAre("StopUnit", "DisableUnitFiles", "DisableUnitFiles", "Reload"));
    EXPECT_EQ(unit("timer") + unit("service"), "");
}

TEST(DesktopNotificationsTest, WhatTheServiceManagerRefusesTheGameShowsItself) {
    FakeDesktop desktop(FakeDesktop::Manager::Refuses);
    const TemporaryFolder folder;
    Session run(folder.Path(), 6, 18, 0);
    LocalNotifications::Instance().ScheduleRepeating(60, 86'400, {.title = "Bramble", .text = "Tea?"});
    run.app.Run(1);
    EXPECT_THAT(desktop.TakeAsked(), testing::Contains("LinkUnitFiles"));
    EXPECT_FALSE(LocalNotifications::Instance().OutlivesGame());
    run.app.Run(61, 1);
    // A minute after 18:00 the game shows it, as nobody else took it on.
    EXPECT_THAT(desktop.TakeShown(), ElementsAre("Bramble|Tea?|0"));
}

}  // namespace
