/*
 * Fills two grids with an entry for each resource that isn't hidden and keeps their numbers and
 * bars up to date. Loaded data clears the grids and builds all entries anew, and each entry is
 * noted under the resources whose count it shows. A count change looks its resource up there and
 * rewrites just those entries. As new text can change an entry's size, the layouts around it are
 * asked to place their children again.
 */
#include "game/menus/hud/resources_view.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/text/number.h"
#include "engine/widgets/label.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/activities/objectives_model.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Object;

namespace {
/// From the inside out.
void LayOutAbove(const Object& entry) {
    // Objects without a layout are passed over and not taken as the end, since a layout further up
    // may still depend on the entry's size.
    for (const Object* at = entry.Parent(); at; at = at->Parent())
        if (auto* layout = at->Get<engine::Layout>()) layout->RepositionSoon();
}
}  // namespace

void ResourcesView::init() {
    // A missing part is only logged here. SetResources checks the same four again and then leaves
    // the page without entries.
    const auto check = [](bool isThere, std::string_view name) {
        if (!isThere) Log::Error("Please provide {} to TARN.QRT.Bram.Manager.ResourcesView", name);
    };
    check(bool(hudResourceProgressionTemplate), "hudResourceProgressionTemplate");
    check(bool(hudResourceNormalTemplate), "hudResourceNormalTemplate");
    check(bool(progressiveGrid), "progressiveGrid");
    check(bool(normalGrid), "normalGrid");
    FlagMenuView::init();
}

void ResourcesView::Start() {
    FlagMenuView::Start();
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(ObjectivesModelEvents::READY, Bind<&ResourcesView::onDataLoaded>(this));
    events.AddListener(ResourceVO::COUNT_CHANGED, Bind<&ResourcesView::OnCountChanged>(this));
    if (ObjectivesModel::Instance().ready()) onDataLoaded();
}

void ResourcesView::Frame() {
    FlagMenuView::Frame();
    const uint32_t screen = engine::Screen::Instance().Version();
    // The exchange stores the new version while comparing it with the old one, so one change of
    // the screen asks for one layout and not for one in each frame.
    if (normalGrid && std::exchange(screen_, screen) != screen) normalGrid->RepositionSoon();
}

void ResourcesView::onDataLoaded() {
    Log::Info("Bram UI data loaded");
    const ResourceModel& model = ResourceModel::Instance();
    SetResources(model.resources, model.progressions);
}

Object& ResourcesView::AddEntry(engine::Layout& grid, const Object& entryTemplate, const ResourceVO& resource) {
    // A sibling of the template that is named after the resource's id is copied in its place. This
    // works for both templates; one without a parent has no siblings and is used itself.
    const Object* templates = entryTemplate.Parent();
    const Object* own = templates ? templates->Child(resource.id()) : nullptr;
    Object& entry = engine::widgets::AddChild(grid.object(), own ? *own : entryTemplate);
    entry.SetName(resource.name());
    entry.SetActive(true);
    auto* icon = entry.GetBelow<engine::TextureView>(true);
    if (icon && !resource.iconURL.empty()) DownloadImage(resource.iconURL, icon);
    return entry;
}

void ResourcesView::SetResources(const List<Resource>& resources, const Progressions& progressions) {
    // This comes before the check, so entries of earlier data go away even if a part is missing.
    Clear();
    if (!progressiveGrid || !normalGrid || !hudResourceProgressionTemplate || !hudResourceNormalTemplate) return;
    for (const Resource& resource : resources) {
        if (resource->displayType == ResourceVO::HIDDEN) continue;
        if (resource->displayType == ResourceVO::PROGRESSION) {
            Object& entry = AddEntry(*progressiveGrid, *hudResourceProgressionTemplate, *resource);
            ShowProgress(*resource, progressions, entry);
            // Its number is that of what it leads to.
            const auto first = std::ranges::find(progressions, resource->id(), &ProgressionVO::sourceResourceValue);
            // The label shows the target's count, so the entry is noted under the target as well.
            // Otherwise a change of the target alone would not reach it. A source that no
            // progression names has no target and is noted just under itself.
            if (const Resource target = first == progressions.end() ? nullptr : (*first)->targetResource())
                resourceUIInstanceMap[target].emplace_back(entry);
            resourceUIInstanceMap[resource].emplace_back(entry);
        } else {
            Object& entry = AddEntry(*normalGrid, *hudResourceNormalTemplate, *resource);
            ShowCount(*resource, entry);
            resourceUIInstanceMap[resource].emplace_back(entry);
        }
    }
    for (const auto& grid : {progressiveGrid, normalGrid}) {
        // Entries of a closed page have no size yet: they are laid out once it is open.
        grid->RepositionSoon();
        LayOutAbove(grid->object());
    }
}

void ResourcesView::ShowCount(const ResourceVO& resource, const Object& entry) {
    auto* label = entry.GetBelow<engine::Label>(true);
    if (!label) return Log::Warning("Resource prefab missing label for count on obj: {}", entry.Name());
    label->SetText(engine::text::FromNumber(resource.currentCount()));
    // A longer number takes more room.
    LayOutAbove(entry);
}

void ResourcesView::ShowProgress(const ResourceVO& resource, const Progressions& progressions, const Object& entry) {
    std::vector<std::shared_ptr<ProgressionVO>> steps;
    for (const auto& step : progressions)
        if (step->sourceResourceValue == resource.id()) steps.push_back(step);
    // Sorted by threshold because the search below needs that order; the progressions may come in
    // another one.
    std::ranges::stable_sort(steps, {}, &ProgressionVO::sourceThreshold);
    const int count = resource.currentCount();
    // Finds the first step that lies above the count; the one before it is the step reached. With
    // thresholds 0, 10 and 30 and a count of 15, the next is 30, the current 10, and the bar
    // stands at (15 - 10) / (30 - 10) = 0.25. A count of exactly 10 has reached that step and
    // shows an empty bar.
    const auto next = std::ranges::upper_bound(steps, count, {}, &ProgressionVO::sourceThreshold);
    // True if the resource has no steps or its count is below the lowest threshold. The entry then
    // keeps what it showed.
    if (next == steps.begin()) return Log::Error("Could not find current progression in progressions");
    const auto& current = *std::prev(next);
    const int from = current->sourceThreshold;
    // Past the last step the bar is full. Elsewhere the divisor is above zero even if two steps
    // share a threshold, as the next one is greater than the count and the current one is not.
    const float value = next == steps.end() ? 1 : float(count - from) / float((*next)->sourceThreshold - from);

    if (auto* bar = entry.GetBelow<engine::ProgressBar>(true))
        bar->SetValue(value);
    else
        Log::Warning("The progress template lacks a progress bar: {}", entry.Name());
    const Resource target = current->targetResource();
    if (auto* label = entry.GetBelow<engine::Label>(true))
        label->SetText(engine::text::FromNumber(target ? target->currentCount() : 0));
    else
        Log::Warning("The progress template lacks a label: {}", entry.Name());
}

void ResourcesView::UpdateResources(const Resource& resource, const Progressions& progressions) {
    // A hidden resource has no entry of its own, but it is found here if a progression leads to
    // it.
    const auto* entries = resourceUIInstanceMap.Find(resource);
    if (!entries) return;
    for (const auto& entry : *entries) {
        if (!entry) continue;
        // Goes by the resource that changed, not by the entry: a plain target writes just its
        // count into the progression's label and leaves the bar alone.
        if (resource->displayType == ResourceVO::PROGRESSION)
            ShowProgress(*resource, progressions, *entry);
        else
            ShowCount(*resource, *entry);
    }
}

void ResourcesView::onResourceChanged(const Resource& resource) {
    UpdateResources(resource, ResourceModel::Instance().progressions);
}

void ResourcesView::OnCountChanged(const std::string& id) {
    if (const Resource resource = ResourceModel::Instance().getResourceByID(id)) onResourceChanged(resource);
}

// Empties the grids of whatever is in them, so a template must not be a child of either one: it
// would be destroyed before it could be copied.
void ResourcesView::Clear() {
    for (const auto& grid : {progressiveGrid, normalGrid}) {
        if (!grid) continue;
        // Takes the first child until none is left, which relies on the detaching below to shorten
        // the list.
        while (grid->object().ChildCount() > 0) {
            Object* entry = grid->object().Children()[0];
            // A layout in this frame must not see it.
            engine::Detach(*entry);
            engine::Destroy(entry);
        }
    }
    // Goes together with the entries, so that a later count change doesn't look for ones that were
    // destroyed.
    resourceUIInstanceMap.clear();
}

}  // namespace game
