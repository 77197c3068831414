/*
 * Turns the rectangles that a label gives for its characters and its text into bounds, in the
 * label's space or the world's. The versions for two indices join the results for one index.
 */
#include "game/ui/texts/ui_label_x.h"

namespace game {

namespace {
engine::Bounds Of(const engine::Rect& rect) {
    return {engine::Vec3(rect.x, rect.y, 0), engine::Vec3(rect.Right(), rect.Top(), 0)};
}
engine::Bounds Round(engine::Bounds bounds, const engine::Bounds& other) {
    bounds.Add(other);
    return bounds;
}
}  // namespace

engine::Bounds UILabelX::GetCharacterBoundsAtIndex(const engine::Label& label, int index) {
    return Of(label.CharacterRect(index).value_or(engine::Rect()));
}

engine::Bounds UILabelX::GetCharacterWorldPositionAtIndex(const engine::Label& label, int index) {
    const auto rect = label.CharacterRect(index);
    // A missing character isn't transformed, so its point stays at the world's origin rather than
    // the label's.
    return rect ? Of(*rect).Transformed(label.object().World()) : Of({});
}

engine::Bounds UILabelX::GetCharacterBoundsBetweenIndices(const engine::Label& label, int start, int stop) {
    // Only the two end characters count; those between them may lie outside when the text has
    // several lines.
    return Round(GetCharacterBoundsAtIndex(label, start), GetCharacterBoundsAtIndex(label, stop));
}

engine::Bounds UILabelX::GetCharacterWorldBoundsBetweenIndices(const engine::Label& label, int start, int stop) {
    return Round(GetCharacterWorldPositionAtIndex(label, start), GetCharacterWorldPositionAtIndex(label, stop));
}

engine::Bounds UILabelX::GetTextBounds(const engine::Label& label) {
    // An empty text is answered without asking for its rectangle.
    return Of(label.Text().empty() ? engine::Rect() : label.TextRect());
}

}  // namespace game
