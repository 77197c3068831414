#pragma once

#include <array>
#include <optional>

#include "engine/core/enums.h"
#include "engine/core/json.h"
#include "engine/core/routine.h"
#include "engine/net/web.h"
#include "game/core/store/globals.h"
#include "game/learning/neighbours/i_account.h"

namespace game {

/// The player's account: who is signed in, and the ways in and out. All it knows is in the store, where its page finds
/// it: see `Vars::Account`. With the setting "env.test_account" any name and password will do, and nobody is asked.
class Account : public IAccount {
public:
    enum class State {
        NONE,
        TRYING_TOKEN,
        TOKEN_CONNECTION_FAILED,
        TRYING_CREDENTIALS,
        CREDENTIALS_CONNECTION_FAILED,
        CREDENTIALS_REJECTED,
        AUTHENTICATED,
        TEST_AUTH
    };
    /// What the page shows.
    enum class UIState { CHECKING, SIGN_IN_REQUIRED, SIGNED_IN, SELECT_METHOD };

    /// Whether the page is seen.
    static constexpr std::string_view SHOW_UI = "runtime.account.show_ui";

    static Account& Instance();
    void Begin();
    /// Once the token has been loaded, and after a reset of the save.
    void Init();

    bool SignedIn() const;
    bool IsOffered() const override;
    State state() const;
    UIState uiState() const;

    /// While somebody is being signed in, or is, the page stays what it was.
    void ShowSignInPopup(UIState preferredState);
    void ShowSignIn() { ShowSignInPopup(UIState::SIGN_IN_REQUIRED); }
    void ShowSignInSelect() { ShowSignInPopup(UIState::SELECT_METHOD); }
    void CloseUI();

    /// With what was typed. The password is forgotten at once.
    void SignIn();
    void GetTokenWithCredentials(const std::string& user, const std::string& password);
    /// With the text that the registration's page hands over, which works once.
    void GetTokenWithNonce(const std::string& nonce);
    /// Here at once; the server is told.
    void SignOut() override;
    void InitializeLogout() override;
    void StartAccountCreation() override;
    void Manage() override;

private:
    void UseProductAccount();
    void GoToPreviousUIState();
    void CloseMenu();
    void LogoutChoiceMade();
    engine::Value IsSignedIn();
    engine::Value CanSignIn();
    engine::Value DisplayUsername();
    void OnUpdate();

    void SetState(State state);
    void SetUIState(UIState state);
    void SetInvalidCreds(bool invalid);
    void OnNameTyped(const std::string& name);
    /// A key ring that was locked has it long after the start.
    void OnTokenChanged(const std::string& token);
    void SetLoginError(bool isShown);
    void ShowLoginError(const std::string& stringId);
    void Store(const std::string& token, const std::string& username);

    engine::Routine TryAuthenticateSession(engine::WebHeaders form, std::string username, bool closePopup);
    struct Answer {
        std::optional<engine::Json> reply;
        /// Not where another page came in its place: that may be a network that wants to be signed into.
        bool isServerAtFault = false;
    };
    static engine::Task<Answer> Post(std::string address, engine::WebHeaders form);
    void OnAuthenticated(bool closePopup);
    void OnAuthenticationFailure();

    void CheckLoginStatusFromNonce();
    void OnMessageFromJS(const std::string& jsMessage);
    /// Is what the browser shows ours to take a sign-in from?
    bool IsTrustedPage() const;

    double testTime_ = 0;
    /// Of a sign-in in test mode.
    std::string pendingUsername_;
    bool jsReceived_ = false;
    /// The browser's how manieth page the registration was; 0 for none.
    size_t registration_ = 0;
};

constexpr auto EnumMembers(Account::State) {
    using engine::EnumMember;
    return std::array{EnumMember{"NONE", 0},
                      EnumMember{"TRYING_TOKEN", 1},
                      EnumMember{"TOKEN_CONNECTION_FAILED", 2},
                      EnumMember{"TRYING_CREDENTIALS", 3},
                      EnumMember{"CREDENTIALS_CONNECTION_FAILED", 4},
                      EnumMember{"CREDENTIALS_REJECTED", 5},
                      EnumMember{"AUTHENTICATED", 6},
                      EnumMember{"TEST_AUTH", 7}};
}
constexpr auto EnumMembers(Account::UIState) {
    using engine::EnumMember;
    return std::array{EnumMember{"CHECKING", 0}, EnumMember{"SIGN_IN_REQUIRED", 1}, EnumMember{"SIGNED_IN", 2},
                      EnumMember{"SELECT_METHOD", 3}};
}

}  // namespace game
