/*
 * Keeps the panels and widgets in drawing order, numbers the panels' batches for the render queue
 * and hands them to the renderer. `Arrange` runs in the layout phase. `Update` runs in the draw
 * phase or at the frame's first `Collect` or `CollectCovers`, whichever comes first, and leaves
 * finished batches behind. A full `Sort` happens when `changed_` is set or the tree's version has
 * moved on; otherwise the panels alone are put in order again. In a sort, the panels' order must
 * come first, because the widgets are numbered by walking the tree from the sorted panels.
 */
#include "engine/widgets/panel_list.h"

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/lists.h"
#include "engine/render/camera.h"
#include "engine/widgets/ui_root.h"

namespace engine {

PanelList& PanelList::Instance() { return Single<PanelList>(); }

void PanelList::Begin() {
    FrameSteps::Add(FramePhase::Layout, Bind<&PanelList::Arrange>(this));
    FrameSteps::Add(FramePhase::Draw, Bind<&PanelList::Update>(this));
    FlatSource::Add(*this);
}
PanelList::~PanelList() { FlatSource::Remove(*this); }

void PanelList::Add(Panel& panel) {
    panels_.push_back(&panel);
    changed_ = true;
}
void PanelList::Remove(Panel& panel) {
    TakeOut(panels_, &panel);
    changed_ = true;
}
void PanelList::Add(Widget& widget) {
    widgets_.push_back(&widget);
    changed_ = true;
}
void PanelList::Remove(Widget& widget) {
    // Where it was sorted to; elsewhere only if something has changed since.
    const auto place = std::ranges::lower_bound(widgets_, PlaceOf(&widget), {}, &PanelList::PlaceOf);
    // The search trusts the order of the last sort, so the widget found must be this very one
    // before it is erased.
    if (place != widgets_.end() && *place == &widget)
        widgets_.erase(place);
    else
        TakeOut(widgets_, &widget);
    changed_ = true;
}

const std::vector<Panel*>& PanelList::Panels() {
    if (changed_ || sortedFor_ != TreeVersion()) Sort();
    return panels_;
}

void PanelList::GivePanels() {
    // Counting by index holds even if making a panel lets the list grow.
    for (size_t i = 0; i < widgets_.size(); ++i) {
        const Widget& widget = *widgets_[i];
        if (widget.GetPanel()) continue;
        UiRoot* root = widget.Root();
        (root ? root->object() : widget.object().Root()).Add<Panel>();
    }
}

void PanelList::Order() {
    // Those that stand in the 3D scene hide each other as the player sees them.
    const Camera* camera = Camera::Main();
    for (Panel* panel : panels_) {
        // Kept in the panel so that the sort compares fixed values. This is done anew in each
        // update, since a camera that moves sets no mark here.
        panel->level_ = panel->GetLevel();
        // The farther panel gets the smaller number and is drawn first: depths of 10 and 4 become
        // -10 and -4. Below a `UiRoot`, or without a camera, it is 0 and `order_` decides between
        // equal levels.
        panel->nearness_ =
            camera && !panel->object().GetAbove<UiRoot>() ? -camera->WorldToScreen(panel->object().Position()).z : 0;
    }
    std::ranges::sort(panels_, {},
                      [](const Panel* panel) { return std::tuple(panel->level_, panel->nearness_, panel->order_); });
}

void PanelList::FollowTree() {
    // A panel above that is off doesn't count, so the walk may begin at a panel further down.
    const auto isOutermost = [](const Panel& panel) {
        for (const Panel* above = panel.Above(); above; above = above->Above())
            if (above->IsOn()) return false;
        return true;
    };
    uint64_t place = 0;
    std::vector<const Object*> rest;
    for (const Panel* panel : panels_) {
        // Inner panels are reached from the outermost one. Starting at them too would number their
        // widgets twice.
        if (!isOutermost(*panel)) continue;
        rest.push_back(&panel->object());
        while (!rest.empty()) {
            const Object& object = *rest.back();
            rest.pop_back();
            // A parent gets its number before its children, and widgets on one object follow the
            // order of its components.
            for (Component* component : object.Components())
                if (Widget* widget = dynamic_cast<Widget*>(component)) widget->order_ = ++place;
            // Pushed from last to first, so that the first child is popped first and its whole
            // branch is numbered before the next child's. An inactive child is left out with
            // everything below it.
            for (size_t i = object.ChildCount(); i-- > 0;)
                if (object.Children()[i]->IsActiveSelf()) rest.push_back(object.Children()[i]);
        }
    }
}

void PanelList::Sort() {
    // Cleared before the work, so a mark set while sorting leads to another sort.
    changed_ = false;
    sortedFor_ = TreeVersion();
    Order();
    FollowTree();
    std::ranges::sort(widgets_, {}, &PanelList::PlaceOf);
    // The lists are filled from the sorted `widgets_`, so each panel's own list is in order
    // without another sort. A widget whose panel is off goes into none.
    for (Panel* panel : panels_) {
        panel->widgets_.clear();
        panel->stale_ = true;
    }
    for (Widget* widget : widgets_)
        if (Panel* panel = widget->GetPanel(); panel && panel->IsOn()) panel->widgets_.push_back(widget);
}

void PanelList::Arrange() {
    GivePanels();
    // So that plain objects below anchored widgets are at their places too.
    for (size_t i = 0; i < widgets_.size(); ++i) widgets_[i]->Settle();
}

void PanelList::Update() {
    // Whoever draws may come before this part's own turn.
    if (std::exchange(updatedIn_, Clock::Instance().FrameNumber()) == Clock::Instance().FrameNumber()) return;
    Arrange();
    if (changed_ || sortedFor_ != TreeVersion())
        Sort();
    else
        Order();
    // Batches take numbers two apart across the panels: with two batches in the first panel they
    // get +2 and +4, and the next panel begins at +6.
    int queue = Material::kTransparent;
    for (Panel* panel : panels_) {
        if (!panel->Refresh()) panel->Compose();
        int next = panel->firstQueue ? panel->firstQueue : queue;
        for (FlatBatch& batch : panel->batches_) {
            // Written in each update, even if the batches are reused, so they follow a panel that
            // has moved.
            batch.place = panel->object().World();
            batch.layer = panel->object().Layer();
            batch.clip = panel->clip_;
            // Every other place stays free for what is drawn between them.
            batch.queue = next += 2;
        }
        // A panel with a `firstQueue` counts from there and leaves the running number to the
        // others.
        if (!panel->firstQueue) queue = next;
        for (Widget* widget : panel->widgets_) {
            // A widget spread over several batches takes the number of its last part's. The index
            // points into `batches_`, so this must come after `Refresh` or `Compose`.
            const auto& parts = widget->drawn_.parts;
            if (!parts.empty()) widget->drawn_.queue = panel->batches_[parts.back().batch].queue;
        }
    }
}

bool IsBefore(const Object& a, const Object& b) {
    // A parent comes before what is below it, and an object isn't before itself.
    if (&a == &b || a.IsBelow(b)) return false;
    if (b.IsBelow(a)) return true;
    // Where their ways up meet.
    for (const Object* left = &a; left; left = left->Parent())
        for (const Object* right = &b; right; right = right->Parent())
            if (left->Parent() == right->Parent()) return left->SiblingIndex() < right->SiblingIndex();
    return false;
}

void PanelList::Collect(const Camera& camera, std::vector<const FlatBatch*>& out) {
    Update();
    for (const Panel* panel : panels_) {
        if (!camera.Sees(panel->object().Layer())) continue;
        // These point into the panels' own vectors and hold until those change.
        for (const FlatBatch& batch : panel->batches_) out.push_back(&batch);
    }
}

void PanelList::CollectCovers(const Camera& camera, std::vector<FlatCover>& out) {
    Update();
    for (const Panel* panel : panels_) {
        if (!camera.Sees(panel->object().Layer())) continue;
        if (const std::optional<FlatCover> cover = panel->FindCover()) out.push_back(*cover);
    }
}

}  // namespace engine
