#pragma once

#include "engine/core/instances.h"
#include "engine/scene/object.h"
#include "game/adventure/quest/active_quest.h"

namespace game {

class GoalVO;

/// What the setting `questMode` may say, in any case.
struct QuestMode {
    static constexpr std::string_view PROMPT = "PROMPT";
    static constexpr std::string_view ALWAYS = "ALWAYS";
    /// The list of steps opens only when the player opens it.
    static constexpr std::string_view NEVER = "NEVER";
};

/// The quest of the running adventure: its steps are the adventure's goals, and each has a saved state. Here it is
/// decided which step comes next, and whether the adventure is over. Its pictures follow the store.
class QuestModel {
public:
    static QuestModel& Instance() { return engine::Single<QuestModel>(); }

    const std::string moduleName = "QuestModel";

    /// By id.
    Dictionary<std::string, std::shared_ptr<QuestVO>> Quests;
    List<std::shared_ptr<QuestStepVO>> QuestSteps;
    /// The rows of the adventure's sheet, of which the first counts.
    List<std::shared_ptr<QuestVO>> QuestList;
    /// Those that the player has, by id.
    Dictionary<std::string, std::shared_ptr<ActiveQuest>> active;
    /// The one in the status window; none before the adventure's quest is given.
    std::shared_ptr<ActiveQuest> selectedQuest;
    /// The status window opens by itself when a goal was completed.
    bool autoPopStatusOnNewGoal = true;
    /// A new player sees no step as done before the first goal is.
    bool showGoalStatusAsGreyUntilAGoalisComplete = false;

    // Kept in the store below "runtime.quest.ui.", which the views follow.
    bool questStatusVisible() const;
    void SetQuestStatusVisible(bool visible);
    bool questIconVisible() const;
    void SetQuestIconVisible(bool visible);

    /// Forgets the quest; what is saved stays.
    void Clear();
    /// Makes the quest of the adventure whose sheet is loaded, gives it to the player, and completes the steps of goals
    /// that are complete.
    void PopulateQuests();
    void AddQuestVO(const std::shared_ptr<QuestVO>& quest);
    void ResolveAllData();
    /// Titles from the same rows in another language, and the goals' names.
    void TakeTexts(const List<std::shared_ptr<QuestVO>>& rows);
    /// Does nothing when the player has it.
    void grantQuest(const std::string& questId);
    /// None for a goal that is no step.
    std::optional<ActiveQuestStep> getActiveQuestStep(std::string_view goalId) const;
    /// It was played to its end, however far it is now that it may be played once more.
    bool IsDone(const GoalVO& goal) const;
    /// The quest begins anew, in the save too.
    void ClearState();
    /// In the player's language if the adventure asks for it; the goal's id when it has no name.
    std::string GetGoalName(const GoalVO& goal) const;
    /// Plays the step of a goal; one that is done begins at its start.
    void GoToActivity(const std::string& goalId);

    /// Loads the module "QuestUI", whose root starts this model, and leaves the focus to the adventure.
    void StartUI();
    void Start(engine::Object& root);
    /// The same for views that stand in a scene of their own.
    void Start();
    /// Forgets the quest, and its views go, also when they are still being loaded.
    void Quit();

private:
    engine::Ref<engine::Object> context_;
    /// An adventure runs that wants the views.
    bool isUIWanted_ = false;
};

}  // namespace game
