/*
 * Works out where the player can go on to from the page that the map shows. Refresh decides this
 * at the start, when the component is enabled and when the map or an activity changes. It keeps
 * the decision in fields: OnPressed follows them to an open place, the next page or the next
 * level, and ShowCall reads them in each late frame to show or hide the call.
 */
#include "game/map/places/map_onward_view.h"

#include <algorithm>

#include "game/core/events/dispatcher.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"
#include "game/map/map_panel_view.h"
#include "game/ui/util.h"

namespace game {

using engine::Bind;

namespace {

// An objective that isn't known counts as not visited, but one without activities counts as
// visited.
bool IsPageVisited(const std::string& objectiveId) {
    const auto* objective = ObjectivesModel::Instance().objectives.Find(objectiveId);
    return objective && std::ranges::all_of(**objective, [](const auto& activity) {
               return ActivityState(activity).IsComplete();
           });
}
bool IsVisited(const SkillLevelVO& level) { return std::ranges::all_of(level.objectives, IsPageVisited); }

// Locked means that none of its activities is owned; a single owned one opens the page. An unknown
// objective isn't locked.
bool IsPageLocked(const std::string& objectiveId) {
    const auto* objective = ObjectivesModel::Instance().objectives.Find(objectiveId);
    return objective && std::ranges::none_of(**objective, [](const auto& activity) { return activity->IsOwned(); });
}

/// The first one that wasn't visited yet; empty for none.
std::string OpenPlaceOf(const std::string& objectiveId) {
    if (const auto* objective = ObjectivesModel::Instance().objectives.Find(objectiveId))
        for (const auto& activity : **objective)
            if (activity->IsOwned() && !ActivityState(activity).IsComplete()) return activity->id();
    return "";
}

struct OpenPlace {
    std::string activity, objective;
};
// Searches from the first level on, not from the shown page, so the place found may lie before it.
std::optional<OpenPlace> FindOpenPlace() {
    for (const auto& level : ObjectivesModel::Instance().skillLevels)
        for (const std::string& id : level->objectives)
            if (const std::string place = OpenPlaceOf(id); !place.empty()) return OpenPlace{place, id};
    return std::nullopt;
}

}  // namespace

void MapOnwardView::Start() {
    Dispatcher::Instance().AddListener(MapEvent::MODEL_ADVENTURES_CHANGED, Bind<&MapOnwardView::Refresh>(this));
    Dispatcher::Instance().AddListener(ObjectiveEvents::MODEL_ACTIVITY_CHANGED, Bind<&MapOnwardView::Refresh>(this));
    if (go) go->onClick.AddOnce(Bind<&MapOnwardView::OnPressed>(this));
    Refresh();
}

// An open place goes first, as Refresh sets it only for a locked page. Without one, isToNextPage_
// chooses between page and level.
void MapOnwardView::OnPressed() {
    if (!openPlace_.empty()) return MapModel::Instance().SetSkillLevel(openPlace_, false, {});
    isToNextPage_ ? MapModel::Instance().NextObjective() : MapModel::Instance().IncrementSkillLevel();
}

void MapOnwardView::Refresh() {
    const auto& levels = ObjectivesModel::Instance().skillLevels;
    const bool isAllVisited =
        !levels.empty() && std::ranges::all_of(levels, [](const auto& level) { return IsVisited(*level); });
    // Comes before the test for the call, so that it also works where there is none.
    if (told) told->SetActive(isAllVisited);
    if (!call) return;
    const auto level = GameConfigModel::Instance().skillLevel();
    // Also in another level: what that one is called stands nowhere on the map.
    std::string nextPage;
    // Cleared first, since no branch below sets all three and an older decision would otherwise
    // remain.
    isToNextPage_ = false;
    openPlace_.clear();
    nextPlace_.clear();
    const size_t page = MapModel::Instance().index();
    // The order matters: a locked page comes first, then a finished level, then a finished page.
    // In an unfinished level of three pages, a finished page 0 leads to page 1, while page 2 leads
    // nowhere because 2 + 1 is not below 3.
    if (level && page < level->objectives.size() && IsPageLocked(level->objectives[page])) {
        if (const auto open = FindOpenPlace()) {
            openPlace_ = open->activity;
            nextPage = open->objective;
        }
    } else if (level && IsVisited(*level)) {
        const auto next = Globals::Instance().Get<std::string>("sheet.skill_level." + level->id + ".next_skill");
        // A next level that isn't known or has no objectives leaves nextPage empty, and so there
        // is no call.
        const auto found = std::ranges::find(levels, next, [](const auto& one) { return one->id; });
        if (found != levels.end() && !(*found)->objectives.empty()) nextPage = (*found)->objectives.front();
    } else if (level && page + 1 < level->objectives.size() && IsPageVisited(level->objectives[page])) {
        isToNextPage_ = true;
        nextPage = level->objectives[page + 1];
        nextPlace_ = OpenPlaceOf(nextPage);
    }
    if (!nextPage.empty()) Util::SetDataProviderParent(object(), "sheet.objectives." + nextPage);
    isCalling_ = !nextPage.empty() && !isAllVisited;
    ShowCall();
}

void MapOnwardView::ShowCall() {
    if (!call) return;
    // Only the way to the next page sets nextPlace_, so the other calls don't depend on what is in
    // sight.
    const auto* page = nextPlace_.empty() ? nullptr : object().GetAbove<MapPanelView>();
    call->SetActive(isCalling_ && !(page && page->IsInSight(nextPlace_)));
}

}  // namespace game
