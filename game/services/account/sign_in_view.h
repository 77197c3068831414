#pragma once

#include "engine/widgets/button.h"
#include "game/menus/flag_menu_view.h"
#include "game/services/account/account.h"

namespace game {

/// The page to sign in, seen for as long as the account says so. Its content is data-bound.
class SignInView : public FlagMenuView {
protected:
    std::string_view Flag() const override { return Account::SHOW_UI; }
};

}  // namespace game
