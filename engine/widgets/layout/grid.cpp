#include "engine/widgets/layout/grid.h"

namespace engine {

void Grid::Arrange(const std::vector<Object*>& children) {
    const int count = int(children.size());
    const int line = maxPerLine > 0 ? std::min(maxPerLine, count) : count;
    if (line == 0) return;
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
