#pragma once

#include <memory>
#include <optional>

#include "engine/core/instances.h"

namespace game {

class ActiveQuestStep;
class AdvFiniteController;

/// The turning points of an adventure. Whoever brings one about calls it, and the controller does what follows before
/// the call returns:
///
///     AdvFiniteController::main().state().GoalCompleted();
///
///     StartCommandComplete → (the sheet) → SpreadSheetLoaded → (the scenes) → RuleCheckComplete → (the world)
///     → WorldIsSetUp → the player explores → GoalCompleted → the player explores …
///                                                          → the end screen → CompleteExit
class AdvGranularState {
public:
    explicit AdvGranularState(AdvFiniteController& controller) : control(controller) {}

    AdvFiniteController& control;

    void StartCommandComplete();
    void SpreadSheetLoaded();
    /// The world is set up after the call has returned; a failed check ends the adventure.
    void RuleCheckComplete(bool passedCheck);
    void WorldIsSetUp();
    /// The active goal's last script element is done.
    void GoalCompleted();
    /// The end screen was left.
    void CompleteExit(bool replay);
};

class IAdvControl {
public:
    virtual ~IAdvControl() = default;
    virtual AdvGranularState& state() const = 0;
    virtual void SetState(std::shared_ptr<AdvGranularState> state) = 0;
    virtual void Initialize() = 0;
};

/// What happens at each turning point. It keeps nothing of the adventure itself: where that stands is in the model.
class AdvFiniteController : public IAdvControl {
public:
    /// The running application's.
    static IAdvControl& main() { return engine::Single<AdvFiniteController>(); }
    AdvFiniteController() : state_(std::make_shared<AdvGranularState>(*this)) {}

    AdvGranularState& state() const override { return *state_; }
    void SetState(std::shared_ptr<AdvGranularState> state) override { state_ = std::move(state); }
    void Initialize() override {}

    void InitToFree();
    /// What the player is expected to do: the first goal along the chain of next goals that isn't done yet.
    void ChooseFirstGoal();
    void ConversationToGoalComplete();
    void updateGoalCompleteCount();
    void CheckAdvComplete(std::optional<ActiveQuestStep> step);
    void GoalCompleteToFree();
    void GoalCompleteToEndAdventureScreen();
    void EndAdventureScreenToExit(bool replay);

private:
    std::shared_ptr<AdvGranularState> state_;
};

}  // namespace game
