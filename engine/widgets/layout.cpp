/*
 * Arranges the children of an object, either at once through `Reposition` or in a pass before
 * drawing that `RepositionSoon` signs up for. The pass takes the deepest waiting layout first and
 * looks again after each one, since arranging may add more. Children are put in place directly or,
 * with `smooth`, glide there over the following frames in `Frame`.
 */
#include "engine/widgets/layout.h"

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll_view.h"

namespace engine {

/// The layouts that wait for the pass before drawing.
class LayoutPass {
public:
    static LayoutPass& Instance() { return Single<LayoutPass>(); }
    void Begin() { FrameSteps::Add(FramePhase::Layout, Bind<&LayoutPass::Run>(this)); }
    void Add(Layout& layout) { waiting_.emplace_back(layout); }

private:
    void Run() {
        // A layout's notice may ask for another one, such as the one above it. Each runs once a frame, so this ends.
        const uint64_t frame = Clock::Instance().FrameNumber();
        while (Layout* layout = TakeNext(frame)) {
            layout->pending_ = false;
            // Set before the call, so a layout that asks for itself again while it is being
            // arranged stays in the list until the next frame.
            layout->arrangedIn_ = frame;
            Guarded("Reposition", [&] { layout->Reposition(); });
        }
    }

    /// The deepest one, so that what lies above measures what is already in its place.
    Layout* TakeNext(uint64_t frame) {
        // Drops layouts that are gone and those that a direct `Reposition` has served in the
        // meantime.
        std::erase_if(waiting_, [](const Ref<Layout>& layout) { return !layout || !layout->pending_; });
        size_t next = waiting_.size();
        int deepest = -1;
        for (size_t i = 0; i < waiting_.size(); ++i) {
            const Layout& layout = *waiting_[i];
            // One that is off keeps its place in the list and gets its turn once it is on.
            if (!layout.IsOn() || layout.arrangedIn_ == frame) continue;
            int depth = 0;
            for (const Object* above = layout.object().Parent(); above; above = above->Parent()) ++depth;
            // At equal depth the one that was added first wins.
            if (depth <= deepest) continue;
            deepest = depth;
            next = i;
        }
        if (next == waiting_.size()) return nullptr;
        Layout* layout = waiting_[next].Get();
        waiting_.erase(waiting_.begin() + ptrdiff_t(next));
        return layout;
    }

    std::vector<Ref<Layout>> waiting_;
};

void Layout::Start() { RepositionSoon(); }

void Layout::RepositionSoon() {
    if (!std::exchange(pending_, true)) LayoutPass::Instance().Add(*this);
}

void Layout::Reposition() {
    BeginLayout();
    Arrange(Sorted());
    EndLayout();
}

// Old glides are dropped because `Put` sets new goals, starting from wherever the children are
// now.
void Layout::BeginLayout() {
    pending_ = false;
    glides_.clear();
}

void Layout::EndLayout() {
    // Set only after `Arrange`, so the first arrangement puts children in place at once and later
    // ones may glide.
    arranged_ = true;
    Panel* panel = object().GetAbove<Panel>();
    if (keepWithinPanel && panel) {
        panel->ConstrainInside(object());
        if (ScrollView* view = panel->Get<ScrollView>()) view->UpdateScrollBars();
    }
    onReposition();
}

std::vector<Object*> Layout::Sorted() const {
    std::vector<Object*> children;
    for (Object* child : object().Children())
        if (!child->IsDoomed() && (child->IsActiveSelf() || !hideInactive)) children.push_back(child);
    // Both sorts are stable: children that compare equal keep their order under the parent.
    // `Custom` without a comparison leaves that order as it is.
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
    // The exponential makes the speed independent of the frame rate. A frame of 1/60 s covers
    // about 22% of the way left, and two of half that length cover the same.
    const float weight = 1 - std::exp(-15 * Clock::Instance().UnscaledFrame());
    std::erase_if(glides_, [&](const Glide& glide) {
        // A place counts in this object's space, so it means nothing for a child that has moved to
        // another parent.
        if (!glide.child || glide.child->Parent() != &object()) return true;
        const Vec3 from = glide.child->LocalPosition();
        // The steps shrink with the distance, so the last 0.1 is jumped to let the glide end.
        const bool there = (glide.place - from.XY()).Length() < 0.1f;
        glide.child->SetLocalPosition({there ? glide.place : Lerp(from.XY(), glide.place, weight), from.z});
        return there;
    });
}

}  // namespace engine
