#include "game/presentation/conversation/questions/word_drag_drop.h"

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
    if (!here) return nullptr;
    for (const engine::Object* page = here->object().Parent(); page; page = page->Parent()) {
        const auto containers = page->GetAllBelow<engine::DropContainer>();
        if (containers.size() < 2) continue;
        const auto place = std::ranges::find(containers, here) - containers.begin();
        return containers[size_t(place + 1) % containers.size()];
    }
    return nullptr;
}

}  // namespace game
