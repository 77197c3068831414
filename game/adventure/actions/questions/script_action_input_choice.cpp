/*
 * Asks a multiple-choice question and turns the chosen place back into the answer it stands for.
 * Execute gives the page the right answer, the wrong ones and a shuffle seed, and leaves the
 * options' texts in the store for spoken answers. Later, Respond and OnRecorded work from the
 * answer index kept by the base class: the first notes what was learned or mistaken and picks the
 * recording, the second prepares what follows.
 */
#include "game/adventure/actions/questions/script_action_input_choice.h"

#include <random>

#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/speech/spoken_answers.h"

namespace game {

namespace {
// The shift drops the top bit, so the unsigned number fits a non-negative int: 4294967295 becomes
// 2147483647.
int NewSeed() { return int(std::random_device()() >> 1); }
}  // namespace

ScriptActionInputChoice::ScriptActionInputChoice(const ScriptActionArguments& arguments)
    : ScriptActionInputBase(arguments), correctAnswer(arguments.params[1].ScriptContent()),
      incorrectAnswers(arguments.params[2].ScriptContents), doShuffle(arguments.params[3].Boolean), seed_(NewSeed()) {}

bool ScriptActionInputChoice::Execute() {
    ScriptActionInputBase::Execute();
    ConversationUIParams params = NewParams(ConversationUIMode::CHOICE);
    params.correctAnswers = {correctAnswer};
    params.incorrectAnswers = incorrectAnswers;
    params.shuffle = doShuffle;
    const auto& activity = AdvModel::Instance().activityState;
    // The kept seed gives the same order each time this object asks; without an activity, or with
    // a mod active, every run draws a new one.
    params.randomSeed = activity && !activity->IsModActive() ? seed_ : NewSeed();

    const bool player = params.playerIsMale;
    List<std::string> options{correctAnswer->textInstructed(player, ActorIsMale())};
    for (const auto& answer : incorrectAnswers) options.push_back(answer->textInstructed(player, ActorIsMale()));
    Globals::Instance().Set(SpokenAnswers::MODE, "choice");
    Globals::Instance().Set(SpokenAnswers::OPTIONS, Share(std::move(options)));

    const std::string text = Question().textByKind(ActorIsMale(), player);
    Show(std::move(params), text);
    SayQuestion(text);
    return true;
}

const ScriptContentVO* ScriptActionInputChoice::ChosenAnswer() const {
    if (isCorrectAnswer()) return correctAnswer.get();
    // NOT_ANSWERED is negative and turns into a huge number here, so one comparison refuses it
    // along with codes past the end. With three wrong answers, 2 is the last of them and 999 gives
    // null.
    const size_t place = size_t(answerIndex());
    return place < incorrectAnswers.size() ? incorrectAnswers[place].get() : nullptr;
}

std::string ScriptActionInputChoice::Respond() {
    const ScriptContentVO* answer = ChosenAnswer();
    if (!answer) return {};
    if (isCorrectAnswer()) {
        LearnWords(answer->textInstructed(PlayerIsMale(), ActorIsMale()));
    } else {
        // A question without text is filed under its id, since the text otherwise serves as the
        // key.
        const std::string asked = Question().textInstructed(ActorIsMale(), PlayerIsMale());
        AddIncorrectAnswer(asked.empty() ? Question().id() : asked,
                           answer->textInstructed(ActorIsMale(), PlayerIsMale()));
    }
    return GetAudioUrl(*answer, PlayerIsMale(), ActorIsMale());
}

void ScriptActionInputChoice::OnRecorded() {
    if (isCorrectAnswer())
        Globals::Instance().Set(SpokenAnswers::VISIBILITY, AdvVoiceRecorder::ButtonVisibility::enabled);
    else
        GlobalVarService::Instance().Set(AdvGlobals::LastIncorrectAnswerIndex, answerIndex());
}

std::string ScriptActionInputChoice::AnswerText() const {
    return correctAnswer->textByKind(PlayerIsMale(), ActorIsMale());
}
std::string ScriptActionInputChoice::AnswerId() const {
    const ScriptContentVO* answer = ChosenAnswer();
    return answer ? answer->id() : "";
}

}  // namespace game
