/*
 * Shows a short hint whose text id lives in the store, so that static callers need no view at
 * hand. OnHint answers a change of the key with the card, its text and a timer that clears the key
 * again, while LateFrame moves the card aside from the HUD parts.
 */
#include "game/presentation/displays/hint_view.h"

#include "engine/widgets/ui_root.h"
#include "game/core/store/globals.h"
#include "game/core/store/string_table.h"
#include "game/presentation/displays/hud_part.h"

namespace game {

using engine::Callback;

namespace {
/// Seconds.
constexpr double kTimeToRead = 5;
/// Between the card and what it gives way to.
constexpr float kGap = 12;
}  // namespace

void HintView::Show(const std::string& textId) { Globals::Instance().Set(HINT, textId); }

void HintView::End(const std::string& textId) {
    // Compares first, so that a late call doesn't take away a hint that has followed.
    if (Globals::Instance().Get<std::string>(HINT) == textId) Show("");
}

void HintView::Start() { Globals::Instance().AddListener(HINT, engine::Bind<&HintView::OnHint>(this)); }

void HintView::LateFrame() {
    text_.Update();
    const auto* screen = object().GetAbove<engine::UiRoot>();
    const auto* shown = card && card->IsActive() ? card->Get<engine::Widget>() : nullptr;
    if (!screen || !shown) return;
    const engine::Vec3 place = card->LocalPosition();
    // Back to the middle before measuring, as the way is reckoned from where the card stands.
    // Without this, last frame's shift would count as its place and the card would jump back and
    // forth.
    card->SetLocalPosition({0, place.y, place.z});
    const float way = HudPart::WayClear(HudPart::Places(), *shown, screen->LocalRect().x).x;
    // The gap goes in the direction of the shift: a way of -30 becomes -42.
    if (way != 0) card->SetLocalPosition({way + std::copysign(kGap, way), place.y, place.z});
}

void HintView::OnHint(const std::string& textId) {
    // Stops the former hint's timer, which would otherwise cut this one short.
    end_.Cancel();
    if (card) card->SetActive(!textId.empty());
    if (textId.empty()) return;
    text_.Show(label.Get(), StringTable::TextOf(textId));
    end_ = engine::CallLater(*this, Callback<void()>::Of([] { Show(""); }), kTimeToRead);
}

}  // namespace game
