#include "game/map/places/map_onward_view.h"

#include <algorithm>

#include "game/core/events/dispatcher.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"
#include "game/ui/util.h"

namespace game {

using engine::Bind;

namespace {

bool IsVisited(const SkillLevelVO& level) {
    const ObjectivesModel& course = ObjectivesModel::Instance();
    return std::ranges::all_of(level.objectives, [&](const std::string& id) {
        const auto* objective = course.objectives.Find(id);
        return objective && std::ranges::all_of(**objective, [](const auto& activity) {
                   return ActivityState(activity).IsComplete();
               });
    });
}

}  // namespace

void MapOnwardView::Start() {
    Dispatcher::Instance().AddListener(MapEvent::MODEL_MAP_CHANGED, Bind<&MapOnwardView::Refresh>(this));
    Dispatcher::Instance().AddListener(ObjectiveEvents::MODEL_ACTIVITY_CHANGED, Bind<&MapOnwardView::Refresh>(this));
    Refresh();
}

void MapOnwardView::Refresh() {
    const auto& levels = ObjectivesModel::Instance().skillLevels;
    if (told)
        told->SetActive(!levels.empty() && std::ranges::all_of(levels, [](const auto& l) { return IsVisited(*l); }));
    if (!call) return;
    const auto level = GameConfigModel::Instance().skillLevel();
    Globals& globals = Globals::Instance();
    const auto next = level ? globals.Get<std::string>("sheet.skill_level." + level->id + ".next_skill") : "";
    const bool isCalling =
        !next.empty() && globals.Get<Set<std::string>>("sheet.skill_level")->Has(next) && IsVisited(*level);
    if (isCalling) Util::SetDataProviderParent(object(), "sheet.skill_level." + next);
    call->SetActive(isCalling);
}

}  // namespace game
