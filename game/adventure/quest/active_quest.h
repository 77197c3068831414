#pragma once

#include "game/adventure/quest/quest_vo.h"

namespace game {

/// How far a quest, or one of its steps, has come.
enum class ObjectiveState {
    /// Not given yet; a step that isn't open yet.
    NotAquired,
    New,
    /// Given and seen.
    InProgress,
    Updated,
    FinishedNotRewarded,
    Rewarded
};
constexpr auto EnumMembers(ObjectiveState) {
    using engine::EnumMember;
    return std::array{EnumMember{"NotAquired", 0}, EnumMember{"New", 1},
                      EnumMember{"InProgress", 2}, EnumMember{"Updated", 3},
                      EnumMember{"FinishedNotRewarded", 4}, EnumMember{"Rewarded", 5}};
}
constexpr bool IsFinished(ObjectiveState state) {
    return state == ObjectiveState::FinishedNotRewarded || state == ObjectiveState::Rewarded;
}

/// The saved state of a quest or a step.
class ObjectiveProgress {
public:
    explicit ObjectiveProgress(std::string key) { scalar_.id = std::move(key); }

    ObjectiveState state() const { return ObjectiveState(scalar_.value()); }
    void SetState(ObjectiveState state) { scalar_.SetValue(int(state)); }
    /// The player has seen it. True when there was something new to see.
    bool ProgressViewed();

private:
    Scalar scalar_;
};

/// Progress that is counted, towards a target.
struct QuestProgress {
    int currentValue = 0;
    int targetValue = 1;
    ObjectiveState state = ObjectiveState::NotAquired;

    /// A smaller value than before changes nothing.
    void updateProgress(int value);
    void ProgressViewed();
};

/// A quest that the player has.
class ActiveQuest {
public:
    explicit ActiveQuest(std::shared_ptr<QuestVO> quest);

    std::shared_ptr<QuestVO> VO;
    ObjectiveProgress progress;
    /// One for each step that the quest had when it was given.
    List<ObjectiveProgress> stepProgress;

    /// Also without any step.
    bool AllGaolsComplete() const;
    /// Opens the first step that is to be done, unless one is open. False when all are done.
    bool ActivateNextStep();
};

/// A step of a quest that the player has. Without such a quest it is empty, and does nothing.
class ActiveQuestStep {
public:
    explicit ActiveQuestStep(std::shared_ptr<QuestStepVO> step);

    std::shared_ptr<ActiveQuest> quest;
    std::shared_ptr<QuestStepVO> stepVO;
    std::optional<ObjectiveProgress> progress;

    /// The step is done. True when the quest goes on.
    bool completeAndAdvance();
};

}  // namespace game
