/*
 * Keeps what a player has reached in an activity and turns it into stars. Goal counts and attempts
 * live in Globals, the rest in the persistence model under keys that begin with the activity's id.
 * The counters for right and wrong answers and time spent also carry the active mod in their key,
 * so the mod must be set before they are counted or read. CommitRewards compares them with targets
 * that depend on the number of questions, the goal total or the activity's own mods, so those must
 * be in place before it runs.
 */
#include "game/learning/activities/activity_state.h"

#include <algorithm>
#include <limits>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/progress.h"

namespace game {

namespace {

using Goals = Progress::Activities;

PersistenceModel& Save() { return PersistenceModel::main(); }

// Callers add in 64 bits and cut down here, so a sum stops at the limits of int instead of
// overflowing: 2147483647 + 1 stays 2147483647.
int Clamped(int64_t value) {
    return int(std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// Unix time, for deadlines that are saved and must still hold in a later session, where SinceStart
// would have begun anew.
int Now() { return int(int64_t(engine::Clock::Instance().UtcNow().UnixSeconds())); }
/// The clock on the wall may be set while somebody plays.
int SinceStart() { return int(engine::Clock::Instance().SinceStart()); }

void Increment(const std::string& key) { Save().setInt(key, Clamped(int64_t(Save().getInt(key)) + 1)); }

// Completion and stars are written this way; the other saved values go in without the protection.
void SetProtected(const std::string& key, int value) {
    Save().SaveConflictProtection(key);
    Save().setInt(key, value);
}

std::string GoalKey(const ActivityVO& activity, std::string_view name) {
    return Progress::Activities::Of(activity.id()).append(name);
}
int GetGoals(const ActivityVO& activity, std::string_view name) {
    return Globals::Instance().Get<int>(GoalKey(activity, name));
}
void SetGoals(const ActivityVO& activity, std::string_view name, int value) {
    Globals::Instance().Set(GoalKey(activity, name), value);
}

}  // namespace

// The mods are read through the member, as activityVO has been moved from by then. Members are
// initialised in the order of their declaration, so activity must be declared before both mods.
// The pointer must not be null.
ActivityState::ActivityState(std::shared_ptr<ActivityVO> activityVO)
    : activity(std::move(activityVO)), accuracyMods(activity->getAccuracyMods()), speedMods(activity->getSpeedMods()) {}

std::string ActivityState::Key(std::string_view name) const { return engine::Format("{}_{}", activity->id(), name); }
// For an activity "a1" and the mod "m", "timeSpent" gives "a1_m_timeSpent"; with no mod set it
// gives "a1__timeSpent". Changing the mod thus switches to another set of counters and leaves the
// old ones in place.
std::string ActivityState::ModeKey(std::string_view name) const {
    return engine::Format("{}_{}", GetPersistencePrefix(), name);
}

bool ActivityState::IsComplete() const { return Save().getBool(Key("completed")); }
void ActivityState::SetComplete() {
    SetProtected(Key("completed"), 1);
    // With the count at 0 CanContinue says no, while CompleteGoals reports the total from now on.
    SetGoalsCompleted(0);
}
int ActivityState::GetAdvCompleteCount() const { return Save().getInt(Key("completeCount")); }
void ActivityState::SetAdvCompleteCount(int count) { Save().setInt(Key("completeCount"), count); }
int ActivityState::GetGoalsCompleted() const { return GetGoals(*activity, Goals::completegoals); }
void ActivityState::SetGoalsCompleted(int count) { SetGoals(*activity, Goals::completegoals, count); }
int ActivityState::GetGoalsTotal() const { return GetGoals(*activity, Goals::totalgoals); }
void ActivityState::SetGoalsTotal(int count) { SetGoals(*activity, Goals::totalgoals, count); }
void ActivityState::IncrementAttempts() {
    SetGoals(*activity, Goals::attempts, Clamped(int64_t(GetGoals(*activity, Goals::attempts)) + 1));
}

std::string ActivityState::GetActiveMod() const { return Save().getString(Key("mod")); }
void ActivityState::SetActiveMod(const std::string& mode) { Save().setString(Key("mod"), mode); }
bool ActivityState::IsModActive() const {
    const std::string mode = GetActiveMod();
    // No mod and NORMAL both count as not active.
    return !mode.empty() && mode != NORMAL;
}
bool ActivityState::IsSpeedActive() const {
    const std::string mode = GetActiveMod();
    return mode == SPEED || mode == DUAL;
}
bool ActivityState::IsAccActive() const {
    const std::string mode = GetActiveMod();
    return mode == ACCURACY || mode == DUAL;
}
std::string ActivityState::GetPersistencePrefix() const { return Key(GetActiveMod()); }

// Saves the moment of the end, not the length: 60 seconds set at 1000 give 1060.
void ActivityState::SetTimer(int waitSeconds) { Save().setInt(Key("timer"), Clamped(int64_t(Now()) + waitSeconds)); }
void ActivityState::ClearTimer() { Save().setInt(Key("timer"), 0); }
bool ActivityState::HasTimer() {
    const int deadline = Save().getInt(Key("timer"));
    // 0 stands for no timer.
    if (deadline == 0) return false;
    // The second of the deadline itself still counts as running.
    if (deadline >= Now()) return true;
    // Asking is what removes a timer that has run out, so this method changes the save.
    ClearTimer();
    return false;
}
int ActivityState::GetTimerRemainingSeconds() { return HasTimer() ? Save().getInt(Key("timer")) - Now() : 0; }

int ActivityState::GetNumberOfQuestions() const { return Save().getInt(Key("numberOfQ")); }
void ActivityState::SetNumberOfQuestions(int count) { Save().setInt(Key("numberOfQ"), count); }
int ActivityState::GetTotalCorrect() const { return Save().getInt(ModeKey("accuracyCorrect")); }
void ActivityState::IncTotalCorrect() { Increment(ModeKey("accuracyCorrect")); }
int ActivityState::GetTotalWrong() const { return Save().getInt(ModeKey("accuracyWrong")); }
void ActivityState::IncTotalWrong() { Increment(ModeKey("accuracyWrong")); }

void ActivityState::StartSpeedTimer() { measuredSince = SinceStart(); }
// Adds the running measurement to the saved time without saving it. Before StartSpeedTimer has
// been called, only the saved part counts.
int ActivityState::GetTimeSpent() const {
    const int running = measuredSince ? SinceStart() - *measuredSince : 0;
    return Clamped(int64_t(Save().getInt(ModeKey("timeSpent"))) + running);
}
void ActivityState::SaveTimeSpent() {
    Save().setInt(ModeKey("timeSpent"), GetTimeSpent());
    // Measuring starts over, or the seconds just saved would be added again next time. With 30
    // saved and 12 running, 42 is saved and the count goes on from there.
    StartSpeedTimer();
}
// Clears the counters of the active mod only. A running measurement isn't touched and goes on
// counting.
void ActivityState::clearModState() {
    for (const auto name : {"timeSpent", "accuracy", "accuracyWrong", "accuracyCorrect"})
        Save().setInt(ModeKey(name), 0);
}

int ActivityState::GetAccuracyPerc() const { return Save().getInt(Key("accuracyPerc")); }
void ActivityState::SetAccuracyPerc(int percent) {
    // The first value is taken whatever it is, later ones only if they are at least as good. The
    // key has no mod in it, so all mods share one best value.
    if (!Save().hasValue(Key("accuracyPerc")) || percent >= GetAccuracyPerc())
        Save().setInt(Key("accuracyPerc"), percent);
}
int ActivityState::GetRecordedTime() const { return Save().getInt(Key("recordedTime")); }
void ActivityState::SetRecordedTime(int seconds) {
    // As with the accuracy, the first time is always taken; after that only a shorter one replaces
    // it.
    if (!Save().hasValue(Key("recordedTime")) || seconds < GetRecordedTime())
        Save().setInt(Key("recordedTime"), seconds);
}

int ActivityState::AccuracyTarget(size_t place) const {
    static constexpr std::array kUsual{0.9f, 0.5f, 0.1f};
    // Place must be 0, 1 or 2. Without the activity's own mods, 25 questions give 22.5, 12.5 and
    // 2.5, which are cut to 22, 12 and 2.
    const float target = float(GetNumberOfQuestions()) * accuracyMods.value_or(kUsual)[place];
    // What is too large for an int has no other meaning than "more than all".
    return target < 2e9f ? int(std::max(target, -2e9f)) : std::numeric_limits<int>::max();
}
int ActivityState::SpeedTarget(size_t place) const {
    // The activity's own mods are in minutes. Without them each place allows one more minute per
    // goal: 5 goals give 300, 600 and 900 seconds.
    const int64_t minutes = speedMods ? (*speedMods)[place] : int64_t(GetGoalsTotal()) * int64_t(place + 1);
    return Clamped(minutes * 60);
}

// Writes the stars as they are, even if an earlier result was higher, and hands them back for the
// caller's total.
int ActivityState::SaveStars(std::string_view name, int stars) {
    SetProtected(Key(name), stars);
    return stars;
}

// Both single results must come before the dual one, which is made from them; under DUAL both
// branches run. The halving drops the remainder, so 3 and 2 stars give 2.
ActivityState::Stars ActivityState::CommitRewards() {
    Stars stars;
    if (IsAccActive()) {
        // Counted from the wrong answers, so a question without an answer counts as right.
        const int64_t right = int64_t(GetNumberOfQuestions()) - GetTotalWrong();
        // Asks for three stars first, and the first target that is reached decides.
        stars.acc = SaveStars("AchievementAcc", right >= getAccuracyTarget3()   ? 3
                                                : right >= getAccuracyTarget2() ? 2
                                                : right >= getAccuracyTarget1() ? 1
                                                                                : 0);
    }
    if (IsSpeedActive()) {
        // Read once, so that all three comparisons see the same time. Unlike the accuracy, which
        // may equal its target, the time must stay below it.
        const int time = GetTimeSpent();
        stars.spd = SaveStars("AchievementSpeed", time < getSpeedTarget3()   ? 3
                                                  : time < getSpeedTarget2() ? 2
                                                  : time < getSpeedTarget1() ? 1
                                                                             : 0);
    }
    // Of six stars: all of them, four, two.
    if (GetActiveMod() == DUAL) stars.duo = SaveStars("AchievementDual", (stars.acc + stars.spd) / 2);
    return stars;
}
int ActivityState::GetAchievementAcc() const { return Save().getInt(Key("AchievementAcc")); }
int ActivityState::GetAchievementSpeed() const { return Save().getInt(Key("AchievementSpeed")); }
int ActivityState::GetAchievementTotal() const { return Save().getInt(Key("AchievementDual")); }

std::string ActivityState::GetTimeFormat(int seconds) {
    // 125 seconds give "02:05". Minutes are taken modulo 60 because whole hours go in front: 3725
    // gives "01:02:05".
    const std::string text = engine::Format("{:02}:{:02}", seconds / 60 % 60, seconds % 60);
    return seconds / 3600 == 0 ? text : engine::Format("{:02}:{}", seconds / 3600, text);
}

engine::Value ActivityState::Cost() const {
    // A goal total other than 0 is taken as the sign of an earlier play and selects the replay
    // price.
    return Globals::Instance().Get(GetGoalsTotal() != 0 ? "sheet.config.adv_energy_replay.value"
                                                        : "sheet.config.adv_energy_firstplay.value");
}
engine::Value ActivityState::CanContinue() const { return GetGoalsCompleted() != 0; }
engine::Value ActivityState::HasGoalProgress() const { return GetGoals(*activity, Goals::attempts) > 0; }
engine::Value ActivityState::CompleteGoals() const { return IsComplete() ? GetGoalsTotal() : GetGoalsCompleted(); }

// Compares the saved need for a purchase with the present one. While one is needed, the first call
// saves that and returns false; the first call after the need is gone clears it and returns true,
// and later calls return false again.
bool ActivityState::CheckJustPurchasd() {
    const std::string key = Key("waitForPurchase");
    const bool wasWaiting = Save().getBool(key);
    const bool needsPurchase = activity->RequiresPurchase();
    // Nothing has changed, so nothing is written.
    if (wasWaiting == needsPurchase) return false;
    Save().setBool(key, needsPurchase);
    return wasWaiting;
}

}  // namespace game
