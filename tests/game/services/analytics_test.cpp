#include "engine/vendor/mobile_analytics.h"
#include "game/services/all_analytics_services.h"
#include "game/services/analytics/mobile_analytics_service.h"
#include "game/services/analytics/web_analytics_service.h"
#include "game/services/permissions.h"
#include "tests/game/services/services_support.h"
#include "tests/support/silent_analytics.h"

using namespace engine;
using namespace game;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::Pair;
using testing::SizeIs;

namespace {

using Parameters = IAnalyticsService::Parameters;

class AnalyticsTest : public ServicesTest {
public:
    /// Says who hears what, in turn.
    struct BackEnd : SilentAnalytics {
        // The back ends share one list by reference, which makes their order visible. The list has
        // to outlive them.
        BackEnd(std::string name, std::vector<std::string>& heard) : name_(std::move(name)), heard_(heard) {}
        void LogSocial(const std::string&, const std::string&, const std::string&, const Parameters& p) override { Hear(p); }
        void LogProgression(const std::string&, const Parameters& p) override { Hear(p); }
        void UpdateUser(const std::string&, const std::string&) override { Hear({}); }
        void UpdateUser(const std::string&, const Parameters& p) override { Hear(p); }
        void AssociateID(const std::string&) override { Hear({}); }

    private:
        // "web3" is the web back end with three parameters. Calls that carry no map pass an empty
        // one and end in 0.
        void Hear(const Parameters& parameters) { heard_.push_back(name_ + std::to_string(parameters.size())); }
        std::string name_;
        std::vector<std::string>& heard_;
    };

    AnalyticsTest() { globals.Set("env.useAnalytics", true); }
    MobileAnalyticsStandIn& device = MobileAnalytics::StandIn();
    std::vector<std::string> heard;
};

TEST_F(AnalyticsTest, EachReceiverHearsItInTurn) {
    auto& analytics = AllAnalyticsServices::Instance();
    for (const auto& [place, name] : {std::pair(&analytics.analyticsWeb, "web"), {&analytics.analyticsRemote, "remote"},
                                      {&analytics.analyticsEngine, "engine"}, {&analytics.analyticsMobile, "mobile"}})
        *place = std::make_shared<BackEnd>(name, heard);
    // Empties the list while returning it, so an expectation sees its own report alone.
    const auto hears = [&](auto report) {
        report();
        return std::exchange(heard, {});
    };
    // The caller gives no parameters, so the 3 is what the front adds by itself.
    EXPECT_THAT(hears([&] { analytics.LogSocial("n", "a", "t"); }), ElementsAre("web3", "remote3", "engine3", "mobile3"));
    EXPECT_THAT(hears([&] { analytics.LogProgression("one"); }), ElementsAre("web3", "remote3", "engine3", "mobile3"));
    EXPECT_THAT(hears([&] { analytics.AssociateID("id"); }), ElementsAre("web0", "remote0", "engine0", "mobile0"));
    // User properties reach the remote back end before the web one, unlike the reports above. A
    // text gets nothing added; the map of one entry below arrives with 1 + 3 = 4.
    EXPECT_THAT(hears([&] { analytics.UpdateUser("A", "text"); }),
                ElementsAre("remote0", "web0", "engine0", "mobile0"));
    EXPECT_THAT(hears([&] { analytics.UpdateUser("A", Parameters{{"b", "c"}}); }),
                ElementsAre("remote4", "web4", "engine4", "mobile4"));
    // Switching the setting off also silences services that are already made.
    globals.Set("env.useAnalytics", false);
    EXPECT_THAT(hears([&] { analytics.LogProgression("two"); }), IsEmpty());
}

TEST_F(AnalyticsTest, AMapThatIsKeptKeepsWhatTheFirstReportAdded) {
    auto& analytics = AllAnalyticsServices::Instance();
    const Parameters kept{{"SESSION_ID", "mine"}};
    // The front writes its additions into the caller's map, const or not. SESSION_ID is there
    // already and keeps its value, so one entry grows to 1 + 2 = 3.
    analytics.LogEvent("MAP", "first", "", 0, kept);
    EXPECT_THAT(kept, SizeIs(3));
    // Time goes on, but the second report finds the first one's time in the map and leaves it. The
    // third brings no map and gets its own.
    app.Run(5);
    analytics.LogEvent("MAP", "second", "", 0, kept);
    analytics.LogEvent("MAP", "third", "");
    const auto time = [&](size_t event) { return std::get<std::string>(device.events[event].parameters[2].second); };
    EXPECT_EQ(time(1), time(0));
    EXPECT_NE(time(2), time(0));
    EXPECT_EQ(*kept.Find("SESSION_ID"), "mine");
}

TEST_F(AnalyticsTest, TheDeviceHearsItInItsOwnWords) {
    auto& mobile = MobileAnalyticsService::Instance();
    mobile.LogProgression("lesson-3");
    mobile.LogSocial("network", "invite", "");
    mobile.LogTiming("", 20, "a", "b");
    ASSERT_THAT(device.events, SizeIs(3));
    EXPECT_EQ(device.events[0].name, "lesson_3_PROGRESSION");
    EXPECT_EQ(device.events[1].name, "social");
    EXPECT_THAT(device.events[1].parameters, ElementsAre(Pair("network", testing::_), Pair("action", testing::_),
                                                         Pair("target", testing::VariantWith<std::string>(""))));
    EXPECT_EQ(device.events[2].name, "TIMING");

    // Entries that are empty or read "null" are taken out of the caller's map itself, not just
    // left out of the JSON: three become one.
    const Parameters kept{{"a", "null"}, {"b", "2"}, {"c", ""}};
    mobile.UpdateUser("MAP", kept);
    EXPECT_EQ(device.userProperties["MAP"], R"({"b":"2"})");
    EXPECT_THAT(kept, SizeIs(1));
    mobile.UpdateUser("LIST", List<Parameters>{{{"a", "1"}}, {{"b", "2"}}});
    EXPECT_EQ(device.userProperties["LIST"], R"([{"a":"1"},{"b":"2"}])");
    // Names are cut to 24 characters. These two differ only after that, so they share a property
    // and the later value stays.
    mobile.UpdateABTests({{"an_ab_test_of_30_letters_early", "x"}, {"an_ab_test_of_30_letters_later", "y"}});
    EXPECT_EQ(device.userProperties["an_ab_test_of_30_letters"], "y");
}

TEST_F(AnalyticsTest, WhatIsNewGoesAheadOfWhatWaited) {
    globals.Set("env.web_analytics_url", std::string("http://localhost/hits"));
    auto& web = WebAnalyticsService::Instance();
    web.StartSession("", "code");
    web.UpdateABTests({{"test1", "A"}, {"test2", "B"}});
    web.UpdateUser("LIST", List<Parameters>{{{"a", "1"}}});
    web.LogSocial("network", "invite", "friend");
    app.Step();
    EXPECT_THAT(requests, IsEmpty());
    Permissions::PermissionGranted(Permissions::PermissionTypes::ANONYMIZED_DATA);
    web.LogScreen("new");
    // Five requests are due: the new screen, then the four that waited, in the order they were
    // made. Both AB tests share one.
    for (int i = 0; i < 6; ++i) app.Step();
    ASSERT_THAT(requests, SizeIs(5));
    const char* kinds[] = {"screen=new", "hit=launch", "-test1.A-test2.B-", "LIST", "hit=social"};
    for (size_t i = 0; i < requests.size(); ++i) EXPECT_THAT(requests[i].body, HasSubstr(kinds[i])) << i;
}

}  // namespace
