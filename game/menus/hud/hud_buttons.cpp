/*
 * Turns clicks on the buttons over the map into calls to ManagerModel or into events, and reports
 * some of them to the analytics. The clicks are wired while a view starts; the views with a flag
 * then follow it through FlagMenuView. The game menu and the exit button also listen to
 * ManagerConfigModel, which gives them their tutorial look and decides whether the exit button is
 * enabled.
 */
#include "game/menus/hud/hud_buttons.h"

#include "engine/core/log.h"
#include "engine/widgets/button.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/provided.h"
#include "game/menus/manager_config_model.h"
#include "game/menus/manager_model.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

IAnalyticsService& Analytics() { return Provided<IAnalyticsService>::Instance(); }

/// While a new player does the first goal, the buttons look as if they were off.
void ShowTutorial(engine::Button& button, bool inTutorial) {
    // The look is changed by overwriting the normal colour. Its old value is gone by the end of
    // the tutorial, so the hover colour takes its place then.
    button.normal = inTutorial ? button.disabled : button.hover;
    // One that vanishes while it is off still works now.
    if (button.normal) button.normal->a = 1;
    button.ShowState();
}

}  // namespace

// Either button may be missing: that is logged, and the other one still works.
void MenuButtonView::init() {
    if (button)
        button->onClick.AddOnce(Bind<&MenuButtonView::OnClick>(this));
    else
        Log::Error("Must provide a button reference to MenuButtonView");
    if (toggleDockBackgroundButton)
        toggleDockBackgroundButton->onClick.AddOnce(Bind<&MenuButtonView::OnClick>(this));
    else
        Log::Error("Must provide an exitBackgroundButton reference to MenuButtonView");
    BaseMenuView::init();
}

void MenuButtonView::OnClick() {
    ManagerModel& menus = ManagerModel::Instance();
    menus.ToggleGameMenu(!menus.showGameMenu);
    // The map's own button may have opened it, and it would lie over the menu.
    menus.SetShowInventoryPanel(false);
    // Read after the toggle, so this is the new state: opening is logged, closing isn't.
    if (menus.showGameMenu) Analytics().LogEvent("SETTINGS", "CLICK_IN", "InGameMenu", 0);
}

void BramUIGameMenuView::init() {
    AddClick(accountButton.Get(), "accountButton", "BramUIGameMenuView", Bind<&BramUIGameMenuView::OnAudio>(this));
    FlagMenuView::init();
}

void BramUIGameMenuView::Start() {
    FlagMenuView::Start();
    Dispatcher::Instance().AddListener(ManagerConfigEvents::ENABLE_TUTORIAL_BUTTON_VIEWS_CHANGED,
                                       Bind<&BramUIGameMenuView::OnTutorialButtons>(this));
}

void BramUIGameMenuView::OnVisibilityChange(bool visible) {
    FlagMenuView::OnVisibilityChange(visible);
    if (visible) Analytics().LogScreen("InGameMenu");
}

// Whatever the name says, this is the click of accountButton and opens the settings.
void BramUIGameMenuView::OnAudio() {
    ManagerModel::Instance().SetSettingsMenuVisibility(true);
    Analytics().LogEvent("SETTINGS", "CLICK_IN", "AccountSettings", 0);
}

void BramUIGameMenuView::OnTutorialButtons() {
    setTutorialView(ManagerConfigModel::Instance().enableTutorialButtonViews);
}
void BramUIGameMenuView::setTutorialView(bool inTutorial) {
    // The list may have empty entries, which are passed over.
    for (const auto& button : menuButtons)
        if (button) ShowTutorial(*button, inTutorial);
}

void BramUIExitButtonView::init() {
    AddClick(exitButton.Get(), "exitButton", "BramUIExitButtonView", Bind<&BramUIExitButtonView::OnExit>(this));
    FlagMenuView::init();
}

void BramUIExitButtonView::Start() {
    FlagMenuView::Start();
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(ManagerConfigEvents::ENABLE_EXIT_BUTTON_CHANGED,
                       Bind<&BramUIExitButtonView::OnEnableChanged>(this));
    events.AddListener(ManagerConfigEvents::ENABLE_TUTORIAL_BUTTON_VIEWS_CHANGED,
                       Bind<&BramUIExitButtonView::OnTutorialButtons>(this));
    // The setting may have changed before this view began to listen, so it is applied once by
    // hand.
    OnEnableChanged();
}

void BramUIExitButtonView::OnExit() {
    // First, or it would close what the next place opens.
    ManagerModel::Instance().ToggleGameMenu(false);
    ManagerModel::Instance().QuitFocusedModule();
}

void BramUIExitButtonView::OnEnableChanged() { setButtonEnabled(ManagerConfigModel::Instance().enableExitButton); }
void BramUIExitButtonView::setButtonEnabled(bool enabled) {
    if (!exitButton) return;
    exitButton->SetEnabled(enabled);
    exitButton->ShowState();
}

// The event only tells of a change; the value itself is read from the model.
void BramUIExitButtonView::OnTutorialButtons() {
    setTutorialView(ManagerConfigModel::Instance().enableTutorialButtonViews);
}
void BramUIExitButtonView::setTutorialView(bool inTutorial) {
    if (exitButton) ShowTutorial(*exitButton, inTutorial);
}

void BramUIOptionButtonView::init() {
    AddClick(optionButton.Get(), "optionButton", "BramUIOptionButtonView", Bind<&BramUIOptionButtonView::OnExit>(this));
    FlagMenuView::init();
}
void BramUIOptionButtonView::OnExit() { Dispatcher::Instance().Dispatch(PRESSED_OPTION); }

// Wires its click here and not in init, unlike the other views. It doesn't call a Start of its
// base, so it has to call init itself.
void BramUIGenericManagerButton::Start() {
    if (button)
        button->onClick.AddOnce(Bind<&BramUIGenericManagerButton::OnPress>(this));
    else
        Log::Error("Must provide a button reference to BramUIGenericManagerButton");
    init();
}
// The name is read at each press, so a change of EVENT_NAME after the start takes effect with the
// next one.
void BramUIGenericManagerButton::OnPress() { Dispatcher::Instance().Dispatch(EVENT_NAME, true); }

}  // namespace game
