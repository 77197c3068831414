#include "game/map/landscape/map_landscape_view.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/key_focus.h"
#include "game/learning/activities/progress.h"
#include "game/map/map_model.h"
#include "game/map/places/adventure_button_view.h"
#include "game/map/places/visits.h"

namespace game {

namespace {
constexpr engine::Color kReward = engine::Color::Hex(0xF3B33D);
}  // namespace

void MapLandscapeView::Start() {
    if (button) button->onClick.AddOnce(engine::Bind<&MapLandscapeView::Toggle>(this));
}

void MapLandscapeView::Show(bool shown) {
    if (shown == IsShown() || !paper) return;
    if (shown) {
        const auto land = engine::Resources::Instance().LoadTemplate(landscape);
        if (!land) return engine::Log::Error("There is no land {} for the map", landscape);
        shown_ = &land->Instantiate(&object());
    } else {
        engine::Destroy(shown_.Get());
        shown_ = nullptr;
    }
    paper->SetActive(!shown);
    if (button) {
        button->normal = shown ? kReward : engine::Color::White();
        button->ShowState();
        if (auto* back = button->Get<engine::BackKey>()) back->SetEnabled(shown);
    }
    // The places are found where they are seen now.
    if (!shown) Dispatcher::Instance().Dispatch(MapEvent::MODEL_ADVENTURES_CHANGED);
    if (object().IsActive()) Run(ShowNextPlace());
}

engine::Routine MapLandscapeView::ShowNextPlace() {
    // Its places get their activities in their first frame.
    co_await engine::NextFrame{};
    auto next = Globals::Instance().Get<std::string>(Progress::Effects::highlighted);
    if (shown_) {
        const auto places = shown_->GetAllBelow<AdventureButtonView>();
        // The player may look at another part of the way than the one they travel.
        if (!places.empty() && std::ranges::find(places, next, &AdventureButtonView::adventure) == places.end()) {
            const auto open = std::ranges::find_if(places, IsToVisit, &AdventureButtonView::adventure);
            next = (open == places.end() ? places.front() : *open)->adventure();
        }
        // After the last place it is one that is done, and nothing calls there.
        for (AdventureButtonView* place : places) place->SetHighlight(IsToVisit(next) && place->adventure() == next);
    }
    MapModel::Instance().FocusAdventure(next, false);
}

}  // namespace game
