#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/widget.h"

namespace engine {

/// Told when a dragged item leaves it or comes to it: what lays its children out does so afresh. It stands on the
/// object that the items are children of.
class ItemHolder {
public:
    virtual ~ItemHolder() = default;
    virtual void OnItemTaken(Object& item) = 0;
    virtual void OnItemPlaced(Object& item) = 0;
};

/// Takes the items that are dropped on its object or on anything below it.
class DropContainer : public Component {
public:
    /// What the items become children of; the object itself when none is set.
    Ref<Object> holder;
    Object& Holder() const { return holder ? *holder : object(); }
    static constexpr auto Fields() { return ListFields(Field("holder", &DropContainer::holder)); }
};

/// Lets its object be dragged with a finger and dropped into a `DropContainer`; dropped anywhere else it goes back.
class DragItem : public Component, public TouchTarget {
public:
    /// How a drag must begin to pick the item up. Any other is passed on, to the list that it lies in.
    enum class Restriction { None, Horizontal, Vertical, PressAndHold };
    friend constexpr auto EnumMembers(Restriction) {
        return std::array{EnumMember{"None", 0}, EnumMember{"Horizontal", 1}, EnumMember{"Vertical", 2},
                          EnumMember{"PressAndHold", 3}};
    }
    Restriction restriction = Restriction::None;
    /// The item stays, and a copy is dragged. A copy that is dropped outside of a container is destroyed.
    bool cloneOnDrag = false;
    /// Seconds for `PressAndHold`.
    float holdSeconds = 0.5f;

    bool IsDragged() const { return dragged_; }

    /// The item has been picked up: it leaves its parent and floats above everything on its screen.
    virtual void StartDragging();
    /// It has been let go over an object, or over none.
    virtual void Drop(Object* surface);

    void OnPress(bool pressed) override;
    void OnDrag(Vec2 delta) override;
    void OnDragEnd() override;
    KeyUse UseOfKeys() const override { return KeyUse::Own; }

    static constexpr auto Fields() {
        return ListFields(Field("restriction", &DragItem::restriction), Field("cloneOnDrag", &DragItem::cloneOnDrag),
                          Field("holdSeconds", &DragItem::holdSeconds));
    }

protected:
    void Frame() override;

private:
    bool MayStart(Vec2 delta) const;

    bool dragged_ = false;
    bool isCopy_ = false;
    double pressedAt_ = -1;
    Ref<Object> from_;
    int index_ = 0;
    Vec3 home_;
    /// From the finger to the object, in the world.
    Vec3 grip_;
    Ref<Object> float_;
};

}  // namespace engine
