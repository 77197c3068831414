#pragma once

namespace game {

/// The player's account.
class IAccount {
public:
    virtual ~IAccount() = default;
    /// Can players have one in this build?
    virtual bool IsOffered() const = 0;
    virtual void SignOut() = 0;
    /// Asks first.
    virtual void InitializeLogout() = 0;
    /// These open a page in the browser.
    virtual void StartAccountCreation() = 0;
    virtual void Manage() = 0;
};

}  // namespace game
