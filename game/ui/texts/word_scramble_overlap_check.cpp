/*
 * Compares the bounds of its object with those of another widget and, when they meet, gives the
 * direct children one height. CheckForOverlap does nothing without an overWidget.
 */
#include "game/ui/texts/word_scramble_overlap_check.h"

#include "engine/widgets/panel.h"

namespace game {

void WordScrambleOverlapCheck::CheckForOverlap() {
    if (!overWidget) return;
    const engine::Object& world = object().Root();
    // Both are measured in the root's space to be comparable.
    const auto own = engine::WidgetBounds(object(), world), over = engine::WidgetBounds(*overWidget, world);
    // Touching edges count as an overlap.
    if (own && over && own->x <= over->Right() && over->x <= own->Right() && own->y <= over->Top() &&
        over->y <= own->Top())
        ResizeElements();
}

void WordScrambleOverlapCheck::ResizeElements() {
    for (engine::Object* child : object().Children())
        if (engine::Widget* widget = child->Get<engine::Widget>()) widget->SetHeight(resizeButtonHeight);
}

}  // namespace game
