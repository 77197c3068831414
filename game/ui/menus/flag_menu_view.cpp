/*
 * Ties a menu to a flag in the store: `Start` wires the widgets first, then listens to the flag
 * and takes over its present value. Each frame the page is fitted again, so it follows a screen
 * that changes size.
 */
#include "game/ui/menus/flag_menu_view.h"

#include "engine/core/log.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/ui_root.h"

namespace game {

namespace {

/// Between the page and the screen's sides, in units.
constexpr int kMargin = 20;

}  // namespace

void FlagMenuView::Start() {
    init();
    if (close) close->object().Add<engine::BackKey>();
    Globals::Instance().AddListener(Flag(), engine::Bind<&FlagMenuView::OnVisibilityChange>(this));
    SetVisible(Globals::Instance().Get<bool>(Flag()));
}

void FlagMenuView::FitPage() {
    const auto* screen = object().GetAbove<engine::UiRoot>();
    if (!page || !screen) return;
    // Taken once, before the first `SetWidth`: read later, it could be the narrowed width, and the
    // page would never grow back.
    if (widthOfPage_ == 0) widthOfPage_ = page->Width();
    const int room = int(screen->Width()) - 2 * kMargin;
    const bool isScaled = keepsShape && !screen->IsUpright();
    page->SetWidth(isScaled ? widthOfPage_ : std::min(widthOfPage_, room));
    // A page of 1000 with a room of 760 gets 0.76; one that fits stays at 1.
    const float scale = isScaled ? std::min(1.0f, float(room) / float(widthOfPage_)) : 1;
    if (keepsShape) page->object().SetLocalScale({scale, scale, scale});
}

void FlagMenuView::Frame() { FitPage(); }

void FlagMenuView::AddClick(engine::Button* button, std::string_view name, std::string_view view,
                            Callback onClick) const {
    if (!button) return engine::Log::Error("Must provide an {} reference to {}", name, view);
    button->onClick.AddOnce(std::move(onClick));
}

}  // namespace game
