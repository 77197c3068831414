#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"
#include "game/presentation/conversation/conversation_ui_params.h"

namespace game {

/// A question on the conversation's page. The action hands the page what to ask, and the page answers with
/// "ADV.ANSWER_CHOSEN" and a number:
///
///     -1        right
///     0 and up  the place of the chosen wrong answer; 0 for a wrong sorting or sentence
///     999       a spoken answer that wasn't recognised
///     1000      a recording that was too short
///
/// The first answer counts, and whatever it is, the element ends with it: what comes after a wrong one stands in the
/// script. The last two are no answers: they end the element too, but are neither scored nor written down. It waits for
/// the answer's recording, and for the page's effect when that began ("ADV.FEEDBACK_BEGIN_EVENT") before the answer
/// came.
class ScriptActionInputBase : public ScriptActionBase {
public:
    static constexpr int NOT_ANSWERED = -999;
    static constexpr int CORRECT = -1;
    static constexpr int NOT_RECOGNIZED = 999;
    static constexpr int RECORDING_TOO_SHORT = 1000;
    static constexpr bool IsUnheard(int answer) { return answer == NOT_RECOGNIZED || answer == RECORDING_TOO_SHORT; }

    /// In the store, for the adventure's statistics: the wrong answers to each question.
    static constexpr std::string_view INCORRECT_ANSWERS = "runtime.adventure.incorrect_answers";
    using IncorrectAnswers = Dictionary<std::string, List<std::string>>;

    explicit ScriptActionInputBase(const ScriptActionArguments& arguments);

    /// Kept in the element, where it stays until the element runs again.
    int answerIndex() const;
    void SetAnswerIndex(int answer);
    bool isAnswered() const { return answerIndex() != NOT_ANSWERED; }
    bool isCorrectAnswer() const { return isAnswered() && answerIndex() < 0; }

    bool Execute() override;
    void Abort() override;
    /// It was answered rightly before the game was closed: the talk's history gets it back.
    void Remember();

protected:
    using Lines = ScriptActionParam::Lines;

    /// The line that asks; may be none.
    std::shared_ptr<ScriptContentVO> question;
    std::shared_ptr<ScriptContentVO> instructions;
    /// Who asks; may be none.
    std::shared_ptr<ActorVO> theActor;

    /// What a missing question reads as: one without text, recording and id.
    const ScriptContentVO& Question() const;
    bool ActorIsMale() const { return !theActor || theActor->isMale(); }
    static bool PlayerIsMale();

    /// The question for the page, still without its answers.
    ConversationUIParams NewParams(ConversationUIMode mode) const;
    /// Puts what is asked into the talk's history, as this text, and shows it.
    void Show(ConversationUIParams params, const std::string& text) const;
    void SayQuestion(const std::string& text) const;

    virtual void onAnswered(int answer);
    /// Makes of an answer that was heard, and is scored already, what follows from it. Gives the address of its
    /// recording; empty for none.
    virtual std::string Respond() { return {}; }
    /// The answer was said, and the page has heard whether it was right.
    virtual void OnRecorded() {}
    /// What a right answer says, for the talk's history.
    virtual std::string AnswerText() const { return {}; }
    virtual std::string AnswerId() const { return {}; }

    /// The player now knows the words of the question and of its answer.
    void LearnWords(const std::string& answer) const;
    static void AddIncorrectAnswer(const std::string& toQuestion, const std::string& answer);
    void CleanUp(bool actuallyCallFinish);
    /// The adventure's state is impossible, which the player and the reports are told.
    static void MissGoal();

private:
    int getInputIndex() const;
    int getInputCount() const;
    void RegisterListeners();
    void RemoveListeners();
    void PlayResponse(const std::string& url);
    void onResponseAudioComplete();
    void onFeedbackStartWait() { _visualFeedbackWait = true; }
    void onFeedbackEndWait();
    void CompleteUnlessWaiting();

    bool _visualFeedbackWait = false;
    bool _audioFeedbackWait = false;
    /// `PlayResponse` is under way, within which the recording may end.
    bool isStartingAudio_ = false;
    bool isRecorded_ = false;
};

}  // namespace game
