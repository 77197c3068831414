/*
 * Lays out children as rows of words that wrap at the width of the widget, or of the panel above
 * when there is no widget. RepositionCloud first places each row from the left and then shifts it
 * as a whole, once its full length is known. The overlap check comes after that, because it needs
 * the final places.
 */
#include "game/presentation/conversation/ui_word_cloud.h"

#include "engine/widgets/panel.h"
#include "game/presentation/conversation/word_scramble_overlap_check.h"

namespace game {

using engine::Object;
using engine::Rect;
using engine::Widget;

void UIWordCloud::Reposition() {
    BeginLayout();
    if (const std::vector<Object*> children = Sorted(); !children.empty()) RepositionCloud(children);
    if (boundsCheckObject && object().GetAbove<engine::Panel>())
        if (auto* check = boundsCheckObject->Get<WordScrambleOverlapCheck>()) check->CheckForOverlap();
    EndLayout();
}

// Measured in the child's own space and then multiplied by its scale, which gives sizes as the
// cloud sees them. A child with nothing to measure counts as an empty box.
Rect UIWordCloud::BoundsOf(const Object& child) const {
    engine::Bounds bounds;
    const auto add = [&](const Rect& rect) {
        bounds.Add({rect.x, rect.y, 0});
        bounds.Add({rect.Right(), rect.Top(), 0});
    };
    if (const std::optional<Rect> shown = engine::WidgetBounds(child, child)) add(*shown);
    if (!hideInactive)
        for (const Widget* widget : child.GetAllBelow<Widget>(true))
            for (const engine::Vec3 corner : widget->Corners()) bounds.Add(child.ToLocal(corner));
    if (bounds.IsEmpty()) return {};
    const engine::Vec3 scale = child.LocalScale();
    return {bounds.min.x * scale.x, bounds.min.y * scale.y, bounds.Size().x * scale.x, bounds.Size().y * scale.y};
}

void UIWordCloud::RepositionCloud(const std::vector<Object*>& children) {
    const engine::Panel* panel = object().GetAbove<engine::Panel>();
    const Widget* widget = Get<Widget>();
    const float width = float(widget ? widget->Width() : panel ? panel->Width() : 0);
    float x = 0, y = 0;
    size_t rowStart = 0;
    const auto endRow = [&](size_t end) {
        // Also guards the subtraction below: a first word too wide for the row ends it at 0, and
        // end - 1 would wrap around.
        if (end == rowStart) return;
        // Mirrored, the object's place is the upper right corner.
        const float free = centerCloudChildren ? (width - x) / 2 : mirrored ? width - x : 0;
        // For a width of 300 and a row of 200 the shift is 50 when centred. Mirrored, it is -250
        // when centred and otherwise -200, so that the row ends at the right corner.
        CenterWords(children, rowStart, end - 1, mirrored ? free - width : free);
    };
    for (size_t i = 0; i < children.size(); ++i) {
        const Rect bounds = BoundsOf(*children[i]);
        // The padding after a word is not counted: with 300 wide, padding 5 and x at 200, a word
        // of 95 still fits. That leaves x at 305, which the first test catches.
        if (x > width || x + bounds.width + padding.x > width) {
            endRow(i);
            // The step down is the height of the word that opens the new row, so the rows rely on
            // words of similar height.
            y += bounds.height + 2 * padding.y;
            x = 0;
            rowStart = i;
        }
        // Subtracting the bounds puts the visible box, not the object's origin, at the padding.
        children[i]->SetLocalPosition(
            {x + padding.x - bounds.x, -y - padding.y - bounds.Top(), children[i]->LocalPosition().z});
        x += bounds.width + 2 * padding.x;
    }
    endRow(children.size());
}

void UIWordCloud::CenterWords(const std::vector<Object*>& children, size_t startId, size_t endId, float centerAmount) {
    for (size_t i = startId; i <= endId; ++i)
        children[i]->SetLocalPosition(children[i]->LocalPosition() + engine::Vec3{centerAmount, 0, 0});
}

}  // namespace game
