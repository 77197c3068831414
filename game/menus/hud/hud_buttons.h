/*
 * Declares five views in two kinds. Those that derive from FlagMenuView name a variable in Flag()
 * and are shown and hidden with it; those that derive from BaseMenuView have no flag and call init
 * from their own Start. In both kinds Fields() joins a view's own references to those of its base.
 */
#pragma once

#include "game/ui/menus/flag_menu_view.h"

/// The buttons that lie over the map and over activities, and the game menu that one of them opens.
namespace game {

/// Opens and closes the game menu, as does the dimmed ground behind that.
class MenuButtonView : public BaseMenuView {
public:
    engine::Ref<engine::Button> button, toggleDockBackgroundButton;

    void init() override;
    void OnClick();

    static constexpr auto Fields() {
        return CombinedFields(
            BaseMenuView::Fields(),
            ListFields(engine::Field("button", &MenuButtonView::button),
                       engine::Field("toggleDockBackgroundButton", &MenuButtonView::toggleDockBackgroundButton)));
    }

protected:
    // With no flag to follow, starting comes down to wiring the clicks.
    void Start() override { init(); }
};

// The game menu itself, shown while its flag is set. It reports a screen to the analytics whenever
// it becomes visible, and gives its buttons a switched-off look while the tutorial setting is on.
class BramUIGameMenuView : public FlagMenuView {
public:
    static constexpr std::string_view PRESSED_ACCOUNT = "BramUIGameMenuView.PRESSED_ACCOUNT";
    // Only the buttons listed here take the tutorial look; accountButton does so only if it is in
    // the list too.
    std::vector<engine::Ref<engine::Button>> menuButtons;
    /// Opens the settings.
    engine::Ref<engine::Button> accountButton;

    void init() override;
    void OnAudio();
    void setTutorialView(bool inTutorial);

    static constexpr auto Fields() {
        return CombinedFields(FlagMenuView::Fields(),
                              ListFields(engine::Field("menuButtons", &BramUIGameMenuView::menuButtons),
                                         engine::Field("accountButton", &BramUIGameMenuView::accountButton)));
    }

protected:
    // FlagMenuView asks for this name more than once in its Start, to subscribe and to fetch the
    // first value, so it has to stay the same.
    std::string_view Flag() const override { return Vars::UI::Menu::GAME_MENU_VISIBLE; }
    void Start() override;
    void OnVisibilityChange(bool visible) override;

private:
    void OnTutorialButtons();
};

/// Leaves the activity; see `ManagerConfigModel::enableExitButton`.
class BramUIExitButtonView : public FlagMenuView {
public:
    static constexpr std::string_view PRESSED_EXIT = "BramUIExitButtonView.PRESSED_EXIT";
    engine::Ref<engine::Button> exitButton;

    void init() override;
    void OnExit();
    // Decides whether the button is enabled, whereas setTutorialView changes nothing but its look.
    void setButtonEnabled(bool enabled);
    void setTutorialView(bool inTutorial);

    static constexpr auto Fields() {
        return CombinedFields(FlagMenuView::Fields(),
                              ListFields(engine::Field("exitButton", &BramUIExitButtonView::exitButton)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::EXIT_BUTTON_VISIBLE; }
    void Start() override;

private:
    void OnEnableChanged();
    void OnTutorialButtons();
};

/// What it opens is for whoever listens to its event.
class BramUIOptionButtonView : public FlagMenuView {
public:
    static constexpr std::string_view PRESSED_OPTION = "BramUIOptionButtonView.PRESSED_OPTION";
    engine::Ref<engine::Button> optionButton;

    void init() override;
    // Leaves nothing, whatever the name says: it raises PRESSED_OPTION.
    void OnExit();

    static constexpr auto Fields() {
        return CombinedFields(FlagMenuView::Fields(),
                              ListFields(engine::Field("optionButton", &BramUIOptionButtonView::optionButton)));
    }

protected:
    // There is no Start here, as that of FlagMenuView already calls init and follows the flag.
    std::string_view Flag() const override { return Vars::UI::Menu::OPTION_BUTTON_VISIBLE; }
};

/// Raises an event with the value true.
class BramUIGenericManagerButton : public BaseMenuView {
public:
    // Listed in Fields(), so each button can be given its own event; this is the one it raises
    // otherwise.
    std::string EVENT_NAME = "COMMAND_SET_QUEST_STATUS_VISIBLE";
    engine::Ref<engine::Button> button;

    void OnPress();

    static constexpr auto Fields() {
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(engine::Field("EVENT_NAME", &BramUIGenericManagerButton::EVENT_NAME),
                                         engine::Field("button", &BramUIGenericManagerButton::button)));
    }

protected:
    void Start() override;
};

}  // namespace game
