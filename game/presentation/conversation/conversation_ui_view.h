#pragma once

#include "game/presentation/conversation/questions/question_mode.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// The page on which every question of a conversation is answered. A question's action shows it with
/// "ADV.SHOW_CONVERSATION_UI", and it answers with "ADV.ANSWER_CHOSEN" and a number, see `ScriptActionInputBase`; a
/// rating is the number itself. Spoken answers come from the recorder as events.
///
/// It stands beside a `ConversationUIHelper`, which knows its widgets. Each kind of question is a `QuestionMode`.
class ConversationUIView : public engine::Component {
public:
    using Lines = ConversationUIParams::Lines;

    bool visible() const;
    void SetVisible(bool visible);
    /// From the start to "ADV.MODEL_READY".
    bool isLoading() const { return isLoading_; }
    void SetIsLoading(bool loading);
    bool playerIsMale() const { return playerIsMale_; }
    /// Who asks. One who isn't named speaks as the last one did.
    bool speakerIsMale() const { return speakerIsMale_; }

    /// Nothing happens unless a script element runs.
    void SetViewData(const std::shared_ptr<ConversationUIParams>& record, bool playAudio);
    /// Without a record, only what surrounds the question is brought up to date.
    void setData(const std::shared_ptr<ConversationUIParams>& record, bool playAudio, bool cheatShowAnswer);
    /// An empty page, ready for the next question.
    void reset();
    void SetButtonsEnabled(bool enabled);
    void DisableButtons() { SetButtonsEnabled(false); }
    /// Puts a text on one of the question's labels, whose width its lines follow until the next question.
    void ShowText(engine::Label* label, const std::string& text, int maxCharactersInLine);
    /// Lays the words out afresh before the next picture.
    void refreshGrids() { updateGrids_ = true; }

    /// "Questions" or "History".
    void SwitchPanels(const std::string& tab);
    void TabClicked(const std::string& tab) { SwitchPanels(tab); }
    void AddMessageToHistory(const std::string& message);

    // Each is announced with "ADV.FEEDBACK_BEGIN_EVENT", and its end with "ADV.FEEDBACK_COMPLETE_EVENT", unless the
    // page is reset before. A button without such an effect, or out of sight, has none, and nothing is announced.
    void SparkleCorrectAnswer(const engine::Button& button);
    void RedWrongAnswer(const engine::Button& button);

    /// The lines in another order where that is possible, by their identity; two are always swapped.
    static Lines scrambleList(const Lines& list);
    /// A copy as last child, with its text.
    static engine::Object& AddCopy(engine::Object& holder, const engine::Ref<engine::Object>& original,
                                   const std::string& text);

    /// The script variable with the player's last attempt at a sentence.
    static constexpr std::string_view kAttempt = "WSCurrentSentenceIndices";

protected:
    void Start() override;
    void LateFrame() override;

private:
    using Button = engine::Button;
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
    void OnHistoryLine(const std::string& message);
    void ShowNewestMessage();
    /// Told a frame later: it may come in the midst of a change of pages.
    void EffectComplete();
    void TellEffectEnd();

    template <class Mode>
    void AddMode(ConversationUIMode kind);
    /// The one of the question that shows, or that showed last.
    QuestionMode& Shown() const { return *modes_.Find(shown_)->Get(); }
    void ShowPage(ConversationUIMode kind);
    void SendUnheard(int code);

    bool updateGrids_ = false;
    List<LabelText> texts_;
    /// None when the layout isn't whole: then the page stays away.
    engine::Ref<const ConversationUIHelper> uiHelper_;
    Dictionary<ConversationUIMode, engine::Ref<QuestionMode>> modes_;
    ConversationUIMode shown_ = ConversationUIMode::CHOICE;
    bool isLoading_ = false;
    /// The history's.
    std::string newestLine_;

    bool playerIsMale_ = false;
    bool speakerIsMale_ = true;
    /// Plays now; whoever waits for its end gets word.
    engine::Ref<Object> effect_;
    engine::LaterCall effectEnd_;
};

}  // namespace game
