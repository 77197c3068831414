/*
 * Lets the account, the mailing list, the sales report, the dashboard and the web analytics talk
 * over real HTTP to a server in the test. The fixture points their addresses at it, and Speak
 * starts them together and steps the app until they have settled. The tests then compare what the
 * server counted with the state the services ended in. They cover bad answers, when a lesson may
 * be reported, and where the session and the password may appear.
 */
#include "engine/net/web.h"
#include "game/core/env.h"
#include "game/core/env_model.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/vars.h"
#include "game/services/account/account.h"
#include "game/services/all_analytics_services.h"
#include "game/services/customer_engagement.h"
#include "game/services/dashboard.h"
#include "game/services/direct_sales.h"
#include "game/services/permissions.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// What speaks to servers, and one on this machine that behaves as badly as it likes.
class LoopbackTest : public GameTest {
public:
    LoopbackTest() {
        EnvModel::Instance();
        // Short, so that a silent server is given up quickly, yet above the 0.2 of the "late"
        // case, which still has to succeed.
        Web::Instance().silenceTimeout = 0.3;
        for (const auto& [key, path] : {std::pair{Env::authenticateURL, "/sign-in"}, {Env::logoutURL, "/sign-out"},
                                        {Env::dsReportMessageURL, "/sponsor"},
                                        {Env::dashboardSendPronunciationData, "/lesson"},
                                        {"env.web_analytics_url", "/hits"},
                                        {"sheet.config.mailing_list_url.value", "/mail"}})
            globals.Set(key, server.Address(path));
        globals.Set(DirectSalesVars::SPONSOR, std::string("sponsor"));
        globals.Set("env.useAnalytics", true);
        AllAnalyticsServices::Instance().Initialize();
    }
    /// Everybody speaks at once, and waits until they have an answer or none.
    void Speak() {
        // Counted before anything is sent, as the server's counts run on through the whole test.
        const size_t mailsBefore = server.Count("/mail");
        Permissions::PermissionGranted(Permissions::PermissionTypes::ANONYMIZED_DATA);
        Account::Instance().Init();
        Account::Instance().GetTokenWithCredentials("marisol", "hunter2");
        CustomerEngagement::Instance().SubscribeToMailingList();
        DirectSales::ReportEvent(DirectSalesEvents::INSTALLATION);
        Dashboard::SendPronunciationStats(Json(JsonObject{{"id", "l1"}}));
        // Being idle isn't enough, since there can be a pause between two tries. A sign-up that
        // fails for good stays at "submitting", so its third request is taken as the end instead;
        // without that, this would wait in vain.
        StepUntil(app, [&] {
            return Account::Instance().uiState() != Account::UIState::CHECKING && !Web::Instance().IsBusy() &&
                (MailingList() != "submitting" || server.Count("/mail") == mailsBefore + 3);
        });
    }
    std::string MailingList() { return globals.Get<std::string>(CustomerEngagement::MAILING_LIST_STATE); }

    HttpServer server;
};

TEST_F(LoopbackTest, NoServerIsBadEnoughToHoldAnybodyUp) {
    const std::string accepted = R"({"status": "success", "session": "s3cret"})";
    // What is expected for each way of answering. A failed sign-in is tried three times, whatever
    // the reason. The mailing list goes by the status: 503, a broken answer and silence are tried
    // three times and stay at "submitting", while 500 and 400 end at once as an error. A strange
    // page with a good status counts as success for the list, but not for the sign-in, which needs
    // a session.
    const struct {
        const char* what;
        HttpServer::Reply reply;
        bool signsIn;
        size_t signIns;
        const char* mailingList;
        size_t mails;
    } cases[] = {
        {"late", {.body = accepted, .delay = 0.2}, true, 1, "success", 1},
        {"overloaded", {.status = 503, .body = "{}"}, false, 3, "submitting", 3},
        {"broken", {.status = 500, .body = R"({"error": "no such address"})"}, false, 3, "error", 1},
        {"half an answer", {.body = accepted, .cut = 20}, false, 3, "submitting", 3},
        {"a page", {.body = "<html>Sign in to this hotel's network</html>"}, false, 3, "success", 1},
        {"a page that refuses", {.status = 400, .body = "<html>"}, false, 3, "error", 1},
        {"silence", {.hangs = true}, false, 3, "submitting", 3},
    };
    for (const auto& [what, reply, signsIn, signIns, mailingList, mails] : cases) {
        SCOPED_TRACE(what);
        const auto before = server.Requests().size();
        for (const char* path : {"/sign-in", "/sponsor", "/lesson", "/hits", "/mail"}) server.On(path, reply);
        // The cases share one server and one app, so the checks below work with differences.
        const size_t signInsBefore = server.Count("/sign-in"), mailsBefore = server.Count("/mail");
        Speak();
        EXPECT_EQ(Account::Instance().SignedIn(), signsIn);
        EXPECT_EQ(server.Count("/sign-in") - signInsBefore, signIns);
        EXPECT_EQ(MailingList(), mailingList);
        EXPECT_EQ(server.Count("/mail") - mailsBefore, mails);
        // Nobody waits for these: they go once.
        std::map<std::string, int> reports;
        const auto requests = server.Requests();
        // Starts behind the requests of earlier cases, so the counts belong to this one.
        for (size_t i = before; i < requests.size(); ++i) ++reports[requests[i].path];
        EXPECT_EQ(reports["/sponsor"], 1);
        EXPECT_EQ(reports["/lesson"], 1);
        EXPECT_GE(reports["/hits"], 1);
        if (reply.status >= 400)
            EXPECT_THAT(TakeLog(LogLevel::Warning),
                        Contains(HasSubstr(Format("dashboard answered with {}", reply.status))));
        // Pages and cut answers aren't what the services expect to read, and still may not end in
        // an exception.
        EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
        // Signs out by hand: the first case leaves a token, and the cases after it expect nobody
        // to be signed in.
        globals.Set(Persist::ACCOUNT_TOKEN, std::string());
    }
}

TEST_F(LoopbackTest, ALessonIsReportedForTheAccountOrWithTheConsentToAnonymousData) {
    server.On("/lesson", {.body = "{}"});
    // Gives the number of lessons that reached the server. The short run comes first so that the
    // request can start; otherwise the wait could find nothing busy and end too early.
    const auto report = [&] {
        const size_t before = server.Count("/lesson");
        Dashboard::SendPronunciationStats(Json(JsonObject{{"id", "l1"}}));
        app.Run(0.1);
        StepUntil(app, [] { return !Web::Instance().IsBusy(); });
        return server.Count("/lesson") - before;
    };
    // Either a token or the consent is enough. Neither gives 0, the token alone 1 and the consent
    // alone 1.
    Permissions::PermissionDeclined(Permissions::PermissionTypes::ANONYMIZED_DATA);
    EXPECT_EQ(report(), 0u);
    globals.Set(Persist::ACCOUNT_TOKEN, std::string("s3cret"));
    EXPECT_EQ(report(), 1u);
    EXPECT_EQ(Dashboard::session(), "s3cret");
    globals.Set(Persist::ACCOUNT_TOKEN, std::string());
    Permissions::PermissionGranted(Permissions::PermissionTypes::ANONYMIZED_DATA);
    EXPECT_EQ(report(), 1u);
}

TEST_F(LoopbackTest, SecretsAreInNoLineOfTheLogAndInNoAddress) {
    server.On("/sign-in", {.body = R"({"status": "success", "session": "s3cret"})"});
    // The failing answer repeats the session, so a log line that quoted it would be found below.
    // The failure also makes the sign-out go three times, which the wait counts on.
    server.On("/sign-out", {.status = 503, .body = "s3cret"});
    Speak();
    ASSERT_TRUE(Account::Instance().SignedIn());
    Account::Instance().SignOut();
    StepUntil(app, [&] { return server.Count("/sign-out") == 3 && !Web::Instance().IsBusy(); });
    for (const auto& request : server.Requests()) {
        // Queries are part of the address, so they have to be empty; the session travels in the
        // body.
        EXPECT_THAT(request.query, IsEmpty());
        if (request.path == "/sign-out") EXPECT_THAT(request.body, HasSubstr("session=s3cret"));
    }
    for (const LogLevel level : {LogLevel::Info, LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
        for (const std::string& line : TakeLog(level))
            for (const char* secret : {"s3cret", "hunter2"}) EXPECT_THAT(line, testing::Not(HasSubstr(secret)));
}

}  // namespace
