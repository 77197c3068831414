#include <sstream>

#include "engine/app/script.h"
#include "engine/device/browser.h"
#include "engine/files/preferences.h"
#include "engine/vendor/local_notifications.h"
#include "engine/vendor/mobile_analytics.h"
#include "engine/vendor/push_messages.h"
#include "engine/vendor/social_network.h"
#include "game/core/env.h"
#include "game/core/persistence/persist.h"
#include "game/devtools/game_script.h"
#include "game/services/account/account.h"
#include "game/services/analytics/web_analytics_service.h"
#include "game/services/direct_sales.h"
#include "tests/game/loader/loader_support.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

/// Whole sessions by play script, with a server on this machine for all that the services talk to. What would go
/// anywhere else is noted and gets no answer. The scripts of tests/play/services know these steps too:
///
///     start declined                    from the splash to the map, with this answer about reports
///     server /sign-in 401 {"a": "b"}    what the server says from now on
///     asked /sign-in 2                  how often somebody has asked it that
///     browser https://a.b               what the last page in the browser was
///     shown Name                        an object that the player sees
class SessionTest : public LoaderTest {
public:
    SessionTest() {
        // The pointer shares ownership with an empty one, so it refers to the singleton without
        // owning it and will not delete it.
        AllAnalyticsServices::Instance().analyticsWeb = {std::shared_ptr<void>(), &WebAnalyticsService::Instance()};
        // Each address gets its own path, so requests can be told apart by path alone. Until a
        // test says otherwise they are answered with an empty object.
        for (const auto& [key, path] : {std::pair{Env::authenticateURL, "/sign-in"}, {Env::logoutURL, "/sign-out"},
                                        {Env::dsReportMessageURL, "/sponsor"},
                                        {Env::dashboardSendAdventureData, "/adventure"},
                                        {Env::dashboardSendPronunciationData, "/lesson"},
                                        {"env.web_analytics_url", "/hits"}}) {
            globals.Set(key, server.Address(path));
            server.On(path, {.body = "{}"});
        }
        globals.Set(Env::UseFacebook, true);
        Web::Instance().answer = [this](const WebCall& call) -> std::optional<WebResponse> {
            // Returning nothing lets the call go its normal way, which files and the local server
            // need. Other addresses are noted and get an error, so no test reaches the real net.
            if (call.address.starts_with("file://") || call.address.starts_with(server.Address("/"))) return std::nullopt;
            elsewhere.push_back(call.address);
            return WebResponse{.error = "this is a test"};
        };
        AddGameSteps(script);
        script.Add("start", [this](Script&, const std::string& answer) {
            Start();
            Play(("run anonymized_data_permission_" + answer + "\nrun close_popup").c_str());
            GoToTheMap();
        });
        script.Add("server", [this](Script&, const std::string& arguments) {
            std::istringstream words(arguments);
            std::string path, body;
            int status = 0;
            // Path and status end at white space, and the rest of the line is the body, so JSON
            // may contain spaces. Without a body in the script the reply's body is empty.
            std::getline(words >> path >> status >> std::ws, body);
            server.On(path, {.status = status, .body = body});
        });
        script.Add("asked", [this](Script&, const std::string& arguments) {
            std::istringstream words(arguments);
            std::string path;
            // If the script gives no number this stays 0, and the step checks that the address was
            // not asked.
            size_t count = 0;
            words >> path >> count;
            EXPECT_EQ(server.Count(path), count) << path;
        });
        script.Add("browser", [](Script&, const std::string& address) {
            EXPECT_EQ(Browser::Instance().Address(), address);
        });
        script.Add("shown", [](Script&, const std::string& name) {
            EXPECT_TRUE(World::Instance().FindByName(name)) << name;
        });
    }
    // The answer function holds a pointer to this fixture while Web is a singleton, so it has to
    // go before the fixture does.
    ~SessionTest() override { Web::Instance().answer = nullptr; }

    // A failed assertion here leaves this helper only. The test is marked as failed but carries on
    // with its next line.
    void Play(const char* text) { ASSERT_EQ(script.Play(text, "session"), 0); }
    void PlayFile(const std::string& name) {
        const auto text = Files::Read(SOURCE_DIR "/tests/play/services/" + name + ".play");
        // This has to be a fatal check, since the text is read from the optional right after it.
        ASSERT_TRUE(text) << name;
        ASSERT_EQ(script.Play(*text, name), 0);
    }
    /// To the question about the reports.
    void Start() {
        World::Instance().LoadSingle("Splash").Drop();
        Play(R"(
            wait 3
            run choose_native_language Spanish
            run close_popup
            wait 2
        )");
    }
    // The question about the data must be answered before this. Loading is awaited twice because
    // the choice of gender lies between the first loading and the moment the app is ready.
    void GoToTheMap() {
        Play(R"(
            await runtime.loading False
            wait 1
            run set_gender f
            run close_popup
            await runtime.app.ready True
            await runtime.loading False
            wait 1
        )");
    }
    /// How often each address of the server was asked.
    std::map<std::string, int> Asked() const {
        std::map<std::string, int> asked;
        for (const auto& request : server.Requests()) ++asked[request.path];
        return asked;
    }

    HttpServer server;
    std::vector<std::string> elsewhere;
    // Members are built in the order of their declaration, and the script needs the finished
    // window.
    Window window{app, {.width = 1280, .height = 720, .offScreen = true}};
    Script script{app, window};
};

class ConsentSessionTest : public SessionTest, public testing::WithParamInterface<const char*> {};

// The same session is played with both answers, so a difference in the requests comes from the
// answer alone. Nothing may be sent or collected before the answer is given.
TEST_P(ConsentSessionTest, OnlyWhatWasAllowedLeavesTheDevice) {
    Start();
    MobileAnalyticsStandIn& device = MobileAnalytics::StandIn();
    SocialNetworkStandIn& network = SocialNetwork::StandIn();
    EXPECT_THAT(server.Requests(), IsEmpty()) << "nobody has answered yet";
    EXPECT_FALSE(device.isCollecting || network.autoLogging || network.activations > 0);

    const std::string answer = GetParam();
    Play(("run anonymized_data_permission_" + answer + "\nrun close_popup").c_str());
    GoToTheMap();
    // A sponsor's report and a lesson's results are no anonymous data: other agreements are behind them.
    globals.Set(DirectSalesVars::SPONSOR, std::string("sponsor"));
    globals.Set("runtime.dashboard.session", std::string("session"));
    // Walks through the things that would cause reports: a sponsor's event, the lexicon, a gift of
    // resources and an adventure that is left early. The waits give requests time to arrive before
    // they are counted.
    Play(R"(
        run send_direct_sales_event installation
        run show_lexicon true
        wait 1
        run show_lexicon false
        run grant_resources 1 welcome
        run map_start_adv adv_breakfast
        await runtime.adv.in_adventure True
        await runtime.loading False
        wait 3
        run quit_adventure false
        await runtime.loading False
        wait 3
    )");
    const auto asked = Asked();
    // The sponsor's report has to arrive once, even if the player has declined.
    EXPECT_THAT(asked, Contains(std::pair("/sponsor", 1)));
    const bool isGranted = answer == "granted";
    EXPECT_EQ(device.isCollecting, isGranted);
    EXPECT_EQ(network.autoLogging, isGranted);
    if (isGranted) {
        // If there were no hits at all, at would throw and the test would fail as well.
        EXPECT_GT(asked.at("/hits"), 10);
        EXPECT_EQ(network.activations, 1);
    } else {
        EXPECT_THAT(asked, Not(Contains(testing::Key("/hits"))));
        EXPECT_THAT(network.events, IsEmpty());
    }
    // Sign-in, sign-out and lesson are on the server too but not in this list, so a request to one
    // of them fails the test.
    for (const auto& [path, count] : asked)
        EXPECT_THAT(path, testing::AnyOf("/sponsor", "/adventure", "/hits")) << count << " requests";
    EXPECT_THAT(elsewhere, IsEmpty());
}
// The name function makes the tests end in granted and declined instead of 0 and 1.
INSTANTIATE_TEST_SUITE_P(Answers, ConsentSessionTest, testing::Values("granted", "declined"),
                         [](const auto& info) { return std::string(info.param); });

TEST_F(SessionTest, WhoSkipsTheQuestionIsAskedAgainAndNothingLeavesTheDevice) {
    Start();
    // Skipping closes the popup without settling the matter. Three seconds later the question is
    // there again, and until it is answered nothing may be sent.
    Play("run anonymized_data_permission_skipped\nrun close_popup\nwait 3");
    EXPECT_TRUE(Find("Permissions_AnonymizedData"));
    EXPECT_THAT(server.Requests(), IsEmpty());
    EXPECT_THAT(elsewhere, IsEmpty());
    EXPECT_FALSE(MobileAnalytics::StandIn().isCollecting);
}

TEST_F(SessionTest, ThePlayerSignsInAndOut) {
    PlayFile("sign_in");
    // The play file checks what the player sees; this checks that name and password went out as
    // form fields, in this order.
    EXPECT_THAT(server.Requests(),
                Contains(testing::Field(&HttpServer::Request::body, HasSubstr("username=marisol&password=right"))));
}

TEST_F(SessionTest, AnExpiredTokenHoldsNobodyUp) {
    // The token has to be stored before the session begins, as if it were left from an earlier
    // run.
    Secrets::Instance().Set(std::string(Persist::ACCOUNT_TOKEN), "old");
    PlayFile("expired_token");
}

TEST_F(SessionTest, ARequiredSignInNeedsTheRightPassword) {
    globals.Set("env.requireLogin", true);
    // The refusal is in place before the session starts, so the first attempt meets it.
    server.On("/sign-in", {.status = 401, .body = R"({"status": "no"})"});
    Start();
    Play(R"(
        run anonymized_data_permission_declined
        run close_popup
        await runtime.account.show_ui True
        run set_var runtime.account.user_name_input marisol
        run set_var runtime.account.password_input wrong
        run sign_in
        await runtime.account.invalid_creds True
        wait 3
    )");
    // The three seconds before this give the app time to go on by mistake. It must still not be
    // ready, and the sign-in has to stay open for another try.
    EXPECT_FALSE(globals.Get<bool>("runtime.app.ready"));
    EXPECT_TRUE(globals.Get<bool>(Account::SHOW_UI));
    server.On("/sign-in", {.body = R"({"status": "success", "session": "s3cret"})"});
    // Only the password is set again; the user name is still there from the failed attempt.
    Play(R"(
        run set_var runtime.account.password_input right
        run sign_in
        await runtime.signed_in True
    )");
    GoToTheMap();
}

TEST_F(SessionTest, MessagesAndRemindersReachThePlayer) {
    PlayFile("messages");
    // The play file leaves one reminder planned, repeated after a day of 86'400 seconds.
    ASSERT_THAT(LocalNotifications::StandIn().scheduled, SizeIs(1));
    EXPECT_EQ(LocalNotifications::StandIn().scheduled[0].intervalSeconds, 86'400);
    EXPECT_GE(PushMessages::StandIn().permissionRequests, 1);
}

}  // namespace
