/*
 * Covers the screen around one highlighted widget with four rectangles, so that the widget itself
 * is left open. `OnModal` picks the first entry whose widget still exists, and `SetButton`
 * replaces the old mask with one for it. `Frame` then watches: when the widget is gone it removes
 * the entry and moves on, and when the screen has changed it builds the mask again. `current`
 * tells whether a mask is up; `widget_` and `builtFor_` count only while it is set.
 */
#include "game/ui/modal_view.h"

#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/widgets/activation.h"
#include "engine/widgets/panel.h"
#include "game/core/dispatcher.h"
#include "game/ui/tutorial_effect_view.h"
#include "game/ui/tutorial_service_event.h"

namespace game {

using engine::Object;
using engine::Pivot;
using engine::Vec3;

void ModalView::Start() {
    init();
    Dispatcher::Instance().AddListener(TutorialServiceEvent::MODAL, engine::Bind<&ModalView::OnModal>(this));
}

void ModalView::init() {
    for (Object* child : object().Children()) engine::Destroy(child);
}

void ModalView::Frame() {
    if (!current) return;
    if (!widget_) {
        // Nothing could be reached any more. The next one has its turn.
        const TutorialService::Widget lost = widget_;
        // Cleared before the removal, so that a `current` found afterwards can only be a new mask.
        // The removal gets a copy, since `widget_` may change meanwhile.
        Clear();
        engine::Guarded("removing a highlight", [&] { TutorialService::Instance().Remove(lost); });
        if (!current) OnModal();
    } else if (builtFor_ != engine::Screen::Instance().Version()) {
        SetButton(widget_);
    }
}

void ModalView::OnModal() {
    const TutorialService::Highlights& widgets = TutorialService::Instance().highlights(HighlightStyle::MODAL);
    const auto first = std::ranges::find_if(widgets, [](const auto& entry) { return bool(entry.first); });
    if (first == widgets.end())
        Clear();
    else
        SetButton(first->first);
}

void ModalView::SetButton(const TutorialService::Widget& widget) {
    Clear();
    widget_ = widget;
    builtFor_ = engine::Screen::Instance().Version();
    if (widget) SetTransform(*widget);
}

void ModalView::Clear() {
    engine::Destroy(current.Get());
    current = nullptr;
}

void ModalView::SetTransform(const engine::Widget& widget) {
    if (!blocker) {
        engine::Log::Error("{} has no template for its mask", Name());
        return;
    }
    const auto [bottomLeft, topLeft, topRight, bottomRight] = widget.Corners();
    const float high = Distance(topLeft, bottomLeft), wide = Distance(topRight, topLeft);
    const Vec3 scale = object().Scale();

    Object& mask = Object::New("Blocker", &object());
    mask.SetLayer(object().Layer());
    current = mask;

    const engine::Panel* drawnBy = widget.GetPanel();
    const auto [band, depth] = drawnBy ? drawnBy->GetLevel() : std::pair(engine::Band::Scene, 0);
    // More than the screen, whichever side of it the widget is on.
    const int reach = 2 * ToUnits(1 / scale.y + engine::Screen::Instance().Aspect() / scale.x, 1);
    // The sides left and right also fill the corners, hence twice the reach: a widget 100 high
    // with a reach of 3000 gets 6100. Those above and below are only as wide as the widget.
    const int width = ToUnits(wide, scale.x), height = ToUnits(high, scale.y) + 2 * reach;
    // Each rectangle is held by the side that faces the widget, at the middle of that edge, and so
    // grows outwards.
    const struct {
        const char* name;
        Pivot pivot;
        int width, height;
        Vec3 position;
        /// Whole units reach a little over the widget's corners, where two sides would lie on each other.
        float stretch;
    } sides[] = {
        {"top", Pivot::Bottom, width, reach, (topLeft + topRight) * 0.5f, wide / scale.x / float(width)},
        {"bottom", Pivot::Top, width, reach, (bottomLeft + bottomRight) * 0.5f, wide / scale.x / float(width)},
        {"right", Pivot::Left, reach, height, (topRight + bottomRight) * 0.5f, 1},
        {"left", Pivot::Right, reach, height, (bottomLeft + topLeft) * 0.5f, 1},
    };
    for (const auto& side : sides) {
        Object& made = engine::widgets::AddChild(mask, *blocker);
        made.SetName(side.name);
        if (engine::Widget* rectangle = made.Get<engine::Widget>()) {
            rectangle->SetPivot(side.pivot);
            rectangle->SetSize(side.width, side.height);
        }
        // Takes back the rounding: where 100.4 units became 101, the stretch is about 0.994.
        made.SetLocalScale({side.stretch, 1, 1});
        const engine::Panel* ground = made.Get<engine::Panel>();
        for (engine::Panel* panel : made.GetAllBelow<engine::Panel>()) {
            // What takes the touches keeps its own band, below all dialogs; what shades lies just over the widget's page.
            if (panel == ground && panel->GetBand() > band) continue;
            panel->SetBand(band);
            // Added to the template's own depth, which keeps its panels in order: 1 and 2 over a
            // page at 40 become 41 and 42.
            panel->SetDepth(panel->Depth() + depth);
        }
        made.SetPosition(side.position);
        made.SetRotation(widget.object().Rotation());
    }
}

}  // namespace game
