/*
 * Shows a long list through a few row objects, those in sight and a margin around them, with the
 * grid moved down to where they belong. Show sizes a sibling widget to the height of the full list
 * and starts at the top; from then on Fill compares the scroll offset with the rows present and
 * drops or adds at both ends. It relies on rows_[i] being the row of ids_[first_ + i].
 */
#include "game/menus/lexicon/long_list.h"

#include <algorithm>

#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"

namespace game {

using engine::Object;

namespace {
/// Rows beyond each edge of what is seen: the keyboard finds the next one.
constexpr size_t kMore = 6;
}  // namespace

void LongList::Show(const List<std::string>& ids, AddRow addRow) {
    for (const auto& row : std::exchange(rows_, {})) engine::Destroy(row.Get());
    ids_.assign(ids.begin(), ids.end());
    addRow_ = std::move(addRow);
    first_ = 0;
    const engine::Grid* grid = Get<engine::Grid>();
    if (!grid || !object().Parent()) return;
    if (!room_) {
        // Read once, before Fill first moves the list. The room is a sibling, so it stays put when
        // the list moves.
        top_ = object().LocalPosition().y;
        room_ = &Object::New("Room", object().Parent()).Add<engine::Widget>();
        room_->SetPivot(engine::Pivot::TopLeft);
        room_->object().SetLocalPosition(object().LocalPosition());
    }
    room_->SetSize(int(grid->cellWidth), int(grid->cellHeight * float(ids_.size())));
    room_->object().SetActive(!ids_.empty());
    if (auto* view = object().GetAbove<engine::ScrollView>()) view->ResetPosition();
    Fill();
}

void LongList::Reveal(const std::string& id) {
    const auto row = std::ranges::find(ids_, id);
    const engine::Grid* grid = Get<engine::Grid>();
    auto* view = object().GetAbove<engine::ScrollView>();
    const auto* panel = view ? view->Get<engine::Panel>() : nullptr;
    if (row == ids_.end() || !grid || !panel) return;
    const float top = grid->cellHeight * float(row - ids_.begin());
    const float seen = view->Offset().y, height = float(panel->Height());
    if (top >= seen && top + grid->cellHeight <= seen + height) return;
    view->MoveTo({0, top - height / 2}, 0);
    Fill();
}

void LongList::Fill() {
    engine::Grid* grid = Get<engine::Grid>();
    const auto* view = object().GetAbove<engine::ScrollView>();
    const auto* panel = view ? view->Get<engine::Panel>() : nullptr;
    if (!grid || !panel) return;
    // With cells of 40, an offset of 1000, a panel of 400 and enough ids, seen is 25, end 42 and
    // first 19. Near the top the inner min below keeps the unsigned subtraction from wrapping: a
    // seen of 3 gives 0.
    const size_t seen = size_t(std::max(view->Offset().y, 0.0f) / grid->cellHeight);
    const size_t end = std::min(seen + size_t(float(panel->Height()) / grid->cellHeight) + 1 + kMore, ids_.size());
    const size_t first = std::min(seen - std::min(seen, kMore), end);
    if (first == first_ && end == first_ + rows_.size()) return;

    while (!rows_.empty() && first_ < first) {
        engine::Destroy(rows_.front().Get());
        rows_.pop_front();
        ++first_;
    }
    while (!rows_.empty() && first_ + rows_.size() > end) {
        engine::Destroy(rows_.back().Get());
        rows_.pop_back();
    }
    // After a jump past the rows present, the loops above have emptied the deque, so counting
    // restarts at the new place.
    if (rows_.empty()) first_ = first;
    while (first_ > first) Add(ids_[--first_], true);
    while (first_ + rows_.size() < end) Add(ids_[first_ + rows_.size()], false);

    const engine::Vec3 place = object().LocalPosition();
    object().SetLocalPosition({place.x, top_ - grid->cellHeight * float(first_), place.z});
    grid->Reposition();
}

void LongList::Add(const std::string& id, bool atFront) {
    addRow_(id);
    Object* row = object().Children().back();
    if (atFront) row->SetSiblingIndex(0);
    atFront ? rows_.emplace_front(row) : rows_.emplace_back(row);
}

}  // namespace game
