/*
 * Shows the objective of the map's current page, its number and how many of its places are
 * visited. The start and each change of the map or an activity lead to OnMapChanged, which reads
 * everything anew from the models and keeps nothing.
 */
#include "game/map/places/map_title_view.h"

#include <algorithm>

#include "engine/core/format.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"
#include "game/map/places/visits.h"
#include "game/ui/util.h"

namespace game {

namespace {
/// Counted through all levels, as no level is named on the map.
int NumberOfPage(const SkillLevelVO& level, int index) {
    // Adds the pages of the levels before this one. If the first level has 3 pages, index 1 in the
    // second gives 2 + 3 = 5.
    int number = index + 1;
    for (const auto& earlier : ObjectivesModel::Instance().skillLevels) {
        if (earlier->id == level.id) break;
        number += int(earlier->objectives.size());
    }
    return number;
}
}  // namespace

void MapTitleView::Start() {
    const auto refresh = engine::Bind<&MapTitleView::OnMapChanged>(this);
    Dispatcher::Instance().AddListener(MapEvent::MODEL_ADVENTURES_CHANGED, refresh);
    Dispatcher::Instance().AddListener(ObjectiveEvents::MODEL_ACTIVITY_CHANGED, refresh);
    OnMapChanged();
}

void MapTitleView::OnMapChanged() {
    const MapModel& map = MapModel::Instance();
    const auto level = GameConfigModel::Instance().skillLevel();
    // Without a level, or with an index past its end, the earlier texts stay.
    if (!level || map.index() >= int(level->objectives.size())) return;
    Util::SetDataProviderParent(object(), "sheet.objectives." + level->objectives[size_t(map.index())]);
    if (number) number->SetText(engine::Format("{}", NumberOfPage(*level, map.index())));
    const auto& places = map.adventures();
    if (visited) visited->SetText(engine::Format("{}/{}", std::ranges::count_if(places, IsVisited), places.size()));
}

}  // namespace game
