#pragma once

#include "engine/widgets/button.h"
#include "game/ui/menus/flag_menu_view.h"
#include "game/services/account/account.h"

namespace game {

/// The page to sign in, seen for as long as the account says so. Its content is data-bound. The page lies where the
/// frame of the part that it shows lies, and is as large.
class SignInView : public FlagMenuView {
public:
    std::vector<engine::Ref<engine::Widget>> frames;

    static constexpr auto Fields() {
        return CombinedFields(FlagMenuView::Fields(), ListFields(engine::Field("frames", &SignInView::frames)));
    }

protected:
    std::string_view Flag() const override { return Account::SHOW_UI; }
    void Frame() override;
};

}  // namespace game
