#pragma once

#include "engine/core/routine.h"
#include "game/ui/menus/flag_menu_view.h"

namespace game {

/// A menu with a place to sign in to the social network. Whoever does that listens to its event.
class SocialMenuView : public FlagMenuView {
public:
    // Any of them may be missing.
    engine::Ref<engine::Object> socialUI;
    engine::Ref<engine::Button> socialLoginBtn, socialLogoutBtn;

    void SetSocialLoggedIn(bool isLoggedIn);
    /// `done` is false while it signs in or out.
    void SetSocialLabels(bool done);
    void ToggleSocialLogin();

    static constexpr auto Fields() {
        using engine::Field;
        using V = SocialMenuView;
        return CombinedFields(
            FlagMenuView::Fields(),
            ListFields(Field("socialUI", &V::socialUI), Field("socialLoginBtn", &V::socialLoginBtn),
                       Field("socialLogoutBtn", &V::socialLogoutBtn)));
    }

protected:
    virtual std::string_view ToggleEvent() const = 0;
    /// What both menus do before the base's `init`.
    void InitScreen();

private:
    engine::Routine ShowLoggedOut();
};

}  // namespace game
