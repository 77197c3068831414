/*
 * Turns the words of a play script's line into calls of the game's own models, so that a script
 * can reach in one step what takes a learner minutes. The commands keep nothing between runs: what
 * they change lies in `Globals` and the models. A name that isn't in the dictionaries throws,
 * while an offer whose requirement isn't met is passed over quietly. `LearnerCommands` ties the
 * names to the classes.
 */
#include "game/devtools/learner_commands.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "game/adventure/adv_model.h"
#include "game/core/console/shell.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/resources/resource_model.h"

namespace game {

using engine::Field;

namespace {

using Args = std::vector<std::string>;

// Finds a record by its id, or throws `std::invalid_argument` with the id in the text, so that a
// misspelt script stops there and doesn't go on with a null pointer. The reference points into the
// dictionary.
template <class Record>
auto& Named(const Dictionary<std::string, Record>& records, const std::string& id) {
    const Record* record = records.Find(id);
    if (!record) throw std::invalid_argument("there is no \"" + id + "\"");
    return *record;
}

// Writes when the new value is greater than the stored one, so a worse run leaves the record of a
// better one alone.
void KeepBest(const std::string& key, int value) {
    Globals& globals = Globals::Instance();
    if (value > globals.Get<int>(key)) globals.Set(key, value);
}

// The words are taken by position. `wrong` and `seconds` start at 0, which stands for a run
// without mistakes that took no time.
struct RunArgs {
    std::string activity, mode;
    int wrong = 0, seconds = 0;
    static constexpr auto Fields() {
        return ListFields(Field("activity", &RunArgs::activity, {.position = 1}),
                          Field("mode", &RunArgs::mode, {.position = 2}),
                          Field("wrong", &RunArgs::wrong, {.position = 3}),
                          Field("seconds", &RunArgs::seconds, {.position = 4}));
    }
};

// Plays a whole run on an `ActivityState` without showing a question: counts the answers,
// completes the run, takes its rewards, then stores the bests and queues the reward's commands in
// a new shell.
class FinishActivityCommand : public ShellCommand {
    void Exec(const Args& args) override {
        constexpr int kQuestions = 10;
        const auto run = ArgParse<RunArgs>(args);
        const auto& activity = Named(ObjectivesModel::Instance().activities, run.activity);
        ActivityState state(activity);
        state.IncrementAttempts();
        state.SetActiveMod(run.mode);
        state.clearModState();
        state.SetNumberOfQuestions(kQuestions);
        // The wrong answers come first: with 3 wrong, questions 0 to 2 count as wrong and 3 to 9
        // as correct.
        for (int i = 0; i < kQuestions; ++i) i < run.wrong ? state.IncTotalWrong() : state.IncTotalCorrect();
        // Has to come before the next line, which moves the start back by the seconds asked for,
        // so that the run needn't really last that long.
        state.StartSpeedTimer();
        *state.measuredSince -= run.seconds;

        state.SetComplete();
        // Raised before the reward is chosen, so the first completion reads 1 below.
        state.SetAdvCompleteCount(state.GetAdvCompleteCount() + 1);
        const int stars = state.CommitRewards().acc;
        // 3 wrong of 10 give 100 - 300 / 10 = 70.
        const int percent = 100 - 100 * run.wrong / kQuestions;
        state.SetAccuracyPerc(percent);
        state.SetRecordedTime(state.GetTimeSpent());
        const std::string progress = Progress::Activities::Of(run.activity);
        KeepBest(progress + "stars", stars);
        KeepBest(progress + "perc", percent);
        KeepBest(progress + "complete_count", state.GetAdvCompleteCount());
        const bool isFirst = state.GetAdvCompleteCount() == 1;
        const std::string& reward = isFirst ? activity->first_time_reward : activity->subsequent_reward;
        Shell::New()->Queue(reward);
    }
};

struct EnergyArgs {
    int charges = 0;
    static constexpr auto Fields() { return ListFields(Field("charges", &EnergyArgs::charges, {.position = 1})); }
};

class UseEnergyCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const RecharginResource& energy = *ResourceModel::Instance().Energy;
        const int now = int(engine::Clock::Instance().UtcNow().UnixSeconds());
        // The stored value is the time when the energy is full again, so using charges moves it
        // on. With now at 1000, full at 1300 and 600 seconds a charge, two charges give 2500. Had
        // it been full since 900, counting would begin at 1000 and give 2200.
        const int begin = std::max(energy.timeWhenFullEpochSeconds(), now);
        Globals::Instance().Set(energy.id, begin + ArgParse<EnergyArgs>(args).charges * energy.perChargeTimeSeconds);
    }
};

class BuyCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const auto& offer = Named(ResourceModel::Instance().purchasables, ArgParseWord(args));
        if (offer->requirementMet()) offer->SoftPurchase();
    }
};

class EvaluateCommand : public ShellCommand {
    void Exec(const Args& args) override {
        // The result is dropped; what counts is what the expression does.
        ExpressionEngine::Instance().evaluate(ArgParseWord(args), ExpressionOptions::ANY);
    }
};

class CheckCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const std::string condition = ArgParseWord(args);
        // A condition that fails is logged and doesn't throw, so the command itself ends normally.
        if (!ExpressionEngine::Instance().evaluate(condition, ExpressionOptions::TEST).boolResult)
            engine::Log::Error("{} doesn't hold", condition);
    }
};

class StartGoalCommand : public ShellCommand {
    void Exec(const Args& args) override { AdvModel::Instance().StartGoal(ArgParseWord(args)); }
};

}  // namespace

CommandTable LearnerCommands() {
    return {{"finish_activity", MakeCommand<FinishActivityCommand>},
            {"use_energy", MakeCommand<UseEnergyCommand>},
            {"buy", MakeCommand<BuyCommand>},
            {"evaluate", MakeCommand<EvaluateCommand>},
            {"check", MakeCommand<CheckCommand>},
            {"start_goal", MakeCommand<StartGoalCommand>}};
}

}  // namespace game
