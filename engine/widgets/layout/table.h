#pragma once

#include "engine/widgets/layout/layout.h"

namespace engine {

/// The children in rows and columns as large as their widgets need. With the pivot at the top left, the whole hangs
/// from the object's place.
class Table : public Layout {
public:
    /// 0 puts all in one row.
    int columns = 0;
    /// Round each child, so twice between two.
    Vec2 padding;
    /// The children are as wide as the widget beside the table, within the padding: for one column.
    bool fillsWidth = false;
    /// Where a child that is smaller than its cell lies in it.
    Pivot cellPivot = Pivot::TopLeft;

    static constexpr auto Fields() {
        return CombinedFields(Layout::Fields(),
                              ListFields(Field("columns", &Table::columns), Field("padding", &Table::padding),
                                         Field("fillsWidth", &Table::fillsWidth),
                                         Field("cellPivot", &Table::cellPivot)));
    }

protected:
    void Arrange(const std::vector<Object*>& children) override;
};

}  // namespace engine
