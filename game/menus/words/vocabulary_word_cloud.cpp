/*
 * Places words from left to right, breaks the row at the container's width and centers each row. A
 * row's free space is known only once it is full, so its words are first set from the left edge
 * and then shifted together by half of what remains.
 */
#include "game/menus/words/vocabulary_word_cloud.h"

#include "engine/widgets/panel.h"

namespace game {

using engine::Object;

void VocabularyWordCloud::Reposition() {
    BeginLayout();
    if (const auto children = Sorted(); !children.empty()) RepositionCloud(children);
    EndLayout();
}

// The object's own widget decides, then the nearest panel above; with neither the width is 0.
float VocabularyWordCloud::RowWidth() const {
    if (const engine::Widget* widget = Get<engine::Widget>()) return float(widget->Width());
    const engine::Panel* panel = object().GetAbove<engine::Panel>();
    return panel ? float(panel->Width()) : 0;
}

void VocabularyWordCloud::RepositionCloud(const std::vector<Object*>& children) {
    const float width = RowWidth();
    float x = 0, y = 0;
    int rowStart = 0;
    const int count = int(children.size());
    for (int i = 0; i < count; ++i) {
        Object& child = *children[size_t(i)];
        engine::Rect bounds = engine::WidgetBounds(child, child).value_or(engine::Rect());
        const engine::Vec3 scale = child.LocalScale();
        bounds = {bounds.x * scale.x, bounds.y * scale.y, bounds.width * scale.x, bounds.height * scale.y};
        // With a width of 100, a padding of 5 and words 30 wide, x is 80 after two words. A third
        // would need 115, so it starts a new row, and the first two move right by (100 - 80) / 2 =
        // 10.
        if (width < x || width < x + bounds.width + padding.x) {
            CenterWords(children, rowStart, i - 1, (width - x) * 0.5f);
            y += bounds.height + 2 * padding.y;
            rowStart = i;
            x = 0;
        }
        // Subtracting the bounds' origin makes the word's edges count, wherever its pivot lies.
        // Rows go down, so y is negated.
        child.SetLocalPosition({x - bounds.x + padding.x, -y - bounds.height - bounds.y - padding.y, child.LocalPosition().z});
        x += bounds.width + 2 * padding.x;
    }
    // No further word comes to close the last row, so it is centered here.
    CenterWords(children, rowStart, count - 1, (width - x) * 0.5f);
}

void VocabularyWordCloud::CenterWords(const std::vector<Object*>& children, int startId, int endId,
                                      float centerAmount) {
    for (int i = startId; i <= endId; ++i) {
        Object& child = *children[size_t(i)];
        child.SetLocalPosition(child.LocalPosition() + engine::Vec3{centerAmount, 0, 0});
    }
}

}  // namespace game
