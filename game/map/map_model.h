#pragma once

#include "engine/core/instances.h"
#include "engine/core/routine.h"
#include "engine/scene/object.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/neighbours/i_map_model.h"

namespace game {

class ObjectiveVO;
struct SkillLevelVO;

/// Events of the shared dispatcher.
struct MapEvent {
    /// Whoever raises it ends the module.
    static constexpr std::string_view COMMAND_QUIT = "Map.COMMAND_QUIT";
    static constexpr std::string_view MODEL_ADVENTURES_CHANGED = "Map.MODEL_ADVENTURES_CHANGED";
    static constexpr std::string_view MODEL_MAP_CHANGED = "Map.MODEL_MAP_CHANGED";
    /// With the id of the activity to show.
    static constexpr std::string_view FOCUS = "Map.FOCUS";
    static constexpr std::string_view FOCUS_INSTANT = "Map.FOCUS_INSTANT";
    /// With an `Array` of two ids: the activity that was left and the one that was reached.
    static constexpr std::string_view TRANSITION = "Map.TRANSITION";
};

/// The world map, where the player is at home: it shows the places of one objective of the player's skill level, opens
/// the page before an activity and starts it. A pronunciation lesson stands on the map under its adventure's id with
/// "_pronun" behind it.
class MapModel : public IMapModel {
public:
    using Action = engine::Callback<void()>;

    static MapModel& Instance() { return engine::Single<MapModel>(); }
    void Begin();

    const std::string moduleName = "Map";

    /// Each time the module's scene has been loaded; the same instance goes on. Waits for the objectives sheet.
    void Start(engine::Object& root);
    void Quit();
    /// The module's root; none while it isn't loaded.
    engine::Object* context() const { return context_ && !context_->IsDoomed() ? context_.Get() : nullptr; }

    /// Runs when the player is on the map again, one a frame and in this order.
    void QueueActionForFocus(Action action) { onFocusActions_.push_back(std::move(action)); }
    void OnFocus();
    void OnLoseFocus();

    /// Loads the activity's module. What can't be launched is logged.
    void LaunchAdventure(const std::string& adventure);
    void LaunchPronunciation(const std::string& adventure);
    /// Another objectives row on top of the sheet, and an adventure with the lesson sheet of this id: for authors.
    void LoadAdventureSpreadsheet(const std::string& hash, bool isMale);

    /// Shows an activity's place, moving there with `tween`, and the objective of the skill level that it belongs to.
    void FocusAdventure(const std::string& adventure, bool tween);
    /// Goes on to the place behind this one, after a pronunciation lesson or after an adventure, whose own lesson comes
    /// first where there is one. Behind the last place of an objective nothing happens, and the callback waits for a
    /// later advance.
    void Advance(const std::string& previous, bool pronunciation, const Action& callback = {});
    void TransitionBetweenAdventures(const std::string& startingAdv, const std::string& targetAdv);

    // These open a page; the callback runs when it has gone, or at once when there is none.
    void ShowAdventurePlayConfirm(const std::string& adventure, const Action& callback = {}) override;
    void ShowPronunciationPlayConfirm(const std::string& adventure, const Action& callback = {}) override;
    void ShowAdventureComingSoon(const std::string& adventure, const Action& callback = {});
    void SelectAdventure(const std::string& adventure);
    void SelectPronunciation(const std::string& adventure);

    /// After the skill level has changed: moves to an activity, makes it the last one played, and opens it if asked.
    void SetSkillLevel(const std::string& adventureToFocus, bool openAdventureAfterFocus,
                       const Action& callback) override;
    /// Shows the first objective of a skill level; none is the player's own.
    void ChangeDifficulty(const std::shared_ptr<SkillLevelVO>& skillLevel = nullptr);
    void IncrementSkillLevel();
    void DecrementSkillLevel();
    void NextObjective();
    void PreviousObjective();
    void SetMap(const std::shared_ptr<ObjectiveVO>& objective);
    void SetAdventures(List<std::string> ids);

    /// Marks the activity that the player should take next.
    void UpdateHighlight();
    /// The last one that can be reached from a place in the list.
    void HighlightFromAdventure(const List<std::string>& adventures, int index);

    /// Of the objective that is shown.
    const List<std::string>& adventures() const { return adventures_; }
    /// That objective's place in the skill level.
    int index() const { return index_; }
    /// The name of its page template.
    const std::string& map() const { return map_; }
    void map(const std::string& name);

private:
    using ShowPage = void (MapModel::*)(const std::string&, const Action&);

    void OnObjectivesReady();
    void OnReady();
    void InitializeMap();
    void FocusHighlighted();

    void ProcessQueuedActions();
    engine::Routine ProcessFocusActions();

    void ShowPlayConfirm(const std::string& popup, const std::string& adventure, const Action& callback);
    void Select(const std::string& adventure, ShowPage showPage);
    void StepSkillLevel(std::string_view neighbour);
    void GoToSkillLevelOf(const std::string& adventure);
    void FocusPending();
    void FinishPending();

    engine::Routine AdvanceToNextAdventure(std::string previous, std::string next);
    engine::Routine AdvanceToPronunciation(std::string previous);
    void FinishAdvance(const std::string& next, ShowPage showPage);
    void ShowObjectiveOf(const std::string& adventure);

    engine::Ref<engine::Object> context_;
    List<std::string> adventures_;
    int index_ = 0;
    std::string map_;

    Queue<Action> onFocusActions_;
    engine::RoutineHandle focusRoutine_;
    /// What an advance leads to, until the player can see it.
    Action nextPage_;

    List<Action> advanceCallback_;
    std::string focusAdventure_;
    bool openAdventureAfterFocus_ = false;
    List<Action> focusCallback_;
};

}  // namespace game
