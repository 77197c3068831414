#pragma once

#include "engine/core/callback.h"
#include "engine/widgets/touch/drag.h"

namespace engine {

enum class Sorting { None, Name, Custom };
constexpr auto EnumMembers(Sorting) {
    return std::array{EnumMember{"None", 0}, EnumMember{"Name", 1}, EnumMember{"Custom", 2}};
}

/// Gives the children of its object their places. It does so once by itself, when it starts, and from then on when it
/// is asked, or when an item is dragged away or dropped here, which its scroll view then brings in sight. Children that
/// are about to be destroyed take no part.
class Layout : public Component, public ItemHolder {
public:
    /// None is the order of the children, Name that of their names as readers expect it.
    Sorting sorting = Sorting::None;
    /// For `Custom`: does the first one come before the second?
    Callback<bool(const Object&, const Object&)> isBefore;
    /// Which point of the whole lies at the object's place.
    Pivot pivot = Pivot::TopLeft;
    /// Each line begins at its right end, as in right-to-left languages. The room taken stays the same.
    bool mirrored = false;
    /// Inactive children take no part.
    bool hideInactive = true;
    /// Moves the whole inside its panel after each layout.
    bool keepWithinPanel = false;
    /// Children glide to their places, but for the first time.
    bool smooth = false;

    /// After each layout, when the children have their places or are on their way.
    CallbackList<void()> onReposition;

    /// Now, whether it is on or not. Who derives may replace it whole, between `BeginLayout` and `EndLayout`.
    virtual void Reposition();
    /// At the next layout pass, before anything is drawn; those further down come first. While this component is off,
    /// the pass waits.
    void RepositionSoon();

    /// Are the children of a line read from the right?
    virtual bool IsReadFromRight() const { return mirrored; }
    /// The children that take part, sorted.
    std::vector<Object*> Sorted() const;

    void OnItemTaken(Object&) override { RepositionSoon(); }
    void OnItemPlaced(Object& item) override {
        placed_ = item;
        RepositionSoon();
    }

    static constexpr auto Fields() {
        return ListFields(Field("sorting", &Layout::sorting), Field("pivot", &Layout::pivot),
                          Field("mirrored", &Layout::mirrored), Field("hideInactive", &Layout::hideInactive),
                          Field("keepWithinPanel", &Layout::keepWithinPanel), Field("smooth", &Layout::smooth));
    }

protected:
    /// Places the children with `Put`.
    virtual void Arrange(const std::vector<Object*>& children) = 0;
    /// Keeps the child's depth in z.
    void Put(Object& child, Vec2 place);

    void BeginLayout();
    void EndLayout();

    void Start() override;
    void Frame() override;

private:
    friend class LayoutPass;

    struct Glide {
        Ref<Object> child;
        Vec2 place;
    };
    std::vector<Glide> glides_;
    /// Dropped here since the last layout.
    Ref<Object> placed_;
    bool pending_ = false;
    bool arranged_ = false;
    uint64_t arrangedIn_ = 0;
};

}  // namespace engine
