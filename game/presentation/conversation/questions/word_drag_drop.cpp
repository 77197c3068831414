/*
 * Decides whether a drag moves the word or the list it lies in, and carries words between
 * containers by finger or by key. The first OnDrag after OnDragStart makes that choice. While a
 * word is on its way its DragScroll is off, and OnDropped turns it on again, so every way of
 * dropping has to end there.
 */
#include "game/presentation/conversation/questions/word_drag_drop.h"

#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/presentation/conversation/questions/word_areas.h"

namespace game {

// Null if the list moves up and down or has room for all its words; then each drag takes the word.
engine::ScrollView* WordDragDrop::LongList() const {
    const auto* drag = Get<engine::DragScroll>();
    engine::ScrollView* list = drag ? drag->View() : nullptr;
    return list && list->movement == engine::Scrolling::Horizontal && !list->Fits() ? list : nullptr;
}

void WordDragDrop::OnDrag(engine::Vec2 delta) {
    // Decided once for each drag: a first move of (12, 5) scrolls a long list, (5, 12) takes the
    // word.
    if (std::exchange(isBeginning_, false)) movesList_ = LongList() && std::abs(delta.x) > std::abs(delta.y);
    if (engine::ScrollView* list = movesList_ ? LongList() : nullptr) {
        const engine::Rect shown = list->Get<engine::Panel>()->LocalRect();
        const float finger = engine::TouchEvents::Instance().PointOn(list->object()).y;
        // Only the height counts, so the finger may pass the list's sides and still scroll it.
        if (finger > shown.y && finger < shown.Top()) return PassOn();
        // The list's drag is ended before the word's begins, so that the two don't run at once.
        list->OnDragEnd();
    }
    movesList_ = false;
    DragItem::OnDrag(delta);
}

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
    // Where it lay, the others may close up.
    if (const WordAreas* page = object().GetAbove<WordAreas>())
        for (UIWordCloud* words : page->object().GetAllBelow<UIWordCloud>()) words->RepositionSoon();
    if (!scroll_) return;
    scroll_->SetEnabled(true);
    const engine::ScrollView* list = scroll_->View();
    // In a list that scrolls vertically only a horizontal drag picks the word up, which leaves the
    // other direction to scrolling.
    if (SwapRestrictionsOnMove && list)
        restriction = list->movement == engine::Scrolling::Vertical ? Restriction::Horizontal : Restriction::Vertical;
}

void WordDragDrop::OnClick() { engine::TouchEvents::Instance().Select(nullptr); }

void WordDragDrop::OnKey(engine::Key key) {
    if (!engine::KeyFocus::IsPress(key)) return;
    engine::DropContainer* next = IsDragged() ? nullptr : NextContainer();
    if (!next) return;
    // The same steps as with a finger, except that the target is named and not found under a
    // pointer.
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
    // Wraps around: with three containers, the one at place 2 leads to (2 + 1) % 3 = 0.
    return containers[size_t(place + 1) % containers.size()];
}

}  // namespace game
