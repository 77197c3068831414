#pragma once

#include "game/presentation/conversation/conversation_ui_helper.h"
#include "game/presentation/conversation/conversation_ui_params.h"
#include "game/speech/adv_voice_recorder.h"

namespace game {

/// The page on which every question of a conversation is answered. A question's action shows it with
/// "ADV.SHOW_CONVERSATION_UI", and it answers with "ADV.ANSWER_CHOSEN" and a number, see `ScriptActionInputBase`; a
/// rating is the number itself. Spoken answers come from the recorder as events.
///
/// It stands beside a `ConversationUIHelper`, which knows its widgets. What a kind of question needs lies in a source
/// file of its own: `choice_mode`, `word_scramble_mode`, `sorting_mode`, `rating_mode`.
///
/// The answer's event runs the adventure on, maybe to the next question on this very page: all that is to be known of
/// the answer is written before it, and nothing of the question is touched after it.
class ConversationUIView : public engine::Component {
public:
    using Line = std::shared_ptr<ScriptContentVO>;
    using Lines = ConversationUIParams::Lines;

    bool visible() const;
    void SetVisible(bool visible);
    /// From the start to "ADV.MODEL_READY".
    bool isLoading() const { return isLoading_; }
    void SetIsLoading(bool loading);

    /// Nothing happens unless a script element runs.
    void SetViewData(const std::shared_ptr<ConversationUIParams>& record, bool playAudio);
    /// Without a record, only what surrounds the question is brought up to date.
    void setData(const std::shared_ptr<ConversationUIParams>& record, bool playAudio, bool cheatShowAnswer);
    /// An empty page, ready for the next question.
    void reset();
    void SetButtonsEnabled(bool enabled);
    void DisableButtons() { SetButtonsEnabled(false); }
    /// Lays the words out afresh before the next picture.
    void refreshGrids() { updateGrids_ = true; }

    /// "Questions" or "History".
    void SwitchPanels(const std::string& tab);
    void TabClicked(const std::string& tab) { SwitchPanels(tab); }
    void AddMessageToHistory(const std::string& message);

    // Each is announced with "ADV.FEEDBACK_BEGIN_EVENT", and its end with "ADV.FEEDBACK_COMPLETE_EVENT". A button
    // without such an effect has none, and nothing is announced.
    void SparkleCorrectAnswer(const engine::Button& button);
    void RedWrongAnswer(const engine::Button& button);

    /// The lines in another order where that is possible, by their identity; two are always swapped.
    static Lines scrambleList(const Lines& list);

protected:
    void Start() override;
    void LateFrame() override;

private:
    using Button = engine::Button;
    using Label = engine::Label;
    using Object = engine::Object;

    // The engine's events.
    void onShowUI(const std::shared_ptr<ConversationUIParams>& record);
    void onHideUI();
    void onDisengage();
    void onDataLoaded() { SetIsLoading(false); }
    void onAnswered() { SetViewData(nullptr, false); }
    void onPromptComplete() { SetViewData(nullptr, false); }
    void onPause() { SetButtonsEnabled(false); }
    void onUnpause() { SetButtonsEnabled(true); }

    // The recorder's.
    void OnVoiceError(AdvVoiceRecorder::ButtonVisibility state);
    void OnVoiceRecognitionResult(const std::string& option);
    void OnWSVoiceResult(const std::shared_ptr<List<std::string>>& words);
    void OnVoiceRecognitionUnrecognized();
    void OnVoiceRecognitionHoldMic();

    void tabQuestionsClicked();
    void tabHistoryClicked();
    void ShowNewestMessage();
    void EffectComplete();

    /// Takes over who asks whom, and shows the page of this kind of question.
    void BeginQuestion(const ConversationUIParams& record, const engine::Ref<Object>& page);
    void ShowPage(const engine::Ref<Object>& page);
    void setupQuestion(const ConversationUIParams& record, bool cheatShowAnswer);
    std::string AskedText(const ScriptContentVO& line) const {
        return line.textInstructed(speakerIsMale_, playerIsMale_);
    }
    /// In the player's language where there is a translation.
    std::string AskedInNative(const ScriptContentVO& line) const;
    /// Puts a question's text on its label, and the same in the other language where the bubble has it at hand.
    void ShowQuestion(const engine::Ref<Label>& label, const ScriptContentVO& line, const std::string& text,
                      int maxCharactersInLine = -1);
    /// What the player says and reads on answers and words.
    std::string AnswerText(const ScriptContentVO& line) const {
        return line.textInstructed(playerIsMale_, speakerIsMale_);
    }
    /// As the label shows it, see `ILanguageService`.
    static std::string Prepare(const std::string& text, Label& label, int maxCharactersInLine = -1);
    /// An empty text leaves the label as it is.
    static void SetPrepared(const engine::Ref<Label>& label, const std::string& text, int maxCharactersInLine = -1);
    /// Is this what the line says, as heard or as read?
    bool Says(const ScriptContentVO& line, const std::string& text) const;
    void SendAnswer(int code);
    /// Seen, heard and read, until the page is reset.
    static void ShowVerdict(const Button& button, bool isRight);

    // Choice.
    struct AnswerButton {
        engine::Ref<Button> button;
        engine::Ref<Label> label;
    };
    std::array<AnswerButton, 4> AnswerButtons() const;
    void setupChoice(const ConversationUIParams& record, bool cheatShowAnswer);
    Array<int> ChoiceOrder(const ConversationUIParams& record, int count) const;
    template <int Number>
    void ButtonClicked();
    void buttonClicked(int num, const Button& button, bool showIncorrectFeedback);

    // Word scramble. A word is known by its place in the unshuffled list, since a sentence may hold the same one twice.
    struct Tile {
        engine::Ref<Object> object;
        Line word;
    };
    void setupWordScramble(const ConversationUIParams& record);
    /// Takes a word to the sentence's end, or out of it.
    void wordButtonClicked(int place);
    void onWSClearButtonClicked();
    void onWSSubmitButtonClicked();
    /// -1 when all words of this text have their tiles.
    int FindUniqueIndexOfText(const std::string& text, const Lines& words) const;
    bool IsInSentence(int place) const;
    /// What the player has put together, for the next time that this question comes; empty for nothing.
    void KeepAttempt(const std::string& places);

    /// A copy as last child, with its text; a word's is turned round where the page is.
    static Object& AddCopy(Object& holder, const engine::Ref<Object>& original, const std::string& text);
    static Object& AddWord(Object& holder, const engine::Ref<Object>& original, const std::string& text);

    // Sorting.
    void setupSorting(const ConversationUIParams& record);
    void onSortingSubmitButtonClicked();
    void onSortingClearButtonClicked();
    bool WordSortedCorrectly(std::string_view word, std::string_view category) const;

    // Rating.
    void setupFeedback(const ConversationUIParams& record);
    void ratingClicked();
    void ratingDismissed() { SendRating(0); }
    void SendRating(int rating);

    bool updateGrids_ = false;
    /// None when the layout isn't whole: then the page stays away.
    engine::Ref<const ConversationUIHelper> uiHelper_;
    bool isLoading_ = false;

    bool playerIsMale_ = false;
    bool speakerIsMale_ = true;
    /// Plays now; whoever waits for its end gets word.
    engine::Ref<Object> effect_;
    engine::LaterCall effectEnd_;

    /// From a button's place to the answer it gives.
    Dictionary<int, int> buttonsToAnswersMap_;
    /// The button of each answer, the right one first.
    Array<int> buttonIndicesOrdered_;
    /// The lines on the buttons, by the button's place.
    std::array<Line, 4> buttonAnswers_;

    Dictionary<int, Tile> tiles_;
    List<int> wsCurrentSentenceIndices_;
    Line wsCorrectAnswer_;
    /// The sentence that the last attempt was made at; empty for none.
    std::string wsAttemptedId_;
    engine::LaterCall spokenSubmit_;

    Dictionary<std::string, Lines> sortingWords_;
    List<engine::Ref<Object>> wordsToSort_;
};

}  // namespace game
