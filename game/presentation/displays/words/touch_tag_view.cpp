/*
 * Puts a label over the point in the scene that the globals hold, and keeps it readable there.
 * Events of the dispatcher show and hide it, and so does the end of the mode. While it is on,
 * LateFrame projects the point, then pushes the label in from the right and top edges, and last
 * out of the way of the HUD.
 */
#include "game/presentation/displays/words/touch_tag_view.h"

#include "engine/render/camera.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/text_ids.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/words/vocab_label_model.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {
constexpr Vec3 kOutOfSight{-10000, -10000, 0};
}  // namespace

void TouchTagView::Start() {
    Dispatcher::Instance().AddListener("SHOW_TOUCH_TAG", Bind<&TouchTagView::Show>(this));
    Dispatcher::Instance().AddListener("HIDE_TOUCH_TAG", Bind<&TouchTagView::Hide>(this));
    // Who turns the things' labels over wants to read those.
    Dispatcher::Instance().AddListener(VocabLabelModelEvent::SELECTION_CHANGED, Bind<&TouchTagView::Hide>(this));
    Globals::Instance().AddListener("runtime.touchtag.enabled", Bind<&TouchTagView::OnMode>(this));
}

// As `shown_` begins as true, the first call with false also hides a label that nobody has asked
// for yet.
void TouchTagView::OnMode(bool isOn) {
    if (isOn) return;
    HintView::End(TextIds::tagsEnd);
    if (shown_) Hide();
}

void TouchTagView::Show() {
    shown_ = true;
    object().SetActive(true);
}

void TouchTagView::Hide() {
    shown_ = false;
    // Show doesn't place the label, so this keeps it from appearing at the old spot before
    // LateFrame has run.
    object().SetLocalPosition(kOutOfSight);
    object().SetActive(false);
}

// With the point behind the camera the label is still on and given here, only far out of sight.
const engine::Widget* TouchTagView::Seen() const {
    const auto* word = object().IsActive() ? object().GetBelow<engine::Button>() : nullptr;
    return word ? word->Get<engine::Widget>() : nullptr;
}

void TouchTagView::LateFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    const auto* root = object().GetAbove<engine::UiRoot>();
    const engine::Object* parent = object().Parent();
    if (!camera || !root || !parent) return;
    const Vec3 seen = camera->WorldToScreen(Globals::Instance().Get<Vec3>("runtime.touchtag.3dpos"));
    // A point behind the camera would otherwise be projected onto the screen as if it lay in
    // front.
    if (seen.z < 0) return object().SetLocalPosition(kOutOfSight);
    // On whole pixels, for the word to be sharp.
    const Vec3 place = parent->ToLocal(root->FromScreen({std::round(seen.x), std::round(seen.y)}));
    object().SetLocalPosition({place.x, place.y, 0});

    // A word that hangs on something at the edge, or behind a button, is read all the same.
    const engine::Rect screen = root->LocalRect();
    const Vec3 here = root->object().ToLocal(object().Position());
    const auto tag = WidgetBounds(object(), root->object());
    // When the point itself has left the screen, the label goes with it and isn't held at the
    // edge.
    if (!tag || !screen.Contains({here.x, here.y})) return;
    // Never above 0, so it moves only left and down: a right side at 990 on a screen that ends at
    // 960 gives -30.
    const float right = std::min(screen.Right() - tag->Right(), 0.0f), up = std::min(screen.Top() - tag->Top(), 0.0f);
    const Vec3 inside{place.x + std::floor(right), place.y + std::floor(up), 0};
    // Set before WayClear, which gets the widget itself and not the new place.
    object().SetLocalPosition(inside);
    const auto* word = object().GetBelow<engine::Button>();
    if (!word) return;
    const engine::Vec2 way = HudPart::WayClear(HudPart::Places(), *word->Get<engine::Widget>(), screen.x);
    object().SetLocalPosition({inside.x + std::floor(way.x), inside.y + std::floor(way.y), 0});
}

}  // namespace game
