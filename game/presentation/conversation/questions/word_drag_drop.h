#pragma once

#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/drag.h"

namespace game {

/// A word that is dragged from list to list. The list it lies in stands still meanwhile. Where that goes on to the side, a
/// drag that way moves the list until the finger leaves it.
class WordDragDrop : public engine::DragItem {
public:
    /// After a drop, only a drag across the way in which the new list scrolls picks it up.
    bool SwapRestrictionsOnMove = true;

    void OnDragStart() override { isBeginning_ = true; }
    void OnDrag(engine::Vec2 delta) override;
    void StartDragging() override;
    void OnDragEnd() override;
    /// A tap only translates it: the keys don't go to it.
    void OnClick() override;
    /// Enter or the space bar takes it to the next container of its question, and from the last one back to the first.
    void OnKey(engine::Key key) override;

    static constexpr auto Fields() {
        return CombinedFields(DragItem::Fields(), ListFields(engine::Field("SwapRestrictionsOnMove",
                                                                           &WordDragDrop::SwapRestrictionsOnMove)));
    }

private:
    void OnDropped();
    engine::DropContainer* NextContainer() const;

    /// The list that it lies in, if that goes on to the side.
    engine::ScrollView* LongList() const;

    engine::Ref<engine::DragScroll> scroll_;
    bool isBeginning_ = false, movesList_ = false;
};

}  // namespace game
