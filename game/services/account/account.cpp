/*
 * Signs the player in and out, through a web server or, in test mode, with no request at all. The
 * global store holds what is shared: a token there means signed in, and two state variables say
 * how far a sign-in has come and what the page shows. A name and password, or a nonce sent by a
 * browser page, become a form that TryAuthenticateSession posts; the reply ends in the store, and
 * the states follow. Begin adds the listeners and console commands, and Init then picks the page's
 * state from the token. Signing out empties the store without waiting for the server.
 */
#include "game/services/account/account.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "game/core/console/console_register_service.h"
#include "game/core/env.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/core/store/vars.h"
#include "game/learning/neighbours/i_manager_model.h"
#include "game/services/direct_sales.h"
#include "game/services/messaging_service.h"
#include "game/services/social_network_service.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/util.h"

namespace game {

using engine::Bind;
using engine::Json;
using engine::Log;

namespace {

constexpr std::string_view kMethod = "runtime.signed_in.method";
constexpr std::string_view kAppReady = "APP_READY";
/// The answers to "sign out?". Other dialogs raise "OK" and "CANCEL" too.
constexpr std::string_view kLogoutChosen = "Account.LOGOUT_CHOSEN";
constexpr std::string_view kLogoutDeclined = "Account.LOGOUT_DECLINED";
constexpr std::string_view kNonce = "nonce|";
constexpr char kTestToken[] = "test";
constexpr double kTestTimeout = 1;
constexpr int kAttempts = 3;

std::string Text(std::string_view key) { return Globals::Instance().Get<std::string>(key); }
bool IsTestMode() { return Globals::Instance().Get<bool>(Env::testAccount); }

// The device's own ID goes first; the setting counts only where that is empty.
std::string GetAppID() {
    const std::string& id = engine::Device::Instance().applicationId;
    return id.empty() ? Text(Env::fallbackAppID) : id;
}

/// None when it isn't an answer. What it says is a secret, and so are the reader's complaints about it.
std::optional<Json> ReadReply(const engine::WebResponse& response) {
    if (!response.error.empty()) return std::nullopt;
    // Refused before the body is read, so even a JSON body is dropped here. A 4xx with a JSON
    // object does pass, which lets a refusal be read as an answer instead of being tried again.
    if (response.status >= 500) {
        Log::Warning("The account's server answered with {}", response.status);
        return std::nullopt;
    }
    try {
        Json reply = Json::Parse(response.body);
        if (reply.IsObject()) return reply;
    } catch (const engine::JsonError&) {
    }
    // Reached by broken JSON and by valid JSON that is no object, such as a list. Only the status
    // is logged.
    Log::Warning("The account's server answered with {}, but with no JSON object", response.status);
    return std::nullopt;
}

std::string OriginOf(std::string_view address) {
    const size_t scheme = address.find("://");
    if (scheme == address.npos) return {};
    return engine::text::Lower(address.substr(0, address.find_first_of("/?#\\", scheme + 3)));
}

/// What the pages offer, and the address that it takes. Without one its button isn't seen.
constexpr std::pair<std::string_view, std::string_view> kOffers[] = {
    {"runtime.account.can_register", Env::registerURL},
    {"runtime.account.can_recover", Env::recoveryURL},
    {"runtime.account.can_manage", Env::manageAccountURL}};

/// Its field is marked until something is written there.
constexpr std::string_view kNameMissing = "runtime.account.name_missing";

void Subscribe(MessagingTopics topic) { MessagingService::Instance().SubscribeToTopic(topic, true); }

}  // namespace

Account& Account::Instance() { return engine::Single<Account>(); }

// Adds its listeners without asking whether they are there already, unlike Init, so it is for one
// call only.
void Account::Begin() {
    EngineCallbacks::Instance().FrameUpdate.Add(Bind<&Account::OnUpdate>(this));
    Globals& globals = Globals::Instance();
    globals.Set("runtime.signed_in", Bind<&Account::IsSignedIn>(this));
    ConsoleRegisterService::Instance().RegisterAll(
        {{"show_sign_in", Bind<&Account::ShowSignIn>(this)},
         {"show_sign_in_select", Bind<&Account::ShowSignInSelect>(this)},
         {"use_orvalis_account", Bind<&Account::UseProductAccount>(this)},
         {"sign_in", Bind<&Account::SignIn>(this)},
         {"close_menu", Bind<&Account::CloseMenu>(this)},
         {"close_authentication", Bind<&Account::CloseUI>(this)},
         {"previous_auth_ui_state", Bind<&Account::GoToPreviousUIState>(this)}});
    globals.AddListener(Vars::Account::USER_NAME_INPUT, Bind<&Account::OnNameTyped>(this), false);
    globals.AddListener(Persist::ACCOUNT_TOKEN, Bind<&Account::OnTokenChanged>(this), false);
    globals.Set("runtime.account.displayName", Bind<&Account::DisplayUsername>(this));
    globals.Set("runtime.account.can_sign_in", Bind<&Account::CanSignIn>(this));
    for (const auto& [offer, address] : kOffers)
        globals.Set(offer, Globals::CompositeVariable::Of([address] { return engine::Value(!Text(address).empty()); }));
    if (globals.Get<bool>("env.disable_profile")) globals.Set("runtime.account.disable_profile", true);
}

void Account::Init() {
    if (SignedIn()) {
        SetUIState(UIState::SIGNED_IN);
        Subscribe(MessagingTopics::LOGGED_IN);
    } else {
        SetState(State::NONE);
        SetUIState(UIState::SELECT_METHOD);
        Subscribe(MessagingTopics::NOT_LOGGED_IN);
    }
    auto& messages = engine::Browser::Instance().onMessage;
    const auto onMessage = Bind<&Account::OnMessageFromJS>(this);
    // Init can run again, and a second entry would handle each message twice.
    if (!messages.Has(onMessage)) messages.Add(onMessage);
}

// Store's own write of the token can lead here. With a name and password the page is at CHECKING,
// so the write is passed over and OnAuthenticated sets the states. A nonce doesn't set CHECKING,
// so Init may run first, and OnAuthenticated then sets SIGNED_IN again.
void Account::OnTokenChanged(const std::string& token) {
    // While somebody is being signed in, and before the start, others see to it.
    if (!token.empty() && uiState() != UIState::CHECKING && uiState() != UIState::SIGNED_IN) Init();
}

// The token alone decides, without asking the server or looking at state().
bool Account::SignedIn() const { return !Text(Persist::ACCOUNT_TOKEN).empty(); }
// Stays true for somebody signed in even when no server is set.
bool Account::IsOffered() const { return SignedIn() || IsTestMode() || !Text(Env::authenticateURL).empty(); }
Account::State Account::state() const { return Globals::Instance().Get<State>(Vars::Account::STATE); }
Account::UIState Account::uiState() const { return Globals::Instance().Get<UIState>(Vars::Account::UI_STATE); }
void Account::SetState(State state) { Globals::Instance().Set(Vars::Account::STATE, state); }
void Account::SetUIState(UIState state) { Globals::Instance().Set(Vars::Account::UI_STATE, state); }

// Going back to valid also takes away the error and its text, whatever error that was.
void Account::SetInvalidCreds(bool invalid) {
    Globals::Instance().Set(Vars::Account::INVALID_CREDS, invalid);
    if (invalid) return ShowLoginError(TextIds::accountDefaultErrorMessage);
    SetLoginError(false);
}
void Account::SetLoginError(bool isShown) {
    Globals::Instance().Set(Vars::Account::LOGIN_ERROR, isShown);
    // The text goes with the flag, so an old message can't turn up beside a later error.
    if (!isShown) Globals::Instance().Delete(Vars::Account::ERROR_MESSAGE);
}
void Account::ShowLoginError(const std::string& stringId) {
    // The text is set before the flag, so that whoever reacts to the flag finds the message there.
    Globals::Instance().Set(Vars::Account::ERROR_MESSAGE, StringTable::TextOf(stringId));
    SetLoginError(true);
}

void Account::ShowSignInPopup(UIState preferredState) {
    const UIState shown = uiState();
    if (shown != UIState::CHECKING && shown != UIState::SIGNED_IN) SetUIState(preferredState);
    Provided<IManagerModel>::Instance().ToggleGameMenu(false);
    Globals::Instance().Set(SHOW_UI, true);
}
void Account::CloseUI() { Globals::Instance().Set(SHOW_UI, false); }
void Account::CloseMenu() { Provided<IManagerModel>::Instance().ToggleGameMenu(false); }
void Account::UseProductAccount() { SetUIState(UIState::SIGN_IN_REQUIRED); }
void Account::GoToPreviousUIState() {
    const UIState shown = uiState();
    // Only SIGN_IN_REQUIRED has a step back; another state is set again as it was.
    SetUIState(shown == UIState::SIGN_IN_REQUIRED ? UIState::SELECT_METHOD : shown);
}

void Account::OnNameTyped(const std::string& name) {
    // Only a complaint about the missing name is cleared by typing one. An error about the
    // password, say, stays until the next attempt.
    if (name.empty() || !Globals::Instance().Get<bool>(kNameMissing)) return;
    Globals::Instance().Set(kNameMissing, false);
    SetLoginError(false);
}

void Account::SignIn() {
    const std::string user = Text(Vars::Account::USER_NAME_INPUT);
    // Both are copied before the steps below empty the password in the store.
    const std::string password = Text(Vars::Account::PASSWORD_INPUT);
    // Its field empties itself, and the key with it; where there is no field, nobody else does.
    Dispatcher::Instance().Dispatch(Vars::Account::PASSWORD_INPUT, true);
    if (!Text(Vars::Account::PASSWORD_INPUT).empty())
        Globals::Instance().Set(Vars::Account::PASSWORD_INPUT, std::string());
    Globals::Instance().Set(kNameMissing, user.empty());
    // The name is checked first: with both fields empty, only its message is shown.
    if (user.empty()) return ShowLoginError(TextIds::usernameMissing);
    if (password.empty()) return ShowLoginError(TextIds::passwordMissing);
    GetTokenWithCredentials(user, password);
}

// Moves the page to CHECKING and then takes one of two ways: test mode leaves the rest to
// OnUpdate, otherwise a routine asks the server and closes the page on success.
void Account::GetTokenWithCredentials(const std::string& user, const std::string& password) {
    SetUIState(UIState::CHECKING);
    if (IsTestMode()) {
        pendingUsername_ = user;
        testTime_ = engine::Clock::Instance().SinceStart();
        // Set last, because OnUpdate acts on this state and needs the name and the time that were
        // noted above.
        return SetState(State::TEST_AUTH);
    }
    SetState(State::TRYING_CREDENTIALS);
    EngineCallbacks::Instance().StartRoutine(
        TryAuthenticateSession({{"partner", Text(Env::partnerId)},
                                {"username", user},
                                {"password", password},
                                {"app", GetAppID()},
                                {"device_id", engine::Device::Instance().Identifier()}},
                               user, true));
}

// Passes an empty name, so that the one in the server's reply is stored, and doesn't ask for the
// page to be closed. A player who is signed in keeps the session they have.
void Account::GetTokenWithNonce(const std::string& nonce) {
    if (SignedIn()) return Log::Info("Already signed in so ignoring the nonce");
    Log::Info("Authenticating a session from a nonce");
    EngineCallbacks::Instance().StartRoutine(
        TryAuthenticateSession({{"partner", Text(Env::partnerId)},
                                {"nonce", nonce},
                                {"app", GetAppID()},
                                {"device_id", engine::Device::Instance().Identifier()}},
                               "", false));
}

void Account::OnUpdate() {
    // A test sign-in begun at 10.0 still waits at 11.0 and is finished by the first frame after
    // that. Leaving TEST_AUTH below keeps it from running again in the next frame.
    if (state() != State::TEST_AUTH || engine::Clock::Instance().SinceStart() - testTime_ <= kTestTimeout) return;
    Store(kTestToken, pendingUsername_);
    SetState(State::AUTHENTICATED);
    SetUIState(UIState::SIGNED_IN);
    CloseUI();
}

// Takes its arguments by value because a coroutine outlives the call that started it, and
// references could dangle across a wait. The form is not moved from, since each attempt sends it
// again.
engine::Task<Account::Answer> Account::Post(std::string address, engine::WebHeaders form) {
    for (int attempt = 1;; ++attempt) {
        const engine::WebResponse response = co_await engine::Web::Instance().PostForm(address, form);
        std::optional<Json> reply = ReadReply(response);
        // Any JSON object ends the loop, a refusal included; only a failure to answer is tried
        // again. With three attempts, the delays are 500 and then 1000, and none follows the last.
        // The fault flag tells of the last attempt alone.
        if (reply || attempt == kAttempts) co_return Answer{std::move(reply), response.status >= 500};
        co_await engine::Delay(500.0 * attempt);
    }
}

// Has three ends: no answer, which leaves the stored token alone; a refusal, which empties it; and
// a session, which is stored before the states change.
engine::Routine Account::TryAuthenticateSession(engine::WebHeaders form, std::string username, bool closePopup) {
    const auto [reply, isServerAtFault] = co_await Post(Text(Env::authenticateURL), std::move(form));
    if (!reply) {
        OnAuthenticationFailure();
        // Must come after the failure is handled, as that sets the default message, which this one
        // replaces.
        if (isServerAtFault) ShowLoginError(TextIds::accountServerError);
        co_return;
    }
    // A session counts only beside the status "success". Anything else gives an empty one and is
    // treated as a refusal.
    const std::string session = (*reply)["status"].Text() == "success" ? (*reply)["session"].Text() : "";
    if (session.empty()) {
        Store("", "");
        OnAuthenticationFailure();
        co_return;
    }
    // Who comes from the registration hasn't typed a name here.
    Store(session, username.empty() ? (*reply)["username"].Text() : username);
    OnAuthenticated(closePopup);
}

void Account::Store(const std::string& token, const std::string& username) {
    // Whoever follows the token may fail, and the page must not wait for ever for that.
    engine::Guarded("a change of the account", [&] { Globals::Instance().Set(Persist::ACCOUNT_TOKEN, token); });
    // Guarded apart from the token, so that a listener failing there doesn't keep the name from
    // being written.
    engine::Guarded("a change of the account", [&] { Globals::Instance().Set(Persist::ACCOUNT_USERNAME, username); });
}

void Account::OnAuthenticated(bool closePopup) {
    Globals::Instance().Set(kMethod, "account");
    SetState(State::AUTHENTICATED);
    SetUIState(UIState::SIGNED_IN);
    // Clears what an earlier failed attempt left on the page.
    SetInvalidCreds(false);
    Subscribe(MessagingTopics::LOGGED_IN);
    if (closePopup) CloseUI();
}

// Shared by a refusal and by no answer at all, so it doesn't touch the stored token; the caller
// does that where it is due.
void Account::OnAuthenticationFailure() {
    SetState(State::CREDENTIALS_REJECTED);
    SetUIState(UIState::SIGN_IN_REQUIRED);
    SetInvalidCreds(true);
    Subscribe(MessagingTopics::NOT_LOGGED_IN);
}

void Account::SignOut() {
    // Takes both listeners of the logout question away first, so a later answer can't sign out
    // once more.
    LogoutChoiceMade();
    // Without a session there is nothing to tell the server.
    if (const std::string session = Text(Persist::ACCOUNT_TOKEN); !session.empty() && !IsTestMode())
        Post(Text(Env::logoutURL), {{"partner", Text(Env::partnerId)},
                                    {"session", session},
                                    {"device_id", engine::Device::Instance().Identifier()},
                                    {"app", GetAppID()}})
            .Drop();
    // Has to follow the request above, which carries the token that this empties. The sign-out
    // holds here whether or not the server hears of it.
    Store("", "");
    SetUIState(UIState::SIGN_IN_REQUIRED);
    Subscribe(MessagingTopics::NOT_LOGGED_IN);
    Globals::Instance().Set(kMethod, std::string());
}

// Asks first, and signs out only when the dialog raises its own confirm event. The listeners last
// as long as the question.
void Account::InitializeLogout() {
    Dispatcher& events = Dispatcher::Instance();
    const auto signOut = Bind<&Account::SignOut>(this);
    // The listener doubles as the sign that the question is already open, so a second press opens
    // no second dialog.
    if (events.HasListener(kLogoutChosen, signOut)) return;
    const auto parameters = std::make_shared<ConfirmCancelParameters>();
    parameters->message = StringTable::TextOf(TextIds::confirmLogout);
    parameters->buttonLabel = StringTable::TextOf(TextIds::logoutButton);
    parameters->buttonCancelLabel = StringTable::TextOf(TextIds::cancelButton);
    parameters->confirmEventType = kLogoutChosen;
    parameters->exitEventType = kLogoutDeclined;
    PopupFactoryService& popups = PopupFactoryService::Instance();
    popups.RegisterResource("ChoiceWindow");
    engine::Object* popup = popups.createAndAddPopup("ChoiceWindow", parameters, true);
    BaseMenuView* view = popup ? popup->Get<BaseMenuView>() : nullptr;
    // No listener has been added yet. Left behind without a dialog, they would make the check
    // above turn down each later request.
    if (!view) return;
    events.AddListener(kLogoutDeclined, Bind<&Account::LogoutChoiceMade>(this));
    events.AddListener(kLogoutChosen, signOut);
    // However it goes, the question is over then.
    view->AddCloseCallback(Bind<&Account::LogoutChoiceMade>(this));
}

void Account::LogoutChoiceMade() {
    Dispatcher::Instance().RemoveListener(kLogoutDeclined, Bind<&Account::LogoutChoiceMade>(this));
    Dispatcher::Instance().RemoveListener(kLogoutChosen, Bind<&Account::SignOut>(this));
}

// Opens the registration page and remembers which page of the browser it was. The result comes
// back as a message from that page, and is looked at when the app is next ready.
void Account::StartAccountCreation() {
    const std::string address = Text(Env::registerURL);
    if (address.empty()) return Log::Warning("No register URL supplied");
    List<std::string> parameters{"app=" + GetAppID(), "platform=" + EnvModel::Instance().platform()};
    if (const std::string sponsor = Text(DirectSalesVars::SPONSOR); !sponsor.empty())
        parameters.push_back("aff_id=" + sponsor);
    const auto onReady = Bind<&Account::CheckLoginStatusFromNonce>(this);
    // Pressed twice before the app is ready again, this still leaves one listener.
    if (!Dispatcher::Instance().HasListener(kAppReady, onReady)) Dispatcher::Instance().AddListener(kAppReady, onReady);
    const size_t pages = engine::Browser::Instance().Opened().size();
    Util::OpenURLInBrowser(Util::CreateURLWithQueryString(address, parameters));
    registration_ = engine::Browser::Instance().Opened().size();
    // With two pages opened before, success makes the count 3 and registration_ 3. If it is still
    // 2, no page came up, and 0 keeps an earlier page from passing for the registration.
    if (registration_ == pages) registration_ = 0;
}

// Accepts the registration page for as long as no later page was opened, wherever it has moved on
// to. If it was page 3 and a fourth was opened, the address has to match instead.
bool Account::IsTrustedPage() const {
    const engine::Browser& browser = engine::Browser::Instance();
    if (registration_ != 0 && registration_ == browser.Opened().size()) return true;
    const std::string origin = OriginOf(browser.Address());
    // An address that can't be read and a setting that is empty both give an empty origin, which
    // would otherwise match.
    return !origin.empty() &&
        (origin == OriginOf(Text(Env::registerURL)) || origin == OriginOf(Text(Env::manageAccountURL)));
}

void Account::OnMessageFromJS(const std::string& jsMessage) {
    // Noted for any message, not just a nonce; CheckLoginStatusFromNonce uses it to tell whether
    // the page has said anything.
    jsReceived_ = true;
    if (!jsMessage.starts_with(kNonce)) return;
    if (!IsTrustedPage()) return Log::Warning("A page that isn't the account's wanted to sign the player in");
    // Cuts the prefix off: "nonce|abc" hands over "abc". The browser is closed next, without
    // waiting for the server's reply.
    GetTokenWithNonce(jsMessage.substr(kNonce.size()));
    engine::Browser::Instance().Close();
}

void Account::CheckLoginStatusFromNonce() {
    // Serves one return to the app; StartAccountCreation adds it again for the next.
    Dispatcher::Instance().RemoveListener(kAppReady, Bind<&Account::CheckLoginStatusFromNonce>(this));
    // Reading the flag resets it. Without a message the player just came back, and no error is
    // shown.
    if (!std::exchange(jsReceived_, false)) return;
    if (SignedIn()) return SocialNetworkService::Instance().LogRegistration("email");
    SetLoginError(false);
    PopupFactoryService::Instance().ShowPopup("LoginNonceFailed");
}

void Account::Manage() {
    Util::OpenURLInBrowser(
        Util::CreateURLWithQueryString(Text(Env::manageAccountURL), {"aff_id=" + Text(DirectSalesVars::SPONSOR)}));
}

engine::Value Account::IsSignedIn() { return SignedIn(); }
engine::Value Account::CanSignIn() { return !SignedIn() && IsOffered(); }
// The stored name counts only together with a token.
engine::Value Account::DisplayUsername() { return SignedIn() ? Text(Persist::ACCOUNT_USERNAME) : std::string(); }

}  // namespace game
