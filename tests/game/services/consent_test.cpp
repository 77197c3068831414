/*
 * Follows reports from the game to the web, the device and the social network while the player's
 * consent is missing, refused, given and taken back. The fixture starts the services without
 * consent, and the tests then change the permission and compare requests, collecting switches and
 * recorded events. Web reports wait for consent, while the device and the network have a switch of
 * their own. The rest covers what is added to an event, how its name is shaped and which campaign
 * a link sets.
 */
#include "engine/vendor/mobile_analytics.h"
#include "engine/vendor/social_network.h"
#include "game/core/env.h"
#include "game/core/persistence/persist.h"
#include "game/services/all_analytics_services.h"
#include "game/services/permissions.h"
#include "game/services/social_network_service.h"
#include "tests/game/services/services_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr auto kData = Permissions::PermissionTypes::ANONYMIZED_DATA;

class ConsentTest : public ServicesTest {
public:
    // The members are made before this body runs, so analytics is already switched on. Clearing
    // the requests lets a test count from none.
    ConsentTest() {
        globals.Set(Env::UseFacebook, true);
        globals.Set("env.web_analytics_url", std::string("http://localhost/hits"));
        SocialNetworkService::Instance();
        analytics.Initialize();
        app.Step();
        requests.clear();
    }
    /// A little of what a session reports.
    void Play() {
        // The first three become web requests; the adventure is for the social network.
        analytics.LogScreen("map");
        analytics.LogEvent("MAP", "LOAD_START", "", 3, {{"GOAL_ID", "g1"}, {"UNIQUE_GOAL_ID", "no dimension"}});
        analytics.LogTiming("", 20, "a", "b");
        SocialNetworkService::Instance().LogAdventureCompletion("a1", "a1", "adventure", 1);
        app.Run(0.5);
    }

    /// The setting counts when the services are made.
    static AllAnalyticsServices& SwitchedOn(Globals& globals) {
        globals.Set("env.useAnalytics", true);
        return AllAnalyticsServices::Instance();
    }
    // The helper runs in the initialiser because the reference binds there, ahead of the
    // constructor's body, and the setting has to come first.
    AllAnalyticsServices& analytics = SwitchedOn(globals);
    MobileAnalyticsStandIn& device = MobileAnalytics::StandIn();
    SocialNetworkStandIn& network = SocialNetwork::StandIn();
};

TEST_F(ConsentTest, NothingLeavesTheDeviceUntilThePlayerAllowsIt) {
    Play();
    EXPECT_THAT(requests, IsEmpty());
    EXPECT_FALSE(device.isCollecting || network.autoLogging);
    EXPECT_THAT(network.events, IsEmpty());

    // Declining doesn't drop what waits, and what is played afterwards waits too.
    Permissions::PermissionDeclined(kData);
    Play();
    EXPECT_THAT(requests, IsEmpty());
    EXPECT_FALSE(device.isCollecting || network.autoLogging);
    EXPECT_EQ(network.activations, 0);

    Permissions::PermissionGranted(kData);
    app.Run(1);
    EXPECT_TRUE(device.isCollecting && network.autoLogging);
    // 1 launch + 2 facts + 2 plays of 3 reports = 9.
    ASSERT_THAT(requests, SizeIs(9)) << "the launch, twice what was played, and the two facts of the start";
    EXPECT_THAT(requests[0].body, HasSubstr("hit=launch"));
    EXPECT_THAT(requests[1].body, HasSubstr("APP_VERSION"));
    // Index 4 is the first event, behind the launch, the two facts and the first screen. GOAL_ID
    // has a dimension; UNIQUE_GOAL_ID has none and is left out.
    EXPECT_THAT(requests[4].body, testing::AllOf(HasSubstr("dimension3=g1"), testing::Not(HasSubstr("no%20dimension"))));
    requests.clear();

    Permissions::PermissionDeclined(kData);
    Play();
    EXPECT_THAT(requests, IsEmpty()) << "also after a change of mind";
    EXPECT_FALSE(device.isCollecting || network.autoLogging);
    // The network's reports don't wait as the web's do: even the grant above brought none of the
    // earlier adventures.
    EXPECT_THAT(network.events, IsEmpty());
    Permissions::PermissionGranted(kData);
    EXPECT_TRUE(device.isCollecting && network.autoLogging);
    // The second grant switches logging on again but doesn't activate again.
    EXPECT_EQ(network.activations, 1);
}

TEST_F(ConsentTest, EveryReportSaysWhoseItIsUnlessTheCallerHas) {
    // There is no consent here, yet the device has the event: its isCollecting switch carries the
    // consent, and reports to it aren't held back.
    analytics.LogEvent("MAP", "md5", "a/b.c", 0, {{"SESSION_ID", "mine"}});
    const auto& parameters = device.events.back().parameters;
    ASSERT_THAT(parameters, SizeIs(5));
    EXPECT_EQ(std::get<std::string>(parameters[0].second), "mine");
    EXPECT_EQ(std::get<std::string>(parameters[2].second), "1714989600");
    EXPECT_EQ(device.events.back().name, "md5_a_b_c");
    // The action has 31 characters, and with "_label" it would be 37, so the name is cut to 32.
    analytics.LogEvent("MAP", "a_very_long_action_of_some_kind", "label");
    EXPECT_EQ(device.events.back().name.size(), 32u);
    // A failing device leaves a line in the log and doesn't disturb the caller.
    device.isBroken = true;
    analytics.LogScreen("map");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Couldn't log screen: map"));
}

TEST_F(ConsentTest, ALinkSaysWhichCampaignBroughtThePlayer) {
    // The first of two equal keys wins, the link's own source gives way to the network's, and a
    // key without a value does no harm.
    SocialNetworkService::Instance().DeepLinkCallback(
        "game://open?utm_campaign=spring&utm_campaign=late&utm_source=theirs&x");
    EXPECT_EQ(globals.Get<std::string>("env.analytics.utm_campaign"), "spring");
    EXPECT_EQ(globals.Get<std::string>("env.analytics.utm_source"), SocialNetwork::kSource);
    EXPECT_EQ(device.userProperties["utm_campaign"], "spring");
}

}  // namespace
