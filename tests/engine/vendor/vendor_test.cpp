#include "engine/vendor/cloud_store.h"
#include "engine/vendor/deep_links.h"
#include "engine/vendor/local_notifications.h"
#include "engine/vendor/push_messages.h"
#include "engine/vendor/social_network.h"
#include "engine/vendor/speaker.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {
/// Notes notices as texts.
struct Notes {
    std::vector<std::string> heard;
    void Usable(bool usable) { heard.push_back(usable ? "usable" : "not usable"); }
    // Emptiness is read from isEmpty and not from the text, so a missing entry and a stored empty
    // text give different notes.
    void Entry(CloudStore::Entry entry) {
        heard.push_back(entry.key + (entry.isEmpty ? " is empty" : "=" + entry.text));
    }
    void Text(std::string text) { heard.push_back(text); }
    void Done() { heard.push_back("done"); }
};
}  // namespace

using VendorTest = EngineTest;

TEST_F(VendorTest, TheCloudStoreAnswersInALaterStep) {
    Notes notes;
    CloudStore& store = CloudStore::Instance();
    store.onInitialized.Add(Bind<&Notes::Usable>(&notes));
    store.onReceived.Add(Bind<&Notes::Entry>(&notes));
    store.Initialize();
    // Asked before the Store below, so its answer must be "empty" although the text is there by
    // the time the step delivers it: a request sees the store as it was when it was made.
    store.Request("SAVE");
    store.Store("SAVE", "a#1");
    store.Request("SAVE");
    EXPECT_THAT(notes.heard, IsEmpty());
    app.Step();
    EXPECT_THAT(notes.heard, ElementsAre("usable", "SAVE is empty", "SAVE=a#1"));

    CloudStore::StandIn().isBroken = true;
    // A broken store fails inside the call, not in a later step, and the text stored before stays
    // as it was.
    EXPECT_THROW(store.Store("SAVE", "b"), std::runtime_error);
    EXPECT_EQ(CloudStore::StandIn().texts["SAVE"], "a#1");
}

TEST_F(VendorTest, AHostCanSetTheRealService) {
    // The counter lives outside the object because Use() takes ownership, which leaves the test no
    // pointer to it.
    struct Real : Speaker {
        void IgnoreMuteSwitch() override { ++*calls; }
        int* calls = nullptr;
    };
    Speaker::Instance().IgnoreMuteSwitch();
    EXPECT_TRUE(Speaker::StandIn().ignoresMuteSwitch);

    int calls = 0;
    auto real = std::make_unique<Real>();
    real->calls = &calls;
    Speaker::Use(std::move(real));
    Speaker::Instance().IgnoreMuteSwitch();
    EXPECT_EQ(calls, 1);
    EXPECT_THROW(Speaker::StandIn(), std::bad_cast);
}

TEST_F(VendorTest, TheSocialNetworkIsReadyAfterItsNotice) {
    Notes notes;
    auto& network = SocialNetwork::StandIn();
    network.appLink = "game://open?utm_campaign=spring";
    network.Initialize(Bind<&Notes::Done>(&notes));
    network.FetchDeferredLink(Bind<&Notes::Text>(&notes));
    network.GetAppLink(Bind<&Notes::Text>(&notes));
    EXPECT_FALSE(network.IsInitialized());
    app.Step();
    EXPECT_TRUE(network.IsInitialized());
    EXPECT_THAT(notes.heard, ElementsAre("done", "", "game://open?utm_campaign=spring"));
}

TEST_F(VendorTest, TopicsChangeOnlyWhenTheRequestSucceeds) {
    auto& push = PushMessages::StandIn();
    const auto subscribed = push.Subscribe("INSTALLED");
    EXPECT_FALSE(subscribed.IsDone());
    app.Step();
    EXPECT_EQ(subscribed.Get().kind, PushMessages::Outcome::Kind::Completed);

    push.outcome = {PushMessages::Outcome::Kind::Failed, {{"no network", "Unavailable"}}};
    const auto failed = push.Unsubscribe("INSTALLED");
    app.Step();
    EXPECT_EQ(failed.Get().problems.at(0).code, "Unavailable");
    EXPECT_THAT(push.topics, ElementsAre("INSTALLED"));
}

TEST_F(VendorTest, NotificationsAreKeptUntilCancelledOrHidden) {
    auto& notifications = LocalNotifications::StandIn();
    notifications.ScheduleRepeating(60, 86400, {.title = "Practice", .text = "Time to learn"});
    notifications.Post({.title = "Now", .text = "", .id = 3, .badge = 2});
    EXPECT_THAT(notifications.scheduled, SizeIs(1));
    EXPECT_EQ(notifications.Badge(), 2);
    notifications.CancelAll();
    // No notification has the id 4, so this changes nothing. CancelAll() before it empties what is
    // scheduled and leaves what is shown.
    notifications.Hide(4);
    EXPECT_THAT(notifications.scheduled, IsEmpty());
    EXPECT_THAT(notifications.shown, SizeIs(1));
    notifications.Hide(3);
    notifications.SetEnabled(false);
    notifications.Post({.title = "Off", .text = ""});
    EXPECT_THAT(notifications.shown, IsEmpty());
}
