/*
 * Wires the two arrows that turn the map's pages, and a listener for skill level changes, to the
 * shared map model. The views keep no state: a press asks the model for another objective, and the
 * model's index decides whether an arrow's children are shown.
 */
#include "game/map/map_page_views.h"

#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"

namespace game {

using engine::Bind;

namespace {

template <class Elements, class View>
void Connect(View& view) {
    const Elements* elements = view.template Get<Elements>();
    if (elements && elements->button) elements->button->onClick.AddOnce(Bind<&View::OnPressed>(&view));
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, Bind<&View::CheckVisible>(&view));
    Dispatcher::Instance().AddListener(MapEvent::MODEL_ADVENTURES_CHANGED, Bind<&View::CheckVisible>(&view));
    // Checked once directly as well, since either event may have been raised before this view
    // started.
    view.CheckVisible();
}

void ShowChildren(const engine::Object& object, bool visible) {
    for (engine::Object* child : object.Children()) child->SetActive(visible);
}

}  // namespace

void MapNextView::Start() { Connect<MapNextElements>(*this); }
void MapNextView::OnPressed() { MapModel::Instance().NextObjective(); }
void MapNextView::CheckVisible() {
    const auto level = GameConfigModel::Instance().skillLevel();
    // With three objectives the arrow shows at index 0 and 1 and hides at 2; without a skill level
    // it hides too.
    ShowChildren(object(), level && MapModel::Instance().index() + 1 < int(level->objectives.size()));
}

void MapPrevView::Start() { Connect<MapPrevElements>(*this); }
void MapPrevView::OnPressed() { MapModel::Instance().PreviousObjective(); }
void MapPrevView::CheckVisible() { ShowChildren(object(), MapModel::Instance().index() > 0); }

void MapSkillRelayView::Start() {
    Dispatcher::Instance().AddListener(GameConfigEvent::SKILL_CHANGED, Bind<&MapSkillRelayView::OnSkillChanged>(this));
}
void MapSkillRelayView::OnSkillChanged() {
    MapModel::Instance().ChangeDifficulty(GameConfigModel::Instance().skillLevel());
}

}  // namespace game
