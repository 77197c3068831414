#pragma once

#include "game/learning/activities/activity_vo.h"

namespace game {

/// The player's progress in one activity. All of it is in the save, so that any number of these see the same; only a
/// running measurement of time is this object's own.
///
/// Answers, and the time spent, are counted for each play mode: "NORMAL", "SPEED", "ACCURACY" or "DUAL", which is speed
/// and accuracy together.
class ActivityState {
public:
    static constexpr std::string_view NORMAL = "NORMAL";
    static constexpr std::string_view SPEED = "SPEED";
    static constexpr std::string_view ACCURACY = "ACCURACY";
    static constexpr std::string_view DUAL = "DUAL";

    explicit ActivityState(std::shared_ptr<ActivityVO> activity);

    const std::shared_ptr<ActivityVO> activity;
    /// For three, two and one stars; none where the activity sets no limits of its own.
    std::optional<std::array<float, 3>> accuracyMods;
    std::optional<std::array<int, 3>> speedMods;
    /// Seconds since the application's start at which the measurement began; none before.
    std::optional<int> measuredSince;

    bool IsComplete() const;
    /// The next run begins at its first goal.
    void SetComplete();
    int GetAdvCompleteCount() const;
    void SetAdvCompleteCount(int count);
    int GetGoalsCompleted() const;
    void SetGoalsCompleted(int count);
    int GetGoalsTotal() const;
    void SetGoalsTotal(int count);
    void IncrementAttempts();
    bool IsNewUserAdv() const { return activity->id() == "new_user_adv"; }
    bool ResetOnStart() const { return activity->reset_on_start; }

    /// Empty until one was set.
    std::string GetActiveMod() const;
    void SetActiveMod(const std::string& mode);
    bool IsModActive() const;
    bool IsSpeedActive() const;
    bool IsAccActive() const;
    std::string GetPersistencePrefix() const;

    /// The activity waits for so many seconds by the wall clock, also while the game doesn't run.
    void SetTimer(int waitSeconds);
    void ClearTimer();
    bool HasTimer();
    int GetTimerRemainingSeconds();

    int GetNumberOfQuestions() const;
    void SetNumberOfQuestions(int count);
    int GetTotalCorrect() const;
    void IncTotalCorrect();
    int GetTotalWrong() const;
    void IncTotalWrong();
    void StartSpeedTimer();
    /// In seconds, over all runs since the mode's state was cleared.
    int GetTimeSpent() const;
    void SaveTimeSpent();
    void clearModState();
    /// The best ones are kept.
    int GetAccuracyPerc() const;
    void SetAccuracyPerc(int percent);
    int GetRecordedTime() const;
    void SetRecordedTime(int seconds);

    /// Right answers that so many stars take.
    int getAccuracyTarget3() const { return AccuracyTarget(0); }
    int getAccuracyTarget2() const { return AccuracyTarget(1); }
    int getAccuracyTarget1() const { return AccuracyTarget(2); }
    /// Seconds within which a run earns so many stars.
    int getSpeedTarget3() const { return SpeedTarget(0); }
    int getSpeedTarget2() const { return SpeedTarget(1); }
    int getSpeedTarget1() const { return SpeedTarget(2); }
    struct Stars {
        int acc = 0;
        int spd = 0;
        int duo = 0;
        bool operator==(const Stars&) const = default;
    };
    /// Scores the run that has ended. Its stars replace those of the run before, also when they are fewer; a mode that
    /// wasn't played keeps its own and gives 0.
    Stars CommitRewards();
    int GetAchievementAcc() const;
    int GetAchievementSpeed() const;
    /// The stars of the dual mode.
    int GetAchievementTotal() const;

    /// "12:05", or "01:12:05" from an hour on.
    static std::string GetTimeFormat(int seconds);

    /// The energy that a start costs.
    engine::Value Cost() const;
    /// Was a run left part-way?
    engine::Value CanContinue() const;
    engine::Value HasGoalProgress() const;
    engine::Value CompleteGoals() const;

    /// True once, when the activity no longer needs a purchase that it needed at the call before.
    bool CheckJustPurchasd();

private:
    std::string Key(std::string_view name) const;
    std::string ModeKey(std::string_view name) const;
    int AccuracyTarget(size_t place) const;
    int SpeedTarget(size_t place) const;
    int SaveStars(std::string_view name, int stars);
};

}  // namespace game
