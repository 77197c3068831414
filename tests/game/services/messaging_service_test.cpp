#include "game/services/messaging_service.h"

#include "engine/device/browser.h"
#include "engine/render/render_types.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "game/core/modules/loading_service.h"
#include "game/core/persistence/persist.h"
#include "game/services/remote_message_command.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/popups/popup_manager_service.h"
#include "game/ui/ui_types.h"
#include "tests/engine/files/fake_key_ring.h"
#include "tests/game/services/services_support.h"

using namespace engine;
using namespace game;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

namespace {

class MessagingTest : public ServicesTest {
public:
    MessagingTest() {
        // The members are initialized before this body runs, so the service has already been
        // fetched when its wait time is set.
        globals.Set("sheet.config.notification_wait_time.value", 1.0);
        Count(MessagingEvents::MESSAGE_RECEIVED);
    }
    std::string Title() { return globals.Get<std::string>(MessageVariables::TITLE); }
    void Receive(const std::string& title) { push.onMessage({.title = title, .body = {}, .data = {}, .link = {}}); }
    // RunRemoteMessageData takes no arguments, so command and data go in through the DATA global.
    // The data is itself JSON text inside a string, which is why broken JSON can be passed too.
    void Run(const std::string& command, const std::string& data) {
        globals.Set(MessageVariables::DATA,
                    Share(Dictionary<std::string, std::string>{{"command", command}, {"data", data}}));
        RunRemoteMessageData();
    }

    PushMessagesStandIn& push = PushMessages::StandIn();
    MessagingService& messages = MessagingService::Instance();
};

TEST_F(MessagingTest, NothingIsAskedOfThePushServiceBeforeThePlayerWantsMessages) {
    // A topic wanted before permission is kept back and not lost: LOGGED_IN turns up at the push
    // service once the player has agreed.
    messages.SubscribeToTopic(MessagingTopics::LOGGED_IN, true);
    // The device starts out with the opposite topic. Afterwards the set is exactly INSTALLED and
    // LOGGED_IN, so subscribing to a topic also drops its NOT_ counterpart.
    push.topics = {"NOT_LOGGED_IN"};
    app.Run(3);
    EXPECT_THAT(push.topics, ElementsAre("NOT_LOGGED_IN"));
    EXPECT_EQ(messages.GetMessagingToken(true), "");
    EXPECT_EQ(push.permissionRequests, 0);

    messages.TogglePermissions();
    app.Run(1.5);
    EXPECT_EQ(push.permissionRequests, 1);
    EXPECT_THAT(push.topics, UnorderedElementsAre("INSTALLED", "LOGGED_IN"));
    push.onToken("device-token");
    app.Run(0.1);
    EXPECT_EQ(messages.GetMessagingToken(false), "device-token");
    EXPECT_TRUE(globals.Get<Set<std::string>>(MessageVariables::SUBSCRIBED_TOPICS)->Has("REMOTE_ENABLED"));

    // Switching off swaps REMOTE_ENABLED for NOT_REMOTE_ENABLED within a tenth of a second, while
    // switching on is given 1.5 seconds.
    messages.TogglePermissions();
    app.Run(0.1);
    EXPECT_THAT(push.topics, AllOf(Contains("NOT_REMOTE_ENABLED"), Not(Contains("REMOTE_ENABLED"))));
    messages.TogglePermissions();
    app.Run(1.5);
    EXPECT_THAT(push.topics, Contains("REMOTE_ENABLED"));
    EXPECT_EQ(push.permissionRequests, 1) << "who has allowed it once isn't asked again";
}

using NextRunTest = ServicesTest;

// This uses the plain fixture because MessagingTest fetches the service in a member initializer,
// before a test body could fill the key ring.
TEST_F(NextRunTest, TheDeviceIsStillKnownToThePushService) {
    const auto keyRing = std::make_shared<FakeKeyRing>();
    keyRing->kept[std::string(MessageVariables::MESSAGING_TOKEN)] = "device-token";
    Secrets::Instance().SetKeyRing(keyRing);
    EXPECT_EQ(MessagingService::Instance().GetMessagingToken(true), "device-token");
    // Secrets is a singleton, so a key ring left in it would outlast this test.
    Secrets::Instance().SetKeyRing(nullptr);
}

TEST_F(MessagingTest, ARequestHasItsOwnTimeWhateverWasAskedBefore) {
    push.outcome.kind = PushMessages::Outcome::Kind::Failed;
    messages.RequestNotificationPermissions();
    app.Run(1.8);
    messages.RequestNotificationPermissions();
    TakeLog(LogLevel::Error);
    // The second request starts at 1.8 seconds and is 1.8 seconds old after this run, the first
    // one 3.6. A timeout still counted from the first request would show up here; the second's own
    // comes within the next 0.4 seconds.
    app.Run(1.8);
    EXPECT_THAT(TakeLog(LogLevel::Error), Not(Contains(HasSubstr("timed out"))));
    app.Run(0.4);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("timed out")));
}

TEST_F(MessagingTest, SwitchedOffMessagesStayOffThoughARequestIsUnderWay) {
    messages.TogglePermissions();
    push.onToken("device-token");
    EXPECT_TRUE(globals.Get<bool>(MessageVariables::REMOTE_MESSAGING_ENABLED));
    // The second toggle comes before any time has passed, so the first request is still open. The
    // three seconds let it run its course, and its end must not switch messages on again.
    messages.TogglePermissions();
    app.Run(3);
    EXPECT_FALSE(globals.Get<bool>(MessageVariables::REMOTE_MESSAGING_ENABLED));
    EXPECT_THAT(push.topics, AllOf(Contains("NOT_REMOTE_ENABLED"), Not(Contains("REMOTE_ENABLED"))));
}

TEST_F(MessagingTest, OfTheMessagesThatWaitTheLastIsShownOnce) {
    messages.RequestNotificationPermissions();
    Receive("first");
    Receive("second");
    EXPECT_THAT(events, IsEmpty());
    // Being ready isn't enough while the loading screen is up; hiding it is what releases the
    // message. The second message has replaced the first by then, so one event is sent for both.
    LoadingService::Instance().Show();
    MessagingService::AppIsReady(true);
    EXPECT_THAT(events, IsEmpty()) << "there is a loading screen";
    LoadingService::Instance().Hide();
    EXPECT_EQ(Title(), "second");
    EXPECT_THAT(events, ElementsAre(MessagingEvents::MESSAGE_RECEIVED));
    // A repeated ready signal finds nothing waiting. After that a new message is shown at once.
    MessagingService::AppIsReady(true);
    EXPECT_EQ(events.size(), 1u);
    Receive("third");
    EXPECT_EQ(Title(), "third");
}

TEST_F(MessagingTest, ThePagesOfTheServicesCanBeShown) {
    RegisterRenderTypes();
    RegisterWidgetTypes();
    RegisterUiTypes();
    UiRoot::New("Screen");
    for (const char* name : {"RemoteMessagePopup", "NotificationPermissionsFailed", "LoginNonceFailed"}) {
        PopupFactoryService::Instance().ShowPopup(name);
        app.Run(0.5);
        EXPECT_TRUE(World::Instance().FindByName(name)) << name;
        PopupManagerService::Instance().closePopup();
        // The log is emptied for each popup, so an error is reported under the name of the popup
        // that caused it.
        EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty()) << name;
    }
}

TEST_F(MessagingTest, ALinkIsNeverTheNameOfAKey) {
    globals.Set(Persist::ACCOUNT_TOKEN, std::string("s3cret"));
    // The link is spelled like a key of the globals. It must be refused as it stands and not
    // looked up, or the stored token would end up in the browser.
    Run("link", R"({"url": "persist.account.token"})");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Invalid URL passed: persist.account.token"));
    EXPECT_THAT(Browser::Instance().Opened(), IsEmpty());

    Run("link", R"({"url": "https://example.com/a"})");
    // From here on the sponsor is added to links: with a question mark if the address has no query
    // yet, with an ampersand if it has one. The link opened before stays as it was.
    globals.Set("prefs.direct.sponsor", std::string("s1"));
    Run("link", R"({"url": "https://example.com/a"})");
    Run("link", R"({"url": "https://example.com/a?b=1"})");
    EXPECT_THAT(Browser::Instance().Opened(), ElementsAre("https://example.com/a", "https://example.com/a?aff_id=s1",
                                                          "https://example.com/a?b=1&aff_id=s1"));
}

TEST_F(MessagingTest, WhatCannotBeDoneGetsAWarning) {
    const struct {
        const char *command, *data, *warning;
    } cases[] = {{"quit", "{}", "Invalid command found: quit"},
                 {"adventure", "[", "does not contain command data"},
                 {"adventure", "{}", "adventure command does not contain level"},
                 {"pronunciation", R"({"level": 3})", "Couldn't find level: "},
                 {"link", R"({"url": 1})", "link command does not contain url"}};
    for (const auto& [command, data, warning] : cases) {
        Run(command, data);
        EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(HasSubstr(warning))) << command << data;
    }
    // With a lesson's sheet set, the adventure command is turned down before its level matters.
    globals.Set("runtime.pronunciation.sheet", std::string("lesson"));
    Run("adventure", R"({"level": "a"})");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(HasSubstr("already in an adventure")));
}

}  // namespace
