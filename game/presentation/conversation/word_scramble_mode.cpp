/*
 * Runs the question in which the player builds a sentence out of word tiles. The setup makes a
 * tile for each right and wrong word and files it in tiles_ under a place, the word's index in the
 * list before shuffling. A press, a replayed attempt, a cleared sentence and a spoken answer go
 * through wordButtonClicked, which moves the tile between the two tables and keeps
 * wsCurrentSentenceIndices_ in the order of the sentence. Submitting joins the words of those
 * places and compares them with the correct answer.
 */
#include <random>

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/activation.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_model.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/press_trigger.h"

namespace game {

using engine::Object;

namespace {
/// Between the last spoken word's tile and the answer, so that the sentence can be read.
constexpr double kSpokenSubmitSeconds = 0.5;
}  // namespace

void ConversationUIView::setupWordScramble(const ConversationUIParams& record) {
    const ConversationUIHelper& ui = *uiHelper_;
    BeginQuestion(record, ui.wordScramblePanel);
    if (record.instructions) {
        const std::string instructions = record.instructions->textNative();
        Globals::Instance().Set("sheet.strings.create_sentence.text", instructions);
        SetPrepared(ui.wordScrambleInstructionsLabel, instructions);
    }
    if (record.question) ShowQuestion(ui.questionLabel, *record.question, AskedInNative(*record.question));
    wsCorrectAnswer_ = record.wordScrambleCorrectAnswer;

    Lines words = record.correctAnswers;
    words.insert(words.end(), record.incorrectAnswers.begin(), record.incorrectAnswers.end());
    for (const Line& word : record.shuffle ? scrambleList(words) : words) {
        const std::string text = AnswerText(*word);
        Object& tile = AddWord(ui.wordScrambleAvailableTable->object(), ui.wordScrambleTextTemplate, text);
        // The place is looked up in the unshuffled list, so that an attempt kept as places still
        // fits when the tiles come in another order. Of a word that stands at 0 and 2, the first
        // tile gets 0 and the second gets 2, as 0 is filed by then.
        const int place = FindUniqueIndexOfText(text, words);
        tiles_[place] = {tile, word};
        if (PressTrigger* trigger = tile.Get<PressTrigger>())
            trigger->onPress.Add(engine::Callback<void()>::Of([view = engine::Ref(*this), place] {
                if (view) view->wordButtonClicked(place);
            }));
    }

    const std::string id = wsCorrectAnswer_ ? wsCorrectAnswer_->id() : "";
    // The words of another question's attempt have no business here.
    if (!wsAttemptedId_.empty() && wsAttemptedId_ != id) return;
    // Replays the kept places as presses, in the order of the sentence: "2|0" puts the word of
    // place 2 first. A number without a tile does nothing.
    for (const std::string& place :
         engine::text::Split(record.wordScramblePreviousAnswerIndices, "|", engine::text::Empty::Drop))
        if (const auto number = engine::text::ParseInt(place)) wordButtonClicked(int(*number));
}

// Passes over places that have a tile already, so each tile must be filed in tiles_ before the
// next search.
int ConversationUIView::FindUniqueIndexOfText(const std::string& text, const Lines& words) const {
    for (int i = 0; i < int(words.size()); ++i)
        if (!tiles_.Has(i) && AnswerText(*words[size_t(i)]) == text) return i;
    return -1;
}

bool ConversationUIView::IsInSentence(int place) const {
    return std::ranges::find(wsCurrentSentenceIndices_, place) != wsCurrentSentenceIndices_.end();
}

// Toggles a word. A place gets into the sentence only if it has a tile, which submitting relies
// on.
void ConversationUIView::wordButtonClicked(int place) {
    const Tile* tile = tiles_.Find(place);
    if (!tile || !tile->object) return;
    const ConversationUIHelper& ui = *uiHelper_;
    // The count of erased places tells which way the tile goes: 1 means that it was in the
    // sentence and returns to the available words, 0 that it joins the end.
    const bool isLeaving = std::erase(wsCurrentSentenceIndices_, place) > 0;
    if (!isLeaving) wsCurrentSentenceIndices_.push_back(place);
    tile->object->SetParent(&(isLeaving ? ui.wordScrambleAvailableTable : ui.wordScrambleSentenceTable)->object());
    updateGrids_ = true;
}

void ConversationUIView::onWSClearButtonClicked() {
    // Walks the tiles and not the sentence, because each click erases from the sentence's list and
    // would upset a loop over it.
    for (const auto& [place, tile] : tiles_)
        if (IsInSentence(place)) wordButtonClicked(place);
}

void ConversationUIView::onWSSubmitButtonClicked() {
    const std::string correct = wsCorrectAnswer_ ? AnswerText(*wsCorrectAnswer_) : "";
    std::vector<std::string> words, places;
    for (const int place : wsCurrentSentenceIndices_) {
        words.push_back(AnswerText(*tiles_.Find(place)->word));
        places.push_back(std::to_string(place));
    }
    const std::string built = engine::text::Trim(engine::text::Join(words, " "));

    // Without a correct answer nothing is right, not even an empty sentence, whose text would
    // equal the empty `correct`.
    const bool isRight = wsCorrectAnswer_ && built == correct;
    if (isRight) {
        SparkleCorrectAnswer(*uiHelper_->wordScrambleSubmitButton);
    } else {
        Globals& globals = Globals::Instance();
        globals.Set("temp.adventure.ws.correct", correct);
        globals.Set("temp.adventure.ws.incorrect", built);
    }
    const auto& activity = AdvModel::Instance().activity;
    // Only a wrong attempt outside an assessment is kept; otherwise an empty string is handed on.
    const bool isKept = !isRight && !(activity && activity->is_assesment);
    KeepAttempt(isKept ? engine::text::Join(places, "|") : "");
    ShowVerdict(*uiHelper_->wordScrambleSubmitButton, isRight);
    SendAnswer(isRight ? ScriptActionInputBase::CORRECT : 0);
}

void ConversationUIView::OnWSVoiceResult(const std::shared_ptr<List<std::string>>& words) {
    // Each spoken result builds the sentence anew instead of adding to the last one.
    onWSClearButtonClicked();
    for (const std::string& word : *words) {
        const auto spoken = std::ranges::find_if(tiles_, [&](const auto& entry) {
            // Leaving out the tiles already used lets a word that is said twice take two tiles. A
            // spoken word that matches no tile left is dropped.
            return !IsInSentence(entry.first) && Says(*entry.second.word, word);
        });
        if (spoken != tiles_.end()) wordButtonClicked(spoken->first);
    }
    const auto submit = engine::Bind<&ConversationUIView::onWSSubmitButtonClicked>(this);
    spokenSubmit_ = engine::CallLater(*this, submit, kSpokenSubmitSeconds);
}

// Gives an order other than the list's own where shuffling finds one. Two words skip the passes
// and are simply swapped, as that is their only other order.
ConversationUIView::Lines ConversationUIView::scrambleList(const Lines& list) {
    Lines shuffled = list;
    if (list.size() < 2) return shuffled;
    static std::mt19937 random{std::random_device()()};
    constexpr int kPasses = 11;
    for (int pass = 0; pass < kPasses && list.size() > 2; ++pass) {
        std::ranges::shuffle(shuffled, random);
        // A shuffle can end in the order it began with, so it is tried again, up to kPasses times.
        if (shuffled != list) return shuffled;
    }
    if (list.size() > 2)
        engine::Log::Warning("Max iterations reached, forced scramble arrangement for WordScramble.");
    // After the last pass `shuffled` equals the list, so the swap makes a, b, c into c, b, a.
    std::swap(shuffled.front(), shuffled.back());
    return shuffled;
}

}  // namespace game
