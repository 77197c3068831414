#include "game/map/map_page_views.h"

#include <algorithm>

#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"

namespace game {

using engine::Bind;

namespace {

template <class View>
void Connect(View& view, engine::Button* button) {
    if (button) button->onClick.AddOnce(Bind<&View::OnPressed>(&view));
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, Bind<&View::CheckVisible>(&view));
    Dispatcher::Instance().AddListener(MapEvent::MODEL_ADVENTURES_CHANGED, Bind<&View::CheckVisible>(&view));
    view.CheckVisible();
}

template <class Elements, class View>
void Connect(View& view) {
    const Elements* elements = view.template Get<Elements>();
    Connect(view, elements ? elements->button.Get() : nullptr);
}

void ShowChildren(const engine::Object& object, bool visible) {
    for (engine::Object* child : object.Children()) child->SetActive(visible);
}

}  // namespace

void MapNextView::Start() { Connect<MapNextElements>(*this); }
void MapNextView::OnPressed() { MapModel::Instance().NextObjective(); }
void MapNextView::CheckVisible() {
    const auto level = GameConfigModel::Instance().skillLevel();
    ShowChildren(object(), level && MapModel::Instance().index() + 1 < int(level->objectives.size()));
}

void MapPrevView::Start() { Connect<MapPrevElements>(*this); }
void MapPrevView::OnPressed() { MapModel::Instance().PreviousObjective(); }
void MapPrevView::CheckVisible() { ShowChildren(object(), MapModel::Instance().index() > 0); }

void MapLevelTurnView::Start() { Connect(*this, button.Get()); }
void MapLevelTurnView::CheckVisible() { ShowChildren(object(), Neighbour() != nullptr); }

std::shared_ptr<SkillLevelVO> MapLevelTurnView::Neighbour() const {
    const auto level = GameConfigModel::Instance().skillLevel();
    const int page = MapModel::Instance().index();
    if (!level || (isBack ? page > 0 : page + 1 < int(level->objectives.size()))) return nullptr;
    const auto& levels = ObjectivesModel::Instance().skillLevels;
    const auto here = std::ranges::find(levels, level->id, [](const auto& one) { return one->id; }) - levels.begin();
    const auto there = size_t(isBack ? here - 1 : here + 1);
    return there < levels.size() ? levels[there] : nullptr;
}

void MapLevelTurnView::OnPressed() {
    const auto level = Neighbour();
    if (!level) return;
    GameConfigModel::Instance().SetSkillLevel(level);
    if (isBack)
        for (size_t page = 1; page < level->objectives.size(); ++page) MapModel::Instance().NextObjective();
}

void MapSkillRelayView::Start() {
    Dispatcher::Instance().AddListener(GameConfigEvent::SKILL_CHANGED, Bind<&MapSkillRelayView::OnSkillChanged>(this));
}
void MapSkillRelayView::OnSkillChanged() {
    MapModel::Instance().ChangeDifficulty(GameConfigModel::Instance().skillLevel());
}

}  // namespace game
