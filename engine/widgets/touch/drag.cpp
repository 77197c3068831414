/*
 * Moves an item with the finger from its parent to a drop container, or back. A press notes the
 * time and the grip; then either OnDrag or, for press and hold, Frame calls StartDragging. That
 * remembers the old place and hangs the item on a floating panel, and Drop uses what was
 * remembered and removes the panel. With cloneOnDrag the original never counts as dragged: a copy
 * goes through the same steps.
 */
#include "engine/widgets/touch/drag.h"

#include "engine/core/clock.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"

namespace engine {

namespace {

/// Above whatever else a screen shows.
constexpr int kFloatDepth = 1'000'000;

void Tell(Object* holder, void (ItemHolder::*what)(Object&), Object& item) {
    if (ItemHolder* told = holder ? holder->Get<ItemHolder>() : nullptr) (told->*what)(item);
}

/// Where a thing at this place stands among children that read like a text.
int ReadingPlace(const Object& parent, const Object& item, Vec3 place) {
    // The index follows the last child that is read before the point. With y going up, a child
    // whose lower edge is above the point is in an earlier row; in the same row the middles
    // decide. Between middles at 50 and 150, a point at 100 gives index 1.
    const Vec2 point = parent.ToLocal(place).XY();
    int index = 0;
    for (const Object* child : parent.Children()) {
        const std::optional<Rect> rect = child == &item ? std::nullopt : WidgetBounds(*child, parent);
        if (!rect) continue;
        const bool isRowAbove = rect->y > point.y, isRowBelow = rect->Top() < point.y;
        if (isRowAbove || (!isRowBelow && rect->Center().x < point.x)) index = child->SiblingIndex() + 1;
    }
    return index;
}

}  // namespace

void DragItem::OnPress(bool pressed) {
    if (pressed) {
        pressedAt_ = Clock::Instance().SinceStart();
        // Keeps the item from jumping to the finger: gripped at 90 while it stands at 100, it is
        // at 210 when the finger is at 200.
        grip_ = object().Position() - object().ToWorld(TouchEvents::Instance().PointOn(object()));
    } else {
        pressedAt_ = -1;
    }
}

void DragItem::Frame() {
    if (restriction != Restriction::PressAndHold || pressedAt_ < 0 || dragged_) return;
    if (Clock::Instance().SinceStart() - pressedAt_ < double(holdSeconds)) return;
    // Below zero means that no hold is being waited for, so one press starts one drag at most.
    pressedAt_ = -1;
    TouchEvents::Instance().HandDragTo(object());
    StartDragging();
}

bool DragItem::MayStart(Vec2 delta) const {
    switch (restriction) {
        case Restriction::None: return true;
        // An exact diagonal such as {5, 5} starts neither of the two.
        case Restriction::Horizontal: return std::abs(delta.x) > std::abs(delta.y);
        case Restriction::Vertical: return std::abs(delta.y) > std::abs(delta.x);
        case Restriction::PressAndHold: return false;
    }
    return false;
}

void DragItem::OnDrag(Vec2 delta) {
    if (!dragged_) {
        // A finger that moves before the time is up gives up the hold.
        pressedAt_ = -1;
        if (!MayStart(delta)) return PassOn();
        StartDragging();
    }
    // Still false when a copy has taken over the drag.
    if (dragged_) object().SetPosition(object().ToWorld(TouchEvents::Instance().PointOn(object())) + grip_);
}

void DragItem::StartDragging() {
    Object& item = object();
    if (cloneOnDrag) {
        Object& copy = Instantiate(item, item.Parent());
        DragItem* dragged = copy.Get<DragItem>();
        // Without this the copy would clone itself in turn, without end.
        dragged->cloneOnDrag = false;
        dragged->isCopy_ = true;
        dragged->grip_ = grip_;
        TouchEvents::Instance().HandDragTo(copy);
        dragged->StartDragging();
        return;
    }
    dragged_ = true;
    // Must be read before the item changes its parent, for Drop to put it back.
    from_ = item.Parent();
    index_ = item.SiblingIndex();
    home_ = item.LocalPosition();
    const UiRoot* root = item.GetAbove<UiRoot>();
    Object& above = root ? root->object() : item.Root();
    // An item at the very top has nothing to float under, so it is dragged where it is.
    if (&above == &item) return;
    Object& floating = Object::New("Dragged", &above);
    floating.SetLayer(item.Layer());
    Panel& panel = floating.Add<Panel>();
    panel.SetDepth(kFloatDepth);
    // Asked before the move, after which the floating panel would be the nearest one.
    if (const Panel* from = item.GetAbove<Panel>()) panel.SetBand(from->GetBand());
    float_ = floating;
    item.SetParent(&floating, true);
    if (!isCopy_) Tell(from_.Get(), &ItemHolder::OnItemTaken, item);
}

void DragItem::OnDragEnd() {
    if (dragged_) Drop(TouchEvents::Instance().LastHit().object.Get());
}

void DragItem::Drop(Object* surface) {
    Object& item = object();
    dragged_ = false;
    const Ref<Object> floating = std::exchange(float_, nullptr);
    DropContainer* container = surface && !item.IsDoomed() ? surface->GetAbove<DropContainer>() : nullptr;
    if (container) {
        Object& holder = container->Holder();
        // Reckoned while the item still floats where it was let go.
        const int index = ReadingPlace(holder, item, item.Position());
        item.SetParent(&holder, true);
        item.SetSiblingIndex(index);
        Tell(&holder, &ItemHolder::OnItemPlaced, item);
    } else if (Object* from = from_.Get(); from && !isCopy_) {
        item.SetParent(from);
        item.SetSiblingIndex(index_);
        item.SetLocalPosition(home_);
        Tell(from, &ItemHolder::OnItemPlaced, item);
    } else if (floating) {
        // A copy has no place to return to, nor has an item whose parent is gone.
        Destroy(&item);
    }
    // Once placed, a copy is an ordinary item, which goes back when a later drop misses.
    isCopy_ = false;
    Destroy(floating.Get());
}

}  // namespace engine
