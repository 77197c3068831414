/*
 * Fills the page at an adventure's end and carries out the player's answer. `SetParams` sets the
 * labels, sections, stars and trophies, `init` wires the buttons and shows the page, and `Frame`
 * counts down to a return without an answer. The ways on end in `OnReplayPressed` or
 * `OnReturnPressed`, which share `exited_`: whichever comes first sets it, and later ones do
 * nothing. Apart from that, `onSkipAll` hurries the page's tweens in two stages.
 */
#include "game/presentation/displays/results/adventure_reward_popup_view.h"

#include "engine/core/clock.h"
#include "engine/text/number.h"
#include "engine/widgets/touch/key_focus.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/config_data_service.h"
#include "game/learning/resources/resource_model.h"
#include "game/ui/util.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Ref;

namespace {

void Show(const Ref<engine::Object>& section, bool isShown) {
    if (section) section->SetActive(isShown);
}
void SetNumber(const Ref<engine::Label>& label, int number) {
    if (label) label->SetText(engine::text::FromNumber(number));
}

}  // namespace

void AdventureRewardPopupView::SetParams(const engine::Value& parameters) {
    p = parameters.Object<AdventureRewardPopupParameters>();
    if (!p) return;
    const std::string& id = AdvModel::Instance().id;
    // With the id "a1", a view on the page that asks for "this.progress.x" gets
    // "progress.activities.a1.x".
    Util::SetDataProviderParent(object(), Dictionary<std::string, std::string>{
                                              {"sheet", "sheet.activities." + id},
                                              {"progress", "progress.activities." + id},
                                              {"state", "state.activities." + id}});
    SetNumber(newWordsNumLabel, p->newWordsNum);
    game::Show(newWordsSection, p->newWordsNum > 0);
    SetNumber(conversationsNumLabel, p->conversationsNum);
    // After a failed run these labels and sections stay as they were; the stars and the trophy are
    // still set below.
    if (!p->failed) {
        SetNumber(accuracyLabel, p->accuracyPercentage);
        if (elapsedTimeLabel) elapsedTimeLabel->SetText(p->speedElapsedTime);
        game::Show(speedSection, p->showSpeed);
        game::Show(trophySection, p->showTrophy);
    }
    for (const auto& section : {accuracySection, scoreSection}) game::Show(section, p->showAccuracy);
    game::Show(stampSection, !p->showAccuracy);
    game::Show(modsSection, p->showMods);

    // `light` only switches on, so without this a second call with fewer stars would leave the old
    // ones lit.
    resetStarsAndTrophies();
    // Both ends are kept within the array: a count of 5 lights up to the third star, and -1 lights
    // nothing. Slot 0 of the stars is empty, so a count of 0 lights none either.
    const auto light = [](const Sprites& sprites, int from, int to) {
        for (int i = std::max(from, 0); i <= std::min(to, int(sprites.size()) - 1); ++i)
            if (const auto& sprite = sprites[size_t(i)]) sprite->object().SetActive(true);
    };
    light(AccuracyStars(), 0, p->accuracyStarsCount);
    light(SpeedStars(), 0, p->speedStarsCount);
    // The same level at both ends lights a single trophy: 2 gives silver alone, while 0 and 1 both
    // give bronze.
    light(Trophies(), p->trophyLevel, p->trophyLevel);
}

void AdventureRewardPopupView::resetStarsAndTrophies() {
    for (const Sprites& sprites : {AccuracyStars(), SpeedStars(), Trophies()})
        for (const auto& sprite : sprites)
            if (sprite) sprite->object().SetActive(false);
}

void AdventureRewardPopupView::Start() {
    init();
    activityID = AdvModel::Instance().id;
    xpCount = ResourceModel::Instance().getResourceValue("SOFT");
}

void AdventureRewardPopupView::init() {
    constexpr auto kNoLinks = "UI gameobject links not setup properly in AdventureRewardsPopupView";
    const auto wire = [](const Ref<engine::Button>& button, const Callback& onClick) {
        if (button) button->onClick.AddOnce(onClick);
    };
    const auto toMap = Bind<&AdventureRewardPopupView::onReturnToMap>(this);
    if (!returnToMapButton || !tutorialReturnToMapButton) Log::Error(kNoLinks);
    if (!replayActivityButton) Log::Error(kNoLinks);
    // Before the buttons get their own: a click list that an event has replaced would lose them.
    BaseMenuView::init();
    wire(returnToMapButton, toMap);
    if (returnToMapButton) returnToMapButton->object().Add<engine::BackKey>();
    wire(tutorialReturnToMapButton, toMap);
    wire(replayActivityButton, Bind<&AdventureRewardPopupView::onReplayActivity>(this));
    wire(replayAccuracyButton, Bind<&AdventureRewardPopupView::onReplayAccuracy>(this));
    wire(replaySpeedButton, Bind<&AdventureRewardPopupView::onReplaySpeed>(this));
    wire(replayBothButton, Bind<&AdventureRewardPopupView::onReplayBoth>(this));
    BaseMenuView::Show();
    ResetSkipState();
    game::Show(returnToMapButtonSection, false);
}

void AdventureRewardPopupView::Frame() {
    // Ends the count once it is over, so the return is asked for only on the frame that crosses
    // `lifetime`: with 8 seconds, the one that goes from 7.99 to 8.01.
    if (exited_ || lifetime < 0 || timer_ >= lifetime) return;
    timer_ += engine::Clock::Instance().Frame();
    if (timer_ >= lifetime) OnReturnPressed();
}

int AdventureRewardPopupView::GetCost() {
    const std::string cost = ConfigDataService::Instance().Get("adv_energy_replay").value_or("");
    const auto number = engine::text::ParseInt(cost);
    // The flag is touched only when the number can't be read, and keeps repeated calls from
    // logging it again.
    if (!number && !std::exchange(isCostLogged_, true))
        Log::Error("What playing again costs is no number: \"{}\"", cost);
    return number.value_or(0);
}

void AdventureRewardPopupView::onReturnToMap() {
    ResetSkipState();
    OnReturnPressed();
}

void AdventureRewardPopupView::onReplayActivity() {
    // A failed run is played again for accuracy; otherwise this button leads to the map.
    if (p && p->failed) return Replay(ActivityState::ACCURACY);
    onReturnToMap();
}
void AdventureRewardPopupView::onReplayAccuracy() { Replay(ActivityState::ACCURACY); }
void AdventureRewardPopupView::onReplaySpeed() { Replay(ActivityState::SPEED); }
void AdventureRewardPopupView::onReplayBoth() { Replay(ActivityState::DUAL); }

void AdventureRewardPopupView::Replay(std::string_view mode) {
    // Asked here as well as in `OnReplayPressed`, since after a first answer neither the event may
    // go out nor the mode be changed.
    if (exited_) return;
    // A listener that fails must not keep the replay from going ahead.
    engine::Guarded("asking to play again",
                    [&] { Dispatcher::Instance().Dispatch(REPLAY_PRESSED, std::string(mode)); });
    // Fetched before leaving, so that the mode is set on this adventure's state even if the model
    // holds another one afterwards.
    const auto state = AdvModel::Instance().activityState;
    OnReplayPressed();
    // Not before: leaving clears what belongs to the mode of the run that has ended.
    if (state) state->SetActiveMod(std::string(mode));
}

void AdventureRewardPopupView::OnReplayPressed() {
    if (std::exchange(exited_, true)) return;
    // Whether the energy could be used decides if the exit leads into another run; the page closes
    // either way.
    const bool replay = ResourceModel::Instance().Energy->use(GetCost());
    Close();
    AdvFiniteController::main().state().CompleteExit(replay);
}

void AdventureRewardPopupView::OnReturnPressed() {
    if (std::exchange(exited_, true)) return;
    AdvAnalyticsService::Instance().LogEvent("MAP", "CLICK_OUT", "", 0);
    // Whatever goes wrong on the way out, the page doesn't stay.
    engine::Guarded("leaving the adventure", [] { AdvFiniteController::main().state().CompleteExit(false); });
    Close();
}

void AdventureRewardPopupView::onSkipAll() {
    // Both stages are done, so further taps change nothing until `ResetSkipState`.
    if (curSkipStage == skipStates::skip2) return;
    const bool isFirst = curSkipStage == skipStates::noSkip;
    curSkipStage = isFirst ? skipStates::skip1 : skipStates::skip2;
    for (const auto& group : otherTweenReference)
        if (group) ResetDelayAndPlayTweens(isFirst ? group->tweensIn : group->tweensOut);
    if (!isFirst && mapButtonTweenReference) ResetDelayAndPlayTweens(mapButtonTweenReference->tweensIn);
}

void AdventureRewardPopupView::ResetDelayAndPlayTweens(const std::vector<Ref<engine::Tween>>& tweens) {
    for (const auto& tween : tweens)
        if (tween) SetTweenToEnd(*tween);
}

// Takes away the wait rather than the movement: a tween that still waits plays from its beginning
// at once.
void AdventureRewardPopupView::SetTweenToEnd(engine::Tween& tween) {
    // One without a delay has nothing to skip. The zero set below also makes a repeated call end
    // here, so the tween isn't started over.
    if (tween.delay <= 0) return;
    tween.delay = 0;
    // One that has begun by itself goes on.
    if (tween.Place() > 0) return;
    tween.ResetToBeginning();
    tween.PlayForward();
}

}  // namespace game
