/*
 * Measures the children, then places them: the first pass finds the widest child of each column
 * and the tallest of each row, the second walks the cells from the top down and hands each child
 * its place through Put. A child's index gives its cell, i % across for the column and i / across
 * for the row.
 */
#include "engine/widgets/layout/table.h"

#include <numeric>

#include "engine/widgets/panel.h"

namespace engine {

void Table::Arrange(const std::vector<Object*>& children) {
    if (children.empty()) return;
    for (Object* child : children) {
        Widget* row = fillsWidth ? child->Get<Widget>() : nullptr;
        if (!row) continue;
        // Set before the measuring below, which reads the widgets' rectangles and has to find the
        // new width.
        row->leftAnchor = {&object(), 0, padding.x};
        row->rightAnchor = {&object(), 1, -padding.x};
    }
    const size_t across = columns > 0 ? std::min(size_t(columns), children.size()) : children.size();
    // The rows are rounded up: 7 children in 3 columns give (7 + 2) / 3 = 3.
    std::vector<float> widths(across), heights((children.size() + across - 1) / across);
    std::vector<Rect> bounds;
    bounds.reserve(children.size());
    for (size_t i = 0; i < children.size(); ++i) {
        // About the child's own place, as large as it looks from here.
        const Rect own = WidgetBounds(*children[i], *children[i]).value_or(Rect{});
        const Vec3 scale = children[i]->LocalScale();
        bounds.push_back({own.x * scale.x, own.y * scale.y, own.width * scale.x, own.height * scale.y});
        float& width = widths[i % across];
        float& height = heights[i / across];
        width = std::max(width, bounds.back().width + 2 * padding.x);
        height = std::max(height, bounds.back().height + 2 * padding.y);
    }
    const Vec2 size{std::accumulate(widths.begin(), widths.end(), 0.0f),
                    std::accumulate(heights.begin(), heights.end(), 0.0f)};
    const Vec2 corner{-PivotOffset(pivot).x * size.x, (1 - PivotOffset(pivot).y) * size.y};

    Vec2 within = PivotOffset(cellPivot);
    if (mirrored) within.x = 1 - within.x;
    Vec2 cell;
    for (size_t i = 0; i < children.size(); ++i) {
        const float width = widths[i % across], height = heights[i / across];
        const Rect& own = bounds[i];
        const Vec2 free{width - 2 * padding.x - own.width, height - 2 * padding.y - own.height};
        // cell.y counts downwards, hence the minus. Mirrored, the columns run from the right: in a
        // table 100 wide, a first cell of 30 begins at 70.
        const Vec2 lowerLeft{(mirrored ? size.x - cell.x - width : cell.x) + padding.x + within.x * free.x,
                             -cell.y - height + padding.y + within.y * free.y};
        // The origin of a child needn't be its lower left corner, so the distance between them is
        // taken off.
        Put(*children[i], corner + lowerLeft - Vec2{own.x, own.y});
        cell.x += width;
        if ((i + 1) % across == 0) cell = {0, cell.y + height};
    }
}

}  // namespace engine
