#pragma once

#include <deque>

#include "engine/widgets/widget.h"
#include "game/core/store/collections.h"

namespace game {

/// Beside a grid of one column inside a scroll view: however long the list is, only the rows about those that are seen
/// are there. Room stands for the others.
class LongList : public engine::Component {
public:
    /// Adds the row of an id as the object's last child.
    using AddRow = engine::Callback<void(const std::string&)>;

    /// From the beginning, in the place of what was there.
    void Show(const List<std::string>& ids, AddRow addRow);
    void Clear() { Show({}, {}); }
    /// Moves the list if that row is out of sight.
    void Reveal(const std::string& id);

    static constexpr auto Fields() { return engine::ListFields(); }

protected:
    void LateFrame() override { Fill(); }

private:
    void Fill();
    void Add(const std::string& id, bool atFront);

    std::vector<std::string> ids_;
    AddRow addRow_;
    /// Those that are there, `first_` being the place of the first one in the list.
    std::deque<engine::Ref<engine::Object>> rows_;
    size_t first_ = 0;
    engine::Ref<engine::Widget> room_;
    /// Of the list's first row.
    float top_ = 0;
};

}  // namespace game
