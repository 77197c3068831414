/*
 * Fits the shared social menu to the profile: the base asks for its visibility flag and its
 * sign-in event through two overrides, and opening and closing go out under the event names
 * declared here.
 */
#pragma once

#include "game/menus/settings/social_menu_view.h"

namespace game {

/// What the player has reached. Its content is data-bound.
class BramUIProfileMenuView : public SocialMenuView {
public:
    static constexpr std::string_view OPEN = "BramUIProfileMenu.OPEN";
    static constexpr std::string_view CLOSE = "BramUIProfileMenu.CLOSE";
    static constexpr std::string_view TOGGLE_SOCIAL_LOGIN = "BramUIProfileMenu.TOGGLE_SOCIAL_LOGIN";

    void init() override;
    void SelfOpen();
    void SelfHide();

    // The menu adds no fields, so the list is the base's unchanged.
    static constexpr auto Fields() { return SocialMenuView::Fields(); }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::PROFILE_MENU_VISIBLE; }
    std::string_view ToggleEvent() const override { return TOGGLE_SOCIAL_LOGIN; }
    void Start() override;
    void OnVisibilityChange(bool visible) override;

private:
    void OnGameMenu();
};

}  // namespace game
