/*
 * Puts children into equal cells, line by line from the pivot's corner. With `fitsPanel`,
 * `Arrange` first lets `FitPanel` derive the cells per line and the object's x from the panel
 * above, and `Frame` asks for a new layout once that panel's width differs from the one last
 * fitted.
 */
#include "engine/widgets/layout/grid.h"

#include "engine/widgets/panel.h"

namespace engine {

void Grid::Frame() {
    Layout::Frame();
    const Panel* panel = fitsPanel ? object().GetAbove<Panel>() : nullptr;
    if (panel && panel->Width() != panelWidth_) RepositionSoon();
}

void Grid::FitPanel() {
    const Panel* panel = object().GetAbove<Panel>();
    if (!panel) return;
    const Rect room = panel->LocalRect();
    panelWidth_ = panel->Width();
    // At least one, so a panel narrower than a cell still gets a line. Width 500 with cells of 200
    // gives 2, and a margin of 50 on either side.
    maxPerLine = std::max(1, int(float(panelWidth_) / cellWidth));
    const float margin = std::max(0.0f, room.width - cellWidth * float(maxPerLine)) / 2;
    const Vec3 place = object().LocalPosition();
    object().SetLocalPosition({mirrored ? room.Right() - margin : room.x + margin, place.y, place.z});
}

void Grid::Arrange(const std::vector<Object*>& children) {
    if (fitsPanel) FitPanel();
    const int count = int(children.size());
    const int line = maxPerLine > 0 ? std::min(maxPerLine, count) : count;
    if (line == 0) return;
    // Rounded up: 7 children, 3 to a line, take (7 + 2) / 3 = 3 lines.
    const int lines = (count + line - 1) / line;
    const bool inRows = arrangement == Arrangement::Rows;
    // From the first cell's middle to the last one's.
    const Vec2 size{float((inRows ? line : lines) - 1) * cellWidth, float((inRows ? lines : line) - 1) * cellHeight};
    const Vec2 corner{-PivotOffset(pivot).x * size.x, (1 - PivotOffset(pivot).y) * size.y};
    for (int i = 0; i < count; ++i) {
        const float x = float(inRows ? i % line : i / line) * cellWidth;
        const float y = float(inRows ? i / line : i % line) * cellHeight;
        Put(*children[size_t(i)], corner + Vec2{mirrored ? size.x - x : x, -y});
    }
}

}  // namespace engine
