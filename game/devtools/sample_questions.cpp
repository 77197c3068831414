/*
 * Runs the conversation page from a list of questions instead of an adventure. Created prepares
 * language, strings and store keys and puts the view on the page; Start sets up a goal for
 * AdvModel and listens for answers. From then on Show turns a Question into a ConversationUIParams
 * and dispatches it, and OnAnswer plans the next one. `shown_` says which question is up, and
 * `next_` holds the planned change, which a key can overtake.
 */
#include "game/devtools/sample_questions.h"

#include "engine/assets/resources.h"
#include "engine/device/input.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/globals_tsv.h"
#include "game/learning/prefs.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/speech/spoken_answers.h"

namespace game {

using engine::Key;

namespace {

/// Seconds in which an answer is heard.
constexpr double kResponse = 2;

// Each text fills all entries of its array, so the same words come up whichever entry is read. The
// text is also the id, so equal lines have equal ids.
std::shared_ptr<ScriptContentVO> Content(const SampleQuestions::Line& line) {
    const auto content = std::make_shared<ScriptContentVO>();
    content->SetId(line.text);
    content->text_IL.fill(line.text);
    content->text_L1.fill(line.native);
    return content;
}

ConversationUIParams::Lines Contents(const std::vector<SampleQuestions::Line>& lines) {
    ConversationUIParams::Lines contents;
    for (const auto& line : lines) contents.push_back(Content(line));
    return contents;
}

}  // namespace

void SampleQuestions::Created() {
    LanguageService::Instance().Init();
    GlobalsTSV::LoadTSV("sheet.strings", engine::Resources::Instance().LoadText("mainStrings").value_or(""));
    // Without a list the language stays as Init left it.
    if (!languages.empty()) LanguageService::Instance().SetLanguage(languages.front());
    Globals::Instance().Set(Prefs::voiceEnabled, true);
    Globals::Instance().Set(Prefs::sfxEnabled, true);
    Globals::Instance().Set("runtime.adv.ui.show_replay", true);
    AdvVoiceRecorder::Instance().Reset();
    // Added last, when language, strings and keys are in place.
    if (page) page->Add<ConversationUIView>();
}

void SampleQuestions::Start() {
    const auto goal = std::make_shared<GoalVO>();
    const auto element = std::make_shared<ScriptElementVO>();
    goal->SetId("samples");
    goal->scriptElements.push_back(element);
    // It lasts as long as the samples do.
    element->SetId("sample");
    element->goal = goal;
    element->actionStr = "delay";
    element->actionParam1Str = "1000000";
    AdvModel::Instance().SetActiveGoal(goal);
    Dispatcher::Instance().AddListener(AdvEvent::ANSWER_CHOSEN, engine::Bind<&SampleQuestions::OnAnswer>(this));
    // `shown_` is still -1 here, so ShowNext begins with question 0.
    next_ = engine::CallLater(*this, engine::Bind<&SampleQuestions::ShowNext>(this), 0);
}

void SampleQuestions::Frame() {
    const engine::Input& input = engine::Input::Instance();
    // Question 0 is at F1 and question 8 at F9, which relies on the function keys having
    // consecutive values in Key. F10 and F12 have other uses below, so there is room for nine.
    for (int i = 0; i < int(questions.size()); ++i)
        if (input.WentDown(Key(int(Key::F1) + i))) Show(i);
    if (input.WentDown(Key::F12)) ShowNextMicrophone();
    if (!input.WentDown(Key::F10) || languages.empty()) return;
    language_ = (language_ + 1) % languages.size();
    LanguageService::Instance().SetLanguage(languages[language_]);
}

// Writes the looks of the microphone straight into the store, without any recording: listening,
// processing, heard, error, idle, and then from the start again.
void SampleQuestions::ShowNextMicrophone() {
    using State = AdvVoiceRecorder::State;
    using Visibility = AdvVoiceRecorder::ButtonVisibility;
    struct Look {
        State state;
        bool isHeard;
        Visibility visibility;
    };
    constexpr Look kLooks[] = {{State::recording, false, Visibility::enabled},
                               {State::processing, false, Visibility::enabled},
                               {State::idle, true, Visibility::enabled},
                               {State::idle, false, Visibility::error},
                               {State::idle, false, Visibility::enabled}};
    const Look& look = kLooks[microphone_++ % std::size(kLooks)];
    Globals& globals = Globals::Instance();
    // An answer that was heard counts as delivered and disables speaking; the two keys are always
    // opposites here.
    globals.Set(SpokenAnswers::IS_ENABLED, !look.isHeard);
    globals.Set(SpokenAnswers::IS_DELIVERED, look.isHeard);
    globals.Set(SpokenAnswers::VISIBILITY, look.visibility);
    // Set after the other three, so whoever reacts to the state finds them already up to date.
    globals.Set(SpokenAnswers::STATE, look.state);
    if (look.state == State::recording) Dispatcher::Instance().Dispatch(AdvEvent::PAUSE_CONVERSATION);
}

void SampleQuestions::Show(int question) {
    // Comes first, so that a question picked by key isn't replaced moments later by the one
    // planned after an answer.
    next_.Cancel();
    if (questions.empty()) return;
    // With four questions, the one after 3 is 4 % 4 = 0.
    shown_ = question % int(questions.size());
    const Question& asked = questions[size_t(shown_)];
    const auto record = std::make_shared<ConversationUIParams>();
    record->mode = asked.mode;
    record->question = Content(asked.question);
    record->instructions = Content(asked.instructions);
    record->wordScrambleCorrectAnswer = Content(asked.sentence);
    record->correctAnswers = Contents(asked.right);
    record->incorrectAnswers = Contents(asked.wrong);
    // For sorting, each word goes in twice: under its category's title and among the correct
    // answers. Two categories of three words add six correct answers to those in `right`.
    for (const Category& category : asked.categories) {
        record->sortingAnswers[category.title] = Contents(category.words);
        for (const Line& word : category.words) record->correctAnswers.push_back(Content(word));
    }
    // The wrong answers form a group of their own, whose key a category's title must not use, or
    // its words would be replaced. Without categories the map stays empty.
    if (!asked.categories.empty()) record->sortingAnswers["distractors"] = record->incorrectAnswers;
    // Here the question itself is the one correct answer, and whatever `right` held is dropped.
    if (asked.mode == ConversationUIMode::FEEDBACK) record->correctAnswers = {record->question};
    record->inputIndex = shown_;
    record->inputCount = int(questions.size());
    record->shuffle = asked.mode != ConversationUIMode::CHOICE;
    // Set before the dispatch, so the page finds it when it opens.
    Globals::Instance().Set(SpokenAnswers::IS_OFF, !asked.isSpoken);
    Dispatcher::Instance().Dispatch(AdvEvent::SHOW_CONVERSATION_UI, record);
    AdvModel::Instance().AddToHistory("Tom", asked.question.text);
}

// Relies on Show having run, since `shown_` is no valid index before that. An answer of -1 enters
// the first right answer into the history; other numbers leave no entry here.
void SampleQuestions::OnAnswer(int answer) {
    const Question& asked = questions[size_t(shown_)];
    if (answer == -1) AdvModel::Instance().AddToHistory("You", asked.right.empty() ? "" : asked.right.front().text);
    Dispatcher::Instance().Dispatch(AdvEvent::PAUSE_CONVERSATION);
    // Kept in `next_`, so that Show can cancel it if a key is pressed within the two seconds.
    next_ = engine::CallLater(*this, engine::Bind<&SampleQuestions::ShowNext>(this), kResponse);
}

}  // namespace game
