/*
 * Carries a question from its start to its recorded answer. `Execute` resets the state and
 * listens; a chosen answer goes to `onAnswered`, which stores it, scores it and plays the
 * response. Completion waits for both the audio and the visual feedback: each ending calls
 * `CompleteUnlessWaiting`, and the last one gets through. That records the answer once and hands
 * over to `CleanUp`, which decides whether the page stays for the next question.
 */
#include "game/adventure/actions/questions/script_action_input_base.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/provided.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/game_config_model.h"
#include "game/learning/neighbours/i_word_meter.h"

namespace game {

using engine::Bind;
using engine::Guarded;

namespace {

/// Whoever fails to hear it doesn't keep the question from ending.
void Tell(std::string_view event, engine::Value payload = engine::Value::Plain()) {
    Guarded(event, [&] { Dispatcher::Instance().Dispatch(event, std::move(payload)); });
}

}  // namespace

// Reads fixed places in the parameters, so the list must reach at least index 4.
ScriptActionInputBase::ScriptActionInputBase(const ScriptActionArguments& arguments)
    : question(arguments.params[0].ScriptContent()), instructions(arguments.params[4].ScriptContent()),
      theActor(arguments.actor) {}

// The answer lives in the script element, not in this object. Once the element is gone it reads as
// not answered, and setting it does nothing.
int ScriptActionInputBase::answerIndex() const {
    const auto element = scriptElement.lock();
    return element ? element->actionData.value_or(NOT_ANSWERED) : NOT_ANSWERED;
}
void ScriptActionInputBase::SetAnswerIndex(int answer) {
    if (const auto element = scriptElement.lock()) element->actionData = answer;
}

// Gives an empty content in place of none, so callers can read texts without a check. Where the
// difference matters they test `question` itself.
const ScriptContentVO& ScriptActionInputBase::Question() const {
    static const ScriptContentVO kMissing;
    return question ? *question : kMissing;
}
bool ScriptActionInputBase::PlayerIsMale() { return GameConfigModel::Instance().isMale(); }

// State is reset before listening starts, so no event meets leftovers of an earlier run.
bool ScriptActionInputBase::Execute() {
    SetAnswerIndex(NOT_ANSWERED);
    _visualFeedbackWait = _audioFeedbackWait = isStartingAudio_ = isRecorded_ = false;
    RegisterListeners();
    return true;
}

// Leaves without `Finish`, and sets the last answer to right although none may have been given.
void ScriptActionInputBase::Abort() {
    ScriptActionBase::Abort();
    GlobalVarService::Instance().Set(AdvGlobals::LastCorrectAnswer, true);
    CleanUp(false);
    // Also when the page stays for the next question: who leaves now won't hear it.
    Guarded(ClassName(), [] { AdvModel::Instance().ClearSubtitle(); });
}

// Leaves the element and the history as a right answer would, without showing the page or sending
// any event.
void ScriptActionInputBase::Remember() {
    SetAnswerIndex(CORRECT);
    AdvModel& model = AdvModel::Instance();
    const std::string asked = Question().textInstructed(ActorIsMale(), PlayerIsMale()), answer = AnswerText();
    if (!asked.empty()) model.AddToHistory(theActor ? theActor->name : "", asked);
    if (!answer.empty()) model.AddToHistory("You", answer);
}

// `onAnswered` is virtual, so the event reaches a derived class's own version through this
// binding.
void ScriptActionInputBase::RegisterListeners() {
    Listen(AdvEvent::ANSWER_CHOSEN, Bind<&ScriptActionInputBase::onAnswered>(Shared()));
    Listen(AdvEvent::FEEDBACK_BEGIN_EVENT, Bind<&ScriptActionInputBase::onFeedbackStartWait>(Shared()));
    Listen(AdvEvent::FEEDBACK_COMPLETE_EVENT, Bind<&ScriptActionInputBase::onFeedbackEndWait>(Shared()));
}
// Also takes off the audio listener, which `PlayResponse` adds later and only when there is a
// recording.
void ScriptActionInputBase::RemoveListeners() {
    StopListening(AdvEvent::ANSWER_CHOSEN, Bind<&ScriptActionInputBase::onAnswered>(Shared()));
    StopListening(AdvEvent::RESPONSE_AUDIO_COMPLETE, Bind<&ScriptActionInputBase::onResponseAudioComplete>(Shared()));
    StopListening(AdvEvent::FEEDBACK_BEGIN_EVENT, Bind<&ScriptActionInputBase::onFeedbackStartWait>(Shared()));
    StopListening(AdvEvent::FEEDBACK_COMPLETE_EVENT, Bind<&ScriptActionInputBase::onFeedbackEndWait>(Shared()));
}

ConversationUIParams ScriptActionInputBase::NewParams(ConversationUIMode mode) const {
    ConversationUIParams params;
    params.mode = mode;
    params.question = question;
    params.instructions = instructions;
    params.inputIndex = getInputIndex();
    params.inputCount = getInputCount();
    params.speaker = theActor;
    params.playerIsMale = PlayerIsMale();
    return params;
}

void ScriptActionInputBase::Show(ConversationUIParams params, const std::string& text) const {
    if (!Question().textInstructed(ActorIsMale(), PlayerIsMale()).empty())
        AdvModel::Instance().AddToHistory(theActor ? theActor->name : "", text);
    // The page gets a shared copy, which it may keep after this call has returned.
    Dispatcher::Instance().Dispatch(AdvEvent::SHOW_CONVERSATION_UI, std::make_shared<ConversationUIParams>(params));
}
void ScriptActionInputBase::SayQuestion(const std::string& text) const {
    if (!question) return;
    Globals::Instance().Set("runtime.adv.speaker", theActor);
    AdvModel::Instance().SetSubtitleVoice(Voiced(text, *question, ActorIsMale(), PlayerIsMale(), theActor));
}

void ScriptActionInputBase::onAnswered(int answer) {
    if (AdvModel::Instance().freezeQuestions || !IsRunning() || isAnswered()) return;
    // Stored before anyone is told, so that another answer raised by a listener finds the question
    // already answered.
    SetAnswerIndex(answer);
    Tell(AdvEvent::PAUSE_CONVERSATION);
    // Stays empty when the answer was unheard or `Respond` fails; `PlayResponse` then goes
    // straight on to completion.
    std::string recording;
    if (!IsUnheard(answer))
        Guarded(ClassName(), [&] {
            if (const auto element = scriptElement.lock()) element->DoAccuracyScore(isCorrectAnswer());
            recording = Respond();
        });
    PlayResponse(recording);
}

void ScriptActionInputBase::PlayResponse(const std::string& url) {
    if (!url.empty()) {
        // Both flags and the listener must be in place before playing starts, as the end may be
        // reported within `PlayAudio`. `isStartingAudio_` then holds completion back until the
        // last line here. If playing fails, the wait is dropped, or the question would never end.
        _audioFeedbackWait = isStartingAudio_ = true;
        Listen(AdvEvent::RESPONSE_AUDIO_COMPLETE, Bind<&ScriptActionInputBase::onResponseAudioComplete>(Shared()));
        if (!Guarded(url, [&] { AdvModel::Instance().PlayAudio(url); })) _audioFeedbackWait = false;
        isStartingAudio_ = false;
    }
    CompleteUnlessWaiting();
}
void ScriptActionInputBase::onResponseAudioComplete() {
    _audioFeedbackWait = false;
    // Not within its event: the next question may begin in what follows, and raise it too.
    if (!isStartingAudio_) CompleteUnlessWaiting();
}
void ScriptActionInputBase::onFeedbackEndWait() {
    _visualFeedbackWait = false;
    CompleteUnlessWaiting();
}

// If the visual feedback ends while audio still plays, this returns, and the end of the audio
// calls it again.
void ScriptActionInputBase::CompleteUnlessWaiting() {
    if (_visualFeedbackWait || _audioFeedbackWait || !IsRunning() || !isAnswered() || isRecorded_) return;
    // Set before the events below, whose listeners might lead back here.
    isRecorded_ = true;
    AdvModel& model = AdvModel::Instance();
    const bool isCorrect = isCorrectAnswer();
    if (isCorrect) Guarded(ClassName(), [&] { model.AddToHistory("You", AnswerText()); });
    Tell(AdvEvent::ANSWER_RECORDED, isCorrect);
    Guarded(ClassName(), [&] {
        OnRecorded();
        if (model.activeGoal())
            LogComplete(isCorrect ? 1 : 2, Question().id(), AnswerId());
        else
            MissGoal();
    });
    // Written before `CleanUp` finishes the action, so that what runs next can already read it,
    // even if the reporting above failed.
    GlobalVarService::Instance().Set(AdvGlobals::LastCorrectAnswer, isCorrect);
    Tell(AdvEvent::UNPAUSE_CONVERSATION);
    CleanUp(true);
}

// Doubled spaces give no empty words: "I  am" counts as "I" and "am".
void ScriptActionInputBase::LearnWords(const std::string& answer) const {
    IWordMeter& meter = Provided<IWordMeter>::Instance();
    for (const std::string& text : {Question().textInstructed(PlayerIsMale(), ActorIsMale()), answer})
        meter.AddWords(engine::text::Split(text, " ", engine::text::Empty::Drop));
    meter.PlayWordList();
}

// Answers gather under their question in the order given; the same one given twice is listed
// twice.
void ScriptActionInputBase::AddIncorrectAnswer(const std::string& toQuestion, const std::string& answer) {
    const auto answers = Globals::Instance().Get<IncorrectAnswers>(INCORRECT_ANSWERS);
    (*answers)[toQuestion].push_back(answer);
    Globals::Instance().Set(INCORRECT_ANSWERS, answers);
}

void ScriptActionInputBase::CleanUp(bool actuallyCallFinish) {
    // Removing the listeners may drop the last other reference to this object, so one is held
    // until the end.
    const auto self = shared_from_this();
    RemoveListeners();
    // After a right answer the next element is the correction of a wrong one.
    const ScriptActionType* next = nullptr;
    // Looks for the next element that uses the UI, passing over those that don't. After a right
    // answer it starts two ahead, otherwise one. Running out of elements leaves `next` empty.
    for (int skip = isCorrectAnswer() ? 2 : 1; !next; ++skip) {
        const auto element = getNextElement(skip);
        if (!element) break;
        const ScriptActionType* type = ScriptActionFactory::GetTypeFromActionName(element->actionStr);
        if (type && type->usesUI) next = type;
    }
    // The page stays between questions and goes when something else needs the UI or this was the
    // goal's last input. Without an active goal the index is -1 and the count 0, so -1 + 1 == 0
    // hides it as well.
    if ((next && !next->isInput) || getInputIndex() + 1 == getInputCount()) {
        Tell(AdvEvent::HIDE_CONVERSATION_UI);
        Guarded(ClassName(), [] { AdvModel::Instance().ClearSubtitle(); });
    }
    // Comes last, since the next element may start within it and needs the page and listeners
    // settled.
    if (actuallyCallFinish) Finish();
}

// Counts the inputs before this one: for line, input, line, input, the last has index 1 of a count
// of 2. An element that isn't in the goal gives -1.
int ScriptActionInputBase::getInputIndex() const {
    const auto& goal = AdvModel::Instance().activeGoal();
    if (!goal) {
        AdvModel::Instance().LogFatalIssue("Invalid state - active goal is not set");
        return -1;
    }
    int index = 0;
    for (const auto& element : goal->scriptElements) {
        if (element == scriptElement.lock()) return index;
        index += element->actionIsInput();
    }
    return -1;
}
int ScriptActionInputBase::getInputCount() const {
    const auto& goal = AdvModel::Instance().activeGoal();
    if (!goal) {
        AdvModel::Instance().LogFatalIssue(
            "ScriptActionBase::getInputCount: Could not find active goal.  Failsafe, returning 0.");
        return 0;
    }
    return int(std::ranges::count_if(goal->scriptElements, [](const auto& e) { return e->actionIsInput(); }));
}

// Only logs; the caller carries on and still completes the action.
void ScriptActionInputBase::MissGoal() {
    AdvModel::Instance().LogFatalIssue(
        "State seems to be messed up - could not find active goal, but we're in the middle of one.  Bug?");
}

}  // namespace game
