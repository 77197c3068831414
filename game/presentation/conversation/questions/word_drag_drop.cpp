#include "game/presentation/conversation/questions/word_drag_drop.h"

#include "game/presentation/conversation/questions/word_areas.h"

namespace game {

void WordDragDrop::StartDragging() {
    DragItem::StartDragging();
    scroll_ = Get<engine::DragScroll>();
    if (scroll_) scroll_->SetEnabled(false);
}

void WordDragDrop::OnDragEnd() {
    DragItem::OnDragEnd();
    OnDropped();
}

void WordDragDrop::OnDropped() {
    if (!scroll_) return;
    scroll_->SetEnabled(true);
    const engine::ScrollView* list = scroll_->View();
    if (SwapRestrictionsOnMove && list)
        restriction = list->movement == engine::Scrolling::Vertical ? Restriction::Horizontal : Restriction::Vertical;
}

void WordDragDrop::OnKey(engine::Key key) {
    if (key != engine::Key::Enter && key != engine::Key::Space) return;
    engine::DropContainer* next = IsDragged() ? nullptr : NextContainer();
    if (!next) return;
    StartDragging();
    Drop(&next->object());
    OnDropped();
}

engine::DropContainer* WordDragDrop::NextContainer() const {
    const engine::DropContainer* here = object().GetAbove<engine::DropContainer>();
    const WordAreas* page = object().GetAbove<WordAreas>();
    if (!here || !page) return nullptr;
    const auto containers = page->object().GetAllBelow<engine::DropContainer>();
    const auto place = std::ranges::find(containers, here) - containers.begin();
    return containers[size_t(place + 1) % containers.size()];
}

}  // namespace game
