#include "game/services/account/account.h"

#include "engine/device/browser.h"
#include "engine/vendor/push_messages.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/core/store/vars.h"
#include "game/services/messaging_service.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/ui_types.h"
#include "tests/engine/files/fake_key_ring.h"
#include "tests/game/services/services_support.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

class AccountTest : public ServicesTest {
public:
    AccountTest() { account.Init(); }
    void SignIn(const std::string& user, const std::string& password) {
        globals.Set(Vars::Account::USER_NAME_INPUT, user);
        globals.Set(Vars::Account::PASSWORD_INPUT, password);
        account.SignIn();
    }
    std::string Token() { return globals.Get<std::string>(Persist::ACCOUNT_TOKEN); }
    std::string User() { return globals.Get<std::string>(Persist::ACCOUNT_USERNAME); }

    Account& account = Account::Instance();
};

TEST_F(AccountTest, TheServerDecidesWhoComesIn) {
    account.ShowSignIn();
    reply.body = R"({"status": "success", "session": "s3cret", "username": "other"})";
    SignIn("marisol", "hunter2");
    EXPECT_EQ(account.uiState(), Account::UIState::CHECKING);
    EXPECT_EQ(globals.Get<std::string>(Vars::Account::PASSWORD_INPUT), "") << "nobody keeps the password";
    app.Run(0.2);
    EXPECT_EQ(Token(), "s3cret");
    EXPECT_EQ(User(), "marisol");
    EXPECT_EQ(account.uiState(), Account::UIState::SIGNED_IN);
    EXPECT_FALSE(globals.Get<bool>(Account::SHOW_UI));
    EXPECT_TRUE(globals.Get<bool>("runtime.signed_in"));
    EXPECT_EQ(globals.Get<std::string>("runtime.account.displayName"), "marisol");
    EXPECT_THAT(TakeRequests(), ElementsAre("sign-in"));

    account.SignOut();
    EXPECT_EQ(Token() + User(), "");
    EXPECT_EQ(account.uiState(), Account::UIState::SIGN_IN_REQUIRED);
    app.Run(0.2);
    ASSERT_THAT(requests, SizeIs(1));
    EXPECT_THAT(requests[0].body, HasSubstr("session=s3cret"));
    TakeRequests();
    account.SignOut();
    app.Run(0.2);
    EXPECT_THAT(requests, IsEmpty()) << "there was no session to end";

    for (const LogLevel level : {LogLevel::Info, LogLevel::Warning, LogLevel::Error})
        for (const std::string& line : TakeLog(level)) {
            EXPECT_THAT(line, Not(HasSubstr("s3cret")));
            EXPECT_THAT(line, Not(HasSubstr("hunter2")));
        }
}

TEST_F(AccountTest, WhoseKeyRingIsLockedIsSignedInOnceItIsOpen) {
    const auto keyRing = std::make_shared<FakeKeyRing>();
    keyRing->kept[std::string(Persist::ACCOUNT_TOKEN)] = "s3cret";
    keyRing->Lock(true);
    Secrets::Instance().SetKeyRing(keyRing);
    PersistenceShim::Instance().PersistAll(Persist());
    account.Init();
    EXPECT_EQ(account.uiState(), Account::UIState::SELECT_METHOD);
    keyRing->Lock(false);
    StepUntil(app, [&] { return account.SignedIn(); });
    EXPECT_EQ(Token(), "s3cret");
    EXPECT_EQ(account.uiState(), Account::UIState::SIGNED_IN);
    Secrets::Instance().SetKeyRing(nullptr);
    EXPECT_EQ(keyRing->kept.size(), 1u);
}

TEST_F(AccountTest, ATokenThatTheKeyRingGivesLateSignsThePlayerIn) {
    EXPECT_EQ(account.uiState(), Account::UIState::SELECT_METHOD);
    globals.Set(Persist::ACCOUNT_TOKEN, std::string("late"));
    EXPECT_EQ(account.uiState(), Account::UIState::SIGNED_IN);
}

TEST_F(AccountTest, ARejectionIsForgottenWithTheNextSignIn) {
    reply = {.status = 401, .body = R"({"status": "no", "session": "x"})"};
    SignIn("marisol", "wrong");
    app.Run(0.2);
    EXPECT_THAT(TakeRequests(), SizeIs(1)) << "an answer is an answer";
    EXPECT_EQ(Token(), "");
    EXPECT_EQ(account.state(), Account::State::CREDENTIALS_REJECTED);
    EXPECT_TRUE(globals.Get<bool>(Vars::Account::INVALID_CREDS) && globals.Get<bool>(Vars::Account::LOGIN_ERROR));

    reply = {.status = 200, .body = R"({"status": "success", "session": "token"})"};
    SignIn("marisol", "right");
    app.Run(0.2);
    EXPECT_EQ(Token(), "token");
    EXPECT_FALSE(globals.Get<bool>(Vars::Account::INVALID_CREDS));
    EXPECT_FALSE(globals.Get<bool>(Vars::Account::LOGIN_ERROR));
}

TEST_F(AccountTest, AMissingNameIsAskedForUntilItIsWritten) {
    SignIn("", "");
    EXPECT_TRUE(globals.Get<bool>("runtime.account.name_missing"));
    EXPECT_TRUE(globals.Get<bool>(Vars::Account::LOGIN_ERROR));
    globals.Set(Vars::Account::USER_NAME_INPUT, std::string("m"));
    EXPECT_FALSE(globals.Get<bool>("runtime.account.name_missing"));
    EXPECT_FALSE(globals.Get<bool>(Vars::Account::LOGIN_ERROR));
    EXPECT_THAT(TakeRequests(), IsEmpty());
}

TEST_F(AccountTest, WithoutAnAnswerItTriesThreeTimes) {
    for (const char* id : {TextIds::accountServerError, TextIds::accountDefaultErrorMessage})
        globals.Set(StringTable::KeyOf(id), std::string(id));
    const struct {
        WebResponse silence;
        const char* logged;
        const char* told = TextIds::accountDefaultErrorMessage;
    } cases[] = {{{.status = 503, .body = "{}"}, "answered with 503", TextIds::accountServerError},
                 {{.status = 200, .body = "<html>"}, "answered with 200, but with no JSON object"},
                 {{.status = 200}, "answered with 200, but with no JSON object"},
                 {{.error = "no connection"}, ""}};
    for (const auto& [silence, logged, told] : cases) {
        globals.Set(Persist::ACCOUNT_USERNAME, std::string("before"));
        reply = silence;
        SignIn("marisol", "x");
        app.Run(0.3);
        EXPECT_THAT(requests, SizeIs(1));
        app.Run(0.5);
        EXPECT_THAT(requests, SizeIs(2));
        EXPECT_EQ(account.uiState(), Account::UIState::CHECKING);
        app.Run(1.2);
        EXPECT_THAT(TakeRequests(), SizeIs(3));
        EXPECT_EQ(account.uiState(), Account::UIState::SIGN_IN_REQUIRED);
        EXPECT_EQ(User(), "before");
        EXPECT_EQ(globals.Get<std::string>(Vars::Account::ERROR_MESSAGE), told);
        if (*logged) EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr(logged)));
    }
}

TEST_F(AccountTest, TestModeClosesItsOwnPageOnly) {
    globals.Set("env.test_account", true);
    account.ShowSignIn();
    SignIn("anybody", "anything");
    app.Run(0.9);
    EXPECT_FALSE(account.SignedIn());
    app.Run(0.3);
    EXPECT_TRUE(account.SignedIn());
    EXPECT_EQ(User(), "anybody");
    EXPECT_FALSE(globals.Get<bool>(Account::SHOW_UI));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty()) << "there was no popup to close";
    EXPECT_THAT(requests, IsEmpty());
}

TEST_F(AccountTest, OnlyTheAccountsOwnPagesSignIn) {
    account.Init();
    reply.body = R"({"status": "success", "session": "token", "username": "marisol"})";
    Browser& browser = Browser::Instance();
    for (const char* page : {"https://example.com/", "http://localhost:8080@example.com/", "http://localhost:80801/"}) {
        browser.Open(page);
        browser.Receive("nonce|theirs");
        app.Run(0.2);
        EXPECT_THAT(requests, IsEmpty()) << page;
    }
    account.StartAccountCreation();
    EXPECT_THAT(browser.Address(), HasSubstr("/account/register?app="));
    browser.Receive("nonce|ours");
    app.Run(0.2);
    EXPECT_THAT(TakeRequests(), ElementsAre("sign-in")) << "one page can't be used twice";
    EXPECT_EQ(User(), "marisol");
    EXPECT_FALSE(browser.IsOpen());
}

TEST_F(AccountTest, AnotherDialogsOkDoesNotSignOut) {
    RegisterWidgetTypes();
    RegisterUiTypes();
    UiRoot::New("Screen");
    globals.Set(Persist::ACCOUNT_TOKEN, std::string("token"));
    account.InitializeLogout();
    dispatcher.Dispatch(ConfirmParameters::OK);
    EXPECT_TRUE(account.SignedIn());
    dispatcher.Dispatch("Account.LOGOUT_CHOSEN");
    EXPECT_FALSE(account.SignedIn());
}

}  // namespace
