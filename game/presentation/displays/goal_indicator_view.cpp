/*
 * Shows a goal's mark over its anchor in the scene and starts the goal when it is clicked. Events
 * and store keys decide through OnVisibilityChanged whether the mark may show at all and which of
 * its three looks it wears. LateFrame then sets size, alpha and touch for each frame from the
 * camera's distance and from what lies in front. Both sides share shouldBeVisible_, without which
 * LateFrame leaves the mark as setVisible put it.
 */
#include "game/presentation/displays/goal_indicator_view.h"

#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/vars.h"
#include "game/adventure/quest/quest_model.h"
#include "game/presentation/displays/hud_part.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

// The alpha of a mark with something of the scene between it and the camera.
constexpr float kBehindSomething = 0.1f;
/// Nearer to the camera a mark floats through the middle of the picture, over nobody.
constexpr float kBesideCamera = 2.5f;

/// Empty without an activity.
std::string SeenKey() {
    const auto& state = AdvModel::Instance().activityState;
    return state ? state->GetPersistencePrefix().append(GoalIndicatorView::PERSISTENCE_SHOWN_QUEST_UI_BOOL) : "";
}

}  // namespace

// Without an activity there is no key, which counts as not seen, so the marks stay hidden.
bool GoalIndicatorView::SeenQuestUI() const {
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
    globals.AddListener(Vars::Adventure::UI::SHOW_GOAL_INDICATORS, Bind<&GoalIndicatorView::OnVisibilityChanged>(this),
                        false);
    // A search is played while the player goes about freely.
    Dispatcher::Instance().AddListener(AdvEvent::MODEL_GOAL_CHANGED,
                                       Bind<&GoalIndicatorView::OnVisibilityChanged>(this));
    // Finds wid_ first, as setVisible sets its alpha only if it is there.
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

// The look is brought up to date even if the mark stays hidden. The mark of the goal being played
// is hidden, as the player is already in it.
void GoalIndicatorView::OnVisibilityChanged() {
    DetermineState();
    const AdvModel& model = AdvModel::Instance();
    const bool isPlayed = model.activeGoal() && model.activeGoal()->id() == goalID;
    setVisible(SeenQuestUI() && model.showGoalIndicators() && !isPlayed);
}

void GoalIndicatorView::OnQuestUIVisibilityChanged() {
    // Only the closing of the quest status counts as having seen it.
    if (QuestModel::Instance().questStatusVisible()) return;
    // The first mark that hears of it has told the save already.
    if (!SeenQuestUI()) SetSeenQuestUI(true);
    OnVisibilityChanged();
}

void GoalIndicatorView::setVisible(bool visible) {
    shouldBeVisible_ = visible;
    if (wid_) wid_->SetAlpha(visible ? 1 : 0);
    SetTouchable(visible);
}

// What can't be seen isn't in the way of a finger either.
void GoalIndicatorView::SetTouchable(bool touchable) {
    // Stores the new value and compares it with the old one, so that the walk through the touch
    // areas is made only on a change, though LateFrame calls this each frame.
    if (std::exchange(isTouchable_, touchable) == touchable) return;
    for (engine::TouchArea* area : object().GetAllBelow<engine::TouchArea>(true)) area->SetEnabled(touchable);
}

void GoalIndicatorView::DetermineState() {
    const AdvModel& model = AdvModel::Instance();
    const auto goal = model.getGoalByID(goalID);
    if (!goal) return Log::Error("Could not find goal for: {}", goalID);
    const bool isNow = goal == model.activeGoal() || goal == model.currentGoal;
    // Being the present goal is asked first and wins over being done. If the goal isn't found, the
    // look stays as it was.
    SwitchState(isNow                                  ? GoalIndicatorState::PRESENT
                : QuestModel::Instance().IsDone(*goal) ? GoalIndicatorState::PAST
                                                       : GoalIndicatorState::FUTURE);
}

void GoalIndicatorView::SwitchState(GoalIndicatorState state) {
    // Switches off the three looks before one goes on, so that an object used for two states still
    // ends up active.
    for (const auto& look : {past, present, future})
        if (look) look->SetActive(false);
    const auto& look = state == GoalIndicatorState::PAST      ? past
                       : state == GoalIndicatorState::PRESENT ? present
                                                              : future;
    if (look) look->SetActive(true);
    SetScaleReference(look);
}

void GoalIndicatorView::SetScaleReference(const engine::Ref<engine::Object>& look) {
    // Gives the old widget its full size back before measuring, as LateFrame may have shrunk it.
    // Otherwise a look 100 wide, drawn at 50, would be measured as 50 when the same state is set
    // again, and shrink further each time.
    if (buttonWid_) buttonWid_->SetSize(fullWidth_, fullHeight_);
    buttonWid_ = look ? look->Get<engine::Widget>() : nullptr;
    if (!buttonWid_) return;
    fullWidth_ = buttonWid_->Width();
    fullHeight_ = buttonWid_->Height();
}

void GoalIndicatorView::LateFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!shouldBeVisible_ || !wid_ || !anchor || !camera) return;
    const engine::Vec3 from = camera->object().Position(), to = anchor->Position();
    const float distance = engine::Distance(from, to);
    if (buttonWid_) {
        // Up to startScaleAt the mark keeps its full size, beyond it shrinks with distance: with
        // startScaleAt 10 and a distance of 20 the scale is 0.5, and 100 becomes 50. This starts
        // from the full size, so rounding doesn't pile up, and comes before the test for cover,
        // which measures the widget.
        const float scale = distance > startScaleAt ? startScaleAt / distance : 1;
        buttonWid_->SetSize(int(std::lround(float(fullWidth_) * scale)), int(std::lround(float(fullHeight_) * scale)));
    }
    // The way on stays in sight up to its middle, also for who stands right before a person and looks up at the mark.
    const bool isPresent = present && present->IsActiveSelf();
    const float slight = isPresent && buttonWid_ ? float(buttonWid_->Height()) / 2 : HudPart::kSlight;
    const bool isCovered =
        distance < kBesideCamera || (buttonWid_ && HudPart::Hides(HudPart::Places(), *buttonWid_, slight));
    // Only a covered mark loses its touch. One behind something in the scene is drawn faintly and
    // can still be pressed.
    SetTouchable(!isCovered);
    if (isCovered) return wid_->SetAlpha(0);
    // Areas that only notice who walks into them can't be seen.
    const bool isHidden = engine::Physics::Instance()
                              .Linecast(from, to, engine::Physics::kDefaultMask, engine::Physics::Triggers::Ignore)
                              .has_value();
    wid_->SetAlpha(isHidden ? kBehindSomething : 1);
}

void GoalIndicatorView::onClick() {
    AdvModel& model = AdvModel::Instance();
    IAdvAnalyticsService& analytics = AdvAnalyticsService::Instance();
    // Logged before the goal starts. Goal "g1" in model "a7" gives the label "g1_a7".
    analytics.LogEvent("GOAL", "CLICK_IN", goalID + "_" + model.id, 2, {{"GOAL_ID", goalID}});
    analytics.LogScreen("indicator");
    model.StartGoal(goalID);
}

}  // namespace game
