/*
 * Keeps a goal's mark over its place in the scene and starts the goal on a tap.
 * OnVisibilityChanged picks the look from the goal's state and decides whether the mark may show
 * at all. LateFrame works only on a mark that may: it follows a walking caller, shrinks and sinks
 * the look, and then sets alpha and touch. Marks are compared by Rank, both where they overlap and
 * where a tap on a person needs one of them.
 */
#include "game/presentation/displays/place/goal_indicator_view.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/caller.h"
#include "game/adventure/quest/quest_model.h"
#include "game/adventure/records/actor_vo.h"
#include "game/characters/actor_view.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/vars.h"
#include "game/presentation/cameras/clear_view.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/hud_part.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

// Has to stay below 1: Seen() takes only a fully opaque mark, so a pale one covers no other.
constexpr float kBehindSomething = 0.1f;
/// Nearer to the camera a mark floats through the middle of the picture, over nobody.
constexpr float kBesideCamera = 2.5f;
/// In units: so far a mark sinks to get out from behind a card.
constexpr float kDeepest = 180;
/// In metres, over the ground: whoever stands so near to a mark's place is meant by it.
constexpr float kOverPerson = 0.8f;
/// In metres: from further below, somebody on another floor is meant.
constexpr float kHighest = 3;

/// In metres, to each side: a lamp post is narrower than a mark and doesn't hide it.
constexpr float kHalfWidth = 0.35f;

/// Crowns and awnings hang over whoever is called there, and hide no mark.
bool IsHidden(engine::Vec3 from, engine::Vec3 to) {
    // A hit hides the mark if its object has no SeeThrough, or has one with isHouse set. One such
    // hit on the way is enough.
    return std::ranges::any_of(Sight::Along({from, to - from}, engine::Distance(from, to)), [](const auto& hit) {
        const auto* thing = hit.collider->object().template Get<SeeThrough>();
        return !thing || thing->isHouse;
    });
}

/// Empty without an activity.
std::string SeenKey() {
    const auto& state = AdvModel::Instance().activityState;
    return state ? state->GetPersistencePrefix().append(GoalIndicatorView::PERSISTENCE_SHOWN_QUEST_UI_BOOL) : "";
}

}  // namespace

bool GoalIndicatorView::SeenQuestUI() const {
    // Without an activity the key is empty and the answer is no, which keeps the mark hidden in
    // OnVisibilityChanged.
    const std::string key = SeenKey();
    return !key.empty() && PersistenceModel::main().getBool(key);
}
void GoalIndicatorView::SetSeenQuestUI(bool seen) {
    if (const std::string key = SeenKey(); !key.empty()) PersistenceModel::main().setBool(key, seen);
}

void GoalIndicatorView::Start() {
    Globals& globals = Globals::Instance();
    globals.AddListener(Vars::Quest::UI::STATUS_VISIBLE, Bind<&GoalIndicatorView::OnQuestUIVisibilityChanged>(this),
                        false);
    for (const std::string_view key :
         {Vars::Adventure::UI::SHOW_GOAL_INDICATORS, ExploringView::CONVERSATION, ExploringView::PROMPTS})
        globals.AddListener(key, Bind<&GoalIndicatorView::OnVisibilityChanged>(this), false);
    // A search is played while the player goes about freely.
    Dispatcher::Instance().AddListener(AdvEvent::MODEL_GOAL_CHANGED,
                                       Bind<&GoalIndicatorView::OnVisibilityChanged>(this));
    // Comes before the first OnVisibilityChanged, because setVisible needs the widget found here
    // to set its alpha.
    init();
    OnVisibilityChanged();
}

void GoalIndicatorView::init() {
    wid_ = object().GetBelow<engine::Widget>();
    if (!wid_) return Log::Error("Could not find widget component on Goal Indicator");
    const auto buttons = object().GetAllBelow<engine::Button>(true);
    for (engine::Button* button : buttons) button->onClick.Set(Bind<&GoalIndicatorView::onClick>(this));
    if (buttons.empty()) Log::Error("Could not find button components on Goal Indicator or children");
}

void GoalIndicatorView::OnVisibilityChanged() {
    // The look is chosen for a hidden mark too, because IsPresent, OnlyShows and Rank read the
    // state from whichever look is active.
    DetermineState();
    const AdvModel& model = AdvModel::Instance();
    const bool isPlayed = model.activeGoal() && model.activeGoal()->id() == goalID;
    const bool isTalkOn = ExploringView::IsTalkOn();
    // Only the change from talk to no talk stores the time, from which LateFrame counts the pause.
    // It begins at minus infinity, so no pause holds a mark back at the start.
    if (std::exchange(wasTalkOn_, isTalkOn) && !isTalkOn) talkEnded_ = engine::Clock::Instance().GameTime();
    canBegin_ = model.showGoalIndicators() && !isPlayed && !isTalkOn;
    setVisible(SeenQuestUI() && canBegin_);
}

void GoalIndicatorView::OnQuestUIVisibilityChanged() {
    if (QuestModel::Instance().questStatusVisible()) return;
    // The first mark that hears of it has told the save already.
    if (!SeenQuestUI()) SetSeenQuestUI(true);
    OnVisibilityChanged();
}

void GoalIndicatorView::setVisible(bool visible) {
    // LateFrame returns early while this is false, so the alpha of 0 and the touch areas switched
    // off here stay as they are.
    shouldBeVisible_ = visible;
    if (wid_) wid_->SetAlpha(visible ? 1 : 0);
    SetTouchable(visible);
}

// What can't be seen isn't in the way of a finger either.
void GoalIndicatorView::SetTouchable(bool touchable) {
    // LateFrame calls this each time it gets that far, and the areas below are gone through only
    // when the value changes.
    if (std::exchange(isTouchable_, touchable) == touchable) return;
    for (engine::TouchArea* area : object().GetAllBelow<engine::TouchArea>(true)) area->SetEnabled(touchable);
}

void GoalIndicatorView::DetermineState() {
    const AdvModel& model = AdvModel::Instance();
    const auto goal = model.getGoalByID(goalID);
    if (!goal) return Log::Error("Could not find goal for: {}", goalID);
    // Asked before IsDone, so a finished goal that is played again shows as the present one.
    const bool isNow = goal == model.activeGoal() || goal == model.currentGoal;
    SwitchState(isNow                                  ? GoalIndicatorState::PRESENT
                : QuestModel::Instance().IsDone(*goal) ? GoalIndicatorState::PAST
                                                       : GoalIndicatorState::FUTURE);
}

void GoalIndicatorView::SwitchState(GoalIndicatorState state) {
    // All go off before one goes on, so an object that serves as the look for two states still
    // ends up shown.
    for (const auto& look : {past, present, future})
        if (look) look->SetActive(false);
    const auto& look = state == GoalIndicatorState::PAST      ? past
                       : state == GoalIndicatorState::PRESENT ? present
                                                              : future;
    if (look) look->SetActive(true);
    SetScaleReference(look);
}

void GoalIndicatorView::SetScaleReference(const engine::Ref<engine::Object>& look) {
    // LateFrame may have shrunk the old look, so it gets its full size back before a size is read.
    // Otherwise choosing the same look again would take the small size for the full one: 100
    // shrunk to 50 would be stored as 50 and shrink further from there.
    if (buttonWid_) buttonWid_->SetSize(fullWidth_, fullHeight_);
    buttonWid_ = look ? look->Get<engine::Widget>() : nullptr;
    if (!buttonWid_) return;
    fullWidth_ = buttonWid_->Width();
    fullHeight_ = buttonWid_->Height();
}

bool GoalIndicatorView::StandsOver(engine::Vec3 place) const {
    if (!TakesTaps() || !anchor) return false;
    // Points from the place up to the mark. An anchor 2.35 above the feet and 0.5 to the side
    // belongs to that person; one 3.5 above doesn't, nor does one 1 to the side.
    const engine::Vec3 way = anchor->Position() - place;
    return way.y > 0 && way.y < kHighest && engine::Vec2{way.x, way.z}.Length() < kOverPerson;
}

bool GoalIndicatorView::OnlyShows() const {
    return future && future->IsActiveSelf() && !future->Get<engine::Button>();
}

bool GoalIndicatorView::IsTalkWith(std::string_view actorID) const {
    const auto caller = Caller();
    return TakesTaps() && IsPresent() && caller && caller->id() == actorID;
}

GoalIndicatorView* GoalIndicatorView::Of(const ActorView& person) {
    // Who looks for something only asks people for it.
    if (AdvModel::Instance().IsGoalOn()) return nullptr;
    GoalIndicatorView* mark = nullptr;
    for (GoalIndicatorView* one : engine::World::Instance().FindAll<GoalIndicatorView>()) {
        // A talk with this very person wins at once, wherever the mark is. The others must stand
        // over the person and are compared by rank.
        if (one->IsTalkWith(person.actorID)) return one;
        if (one->OnlyShows() || !one->StandsOver(person.object().Position())) continue;
        // With equal ranks the later one wins, the same choice that IsBehindAnother makes for what
        // is drawn.
        if (!mark || one->Rank() >= mark->Rank()) mark = one;
    }
    return mark;
}

const GoalIndicatorView* GoalIndicatorView::ShownAt(engine::Vec2 point) {
    for (const GoalIndicatorView* mark : engine::World::Instance().FindAll<GoalIndicatorView>()) {
        const engine::Widget* seen = mark->OnlyShows() ? mark->Seen() : nullptr;
        const auto* screen = seen ? seen->object().GetAbove<engine::UiRoot>() : nullptr;
        // The point goes from the screen through the UI root into the mark's own space, where its
        // rectangle is measured.
        if (screen && seen->LocalRect().Contains(seen->object().ToLocal(screen->FromScreen(point)).XY())) return mark;
    }
    return nullptr;
}

engine::Vec3 GoalIndicatorView::TalkPlace() const {
    const AdvModel& model = AdvModel::Instance();
    const auto goal = model.getGoalByID(goalID);
    const GoalVO::CastMember* member = goal ? model.PlayersPart(*goal) : nullptr;
    const engine::Object* spot = member ? Gathering::FindSpot(member->spot) : nullptr;
    // Without a spot it is the ground below the mark: the height that GoWithCaller adds over a
    // person's feet is taken off again.
    return spot ? spot->Position() : anchor->Position() - kAboveActor;
}

// Two on each other can't be read.
bool GoalIndicatorView::IsBehindAnother() const {
    const auto middle = [](const engine::Widget& widget) {
        const auto corners = widget.Corners();
        return (corners[0] + corners[2]) * 0.5f;
    };
    bool isLater = false;
    for (const auto* other : engine::World::Instance().FindAll<GoalIndicatorView>()) {
        if (other == this) isLater = true;
        const engine::Widget* seen = other->Seen();
        // Once the loop has passed this mark, the others get one point more, so of two with rank 1
        // the later covers the earlier (1 + 1 > 1) and not the reverse. A present mark has 2 and
        // stays in front of a later future one, as 1 + 1 isn't more than 2.
        if (other == this || !seen || other->Rank() + isLater <= Rank()) continue;
        // Covered means nearer to the other's middle than half its width and its whole height.
        // Behind one of 80 by 60, a mark 30 aside and 50 up is covered, and one 45 aside isn't.
        // The caller makes sure that this mark has a look with a widget.
        const engine::Vec3 size = seen->Corners()[2] - seen->Corners()[0], way = middle(*seen) - middle(*buttonWid_);
        if (std::abs(way.x) < size.x / 2 && std::abs(way.y) < size.y) return true;
    }
    return false;
}

// Who is called by the mark to do now is always drawn.
bool GoalIndicatorView::IsOverNobody() const {
    return !IsPresent() && std::ranges::any_of(AdvModel::Instance().actors, [&](const auto& actor) {
        const engine::Object* body = actor->sceneObject.Get();
        // One such person under the mark is enough, even if somebody else there is drawn.
        return body && StandsOver(body->Position()) && ClearView::LeavesOut(*body);
    });
}

// Who calls from no place of their own may walk about, with the player for example.
void GoalIndicatorView::GoWithCaller() {
    const auto& goal = AdvModel::Instance().currentGoal;
    // Only the current goal's mark moves, and only if the goal names no location; all others keep
    // the place of their anchor.
    if (!goal || goal->id() != goalID || !goal->location.empty()) return;
    if (const auto caller = Caller(); caller && caller->sceneObject)
        anchor->SetPosition(caller->sceneObject->Position() + kAboveActor);
}

void GoalIndicatorView::LateFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!shouldBeVisible_ || !wid_ || !anchor || !camera) return;
    // Moves the anchor before its position is read, or size and sight would be reckoned from the
    // last frame's place.
    GoWithCaller();
    const engine::Vec3 from = camera->object().Position(), to = anchor->Position();
    const float distance = engine::Distance(from, to);
    if (buttonWid_) {
        // With the start at 10, a mark 25 away gets the scale 0.4, so a width of 120 becomes 48.
        // It is taken from the full size each time, so the shrinking doesn't add up over the
        // frames.
        const float scale = distance > startScaleAt ? startScaleAt / distance : 1;
        buttonWid_->SetSize(int(std::lround(float(fullWidth_) * scale)), int(std::lround(float(fullHeight_) * scale)));
    }
    const std::vector<engine::Rect> hud = HudPart::Places();
    // The way on stays in sight, also for who stands right before a person and looks up at the mark.
    if (IsPresent() && buttonWid_) {
        // Back to its own place before it is measured, or the last frame's sinking would count in
        // the new way down.
        present->SetLocalPosition({});
        const float down = HudPart::WayDown(hud, *buttonWid_);
        // If the way is longer, the look stays where it is, and the test against the same cards
        // below decides whether it goes.
        if (down <= kDeepest) present->SetLocalPosition({0, -down, 0});
    }
    // Tested after the shrinking and sinking, because both change what the mark lies behind.
    const bool isCovered =
        distance < kBesideCamera || IsOverNobody() ||
        (buttonWid_ && (HudPart::Hides(hud, *buttonWid_) || IsBehindAnother()));
    // A line and the question after it are one talk.
    const bool isPause = engine::Clock::Instance().GameTime() - talkEnded_ < ExploringView::LONGEST_PAUSE;
    // A covered or waiting mark takes no taps, while one that is only pale still does.
    SetTouchable(!isCovered && !isPause);
    if (isCovered || isPause) return wid_->SetAlpha(0);
    const engine::Vec3 aside = camera->object().Right() * kHalfWidth;
    const bool isHidden = IsHidden(from, to) && IsHidden(from, to - aside) && IsHidden(from, to + aside);
    wid_->SetAlpha(isHidden ? kBehindSomething : 1);
}

void GoalIndicatorView::onClick() {
    AdvModel& model = AdvModel::Instance();
    IAdvAnalyticsService& analytics = AdvAnalyticsService::Instance();
    analytics.LogEvent("GOAL", "CLICK_IN", goalID + "_" + model.id, 2, {{"GOAL_ID", goalID}});
    analytics.LogScreen("indicator");
    // Starts the goal whichever look was tapped: init gives the same handler to the buttons of all
    // looks, and a tap on a person calls it directly.
    model.StartGoal(goalID);
}

}  // namespace game
