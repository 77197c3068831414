/*
 * Shows one activity on a place of the map and redraws it when the content, the activity or its
 * availability changes. `SetAdventure` picks the activity, moves the place and then refreshes;
 * events lead to the same refresh, `OnActivitiesChanged`. That sets pictures, lock, timer and
 * stars anew each time, so it can be called as often as needed. Pictures load in the background
 * and are checked against the address wanted by then.
 */
#include "game/map/places/adventure_button_view.h"

#include "engine/core/log.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/map/places/map_spots.h"
#include "game/ui/util.h"
#include "game/ui/widget_service.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

// Parts of a place may be missing, so an empty reference is passed over. A component is switched
// through the object that it sits on.
template <class Thing>
void SetActive(const engine::Ref<Thing>& thing, bool active) {
    if (!thing) return;
    if constexpr (std::is_same_v<Thing, engine::Object>)
        thing->SetActive(active);
    else
        thing->object().SetActive(active);
}
void Enable(const engine::Ref<engine::Sprite>& sprite, bool enabled) {
    if (sprite) sprite->SetEnabled(enabled);
}

}  // namespace

void AdventureButtonView::Start() {
    init();
    const auto refresh = Bind<&AdventureButtonView::OnActivitiesChanged>(this);
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, refresh);
    Dispatcher::Instance().AddListener(ObjectiveEvents::MODEL_ACTIVITY_CHANGED, refresh);
    OnActivitiesChanged();
}

void AdventureButtonView::init() {
    elements = Get<AdventureButtonChallengeElements>();
    if (!elements)
        Log::Error("Could Not find elements");
    else if (!elements->progress)
        Log::Error("Must provide a progress label reference to TARN.QRT.Bram.Map.AdventureButtonView");
    BaseMenuView::init();
}

void AdventureButtonView::SetAdventure(const std::string& id) {
    const auto refresh = Bind<&AdventureButtonView::OnActivitiesChanged>(this);
    Globals& globals = Globals::Instance();
    // Reads `adventure_` when it is called, not when it is made: before the assignment below it
    // gives the old activity's key, after it the new one's. The listener must therefore be removed
    // before `adventure_` changes.
    const auto key = [this] { return Progress::Activities::Of(adventure_) + "available"; };
    if (!adventure_.empty()) globals.RemoveListener(key(), refresh);
    adventure_ = id;
    if (!adventure_.empty()) globals.AddListener(key(), refresh, false);
    MoveToSpot();
    OnActivitiesChanged();
}

void AdventureButtonView::MoveToSpot() {
    // Kept once, before the first move, so that an activity without a spot can bring the place
    // back from wherever an earlier one took it.
    if (!home_) home_ = object().LocalPosition();
    const MapSpots* map = object().GetAbove<MapSpots>();
    if (const engine::Object* spot = map ? map->Of(adventure_) : nullptr)
        object().SetPosition(spot->Position());
    else
        object().SetLocalPosition(*home_);
}

void AdventureButtonView::OnActivitiesChanged() {
    // `SetAdventure` may come before `Start` has run `init`, so the elements are looked up here
    // too.
    if (!elements) elements = Get<AdventureButtonChallengeElements>();
    const auto* activity = ObjectivesModel::Instance().activities.Find(adventure_);
    if (adventure_.empty() || !activity || !elements) return SetVisible(false);
    SetVisible(true);
    ActivityState state(*activity);
    SetIcon((*activity)->iconURL);
    SetBWIcon((*activity)->bwIconURL);
    ShowLock(**activity);
    ShowTimer(state);
    ShowAchievements(state);
    OnRegisterButton(adventure_);
    // For an activity "a1", "lesson" leads to "progress.activities.a1_pronun", the suffix that
    // `MapAdventuresData` also gives to lesson buttons.
    Util::SetDataProviderParent(object(), Dictionary<std::string, std::string>{
                                              {"progress", "progress.activities." + adventure_},
                                              {"lesson", "progress.activities." + adventure_ + "_pronun"},
                                              {"sheet", "sheet.activities." + adventure_},
                                              {"state", "state.activities." + adventure_},
                                              {"runtime", "runtime.activities." + adventure_}});
}

// `last` is set before the load starts, so further refreshes with the same address don't load
// again. An empty address starts no load, but it makes one still under way drop its picture.
void AdventureButtonView::SetIcon(const std::string& imageUrl, std::string& last, const Icons& icons) {
    if (icons.empty()) return Log::Info("We don't need to download an icon at all...");
    if (imageUrl == last) return;
    last = imageUrl;
    if (!imageUrl.empty()) LoadIcon(imageUrl, &last, icons).Drop();
}

// Takes the address and the icons by value because it runs on after `SetIcon` has returned.
// `wanted` points to a member of this view, so it is read only after `IsAlive`.
engine::Task<> AdventureButtonView::LoadIcon(std::string imageUrl, const std::string* wanted, Icons icons) {
    ITexturePool& pool = Provided<ITexturePool>::Instance();
    const std::shared_ptr<engine::Texture> texture = co_await pool.GetTexture(imageUrl);
    if (!texture) {
        Log::Error("Could not load image: {}", imageUrl);
        co_return;
    }
    // Another activity may have come here meanwhile.
    if (!IsAlive() || *wanted != imageUrl) {
        pool.Release(texture);
        co_return;
    }
    // Each texture kept here is owed to the pool and goes back in `Destroyed`; one that came too
    // late was released above.
    pictures_.push_back(texture);
    for (const auto& icon : icons)
        if (icon) icon->SetTexture(texture);
}

void AdventureButtonView::Destroyed() {
    for (const auto& texture : std::exchange(pictures_, {})) Provided<ITexturePool>::Instance().Release(texture);
    BaseMenuView::Destroyed();
}

void AdventureButtonView::ShowLock(const ActivityVO& activity) {
    const bool isLocked = !activity.IsOwned();
    SetActive(elements->BoughtButLocked, isLocked);
    if (isLocked) SetActive(elements->progress, false);
}

void AdventureButtonView::ShowTimer(ActivityState& state) {
    const bool isWaiting = state.HasTimer();
    SetActive(elements->corner, isWaiting);
    if (isWaiting) Enable(elements->timer, true);
}

// Accuracy and speed fill up their stars: an accuracy of 2 lights the first two. The total picks a
// single picture instead: 2 enables `achieve2` alone, and 0 none. With an accuracy of 0 the
// accuracy stars are switched off as whole objects, not just their sprites.
void AdventureButtonView::ShowAchievements(const ActivityState& state) {
    const bool hasStars = state.IsComplete() && state.activity->AllowMods();
    SetActive(elements->AchievementDisplay, hasStars);
    if (!hasStars) return;
    const int accuracy = state.GetAchievementAcc(), speed = state.GetAchievementSpeed();
    const int total = state.GetAchievementTotal();
    int place = 0;
    for (const auto* star : {&elements->accuracy1, &elements->accuracy2, &elements->accuracy3}) {
        SetActive(*star, accuracy != 0);
        Enable(*star, accuracy > place++);
    }
    place = 0;
    for (const auto* star : {&elements->speed1, &elements->speed2, &elements->speed3})
        Enable(*star, speed > place++);
    place = 0;
    for (const auto* star : {&elements->achieve1, &elements->achieve2, &elements->achieve3})
        Enable(*star, total == ++place);
}

// Runs at each refresh, so the widget is registered under the name of the activity shown now.
void AdventureButtonView::OnRegisterButton(const std::string& activityID) {
    registeredButtonName = "map_button_" + activityID;
    button = elements->button ? elements->button->Get<engine::Widget>() : nullptr;
    if (button) WidgetService::Instance().Add(registeredButtonName, button);
}

void AdventureButtonView::SetHighlight(bool highlighted) {
    if (elements && elements->highlight) elements->highlight->SetEnabled(highlighted);
}

void AdventureButtonView::OnButtonClick() { Dispatcher::Instance().Dispatch(PRESSED); }

}  // namespace game
