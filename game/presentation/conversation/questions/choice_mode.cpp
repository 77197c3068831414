/*
 * Puts the right answer and its wrong ones on the four buttons, and sends on the one that is
 * chosen by hand or by voice. `SetUp` settles which answer goes to which button and notes code and
 * line under the button's place, counted from 0. A click and a recognised answer both end in
 * `buttonClicked`, which looks the code up there. The order also goes to the globals, so that a
 * question answered wrongly can come back with its buttons unmoved.
 */
#include "game/presentation/conversation/questions/choice_mode.h"

#include <random>

#include "engine/core/log.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/core/store/text_ids.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/speech/spoken_answers.h"

namespace game {

namespace {
/// The order of the buttons at the last answer that wasn't right, for the next time that the question comes.
constexpr std::string_view kChoiceOrder = "adventure.choice_order";
constexpr std::string_view kIsVoiceResponse = SpokenAnswers::IS_DELIVERED;
}  // namespace

std::array<ChoiceMode::AnswerButton, 4> ChoiceMode::AnswerButtons() const {
    const ConversationUIHelper& ui = Ui();
    return {{{ui.button1, ui.button1Label},
             {ui.button2, ui.button2Label},
             {ui.button3, ui.button3Label},
             {ui.button4, ui.button4Label}}};
}

// The callbacks carry no argument, so each button gets its own instance of the template, with its
// number, from 1, built in.
void ChoiceMode::Bind() {
    const ConversationUIHelper& ui = Ui();
    ui.button1->onClick.Add(engine::Bind<&ChoiceMode::ButtonClicked<1>>(this));
    ui.button2->onClick.Add(engine::Bind<&ChoiceMode::ButtonClicked<2>>(this));
    ui.button3->onClick.Add(engine::Bind<&ChoiceMode::ButtonClicked<3>>(this));
    ui.button4->onClick.Add(engine::Bind<&ChoiceMode::ButtonClicked<4>>(this));
}

void ChoiceMode::SetButtonsEnabled(bool enabled) {
    for (const AnswerButton& answer : AnswerButtons()) answer.button->SetEnabled(enabled);
}

void ChoiceMode::Reset() {
    buttonIndicesOrdered_.clear();
    for (const AnswerButton& answer : AnswerButtons()) answer.button->object().SetActive(false);
    Ui().choiceInstructionsLabel->SetText("");
}

void ChoiceMode::SetUp(const ConversationUIParams& record, bool cheatShowAnswer) {
    const ConversationUIHelper& ui = Ui();
    const auto buttons = AnswerButtons();
    // The right answer is counted too, so a record without wrong ones still shows one button.
    int count = int(record.incorrectAnswers.size()) + 1;
    if (count > int(buttons.size())) {
        engine::Log::Error("{}:: question has move than 4 listed answers, this is not supported by the UI.",
                           record.question ? record.question->id() : "");
        // Wrong answers after the third are left out. The right one is at place 0 and stays.
        count = int(buttons.size());
    }
    // Goes through all four, not just `count`: an earlier question may have left a marker or a
    // button on that this one doesn't use.
    for (int i = 0; i < int(buttons.size()); ++i) {
        const AnswerButton& answer = buttons[size_t(i)];
        const Object* frame = answer.button->object().Parent();
        if (Object* marker = frame ? frame->Child("WrongAnswer") : nullptr) marker->SetActive(false);
        answer.button->object().SetActive(i < count);
        answer.label->object().SetActive(i < count);
    }

    buttonIndicesOrdered_ = ChoiceOrder(record, count);
    buttonsToAnswersMap_.clear();
    buttonAnswers_ = {};
    if (record.question) ShowQuestion(ui.questionLabel, *record.question, AskedByKind(*record.question));
    if (record.instructions)
        SetPrepared(ui.choiceInstructionsLabel, Instructions(*record.instructions, TextIds::chooseByHand));

    // `place` counts the answers, the right one first, and `button` is where it goes. With the
    // order {2, 0, 1} the third button gets the right answer, the first gets wrong answer 0 and
    // the second wrong answer 1. The record must hold at least one right answer.
    for (int place = 0; place < count; ++place) {
        const int button = buttonIndicesOrdered_[size_t(place)];
        const bool isRight = place == 0;
        const Line line = isRight ? record.correctAnswers.front() : record.incorrectAnswers[size_t(place) - 1];
        buttonsToAnswersMap_[button] = isRight ? ScriptActionInputBase::CORRECT : place - 1;
        buttonAnswers_[size_t(button)] = line;
        const engine::Ref<Label>& label = buttons[size_t(button)].label;
        const std::string text = line ? AnswerByKind(*line) : "";
        label->SetText((isRight && cheatShowAnswer ? "[006600]" : "") + Prepare(text, *label));
    }
}

Array<int> ChoiceMode::ChoiceOrder(const ConversationUIParams& record, int count) const {
    Array<int> order;
    for (int i = 0; i < count; ++i) order.push_back(i);
    // Unshuffled, the right answer is on the first button.
    if (!record.shuffle) return order;
    // One from another question would leave answers out, or show buttons without one.
    const auto last = Globals::Instance().Get<Array<int>>(kChoiceOrder);
    // After a wrong answer among three, a kept {2, 0, 1} fits and is used again. The empty list
    // that a right answer leaves fits no question, since `count` is at least 1, so a new order is
    // drawn.
    if (std::ranges::is_permutation(*last, order)) return *last;
    // The same seed gives the same order each time. Every index gets a random key and the indices
    // are sorted by it: keys {50, 7, 30} give {1, 2, 0}.
    std::mt19937 random{uint32_t(record.randomSeed)};
    std::vector<uint32_t> keys;
    for (int i = 0; i < count; ++i) keys.push_back(uint32_t(random()));
    std::ranges::stable_sort(order, {}, [&](int i) { return keys[size_t(i)]; });
    return order;
}

// Has to come before `Reset`, which empties the list that is stored here.
void ChoiceMode::KeepAttempt() { Globals::Instance().Set(kChoiceOrder, Share(buttonIndicesOrdered_)); }

void ChoiceMode::buttonClicked(int num, const Button& button, bool showIncorrectFeedback) {
    // `num` counts from 1, the map from 0. A button without an entry gives no answer.
    const int* code = buttonsToAnswersMap_.Find(num - 1);
    if (!code) return;
    // Copied out of the map, because `SendAnswer` may bring the next question, whose `SetUp`
    // clears it.
    const int answer = *code;
    const bool isRight = answer == ScriptActionInputBase::CORRECT;
    Globals& globals = Globals::Instance();
    globals.Set(kChoiceOrder, Share(isRight ? Array<int>() : buttonIndicesOrdered_));
    if (isRight)
        View().SparkleCorrectAnswer(button);
    else if (showIncorrectFeedback)
        View().RedWrongAnswer(button);
    ShowVerdict(button, isRight);
    SendAnswer(answer);
    if (!globals.Get<bool>(kIsVoiceResponse)) return;
    if (isRight)
        AdvVoiceAnalytics::Instance().RecordingCorrect();
    else
        AdvVoiceAnalytics::Instance().RecordingWrong();
}

bool ChoiceMode::OnVoiceRecognitionResult(const std::string& option) {
    const auto buttons = AnswerButtons();
    for (int i = 0; i < int(buttons.size()); ++i) {
        // Buttons out of use are passed over, as their labels can still hold the text of an
        // earlier question. After `Reset` the list is empty, so nothing matches.
        if (std::ranges::find(buttonIndicesOrdered_, i) == buttonIndicesOrdered_.end()) continue;
        const AnswerButton& answer = buttons[size_t(i)];
        const Line& line = buttonAnswers_[size_t(i)];
        // The label may hold more than the answer: a colour, or the line breaks of right-to-left text.
        if (answer.label->Text() != option && !(line && Says(*line, option))) continue;
        // Unlike a click, a spoken answer asks for the view's feedback when it is wrong.
        buttonClicked(i + 1, *answer.button, true);
        return true;
    }
    return false;
}

}  // namespace game
