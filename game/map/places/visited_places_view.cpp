/*
 * Fills a grid with one stamp for each distinct activity that the course's skill levels lead to,
 * and writes how many of them are visited. Start subscribes to two events: a ready sheet may
 * rebuild the stamps, while a changed activity only rewrites the count. The list of ids kept from
 * the last build decides whether a rebuild is needed.
 */
#include "game/map/places/visited_places_view.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/activities/objectives_model.h"
#include "game/map/places/adventure_button_view.h"
#include "game/map/places/visits.h"

namespace game {

using engine::Bind;

void VisitedPlacesView::Start() {
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, Bind<&VisitedPlacesView::OnObjectives>(this));
    Dispatcher::Instance().AddListener(ObjectiveEvents::MODEL_ACTIVITY_CHANGED,
                                       Bind<&VisitedPlacesView::ShowCount>(this));
    // The sheet may have been ready before this view began to listen.
    OnObjectives();
}

void VisitedPlacesView::OnObjectives() {
    const ObjectivesModel& course = ObjectivesModel::Instance();
    if (!grid || !stampTemplate || !course.ready()) return;
    List<std::string> places;
    // An activity that several objectives share gets one stamp, at its first place: A, B, A gives
    // A, B. Ids without an objective are passed over.
    for (const auto& level : course.skillLevels)
        for (const std::string& id : level->objectives)
            if (const auto* objective = course.objectives.Find(id))
                for (const auto& activity : **objective)
                    if (std::ranges::count(places, activity->id()) == 0) places.push_back(activity->id());
    // The sheet comes again with each of its patches.
    if (places != places_) {
        places_ = std::move(places);
        for (engine::Object* stamp : grid->object().Children()) engine::Destroy(stamp);
        for (const std::string& id : places_) {
            engine::Object& stamp = engine::widgets::AddChild(grid->object(), *stampTemplate);
            stamp.SetActive(true);
            stamp.Add<AdventureButtonView>().SetAdventure(id);
        }
        grid->Reposition();
        if (auto* scroll = grid->object().GetAbove<engine::ScrollView>()) scroll->ResetPosition();
    }
    ShowCount();
}

void VisitedPlacesView::ShowCount() {
    // With 12 places of which 3 are visited it reads 3/12; an empty list gives 0/0.
    if (count) count->SetText(engine::Format("{}/{}", std::ranges::count_if(places_, IsVisited), places_.size()));
}

}  // namespace game
