#pragma once

#include "engine/widgets/layout/layout.h"

namespace engine {

/// Filled row after row, or column after column.
enum class Arrangement { Rows, Columns };
constexpr auto EnumMembers(Arrangement) { return std::array{EnumMember{"Rows", 0}, EnumMember{"Columns", 1}}; }

/// The children in cells of one size. With the pivot at the top left, the first child stands at the object's place.
class Grid : public Layout {
public:
    Arrangement arrangement = Arrangement::Rows;
    float cellWidth = 200;
    float cellHeight = 200;
    /// So many in a row or column, then the next begins; 0 puts all in one.
    int maxPerLine = 0;
    /// As many in a row as its panel has room for, in the panel's middle. The object's place is the first cell's left
    /// end.
    bool fitsPanel = false;

    static constexpr auto Fields() {
        return CombinedFields(
            Layout::Fields(),
            ListFields(Field("arrangement", &Grid::arrangement), Field("cellWidth", &Grid::cellWidth),
                       Field("cellHeight", &Grid::cellHeight), Field("maxPerLine", &Grid::maxPerLine),
                       Field("fitsPanel", &Grid::fitsPanel)));
    }

protected:
    void Arrange(const std::vector<Object*>& children) override;
    void Frame() override;

private:
    void FitPanel();

    int panelWidth_ = 0;
};

}  // namespace engine
