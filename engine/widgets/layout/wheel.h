#pragma once

#include "engine/widgets/layout/scroll_view.h"

namespace engine {

/// A scroll view that always comes to rest with one of its items in the middle: a picker, as for hours and minutes.
class Wheel : public ScrollView {
public:
    /// Its active children are the items; none takes the first object below the wheel.
    Ref<Object> items;

    /// The chosen item, or the one that passes the middle while it is turned; none when there are no items.
    Object* Centered() const;
    /// Chooses an item at once and turns to it.
    void CenterOn(Object& item);

    /// After another item has come to be the centred one.
    CallbackList<void()> onCentered;

    static constexpr auto Fields() {
        return CombinedFields(ScrollView::Fields(), ListFields(Field("items", &Wheel::items)));
    }

    void OnScroll(float steps) override;

protected:
    void Start() override;
    void Frame() override;
    Rect Content() const override;
    std::optional<Vec2> RestingPlace(Vec2 slide) override;

private:
    std::vector<Object*> Items() const;
    Vec2 MiddleOf(const Object& item) const;
    /// Seen from the view's middle, that far along.
    Object* Nearest(Vec2 way = {}) const;
    void Choose(Object* item);
    Vec2 OffsetOf(const Object& item) const;

    Ref<Object> chosen_;
};

/// The place round a wheel: drags on it turn the wheel, and so do the keys up and down while it is in focus.
class WheelGround : public DragScroll {
public:
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override { return KeyUse::Own; }
};

}  // namespace engine
