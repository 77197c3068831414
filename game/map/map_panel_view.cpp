/*
 * Lays the activities of a skill level out on the buttons of the map page and moves the scrolled
 * paper so that a chosen place comes to the middle of the screen. Dispatcher events drive it:
 * changed adventures refill paths_ and buttonMap_, a changed activity moves the highlight, and the
 * focus events look a place up in buttonMap_ to jump or glide there. The scroll view must be found
 * and the buttons registered before a place can be centred. Frame() carries a glide on, and
 * repeats the layout when the screen has changed.
 */
#include "game/map/map_panel_view.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/ui_root.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/map/landscape/map_easing.h"
#include "game/map/map_model.h"
#include "game/map/map_transistion.h"
#include "game/map/places/map_adventures_data.h"
#include "game/map/places/map_onward_view.h"
#include "game/map/places/visits.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Vec2;

namespace {
/// Seconds in which the model may still lead to the next place.
constexpr float kBeforeWayOn = 1;
}  // namespace

void MapPanelView::init() {
    scrollView_ = object().GetBelow<engine::ScrollView>(true);
    if (const auto* elements = Get<MapPanelElements>())
        tweens = elements->tweens;
    else
        Log::Error("Could not find map panel elements.");
    BaseMenuView::init();
}

void MapPanelView::Start() {
    init();
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(MapEvent::MODEL_ADVENTURES_CHANGED, Bind<&MapPanelView::OnAdventuresChanged>(this));
    dispatcher.AddListener(ObjectiveEvents::MODEL_ACTIVITY_CHANGED, Bind<&MapPanelView::SetHighlight>(this));
    dispatcher.AddListener(MapEvent::FOCUS, Bind<&MapPanelView::CenterOn>(this));
    dispatcher.AddListener(MapEvent::FOCUS_INSTANT, Bind<&MapPanelView::ForceCenter>(this));
    dispatcher.AddListener(MapEvent::TRANSITION, Bind<&MapPanelView::OnTransition>(this));
    FitPaper();
    // Has to come before the centring below, which finds its place through buttonMap_.
    OnAdventuresChanged();
    // Of the highlighted place the model will tell later, but the player sees the page before that.
    const List<std::string>& shown = MapModel::Instance().adventures();
    const auto highlighted = Globals::Instance().Get<std::string>(Progress::Effects::highlighted);
    if (!shown.empty()) ForceCenter(std::ranges::count(shown, highlighted) > 0 ? highlighted : shown.front());
}

void MapPanelView::FitPaper() {
    const auto* elements = Get<MapPanelElements>();
    const auto* screen = object().GetAbove<engine::UiRoot>();
    if (!elements || !elements->picture || !screen || !scrollView_) return;
    // Noted only when everything needed is there: after an early return the version still differs,
    // and Frame() tries again.
    paperFor_ = engine::Screen::Instance().Version();
    const engine::Rect room = screen->LocalRect();
    const float width = float(elements->picture->Width()), height = float(elements->picture->Height());
    // The larger ratio wins, so that the paper covers the room both ways, and it never shrinks
    // below its own size. A picture of 1000 by 500 in a room of 1200 by 900 gives max(1, 1.2, 1.8)
    // = 1.8.
    const float size = std::max({1.0f, room.width / width, room.height / height});
    scrollView_->object().SetLocalScale({size, size, 1});
    scrollView_->ResetPosition();
    // What stands on it can be read as it is.
    const auto keepSize = [&](const auto& views) {
        for (const auto* view : views) view->object().SetLocalScale({1 / size, 1 / size, 1});
    };
    keepSize(scrollView_->object().GetAllBelow<AdventureButtonView>(true));
    keepSize(scrollView_->object().GetAllBelow<MapOnwardView>(true));
}

void MapPanelView::OnAdventuresChanged() {
    const auto level = GameConfigModel::Instance().skillLevel();
    if (!level) return;
    List<Ids> adventures;
    for (const std::string& id : level->objectives) {
        // Added even when the objective isn't found, because SetButtons() matches objectives to
        // paths by index; a skipped entry would shift the later ones onto the wrong path.
        Ids& ids = adventures.emplace_back();
        if (const auto* objective = ObjectivesModel::Instance().objectives.Find(id))
            for (const auto& activity : **objective) ids.push_back(activity->id());
    }
    SetData(adventures, level->rootAdventure);
}

void MapPanelView::SetData(const List<Ids>& adventures, const std::string& rootAdventure) {
    if (!object().IsActive()) return;
    FindButtons();
    SetButtons(adventures, rootAdventure);
    SetHighlight();
}

// Sorts the buttons by their direct parent. One that stands right under a path joins that path in
// the order found; one with another parent becomes root_, and the last such button wins.
void MapPanelView::FindButtons() {
    paths_.clear();
    root_ = nullptr;
    for (MapDifficultyPath* path : object().GetAllBelow<MapDifficultyPath>()) paths_.push_back({path, {}});
    for (AdventureButtonView* button : object().GetAllBelow<AdventureButtonView>()) {
        const engine::Object* parent = button->object().Parent();
        const auto path =
            std::ranges::find_if(paths_, [&](const Path& known) { return &known.path->object() == parent; });
        if (path == paths_.end())
            root_ = button;
        else
            path->buttons.push_back(button);
    }
}

// Objective i goes to path i and its activity j to button j. Three ids on a path of five buttons
// fill the first three and clear the other two; paths beyond the objectives are cleared entirely.
// Surplus ids or objectives are logged and get no button.
void MapPanelView::SetButtons(const List<Ids>& adventures, const std::string& rootAdventure) {
    buttonMap_.clear();
    if (adventures.size() > paths_.size())
        Log::Warning("The map {} has {} paths for {} objectives", Name(), paths_.size(), adventures.size());
    for (size_t i = 0; i < paths_.size(); ++i) {
        const Ids none;
        const Ids& ids = i < adventures.size() ? adventures[i] : none;
        const auto& [path, buttons] = paths_[i];
        if (ids.size() > buttons.size())
            Log::Error(
                "Trying to stuff too many adventures into this map. Adventures: {} Map: {} Path: {} Capacity: {}",
                ids.size(), Name(), path->Name(), buttons.size());
        for (size_t j = 0; j < buttons.size(); ++j) {
            if (j < ids.size())
                Register(*buttons[j], ids[j]);
            else
                // It may show a place of the skill level before.
                buttons[j]->SetAdventure("");
        }
    }
    if (!rootAdventure.empty() && root_) Register(*root_, rootAdventure);
}

void MapPanelView::Register(AdventureButtonView& button, const std::string& adventure) {
    button.SetAdventure(adventure);
    // For an id given twice the first button keeps the entry: the second shows the adventure as
    // well, but Find() doesn't lead to it.
    if (buttonMap_.Has(adventure)) return Log::Error("Adventure specified twice on the map: {}", adventure);
    buttonMap_[adventure] = &button;
    MapAdventuresData::SetButton(adventure, button.object());
}

void MapPanelView::SetHighlight() {
    for (const auto& [path, buttons] : paths_) {
        bool isFound = false;
        for (const Button& button : buttons) {
            if (!button) continue;
            // Each path is judged by itself, so several paths can have a highlighted button at
            // once, but none has more than one.
            const bool isNext = !isFound && IsToVisit(button->adventure());
            isFound |= isNext;
            button->SetHighlight(isNext);
        }
    }
}

// Null for an id that isn't registered and for a button that is gone, so callers have to check.
AdventureButtonView* MapPanelView::Find(const std::string& adventure) const {
    const Button* button = buttonMap_.Find(adventure);
    return button ? button->Get() : nullptr;
}

// The way the thing has to go to reach the middle, counted in units of which the screen is 2 high
// and 2 * aspect wide; hence the reversed sign. At 75% of the width with an aspect of 1.5, x is
// 0.25 * -3 = -0.75, so it moves left. Without a camera the offset is zero and nothing moves.
Vec2 MapPanelView::CurrentOffset(const engine::Object& thing) const {
    const engine::EventCamera* main = engine::EventCamera::Main();
    const engine::Camera* camera = main ? main->GetCamera() : nullptr;
    if (!camera) return {};
    const engine::Vec3 point = camera->WorldToScreen(thing.Position());
    const engine::Rect screen = camera->PixelRect();
    const float x = (point.x - screen.x) / screen.width, y = (point.y - screen.y) / screen.height;
    return Vec2(x - 0.5f, 0) * (-2 * camera->Aspect()) + Vec2(0, y - 0.5f) * -2.0f;
}

bool MapPanelView::IsInSight(const std::string& adventure) const {
    const AdventureButtonView* place = Find(adventure);
    return place && place->button && IsInSight(*place->button);
}

// All corners must lie on the screen, its edges included, so a widget that is partly cut off
// counts as out of sight. Without a camera nothing is in sight.
bool MapPanelView::IsInSight(const engine::Widget& widget) {
    const engine::EventCamera* main = engine::EventCamera::Main();
    const engine::Camera* camera = main ? main->GetCamera() : nullptr;
    if (!camera) return false;
    const engine::Rect screen = camera->PixelRect();
    return std::ranges::all_of(widget.Corners(), [&](const engine::Vec3& corner) {
        const engine::Vec3 point = camera->WorldToScreen(corner);
        return point.x >= screen.x && point.x <= screen.Right() && point.y >= screen.y && point.y <= screen.Top();
    });
}

// Moves the paper sideways only. The scroll view's own motion is stopped first, so that it doesn't
// add to this step. Callers must have made sure that there is a scroll view.
void MapPanelView::MoveBy(float way) {
    scrollView_->Stop();
    scrollView_->MoveByInWorld({way, 0, 0});
    scrollView_->UpdatePosition();
}

void MapPanelView::ForceCenter(const std::string& adventure) {
    const AdventureButtonView* place = Find(adventure);
    if (!place || !scrollView_) return;
    Center(place->object());
    wayOnIn_ = kBeforeWayOn;
}

// Keeps the thing and the screen version, so that Frame() can centre it again when the screen
// changes.
void MapPanelView::Center(const engine::Object& thing) {
    center_ = &thing;
    screen_ = engine::Screen::Instance().Version();
    // Behind an adventure it has no place on the screen: the first frame in sight moves it.
    isLaid_ = object().IsActive();
    if (isLaid_) MoveBy(CurrentOffset(thing).x);
}

void MapPanelView::CenterOn(const std::string& adventure) {
    const AdventureButtonView* place = Find(adventure);
    if (!place || !scrollView_) return;
    GlideTo(place->object());
    // Set after GlideTo(), which clears the countdown. The glide's own time is added, so that the
    // wait begins when the paper has arrived.
    wayOnIn_ = tweenTime + kBeforeWayOn;
}

void MapPanelView::GlideTo(const engine::Object& thing) {
    scrollView_->Stop();
    wayOnIn_ = 0;
    tweening_ = true;
    tweenTimer_ = tweenTime;
    tweenFrom_ = currentPos_ = CurrentOffset(thing);
    tweenTo_ = &thing;
}

void MapPanelView::Enabled() { wayOnIn_ = kBeforeWayOn; }

void MapPanelView::Frame() {
    if (!scrollView_) return;
    // In another window, the paper lies otherwise.
    if (paperFor_ != engine::Screen::Instance().Version()) FitPaper();
    if (!isLaid_ || screen_ != engine::Screen::Instance().Version()) {
        // A glide was measured for the former screen, so it is broken off and its target centred
        // at once.
        if (std::exchange(tweening_, false)) center_ = tweenTo_;
        if (center_) Center(*center_);
    }
    // A finger on the paper has the say, and so has the focus of the keys.
    if (scrollView_->IsMoving()) {
        tweening_ = false;
        wayOnIn_ = 0;
    }
    if (tweening_) Glide();
    // Runs the search once: the countdown is lowered only while it is above zero, and it stays at
    // or below zero until something starts it again.
    if (wayOnIn_ > 0 && (wayOnIn_ -= engine::Clock::Instance().Frame()) <= 0) FindTheWayOn();
}

void MapPanelView::Glide() {
    tweenTimer_ -= engine::Clock::Instance().Frame();
    if (tweenTimer_ <= 0 || !tweenTo_) {
        tweening_ = false;
        // Measures the offset anew, so that small errors of the steps don't remain, and makes the
        // target the thing to centre after a screen change.
        if (tweenTo_) Center(*tweenTo_);
        return;
    }
    // What is left of the way, from which the step since the last frame follows. Starting at -0.8,
    // an eased value of 0.25 leaves -0.6, so the first step is -0.8 - -0.6 = -0.2.
    const Vec2 position = tweenFrom_ * (1 - Eased(1 - tweenTimer_ / tweenTime));
    MoveBy((currentPos_ - position).x);
    currentPos_ = position;
}

void MapPanelView::FindTheWayOn() {
    const auto* onward = scrollView_->object().GetBelow<MapOnwardView>();
    const engine::Widget* call = onward && onward->IsCalling() && onward->go ? onward->go->Get<engine::Widget>() : nullptr;
    // A call in full view leaves the paper where it is. GlideTo() clears the countdown, so this
    // glide isn't followed by another search.
    if (call && !IsInSight(*call)) GlideTo(call->object());
}

void MapPanelView::OnTransition(const std::shared_ptr<Array<std::string>>& ids) {
    if (ids->size() == 2) ShowTransition((*ids)[0], (*ids)[1]);
}

void MapPanelView::ShowTransition(const std::string& from, const std::string& to) {
    const auto* elements = Get<MapPanelElements>();
    const AdventureButtonView *start = Find(from), *end = Find(to);
    // Both places must be on this page, else there is no way to draw between them.
    if (!start || !end || !elements || !elements->transition) return;
    engine::Object& way = engine::widgets::AddChild(object(), *elements->transition);
    // Placed at the start before it is made active, so that it isn't seen elsewhere first.
    way.SetPosition(start->object().Position());
    way.SetActive(true);
    if (auto* transition = way.Get<MapTransistion>()) transition->SetPath(start->object(), end->object());
}

}  // namespace game
