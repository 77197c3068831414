/*
 * Turns events from the adventure and the recorder into one page of questions. A record goes from
 * onShowUI through SetViewData to setData, which empties the page, chooses the question mode and
 * lets it fill its part. Spoken results go to that same mode, and what it can't use leaves as
 * ANSWER_CHOSEN with a code. Start adds the listeners only once the layout proves whole, since the
 * handlers use uiHelper_ and modes_ unchecked. Work on texts and grids is noted in texts_ and
 * updateGrids_ and done in LateFrame.
 */
#include "game/presentation/conversation/conversation_ui_view.h"

#include <random>

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/entrance.h"
#include "engine/widgets/touch/activation.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/console/qrt_log.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/conversation/conversation_correct_answer_deactivate.h"
#include "game/presentation/conversation/questions/choice_mode.h"
#include "game/presentation/conversation/questions/rating_mode.h"
#include "game/presentation/conversation/questions/sorting_mode.h"
#include "game/presentation/conversation/questions/verdict_mark.h"
#include "game/presentation/conversation/questions/word_scramble_mode.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/line_bubble.h"
#include "game/speech/spoken_answers.h"

namespace game {

using engine::Bind;
using engine::Object;
using ButtonVisibility = AdvVoiceRecorder::ButtonVisibility;

namespace {

/// Leads the empty page out.
constexpr std::string_view kLeft = "CONVERSATION_LEFT";
constexpr std::string_view kVoiceState = SpokenAnswers::VISIBILITY;
constexpr std::string_view kSpeakingIsOff = SpokenAnswers::IS_OFF;
constexpr std::string_view kRecordingEnabled = SpokenAnswers::IS_ENABLED;

// The red marker's end is told by the clock after this time, while the sparkle calls back when it
// is done.
constexpr double kWrongMarkerSeconds = 0.5;

void SetActive(const engine::Ref<Object>& object, bool active) { engine::widgets::SetActive(*object, active); }

/// The names of the widgets that the layout doesn't give.
std::vector<std::string> MissingIn(const ConversationUIHelper& ui) {
    std::vector<std::string> names;
    // Goes through the fields that the helper lists, so a widget added to that list is checked
    // here without a change. A field counts as missing when its reference is empty.
    engine::ForEachField<ConversationUIHelper>([&](const auto& field) {
        if (!field.In(ui)) names.emplace_back(field.name);
    });
    return names;
}

}  // namespace

void ConversationUIView::Start() {
    // Hides the page before anything is checked, so both error returns below leave it hidden and
    // without listeners.
    SetIsLoading(true);
    const ConversationUIHelper* helper = Get<ConversationUIHelper>();
    if (!helper) return engine::Log::Error("The conversation's page has no ConversationUIHelper");
    if (const auto missing = MissingIn(*helper); !missing.empty())
        return engine::Log::Error("The conversation's page lacks {}", engine::text::Join(missing, ", "));
    uiHelper_ = helper;

    const ConversationUIHelper& ui = *uiHelper_;
    // The modes have to exist before ShowPage below, because Shown() dereferences what it finds in
    // modes_.
    AddMode<ChoiceMode>(ConversationUIMode::CHOICE);
    AddMode<WordScrambleMode>(ConversationUIMode::WORDSCRAMBLE);
    AddMode<RatingMode>(ConversationUIMode::FEEDBACK);
    AddMode<SortingMode>(ConversationUIMode::SORTING);
    ui.questions->onChange.Add(Bind<&ConversationUIView::tabQuestionsClicked>(this));
    ui.history->onChange.Add(Bind<&ConversationUIView::tabHistoryClicked>(this));
    ui.messageGrid->onReposition.Add(Bind<&ConversationUIView::ShowNewestMessage>(this));

    ShowPage(ConversationUIMode::CHOICE);
    SwitchPanels("Questions");

    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(SpokenAnswers::RESULT, Bind<&ConversationUIView::OnVoiceRecognitionResult>(this));
    dispatcher.AddListener(SpokenAnswers::WORDS, Bind<&ConversationUIView::OnWSVoiceResult>(this));
    dispatcher.AddListener(SpokenAnswers::UNRECOGNIZED, Bind<&ConversationUIView::OnVoiceRecognitionUnrecognized>(this));
    dispatcher.AddListener(SpokenAnswers::TOO_SHORT, Bind<&ConversationUIView::OnVoiceRecognitionHoldMic>(this));
    dispatcher.AddListener(SpokenAnswers::START, Bind<&ConversationUIView::DisableButtons>(this));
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
    dispatcher.AddListener(AdvEvent::ADD_MESSAGE_TO_HISTORY_UI, Bind<&ConversationUIView::OnHistoryLine>(this));

    for (const auto& [kind, mode] : modes_) mode->ForgetAttempt();
}

// The mode becomes a component of the page's own object. Join hands it the page and the widgets
// before modes_ makes it reachable for the other methods.
template <class Mode>
void ConversationUIView::AddMode(ConversationUIMode kind) {
    QuestionMode& mode = object().Add<Mode>();
    mode.Join(*this, *uiHelper_);
    modes_[kind] = mode;
}

// The flag is cleared before the modes refresh, so a refreshGrids() that comes out of RefreshGrids
// is kept for the next frame. Several requests within one frame cost one refresh.
void ConversationUIView::LateFrame() {
    for (LabelText& text : texts_) text.Update();
    if (!std::exchange(updateGrids_, false)) return;
    for (const auto& [kind, mode] : modes_) mode->RefreshGrids();
}

// Showing and hiding

bool ConversationUIView::visible() const { return object().IsActive(); }
void ConversationUIView::SetVisible(bool visible) {
    // Has to be read before the object is switched. Hiding a page that is hidden already then
    // announces nothing.
    const bool isLeaving = this->visible() && !visible;
    engine::widgets::SetActive(object(), visible);
    Globals::Instance().Set(ExploringView::CONVERSATION, visible);
    if (isLeaving) Dispatcher::Instance().DispatchWhenFree(std::string(kLeft));
}

// The end of loading clears the flag and no more; the page stays hidden until SetVisible(true).
void ConversationUIView::SetIsLoading(bool loading) {
    isLoading_ = loading;
    if (loading) SetVisible(false);
}

// Without an active goal the page stays as it was. The record is changed in place: if the script
// variable exists, its text replaces the previous indices, or empties them when it holds no
// string; if it doesn't exist, the record keeps its own.
void ConversationUIView::onShowUI(const std::shared_ptr<ConversationUIParams>& record) {
    AdvModel& adventure = AdvModel::Instance();
    if (!adventure.activeGoal()) return adventure.LogFatalIssue("Could not determine active goal");
    if (const GlobalVar* attempt = GlobalVarService::Instance().Get(kAttempt))
        record->wordScramblePreviousAnswerIndices = attempt->stringVar.value_or("");
    SetVisible(true);
    // Who read on in the history would wait for a question that is there.
    uiHelper_->questions->Set(true);
    SetViewData(record, true);
    if (auto* entrance = object().GetBelow<engine::Entrance>()) entrance->Renew();
}

// Empties first, so the page is bare by the time SetVisible announces that it leaves.
void ConversationUIView::onHideUI() {
    reset();
    SetVisible(false);
}

// The end of a goal also makes the modes forget the attempt. A plain onHideUI doesn't call
// ForgetAttempt, so a question can be hidden and asked again within its goal.
void ConversationUIView::onDisengage() {
    for (const auto& [kind, mode] : modes_) mode->ForgetAttempt();
    onHideUI();
}

void ConversationUIView::SetViewData(const std::shared_ptr<ConversationUIParams>& record, bool) {
    const AdvModel& adventure = AdvModel::Instance();
    if (adventure.activeGoal() && adventure.activeScriptElement())
        setData(record, false, GameConfigModel::Instance().cheat);
}

// With a record the page is rebuilt from nothing. onAnswered and onPromptComplete come with null,
// which leaves the question alone and touches only the scroll position and the microphone's state.
void ConversationUIView::setData(const std::shared_ptr<ConversationUIParams>& record, bool, bool cheatShowAnswer) {
    const ConversationUIHelper& ui = *uiHelper_;
    Globals& globals = Globals::Instance();
    const bool speakingIsOff = globals.Get<bool>(kSpeakingIsOff);
    if (record) {
        reset();
        // This list decides for each mode, ratings included, whether there is a question. When it
        // is empty the mode isn't set up, and the progress label alone tells the player.
        if (record->correctAnswers.empty()) {
            ui.questionProgressLabel->SetText("All answers responded!");
        } else {
            playerIsMale_ = record->playerIsMale;
            if (record->speaker) speakerIsMale_ = record->speaker->isMale();
            ShowPage(record->mode);
            Shown().SetUp(*record, cheatShowAnswer);
            // The index counts from 0 and the label from 1: index 0 of 3 inputs reads "1/3".
            ui.questionProgressLabel->SetText(engine::Format("{}/{}", record->inputIndex + 1, record->inputCount));
        }
        // It was off for the question before.
        if (!speakingIsOff && globals.Get<ButtonVisibility>(kVoiceState) == ButtonVisibility::disabled)
            globals.Set(kVoiceState, ButtonVisibility::enabled);
    }
    ui.scrollView->UpdatePosition();
    // Stands outside the record's branch, so the microphone is also put back to disabled after an
    // answer or a prompt, whatever state it had reached meanwhile.
    if (speakingIsOff) globals.Set(kVoiceState, ButtonVisibility::disabled);
}

// Brings back the state that setData builds upon: no effect, no verdicts, buttons and recording
// on, labels empty. Both a new question and the hiding of the page come through here.
void ConversationUIView::reset() {
    const ConversationUIHelper& ui = *uiHelper_;
    // What still waited was about the question that goes. An effect says that it ends.
    if (Object* effect = std::exchange(effect_, nullptr).Get()) effect->SetActive(false);
    // Has to follow the switching off above: an effect that ends may call EffectComplete, which
    // puts a new call into effectEnd_. Cancelled earlier, that call would report an end for a
    // question that is gone.
    effectEnd_.Cancel();
    for (VerdictMark* mark : object().GetAllBelow<VerdictMark>(true)) mark->Show(Verdict::None);

    SetButtonsEnabled(true);
    Globals::Instance().Set(kRecordingEnabled, true);
    updateGrids_ = true;
    // Otherwise LateFrame would go on updating the labels with the texts of the last question.
    texts_.clear();
    ui.questionLabel->SetText("");
    if (auto* bubble = object().GetBelow<LineBubble>(true)) bubble->Translate("");
    ui.questionProgressLabel->SetText("");
    // All modes, not just the shown one, as the next question may be of another kind.
    for (const auto& [kind, mode] : modes_) mode->Reset();
}

void ConversationUIView::ShowText(engine::Label* label, const std::string& text, int maxCharactersInLine) {
    texts_.emplace_back().Show(label, text, maxCharactersInLine);
}

// A kind without a mode falls back to CHOICE, so that Shown() finds an entry. The other pages go
// off before the chosen one goes on; a page that two modes share therefore ends up on.
void ConversationUIView::ShowPage(ConversationUIMode kind) {
    shown_ = modes_.Has(kind) ? kind : ConversationUIMode::CHOICE;
    for (const auto& [other, mode] : modes_)
        if (other != shown_) SetActive(mode->Page(), false);
    SetActive(Shown().Page(), true);
}

void ConversationUIView::SetButtonsEnabled(bool enabled) {
    for (const auto& [kind, mode] : modes_) mode->SetButtonsEnabled(enabled);
}

// Spoken answers

void ConversationUIView::OnVoiceError(ButtonVisibility state) {
    if (state != ButtonVisibility::error) return;
    // The recording that failed has closed the microphone; without it the question could not be answered aloud again.
    Globals::Instance().Set(kRecordingEnabled, true);
    // The start of the recording had switched them off through DisableButtons.
    SetButtonsEnabled(true);
}

void ConversationUIView::OnVoiceRecognitionResult(const std::string& option) {
    // Else the page would wait for ever, with its buttons off.
    if (!Shown().OnVoiceRecognitionResult(option)) OnVoiceRecognitionUnrecognized();
}
// The mode says by its return value whether it could use the words. False goes the same way as an
// option that it doesn't know.
void ConversationUIView::OnWSVoiceResult(const std::shared_ptr<List<std::string>>& words) {
    if (!Shown().OnWSVoiceResult(*words)) OnVoiceRecognitionUnrecognized();
}

void ConversationUIView::OnVoiceRecognitionUnrecognized() { SendUnheard(ScriptActionInputBase::NOT_RECOGNIZED); }
void ConversationUIView::OnVoiceRecognitionHoldMic() { SendUnheard(ScriptActionInputBase::RECORDING_TOO_SHORT); }
// The code goes out even when the page is hidden; only KeepAttempt depends on a question that
// still shows. It travels in the same event as a chosen answer, so listeners tell the two apart by
// the number.
void ConversationUIView::SendUnheard(int code) {
    // One that comes late finds an empty page.
    if (visible()) Shown().KeepAttempt();
    Dispatcher::Instance().Dispatch(AdvEvent::ANSWER_CHOSEN, code);
}

// Effects

namespace {
Object* EffectOf(const engine::Button& button, std::string_view name) {
    // A spoken answer may come while the history is open.
    if (!button.object().IsActive()) return nullptr;
    // An effect beside the button goes before one inside it. Null means that there is none, and
    // the callers then announce neither a beginning nor an end.
    const Object* parent = button.object().Parent();
    Object* effect = parent ? parent->Child(name) : nullptr;
    return effect ? effect : button.object().Child(name);
}
}  // namespace

void ConversationUIView::SparkleCorrectAnswer(const Button& button) {
    Object* effect = EffectOf(button, "CorrectAnswer");
    if (!effect) return;
    // Kept so that reset can switch the effect off before it has run out.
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
    // No callback is set on the marker, so the end is timed here. A reset within the half second
    // cancels it.
    effectEnd_ = engine::CallLater(*this, Bind<&ConversationUIView::TellEffectEnd>(this), kWrongMarkerSeconds);
}

void ConversationUIView::EffectComplete() {
    // Goes through effectEnd_ rather than straight to the dispatcher, so a reset in the gap can
    // still take it back.
    effectEnd_ = engine::CallLater(*this, Bind<&ConversationUIView::TellEffectEnd>(this), 0);
}
void ConversationUIView::TellEffectEnd() { Dispatcher::Instance().Dispatch(AdvEvent::FEEDBACK_COMPLETE_EVENT); }

// The history

void ConversationUIView::tabQuestionsClicked() {
    // A change may also mean that the tab went off; only the one that is set now may switch the
    // panels.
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
        // The rows are laid out later, and onReposition then calls ShowNewestMessage again. The
        // direct call below places the list until then.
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
    // A bar of size 1 means that all lines fit, and the list stays at the top. At 0.4 only two
    // fifths are in view, so the start moves to the bottom and the second reset applies it.
    if (ui.scrollBar->Size() < 1) ui.scrollView->start = engine::Pivot::BottomLeft;
    ui.scrollView->ResetPosition();
}

void ConversationUIView::OnHistoryLine(const std::string& message) {
    // A question that is asked again after a wrong answer stands there already.
    if (std::exchange(newestLine_, message) != message) AddMessageToHistory(message);
}

void ConversationUIView::AddMessageToHistory(const std::string& message) {
    const ConversationUIHelper& ui = *uiHelper_;
    const Object& row = AddCopy(ui.messageGrid->object(), ui.messageTemplate, message);
    // The copied row needs the page's scroll view, so that a drag that begins on the row moves the
    // list.
    if (auto* drag = row.GetBelow<engine::DragScroll>(true)) drag->view = ui.scrollView;
    ui.messageGrid->RepositionSoon();
}

// Copies

Object& ConversationUIView::AddCopy(Object& holder, const engine::Ref<Object>& original, const std::string& text) {
    Object& copy = engine::widgets::AddChild(holder, *original);
    // An empty text leaves the label as the original has it, and an original without a label is
    // copied all the same.
    if (auto* label = copy.GetBelow<engine::Label>(true); label && !text.empty()) label->SetText(text);
    return copy;
}

// Shuffles until the order differs from the given one, at most 11 times. The comparison is of
// pointers, so two entries with equal words still count as different. Lists of none or one come
// back unchanged.
ConversationUIView::Lines ConversationUIView::scrambleList(const Lines& list) {
    Lines shuffled = list;
    if (list.size() < 2) return shuffled;
    static std::mt19937 random{std::random_device()()};
    constexpr int kPasses = 11;
    for (int pass = 0; pass < kPasses && list.size() > 2; ++pass) {
        std::ranges::shuffle(shuffled, random);
        if (shuffled != list) return shuffled;
    }
    if (list.size() > 2) engine::Log::Warning("Max iterations reached, forced scramble arrangement for WordScramble.");
    // Reached by lists of two, which skip the loop, so {a, b} becomes {b, a}, and by longer ones
    // whose shuffles all gave the old order. Exchanging the ends changes the order unless both are
    // the same entry.
    std::swap(shuffled.front(), shuffled.back());
    return shuffled;
}

}  // namespace game
