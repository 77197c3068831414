#include "game/presentation/conversation/conversation_ui_view.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/activation.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/console/qrt_log.h"
#include "game/core/i_language_service.h"
#include "game/core/store/provided.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/conversation/conversation_correct_answer_deactivate.h"
#include "game/presentation/conversation/speech_bubble.h"
#include "game/presentation/conversation/verdict_mark.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/pictures/mirror_view.h"

namespace game {

using engine::Bind;
using engine::Object;
using ButtonVisibility = AdvVoiceRecorder::ButtonVisibility;

namespace {

/// Leads the empty page out.
constexpr std::string_view kLeft = "CONVERSATION_LEFT";
constexpr std::string_view kVoiceState = "runtime.adv.error";
constexpr std::string_view kSpeakingIsOff = "runtime.adv.disableSpeakup";
constexpr std::string_view kRecordingEnabled = "runtime.pronunciation.recording.enabled";
constexpr std::string_view kAttempt = "WSCurrentSentenceIndices";

constexpr double kWrongMarkerSeconds = 0.5;

void SetActive(const engine::Ref<Object>& object, bool active) { engine::widgets::SetActive(*object, active); }

template <class T>
void DestroyChildren(const engine::Ref<T>& holder) {
    for (Object* child : holder->object().Children()) engine::Destroy(child);
}

/// The names of the widgets that the layout doesn't give.
std::vector<std::string> MissingIn(const ConversationUIHelper& ui) {
    std::vector<std::string> names;
    engine::ForEachField<ConversationUIHelper>([&](const auto& field) {
        if (!field.In(ui)) names.emplace_back(field.name);
    });
    return names;
}

}  // namespace

void ConversationUIView::Start() {
    SetIsLoading(true);
    const ConversationUIHelper* helper = Get<ConversationUIHelper>();
    if (!helper) return engine::Log::Error("The conversation's page has no ConversationUIHelper");
    if (const auto missing = MissingIn(*helper); !missing.empty())
        return engine::Log::Error("The conversation's page lacks {}", engine::text::Join(missing, ", "));
    uiHelper_ = helper;

    const ConversationUIHelper& ui = *uiHelper_;
    ui.button1->onClick.Add(Bind<&ConversationUIView::ButtonClicked<1>>(this));
    ui.button2->onClick.Add(Bind<&ConversationUIView::ButtonClicked<2>>(this));
    ui.button3->onClick.Add(Bind<&ConversationUIView::ButtonClicked<3>>(this));
    ui.button4->onClick.Add(Bind<&ConversationUIView::ButtonClicked<4>>(this));
    ui.ratingSlider->onChange.Add(Bind<&ConversationUIView::ratingClicked>(this));
    ui.ratingNAButton->onClick.Add(Bind<&ConversationUIView::ratingDismissed>(this));
    ui.questions->onChange.Add(Bind<&ConversationUIView::tabQuestionsClicked>(this));
    ui.history->onChange.Add(Bind<&ConversationUIView::tabHistoryClicked>(this));
    ui.wordScrambleSubmitButton->onClick.Add(Bind<&ConversationUIView::onWSSubmitButtonClicked>(this));
    ui.wordScrambleClearButton->onClick.Add(Bind<&ConversationUIView::onWSClearButtonClicked>(this));
    ui.sortingSubmitButton->onClick.Add(Bind<&ConversationUIView::onSortingSubmitButtonClicked>(this));
    ui.sortingClearButton->onClick.Add(Bind<&ConversationUIView::onSortingClearButtonClicked>(this));
    ui.messageGrid->onReposition.Add(Bind<&ConversationUIView::ShowNewestMessage>(this));

    ShowPage(ui.choicePanel);
    SwitchPanels("Questions");

    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener("ADV_VOICE_RESULT", Bind<&ConversationUIView::OnVoiceRecognitionResult>(this));
    dispatcher.AddListener("ADV_SCRAMBLE_RESULT", Bind<&ConversationUIView::OnWSVoiceResult>(this));
    dispatcher.AddListener("ADV_VOICE_UNRECOGNIZED", Bind<&ConversationUIView::OnVoiceRecognitionUnrecognized>(this));
    dispatcher.AddListener("ADV_VOICE_TOO_SHORT", Bind<&ConversationUIView::OnVoiceRecognitionHoldMic>(this));
    dispatcher.AddListener("ADV_START_RECORDING", Bind<&ConversationUIView::DisableButtons>(this));
    Globals::Instance().AddListener(kVoiceState, Bind<&ConversationUIView::OnVoiceError>(this));

    dispatcher.AddListener(AdvEvent::SHOW_CONVERSATION_UI, Bind<&ConversationUIView::onShowUI>(this));
    dispatcher.AddListener(AdvEvent::HIDE_CONVERSATION_UI, Bind<&ConversationUIView::onHideUI>(this));
    dispatcher.AddListener(AdvEvent::GOAL_DISENGAGED, Bind<&ConversationUIView::onDisengage>(this));
    dispatcher.AddListener(AdvEvent::MODEL_GOAL_COMPLETED, Bind<&ConversationUIView::onDisengage>(this));
    dispatcher.AddListener(AdvEvent::MODEL_READY, Bind<&ConversationUIView::onDataLoaded>(this));
    dispatcher.AddListener(AdvEvent::ANSWER_RECORDED, Bind<&ConversationUIView::onAnswered>(this));
    dispatcher.AddListener(AdvEvent::PROMPT_COMPLETE, Bind<&ConversationUIView::onPromptComplete>(this));
    dispatcher.AddListener(AdvEvent::PAUSE_CONVERSATION, Bind<&ConversationUIView::onPause>(this));
    dispatcher.AddListener(AdvEvent::UNPAUSE_CONVERSATION, Bind<&ConversationUIView::onUnpause>(this));
    dispatcher.AddListener(AdvEvent::ADD_MESSAGE_TO_HISTORY_UI, Bind<&ConversationUIView::AddMessageToHistory>(this));

    KeepAttempt("");
}

void ConversationUIView::LateFrame() {
    if (!std::exchange(updateGrids_, false)) return;
    const ConversationUIHelper& ui = *uiHelper_;
    ui.wordScrambleSentenceTable->RepositionSoon();
    ui.wordScrambleAvailableTable->RepositionSoon();
    ui.sortingCategoryGrid->RepositionSoon();
    ui.sortingAvailableTable->RepositionSoon();
}

// Showing and hiding

bool ConversationUIView::visible() const { return object().IsActive(); }
void ConversationUIView::SetVisible(bool visible) {
    const bool isLeaving = this->visible() && !visible;
    engine::widgets::SetActive(object(), visible);
    Globals::Instance().Set(ExploringView::CONVERSATION, visible);
    if (isLeaving) Dispatcher::Instance().DispatchWhenFree(std::string(kLeft));
}

void ConversationUIView::SetIsLoading(bool loading) {
    isLoading_ = loading;
    if (loading) SetVisible(false);
}

void ConversationUIView::onShowUI(const std::shared_ptr<ConversationUIParams>& record) {
    AdvModel& adventure = AdvModel::Instance();
    if (!adventure.activeGoal()) return adventure.LogFatalIssue("Could not determine active goal");
    if (const GlobalVar* attempt = GlobalVarService::Instance().Get(kAttempt))
        record->wordScramblePreviousAnswerIndices = attempt->stringVar.value_or("");
    SetVisible(true);
    SetViewData(record, true);
}

void ConversationUIView::onHideUI() {
    reset();
    SetVisible(false);
}

void ConversationUIView::onDisengage() {
    KeepAttempt("");
    onHideUI();
}

void ConversationUIView::KeepAttempt(const std::string& places) {
    wsAttemptedId_ = places.empty() || !wsCorrectAnswer_ ? "" : wsCorrectAnswer_->id();
    GlobalVarService::Instance().Set(kAttempt, places);
}

void ConversationUIView::SetViewData(const std::shared_ptr<ConversationUIParams>& record, bool) {
    const AdvModel& adventure = AdvModel::Instance();
    if (adventure.activeGoal() && adventure.activeScriptElement())
        setData(record, false, GameConfigModel::Instance().cheat);
}

void ConversationUIView::setData(const std::shared_ptr<ConversationUIParams>& record, bool, bool cheatShowAnswer) {
    const ConversationUIHelper& ui = *uiHelper_;
    Globals& globals = Globals::Instance();
    const bool speakingIsOff = globals.Get<bool>(kSpeakingIsOff);
    if (record) {
        reset();
        if (record->correctAnswers.empty()) {
            ui.questionProgressLabel->SetText("All answers responded!");
        } else {
            setupQuestion(*record, cheatShowAnswer);
            ui.questionProgressLabel->SetText(engine::Format("{}/{}", record->inputIndex + 1, record->inputCount));
        }
        // It was off for the question before.
        if (!speakingIsOff && globals.Get<ButtonVisibility>(kVoiceState) == ButtonVisibility::disabled)
            globals.Set(kVoiceState, ButtonVisibility::enabled);
    }
    ui.scrollView->UpdatePosition();
    if (speakingIsOff) globals.Set(kVoiceState, ButtonVisibility::disabled);
}

void ConversationUIView::setupQuestion(const ConversationUIParams& record, bool cheatShowAnswer) {
    switch (record.mode) {
        case ConversationUIMode::SORTING: return setupSorting(record);
        case ConversationUIMode::FEEDBACK: return setupFeedback(record);
        case ConversationUIMode::WORDSCRAMBLE: return setupWordScramble(record);
        case ConversationUIMode::CHOICE: break;
    }
    setupChoice(record, cheatShowAnswer);
}

void ConversationUIView::reset() {
    const ConversationUIHelper& ui = *uiHelper_;
    // What still waited was about the question that goes.
    spokenSubmit_.Cancel();
    effectEnd_.Cancel();
    if (Object* effect = std::exchange(effect_, nullptr).Get()) effect->SetActive(false);
    for (VerdictMark* mark : object().GetAllBelow<VerdictMark>(true)) mark->Show(Verdict::None);

    SetButtonsEnabled(true);
    Globals::Instance().Set(kRecordingEnabled, true);
    buttonIndicesOrdered_.clear();
    for (const AnswerButton& answer : AnswerButtons()) answer.button->object().SetActive(false);
    DestroyChildren(ui.wordScrambleAvailableTable);
    DestroyChildren(ui.wordScrambleSentenceTable);
    updateGrids_ = true;
    wsCurrentSentenceIndices_.clear();
    for (const auto& label : {ui.questionLabel, ui.questionProgressLabel, ui.choiceInstructionsLabel,
                              ui.wordScrambleInstructionsLabel, ui.sortingInstructionLabel})
        label->SetText("");
    ui.ratingSlider->SetValue(0);
    DestroyChildren(ui.sortingAvailableTable);
    DestroyChildren(ui.sortingCategoryGrid);
    sortingWords_.clear();
    wordsToSort_.clear();
}

// What all kinds of questions share

void ConversationUIView::ShowPage(const engine::Ref<Object>& page) {
    const ConversationUIHelper& ui = *uiHelper_;
    for (const auto& other : {ui.choicePanel, ui.wordScramblePanel, ui.feedbackPanel, ui.sortingPanel})
        if (!(other == page)) SetActive(other, false);
    SetActive(page, true);
}

void ConversationUIView::BeginQuestion(const ConversationUIParams& record, const engine::Ref<Object>& page) {
    playerIsMale_ = record.playerIsMale;
    if (record.speaker) speakerIsMale_ = record.speaker->isMale();
    tiles_.clear();
    ShowPage(page);
}

std::string ConversationUIView::Prepare(const std::string& text, Label& label, int maxCharactersInLine) {
    const float multiplier = Globals::Instance().Get<float>("sheet.config.arabic_line_width_multiplier.value");
    return Provided<ILanguageService>::Instance().HandleText(text, label, maxCharactersInLine, multiplier);
}

void ConversationUIView::SetPrepared(const engine::Ref<Label>& label, const std::string& text,
                                     int maxCharactersInLine) {
    if (!text.empty()) label->SetText(Prepare(text, *label, maxCharactersInLine));
}

std::string ConversationUIView::AskedInNative(const ScriptContentVO& line) const {
    const std::string native = line.textNative(speakerIsMale_, playerIsMale_);
    return native.empty() ? AskedText(line) : native;
}

void ConversationUIView::ShowQuestion(const engine::Ref<Label>& label, const ScriptContentVO& line,
                                      const std::string& text, int maxCharactersInLine) {
    const std::string asked = AskedText(line), native = AskedInNative(line);
    const bool isNative = text != asked;
    const std::string& other = isNative ? asked : native;
    if (SpeechBubble* bubble = object().GetBelow<SpeechBubble>(true)) {
        using Other = SpeechBubble::Other;
        const bool isWordPage = uiHelper_->wordScramblePanel->IsActiveSelf() || uiHelper_->sortingPanel->IsActiveSelf();
        const bool hasOther = !other.empty() && other != text;
        bubble->Arrange(!hasOther ? Other::None : isNative ? Other::Said : Other::Translation, isWordPage);
        SetPrepared(isNative ? bubble->said : bubble->translation, other);
    }
    SetPrepared(label, text, maxCharactersInLine);
}

Object& ConversationUIView::AddCopy(Object& holder, const engine::Ref<Object>& original, const std::string& text) {
    Object& copy = engine::widgets::AddChild(holder, *original);
    if (Label* label = copy.GetBelow<Label>(true); label && !text.empty()) label->SetText(text);
    return copy;
}

Object& ConversationUIView::AddWord(Object& holder, const engine::Ref<Object>& original, const std::string& text) {
    Object& word = AddCopy(holder, original, text);
    if (Globals::Instance().Get<int>("prefs.nativeTextAlignment") == int(engine::TextAlignment::Right))
        MirrorView::Mirror(word);
    return word;
}

bool ConversationUIView::Says(const ScriptContentVO& line, const std::string& text) const {
    return text == AnswerText(line) || text == AskedText(line);
}

void ConversationUIView::SetButtonsEnabled(bool enabled) {
    const ConversationUIHelper& ui = *uiHelper_;
    for (const auto& button : {ui.button1, ui.button2, ui.button3, ui.button4, ui.wordScrambleSubmitButton,
                               ui.wordScrambleClearButton, ui.sortingSubmitButton, ui.sortingClearButton})
        button->SetEnabled(enabled);
}

void ConversationUIView::SendAnswer(int code) { Dispatcher::Instance().Dispatch(AdvEvent::ANSWER_CHOSEN, code); }

void ConversationUIView::ShowVerdict(const Button& button, bool isRight) {
    EffectSounds::Instance().Play(isRight ? "right answer" : "wrong answer");
    for (const Object* at = &button.object(); at; at = at->Parent())
        if (VerdictMark* mark = at->Get<VerdictMark>()) mark->Show(isRight ? Verdict::Right : Verdict::Wrong);
}

// Spoken answers

void ConversationUIView::OnVoiceError(ButtonVisibility state) {
    if (state != ButtonVisibility::error) return;
    // The recording that failed has closed the microphone; without it the question could not be answered aloud again.
    Globals::Instance().Set(kRecordingEnabled, true);
    SetButtonsEnabled(true);
}

void ConversationUIView::OnVoiceRecognitionUnrecognized() { SendAnswer(ScriptActionInputBase::NOT_RECOGNIZED); }
void ConversationUIView::OnVoiceRecognitionHoldMic() { SendAnswer(ScriptActionInputBase::RECORDING_TOO_SHORT); }

// Effects

namespace {
Object* EffectOf(const engine::Button& button, std::string_view name) {
    const Object* parent = button.object().Parent();
    Object* effect = parent ? parent->Child(name) : nullptr;
    return effect ? effect : button.object().Child(name);
}
}  // namespace

void ConversationUIView::SparkleCorrectAnswer(const Button& button) {
    Object* effect = EffectOf(button, "CorrectAnswer");
    if (!effect) return;
    effect_ = effect;
    SetActive(effect, true);
    if (auto* run = effect->Get<ConversationCorrectAnswerDeactivate>())
        run->effectComplete = Bind<&ConversationUIView::EffectComplete>(this);
    Dispatcher::Instance().Dispatch(AdvEvent::FEEDBACK_BEGIN_EVENT);
}

void ConversationUIView::RedWrongAnswer(const Button& button) {
    Object* marker = EffectOf(button, "WrongAnswer");
    if (!marker) return;
    SetActive(marker, true);
    Dispatcher::Instance().Dispatch(AdvEvent::FEEDBACK_BEGIN_EVENT);
    effectEnd_ = engine::CallLater(*this, Bind<&ConversationUIView::EffectComplete>(this), kWrongMarkerSeconds);
}

void ConversationUIView::EffectComplete() { Dispatcher::Instance().Dispatch(AdvEvent::FEEDBACK_COMPLETE_EVENT); }

// The history

void ConversationUIView::tabQuestionsClicked() {
    if (uiHelper_->questions->IsSet()) SwitchPanels("Questions");
}
void ConversationUIView::tabHistoryClicked() {
    if (uiHelper_->history->IsSet()) SwitchPanels("History");
}

void ConversationUIView::SwitchPanels(const std::string& tab) {
    const ConversationUIHelper& ui = *uiHelper_;
    if (tab == "History") {
        SetActive(ui.currentQuestionPanel, false);
        // On first: what can't be seen takes no room.
        SetActive(ui.conversationHistoryPanel, true);
        ui.messageGrid->RepositionSoon();
        ShowNewestMessage();
    } else if (tab == "Questions") {
        SetActive(ui.currentQuestionPanel, true);
        SetActive(ui.conversationHistoryPanel, false);
    } else {
        engine::Log::Error(
            "You must specify either Questions and History, no other names will work. Or change this code.");
    }
}

void ConversationUIView::ShowNewestMessage() {
    const ConversationUIHelper& ui = *uiHelper_;
    // A few lines stand at the top, a long talk shows its end.
    ui.scrollView->start = engine::Pivot::TopLeft;
    ui.scrollView->ResetPosition();
    if (ui.scrollBar->Size() < 1) ui.scrollView->start = engine::Pivot::BottomLeft;
    ui.scrollView->ResetPosition();
}

void ConversationUIView::AddMessageToHistory(const std::string& message) {
    const ConversationUIHelper& ui = *uiHelper_;
    const Object& row = AddCopy(ui.messageGrid->object(), ui.messageTemplate, message);
    if (auto* drag = row.GetBelow<engine::DragScroll>(true)) drag->view = ui.scrollView;
    ui.messageGrid->RepositionSoon();
}

}  // namespace game
