/*
 * Gives layouts their turn in a frame and carries each one out. `RepositionSoon` puts a layout on
 * the list of the pass, which takes the deepest first and calls `Reposition`. That runs
 * `BeginLayout`, `Arrange` with the sorted children, and `EndLayout`, which keeps the whole in its
 * panel or tells the scroll view, then raises the notice. With `smooth` on, `Put` only notes the
 * places after the first layout, and `Frame` moves the children there bit by bit.
 */
#include "engine/widgets/layout/layout.h"

#include <queue>

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/panel.h"

namespace engine {

/// The layouts that wait for the pass before drawing.
class LayoutPass {
public:
    static LayoutPass& Instance() { return Single<LayoutPass>(); }
    void Begin() { FrameSteps::Add(FramePhase::Layout, Bind<&LayoutPass::Run>(this)); }
    void Add(Layout& layout) { waiting_.emplace_back(layout); }

private:
    /// A layout with how deep it lies. Of those at the same depth the first one asked for comes first.
    struct Turn {
        int depth;
        uint64_t order;
        Ref<Layout> layout;
        // The queue hands out its greatest element, so a deeper layout counts as greater and, at
        // equal depth, the one with the lower order.
        bool operator<(const Turn& o) const { return depth != o.depth ? depth < o.depth : order > o.order; }
    };

    void Run() {
        // The deepest one goes first, so that what lies above measures what is already in its place. A layout's notice
        // may ask for another one, such as the one above it. Each runs once a frame, so this ends.
        const uint64_t frame = Clock::Instance().FrameNumber();
        const auto isReady = [&](const Ref<Layout>& layout) {
            return layout && layout->IsOn() && layout->arrangedIn_ != frame;
        };
        std::priority_queue<Turn> turns;
        std::vector<Ref<Layout>> later;
        uint64_t order = 0;
        do {
            // Taken anew in each round, so a layout that a notice has just asked for still gets
            // its turn by depth among those left.
            for (const Ref<Layout>& layout : std::exchange(waiting_, {}))
                if (layout && layout->pending_) turns.push({DepthOf(layout->object()), order++, layout});
            if (turns.empty()) break;
            const Ref<Layout> layout = turns.top().layout;
            turns.pop();
            if (layout && layout->pending_ && isReady(layout)) {
                // Cleared before the call, so that a request made during the layout is queued
                // again. As the frame is noted too, that request ends up in `later` and runs in
                // the next frame.
                layout->pending_ = false;
                layout->arrangedIn_ = frame;
                Guarded("Reposition", [&] { layout->Reposition(); });
            } else if (layout && layout->pending_) {
                later.push_back(layout);
            }
            // One that was off may have been switched on by another's notice.
            if (turns.empty() && waiting_.empty() && std::ranges::any_of(later, isReady))
                waiting_ = std::exchange(later, {});
        } while (!turns.empty() || !waiting_.empty());
        // Those switched off or already arranged in this frame keep `pending_` and wait here for
        // the next pass.
        waiting_ = std::move(later);
    }

    static int DepthOf(const Object& object) {
        int depth = 0;
        for (const Object* above = object.Parent(); above; above = above->Parent()) ++depth;
        return depth;
    }

    std::vector<Ref<Layout>> waiting_;
};

void Layout::Start() { RepositionSoon(); }

void Layout::RepositionSoon() {
    // `pending_` keeps a layout from being listed twice, however often it is asked for before its
    // turn.
    if (!std::exchange(pending_, true)) LayoutPass::Instance().Add(*this);
}

void Layout::Reposition() {
    BeginLayout();
    Arrange(Sorted());
    EndLayout();
}

void Layout::BeginLayout() {
    pending_ = false;
    // Places noted by the layout before would otherwise go on pulling the children away from the
    // new ones.
    glides_.clear();
}

void Layout::EndLayout() {
    arranged_ = true;
    Panel* panel = object().GetAbove<Panel>();
    ScrollView* view = panel ? panel->Get<ScrollView>() : nullptr;
    // Taken out whichever branch follows, so a dropped item is brought in sight after one layout
    // at most.
    const Ref<Object> placed = std::exchange(placed_, nullptr);
    if (keepWithinPanel && panel) {
        panel->ConstrainInside(object());
        if (view) view->UpdateScrollBars();
    } else if (view && !smooth) {
        view->TakeLayout();
        if (placed && placed->Parent() == &object()) view->BringInSight(*placed);
    }
    onReposition();
}

std::vector<Object*> Layout::Sorted() const {
    std::vector<Object*> children;
    for (Object* child : object().Children())
        if (!child->IsDoomed() && (child->IsActiveSelf() || !hideInactive)) children.push_back(child);
    if (sorting == Sorting::Name)
        std::stable_sort(children.begin(), children.end(),
                         [](const Object* a, const Object* b) { return text::Compare(a->Name(), b->Name()) < 0; });
    if (sorting == Sorting::Custom && isBefore)
        std::stable_sort(children.begin(), children.end(),
                         [&](const Object* a, const Object* b) { return isBefore(*a, *b); });
    return children;
}

void Layout::Put(Object& child, Vec2 place) {
    if (smooth && arranged_ && IsOn())
        glides_.push_back({child, place});
    else
        child.SetLocalPosition({place, child.LocalPosition().z});
}

void Layout::Frame() {
    if (glides_.empty()) return;
    // The part of the way left that this frame covers, whatever the frame rate: about 0.22 at 60
    // frames a second.
    const float weight = 1 - std::exp(-15 * Clock::Instance().UnscaledFrame());
    std::erase_if(glides_, [&](const Glide& glide) {
        // A child that is gone or has moved to another parent is dropped from the list, or the
        // glide would drag it about in its new place.
        if (!glide.child || glide.child->Parent() != &object()) return true;
        const Vec3 from = glide.child->LocalPosition();
        const bool there = (glide.place - from.XY()).Length() < 0.1f;
        glide.child->SetLocalPosition({there ? glide.place : Lerp(from.XY(), glide.place, weight), from.z});
        return there;
    });
}

}  // namespace engine
