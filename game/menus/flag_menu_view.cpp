/*
 * Ties a menu page to a flag in the global store: Start subscribes to the flag and then applies
 * its present value. Each frame keeps the page within the screen's width and lets Escape click the
 * close button, provided that a finger could reach it.
 */
#include "game/menus/flag_menu_view.h"

#include "engine/core/log.h"
#include "engine/device/input.h"
#include "engine/widgets/button.h"
#include "engine/widgets/event_camera.h"
#include "engine/widgets/touch_events.h"
#include "engine/widgets/ui_root.h"

namespace game {

namespace {

/// Between the page and the screen's sides, in units.
constexpr int kMargin = 20;

/// Would a finger on its middle touch it?
bool IsWithinReach(const engine::Button& button) {
    const engine::EventCamera* camera = engine::EventCamera::Main();
    const engine::Widget* widget = button.Get<engine::Widget>();
    if (!camera || !camera->GetCamera() || !widget) return false;
    // What the touch system finds there has to be this very button, so with something else on top
    // Escape doesn't click it.
    const auto hit = engine::TouchEvents::Instance().At(camera->GetCamera()->WorldToScreen(widget->WorldCenter()).XY());
    return hit && hit->object.Get() == &button.object();
}

}  // namespace

void FlagMenuView::Start() {
    init();
    Globals::Instance().AddListener(Flag(), engine::Bind<&FlagMenuView::OnVisibilityChange>(this));
    SetVisible(Globals::Instance().Get<bool>(Flag()));
}

void FlagMenuView::FitPage() {
    const auto* screen = object().GetAbove<engine::UiRoot>();
    if (!page || !screen) return;
    // Kept once, because the page itself is narrowed below: 800 units on a screen of 700 become
    // 660, and come back to 800 once the screen has 840.
    if (widthOfPage_ == 0) widthOfPage_ = page->Width();
    page->SetWidth(std::min(widthOfPage_, int(screen->Width()) - 2 * kMargin));
}

void FlagMenuView::Frame() {
    FitPage();
    if (!Showing() || !close || !engine::Input::Instance().WentDown(engine::Key::Escape)) return;
    if (IsWithinReach(*close)) close->Click();
}

void FlagMenuView::AddClick(engine::Button* button, std::string_view name, std::string_view view,
                            Callback onClick) const {
    if (!button) return engine::Log::Error("Must provide an {} reference to {}", name, view);
    button->onClick.AddOnce(std::move(onClick));
}

}  // namespace game
