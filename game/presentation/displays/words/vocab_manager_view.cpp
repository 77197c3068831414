/*
 * Makes a label for each thing that the model has switched on, and keeps it for the next time when
 * it goes off. Events of the model and the language lead to SetLabels, which switches labels and
 * sets their texts. LateFrame then decides which are wanted, fades them, sorts them by distance
 * and moves them apart, in that order. `labels_` and `sortedLabels_` share the same parts, so
 * whatever enters or leaves one must do so in the other.
 */
#include "game/presentation/displays/words/vocab_manager_view.h"

#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/presentation/cameras/clear_view.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/words/touch_tag_view.h"
#include "game/presentation/displays/words/vocab_label_model.h"
#include "game/ui/data/reference_holders.h"

namespace game {

using engine::Bind;
using engine::Object;
using engine::Ref;
using engine::Widget;

namespace {

/// Seconds in which a label comes and goes.
constexpr float kFade = 0.16f;
/// A thing nearer to the camera is passed by its picture, and its label would stand on whatever is behind it.
constexpr float kNearest = 2;
// Units between labels, and how far one goes out of the way.
constexpr float kGap = 6;
constexpr float kHighest = 260;
/// So much of a label lies beyond its string at least.
constexpr float kString = 16;
// Of people, in metres.
constexpr engine::Vec3 kHead{0, 1.6f, 0};
constexpr float kHalfHead = 0.17f;

/// Empty while no words are looked for.
std::string TappedWord() {
    Globals& globals = Globals::Instance();
    return globals.Get<bool>("runtime.touchtag.enabled") ? globals.Get<std::string>("runtime.touchtag.id") : "";
}

/// The tapped word's label over the place of the tap says the same already, unless the others are translated.
bool IsSaidByTap(const Object& shown) {
    const auto* label = shown.GetBelow<engine::Label>(true);
    return std::ranges::any_of(engine::World::Instance().FindAll<TouchTagView>(), [&](const TouchTagView* tag) {
        const engine::Label* said = tag->Seen() ? tag->Seen()->object().GetBelow<engine::Label>(true) : nullptr;
        return said && label && said->Text() == label->Text();
    });
}

}  // namespace

void VocabManagerView::Start() {
    const auto* holder = Get<UILabelPrefabContainer>();
    // Without a template nothing stops here, but TurnLabelOn then makes no labels.
    template_ = holder ? holder->LabelPrefab : nullptr;
    if (!template_) engine::Log::Error("{} has no template for labels", Name());
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(VocabLabelModelEvent::SELECTION_CHANGED, Bind<&VocabManagerView::SetLabels>(this));
    events.AddListener(LanguageEvent::APPLIED, Bind<&VocabManagerView::SetLabels>(this));
    // Whichever comes: the first one only comes when somebody cuts the loading short.
    events.AddListener(AdvEvent::MODEL_READY, Bind<&VocabManagerView::OnReady>(this));
    events.AddListener(AdvEvent::MODEL_LOAD_COMPLETE, Bind<&VocabManagerView::OnReady>(this));
}

void VocabManagerView::OnReady() { maxDistance = AdvModel::Instance().configValues.vocab_label_max_distance; }

// Labels that are on already go through TurnLabelOn as well, as their text may have changed with
// the language.
void VocabManagerView::SetLabels() {
    const auto active = VocabLabelModel::Instance().ActiveLabels();
    for (const Parts& parts : labels_)
        if (!active.Has(parts->target) && parts->labelObj) parts->labelObj->SetActive(false);
    for (const Ref<Object>& target : active)
        if (target) TurnLabelOn(*target);
}

// Null when the thing has never had a label, or has lost it.
VocabManagerView::Parts VocabManagerView::Find(const Object& target) const {
    const auto found = std::ranges::find_if(labels_, [&](const Parts& parts) { return parts->target == &target; });
    return found == labels_.end() ? nullptr : *found;
}

void VocabManagerView::TurnLabelOn(Object& target) {
    if (const Parts parts = Find(target)) {
        if (parts->labelObj) parts->labelObj->SetActive(true);
        return SetText(*parts);
    }
    if (!template_) return;
    Object& label = engine::widgets::AddChild(object(), *template_);
    const auto parts = std::make_shared<LabelParts>();
    // A thing without this view gets an empty text, and LateFrame passes it over.
    parts->view = target.GetBelow<VocabLabelView>();
    for (Widget* widget : label.GetAllBelow<Widget>(true)) parts->widgets.push_back(widget);
    SortWidgetsOnDepth(parts->widgets);
    labels_.push_back(parts);
    sortedLabels_.push_back(parts);
    // A new label needs its depths even when its distance moves nobody in the order.
    orderDirty_ = true;
    SetupLabel(*parts, target, label);
    SetText(*parts);
    // Switched on last, when it is already transparent and has its text, so it doesn't flash up.
    label.SetActive(true);
}

void VocabManagerView::TurnLabelOff(Object& target) {
    if (const Parts parts = Find(target); parts && parts->labelObj) parts->labelObj->SetActive(false);
}

void VocabManagerView::DestroyLabel(Object& target) {
    // A copy of the shared pointer, which keeps the parts alive while both lists let go of them.
    const Parts parts = Find(target);
    if (!parts) return;
    engine::Destroy(parts->labelObj.Get());
    std::erase(labels_, parts);
    std::erase(sortedLabels_, parts);
}

void VocabManagerView::Clear() {
    for (const Parts& parts : labels_) engine::Destroy(parts->labelObj.Get());
    labels_.clear();
    sortedLabels_.clear();
}

void VocabManagerView::SetupLabel(LabelParts& parts, Object& target, Object& label) {
    parts.target = &target;
    parts.labelObj = &label;
    for (engine::Label* text : label.GetAllBelow<engine::Label>(true)) parts.labels.push_back({text, {}});
    if (auto* first = label.GetBelow<Widget>(true)) {
        // Starts unseen, for Show to fade it in.
        first->SetAlpha(0);
        first->FollowInScene(&target);
    }
}

void VocabManagerView::SetText(LabelParts& parts) {
    const std::string text = parts.view ? VocabLabelModel::Instance().GetLabel(parts.view->id) : "";
    for (auto& [label, shown] : parts.labels) shown.Show(label.Get(), text);
}

void VocabManagerView::LateFrame() {
    const std::vector<engine::Rect> hud = HudPart::Places();
    const bool isTalkOn = ExploringView::IsTalkOn();
    const std::string tapped = TappedWord();
    for (const Parts& parts : labels_) {
        // They are switched off all together.
        if (!parts->labelObj || !parts->labelObj->IsActive()) return;
        if (!parts->view) continue;
        // Stored for SortLabels, which compares these values after the loop.
        parts->distance = parts->view->distance();
        const auto* tag = parts->labelObj->Get<VocabLabelTag>();
        const bool isCovered = tag && tag->tag && HudPart::Hides(hud, *tag->tag);
        const bool isInReach = parts->distance >= kNearest && parts->distance <= maxDistance;
        const bool isSaid = parts->view->id == tapped && IsSaidByTap(*parts->labelObj);
        // The view is asked last whether it is hidden: beyond the maximum distance its answer may
        // be old, and the question costs a ray.
        parts->isWanted = isInReach && !isTalkOn && !isSaid && !parts->view->occluded();
        // Being covered isn't part of `isWanted`, so MakeRoom goes on looking for a place for a
        // label behind a button.
        Show(*parts, parts->isWanted && !isCovered);
    }
    // Must come before MakeRoom, which gives room to the nearest first.
    SortLabels();
    MakeRoom();
}

void VocabManagerView::Show(LabelParts& parts, bool isInSight) {
    const float step = engine::Clock::Instance().Frame() / kFade;
    // At 0.016 seconds a frame the step is 0.1, so a full fade takes ten frames; one that turns
    // round midway goes on from where it is.
    parts.shown = engine::Clamp01(parts.shown + (isInSight ? step : -step));
    if (auto* first = parts.labelObj->GetBelow<Widget>(true)) first->SetAlpha(parts.shown);
    for (const auto& widget : parts.widgets)
        if (widget) widget->SetEnabled(parts.shown > 0);
}

// Sorts by insertion, as the order of the last frame is nearly right. Labels at equal distance
// keep their order and so don't flicker.
void VocabManagerView::SortLabels() {
    for (size_t i = 1; i < sortedLabels_.size(); ++i)
        for (size_t at = i; at > 0 && sortedLabels_[at - 1]->distance > sortedLabels_[at]->distance; --at) {
            std::swap(sortedLabels_[at - 1], sortedLabels_[at]);
            orderDirty_ = true;
        }
    if (!std::exchange(orderDirty_, false)) return;
    // Counts down through all labels: with three widgets each, the nearest gets 0, -1, -2 and the
    // next -3, -4, -5.
    int depth = 0;
    for (const Parts& parts : sortedLabels_)
        for (const auto& widget : parts->widgets)
            if (widget) widget->SetDepth(depth--);
}

// Highest depth first, so that the countdown in SortLabels keeps the order within a label.
void VocabManagerView::SortWidgetsOnDepth(std::vector<Ref<Widget>>& widgets) {
    std::ranges::stable_sort(widgets, std::greater(), [](const auto& widget) { return widget->Depth(); });
}

// Squares round the heads of the actors, in this object's space; empty without a camera or a UI
// root.
std::vector<engine::Rect> VocabManagerView::Heads() const {
    std::vector<engine::Rect> heads;
    const engine::Camera* camera = engine::Camera::Main();
    const auto* screen = object().GetAbove<engine::UiRoot>();
    if (!camera || !screen) return heads;
    const auto place = [&](engine::Vec3 point) {
        return object().ToLocal(screen->FromScreen(camera->WorldToScreen(point).XY()));
    };
    for (const auto& actor : AdvModel::Instance().actors) {
        const Object* body = actor->sceneObject.Get();
        if (!body || ClearView::LeavesOut(*body)) continue;
        const engine::Vec3 head = body->Position() + kHead;
        // Behind the camera the projection would give a false place.
        if (camera->WorldToScreen(head).z <= 0) continue;
        const engine::Vec3 middle = place(head);
        // Projects a second point beside the head, so that the square shrinks with distance:
        // middles 12 units apart give one 24 wide.
        const float half = engine::Distance(middle, place(head + camera->object().Right() * kHalfHead));
        heads.emplace_back(middle.x - half, middle.y - half, 2 * half, 2 * half);
    }
    return heads;
}

// Begins with what labels must leave free: heads, goal marks and the tapped word. Then, from near
// to far, each shown label adds its own place, so the farther ones give way to the nearer.
void VocabManagerView::MakeRoom() const {
    std::vector<engine::Rect> taken = Heads();
    const auto take = [&](const Widget* seen) {
        if (!seen) return;
        const auto corners = seen->Corners();
        const engine::Vec3 low = object().ToLocal(corners[0]), high = object().ToLocal(corners[2]);
        taken.emplace_back(low.x, low.y, high.x - low.x, high.y - low.y);
    };
    for (const auto* mark : engine::World::Instance().FindAll<GoalIndicatorView>()) take(mark->Seen());
    for (const auto* tapped : engine::World::Instance().FindAll<TouchTagView>()) take(tapped->Seen());
    const auto* screen = object().GetAbove<engine::UiRoot>();
    const float edge = screen ? object().ToLocal(screen->object().ToWorld({screen->LocalRect().Right(), 0, 0})).x : 0;
    for (const Parts& parts : sortedLabels_) {
        auto* tag = parts->labelObj ? parts->labelObj->Get<VocabLabelTag>() : nullptr;
        const bool isShown = parts->shown > 0 && tag && tag->tag && tag->tag->IsShown();
        // One behind a button comes back as soon as it has room again.
        if (!tag || !tag->tag || (!isShown && !parts->isWanted)) continue;
        // The place without earlier shifts; from the shifted one, each frame would build on the
        // last.
        engine::Rect place = tag->Place();
        // As long as its string is in sight the word can be read.
        const float string = parts->labelObj->LocalPosition().x;
        if (screen && string < edge) {
            // With the edge at 500, the string at 480 and the right side at 530, it would need -36
            // but gets -34, which leaves 16 beyond the string. The lower bound must not be above
            // 0, so the widget has to reach at least that far past its string.
            const float aside = std::clamp(edge - kGap - place.Right(), string + kString - place.Right(), 0.0f);
            tag->GoAside(aside);
            place.x += aside;
        }
        // Moving past one can run into another that was checked before, hence the repeats. With
        // others at 30 to 50 and 0 to 20, in that order, a label 20 high at 0 goes to 26 in the
        // first pass and to 56 in the second.
        engine::Rect free = place;
        // One way up past all of them, however they lie.
        for (size_t tries = 0; tries <= taken.size(); ++tries)
            for (const engine::Rect& other : taken)
                if (free.x < other.Right() + kGap && other.x < free.Right() + kGap && free.y < other.Top() + kGap &&
                    other.y < free.Top() + kGap)
                    free.y = other.Top() + kGap;
        // Where the limit cuts the way short, the label stays there and may overlap.
        const float rise = std::min(free.y - place.y, kHighest);
        tag->Rise(rise);
        free.y = place.y + rise;
        // Adds where the label is going, not where it is on its way, so the others needn't shift
        // again while it rises. One not yet seen takes no room.
        if (isShown) taken.push_back(free);
    }
}

}  // namespace game
