/*
 * Checks how the state of an activity turns answers and time into stars, and what it keeps in the
 * save. Stars need a fixed order: set the mode, clear its state, set the totals, count mistakes or
 * start the timer, then commit. States made here share one activity id and therefore one save, so
 * a second state can show what survived the first. Waiting follows the wall clock, which the
 * fixture pins, while playing time follows the frames.
 */
#include "game/learning/activities/activity_state.h"

#include "engine/core/clock.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

constexpr int64_t kNow = 1'700'000'000;

class ActivityStateTest : public GameTest {
public:
    ActivityStateTest() { SetTime(kNow); }

    // Moves the wall clock only; time measured during play advances through app.Step.
    static void SetTime(int64_t seconds) { Clock::Instance().SetWallClock(DateTime::FromUnixSeconds(double(seconds))); }
    // Each call builds a new state for the same id, so it sees what earlier ones saved. Empty
    // limits leave the defaults in force.
    ActivityState Make(const std::string& accuracy = {}, const std::string& speed = {}) {
        const auto activity = std::make_shared<ActivityVO>("a1");
        activity->accuracy_mod = accuracy;
        activity->speed_mod = speed;
        return ActivityState(activity);
    }
    PersistenceModel& save = PersistenceModel::main();
};

TEST_F(ActivityStateTest, AccuracyStarsCountTheQuestionsWithoutAWrongAnswer) {
    const struct {
        const char* mods;
        int questions, wrong, stars;
    } cases[] = {
        {"", 10, 0, 3},         {"", 10, 1, 3},          {"", 10, 2, 2},          {"", 10, 5, 2},
        {"", 10, 6, 1},         {"", 10, 9, 1},          {"", 10, 10, 0},         {"", 0, 0, 3},
        {"50_25_5", 20, 10, 3}, {"50_25_5", 20, 11, 2},  {"50_25_5", 20, 15, 2},  {"50_25_5", 20, 19, 1},
        {"50_25_5", 20, 20, 0}, {"no_num_ber", 10, 1, 3},
    };
    for (const auto& [mods, questions, wrong, stars] : cases) {
        ActivityState state = Make(mods);
        state.SetActiveMod("ACCURACY");
        // The cases share one save, so the mistakes of the case before must be cleared first.
        state.clearModState();
        state.SetNumberOfQuestions(questions);
        for (int i = 0; i < wrong; ++i) state.IncTotalWrong();
        EXPECT_EQ(state.CommitRewards(), (ActivityState::Stars{stars, 0, 0})) << mods << " " << questions << " " << wrong;
        EXPECT_EQ(state.GetAchievementAcc(), stars);
    }
    EXPECT_EQ(save.getString("R_SAVE_a1_AchievementAcc"), "1");
}

TEST_F(ActivityStateTest, SpeedStarsNeedATimeBelowTheLimit) {
    const struct {
        const char* mods;
        int time, stars;
    } cases[] = {{"", 179, 3},     {"", 180, 2},     {"", 359, 2},     {"", 360, 1},     {"", 539, 1},     {"", 540, 0},
                 {"1_2_4", 59, 3}, {"1_2_4", 60, 2}, {"1_2_4", 239, 1}, {"1_2_4", 240, 0}, {"9999999_1_1", 1 << 30, 0}};
    for (const auto& [mods, time, stars] : cases) {
        ActivityState state = Make({}, mods);
        state.SetActiveMod("SPEED");
        state.clearModState();
        state.SetGoalsTotal(3);
        state.StartSpeedTimer();
        app.Step(time);
        EXPECT_EQ(state.CommitRewards(), (ActivityState::Stars{0, stars, 0})) << mods << " " << time;
        EXPECT_EQ(state.GetAchievementSpeed(), stars);
    }
}

TEST_F(ActivityStateTest, TheDualModeSumsBoth) {
    const struct {
        int wrong, time;
        ActivityState::Stars stars;
    } cases[] = {{0, 0, {3, 3, 3}}, {2, 0, {2, 3, 2}}, {0, 400, {3, 1, 2}}, {2, 400, {2, 1, 1}}, {9, 600, {1, 0, 0}}};
    for (const auto& [wrong, time, stars] : cases) {
        ActivityState state = Make();
        state.SetActiveMod("DUAL");
        state.clearModState();
        state.SetNumberOfQuestions(10);
        state.SetGoalsTotal(3);
        for (int i = 0; i < wrong; ++i) state.IncTotalWrong();
        state.StartSpeedTimer();
        app.Step(time);
        EXPECT_EQ(state.CommitRewards(), stars) << wrong << " " << time;
        EXPECT_EQ(state.GetAchievementTotal(), stars.duo);
    }
    // The normal mode earns no stars, but the accuracy star from the last case above can still be
    // read.
    ActivityState state = Make();
    state.SetActiveMod("NORMAL");
    EXPECT_EQ(state.CommitRewards(), ActivityState::Stars());
    EXPECT_EQ(state.GetAchievementAcc(), 1);
}

TEST_F(ActivityStateTest, TimeIsCountedByModeAndOnlyWhileItIsMeasured) {
    ActivityState state = Make();
    // Saving before the timer has started adds nothing.
    state.SaveTimeSpent();
    EXPECT_EQ(state.GetTimeSpent(), 0);
    state.StartSpeedTimer();
    app.Step(30);
    // Setting the wall clock back an hour must not change the measured 30 seconds.
    SetTime(kNow - 3600);
    EXPECT_EQ(state.GetTimeSpent(), 30);
    state.SaveTimeSpent();
    app.Step(10);
    EXPECT_EQ(state.GetTimeSpent(), 40);
    // The 10 seconds since the last save are part of the total of 40 but not yet of the stored
    // value.
    EXPECT_EQ(save.getString("a1__timeSpent"), "30");
    state.SetActiveMod("SPEED");
    // Saved time belongs to its mode: SPEED has none, so only the 10 running seconds remain. A new
    // state has no running timer and does not see even those.
    EXPECT_EQ(state.GetTimeSpent(), 10);
    EXPECT_EQ(Make().GetTimeSpent(), 0);
}

TEST_F(ActivityStateTest, ModesCountApart) {
    const struct {
        const char* mode;
        bool active, speed, accuracy;
    } cases[] = {{"", false, false, false},       {"NORMAL", false, false, false}, {"SPEED", true, true, false},
                 {"ACCURACY", true, false, true}, {"DUAL", true, true, true}};
    ActivityState state = Make();
    for (const auto& [mode, active, speed, accuracy] : cases) {
        state.SetActiveMod(mode);
        EXPECT_EQ(state.IsModActive(), active) << mode;
        EXPECT_EQ(state.IsSpeedActive(), speed) << mode;
        EXPECT_EQ(state.IsAccActive(), accuracy) << mode;
        state.IncTotalCorrect();
        // Every mode has a counter of its own; a shared one would have reached 5 by the last
        // round.
        EXPECT_EQ(state.GetTotalCorrect(), 1) << mode;
    }
    EXPECT_EQ(save.getString("a1_DUAL_accuracyCorrect"), "1");
}

TEST_F(ActivityStateTest, TheWaitGoesOnWhileTheGameIsClosed) {
    Make().SetTimer(30);
    // After exactly 30 seconds the timer still exists with nothing left; it goes only when that
    // second has passed.
    SetTime(kNow + 30);
    EXPECT_TRUE(Make().HasTimer());
    EXPECT_EQ(Make().GetTimerRemainingSeconds(), 0);
    SetTime(kNow + 10);
    EXPECT_EQ(Make().GetTimerRemainingSeconds(), 20);
    SetTime(kNow + 31);
    // Asking for the rest is what clears an expired timer, so this has to come before the look
    // into the save.
    EXPECT_EQ(Make().GetTimerRemainingSeconds(), 0);
    EXPECT_FALSE(save.hasValue("a1_timer"));
    EXPECT_FALSE(Make().HasTimer());
    // The longest wait ends at a time beyond the range of 32 bits, so the end must be kept in a
    // wider type.
    Make().SetTimer(INT32_MAX);
    EXPECT_TRUE(Make().HasTimer());
}

TEST_F(ActivityStateTest, TheBestAccuracyAndTimeAreKept) {
    ActivityState state = Make();
    // The highest accuracy and the lowest time win, whatever their order: 60 does not replace 70,
    // nor 120 the 100.
    for (const int percent : {70, 60, 90}) state.SetAccuracyPerc(percent);
    for (const int seconds : {100, 120, 80}) state.SetRecordedTime(seconds);
    EXPECT_EQ(state.GetAccuracyPerc(), 90);
    EXPECT_EQ(state.GetRecordedTime(), 80);
}

TEST_F(ActivityStateTest, ACompletedActivityBeginsAnew) {
    globals.Set("sheet.config.adv_energy_replay.value", "2");
    globals.Set("sheet.config.adv_energy_firstplay.value", "1");
    ActivityState state = Make();
    EXPECT_EQ(state.Cost(), Value("1"));
    EXPECT_EQ(state.HasGoalProgress(), Value(false));
    // One attempt is enough to change the cost from that of a first play to that of a replay.
    state.IncrementAttempts();
    state.SetGoalsTotal(4);
    state.SetGoalsCompleted(3);
    EXPECT_EQ(state.Cost(), Value("2"));
    EXPECT_EQ(state.CanContinue(), Value(true));
    EXPECT_EQ(state.HasGoalProgress(), Value(true));
    EXPECT_EQ(state.CompleteGoals(), Value(3));
    state.SetComplete();
    EXPECT_TRUE(state.IsComplete());
    EXPECT_EQ(state.CanContinue(), Value(false));
    // Completing counts all 4 goals as done although only 3 were reported, and there is nothing
    // left to continue.
    EXPECT_EQ(state.CompleteGoals(), Value(4));
    EXPECT_EQ(save.getString("R_SAVE_a1_completed"), "1");
}

TEST_F(ActivityStateTest, TimesAreWrittenWithTwoDigitsEach) {
    // Hours appear only from one hour on: 725 seconds are 12:05, and 3725 are 1 hour, 2 minutes
    // and 5 seconds. Hours may grow beyond two digits.
    for (const auto& [seconds, text] : {std::pair(0, "00:00"), {59, "00:59"}, {725, "12:05"}, {3725, "01:02:05"}, {360000, "100:00:00"}})
        EXPECT_EQ(ActivityState::GetTimeFormat(seconds), text);
}

}  // namespace
