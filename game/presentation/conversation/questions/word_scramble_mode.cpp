/*
 * Runs a question in which word tiles are moved between a table of available words and a sentence
 * table. SetUp gives each tile a place number from the unshuffled word list, and presses, spoken
 * words and a restored attempt all move tiles through wordButtonClicked with that number. The
 * sentence itself is stored nowhere: Sentence reads it from the order of the sentence table's
 * children whenever it is needed. Submitting compares the joined words with the correct answer,
 * keeps or forgets the attempt, and sends the result. Reset has to empty tiles_ before the next
 * SetUp, because free places are found by what tiles_ lacks.
 */
#include "game/presentation/conversation/questions/word_scramble_mode.h"

#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/questions/word_areas.h"
#include "game/presentation/conversation/questions/word_tile.h"
#include "game/speech/cobalt.h"

namespace game {

using engine::Object;

namespace {
/// Between the last spoken word's tile and the answer, so that the sentence can be read.
constexpr double kSpokenSubmitSeconds = 0.5;
}  // namespace

void WordScrambleMode::Bind() {
    Ui().wordScrambleSubmitButton->onClick.Add(engine::Bind<&WordScrambleMode::onWSSubmitButtonClicked>(this));
    Ui().wordScrambleClearButton->onClick.Add(engine::Bind<&WordScrambleMode::onWSClearButtonClicked>(this));
}

// The wish is remembered rather than set on the buttons directly, since ShowButtons runs again in
// every late frame and would overwrite it.
void WordScrambleMode::SetButtonsEnabled(bool enabled) {
    isEnabled_ = enabled;
    ShowButtons();
}

void WordScrambleMode::ShowButtons() {
    const bool isBegun = !Sentence().empty();
    Ui().wordScrambleSubmitButton->SetEnabled(isEnabled_ && isBegun);
    Ui().wordScrambleClearButton->SetEnabled(isEnabled_ && isBegun);
}

void WordScrambleMode::RefreshGrids() {
    Ui().wordScrambleSentenceTable->RepositionSoon();
    Ui().wordScrambleAvailableTable->RepositionSoon();
}

void WordScrambleMode::Reset() {
    // A spoken answer still waiting for its delay would otherwise submit the next question.
    spokenSubmit_.Cancel();
    // Also one that a finger holds.
    for (const auto& [place, tile] : std::exchange(tiles_, {})) engine::Destroy(tile.object.Get());
    Ui().wordScrambleInstructionsLabel->SetText("");
    ShowButtons();
}

void WordScrambleMode::SetUp(const ConversationUIParams& record, bool) {
    const ConversationUIHelper& ui = Ui();
    if (record.instructions) {
        // Exactly one surplus word has its own wording; none, or two and more, share the other.
        const std::string instructions =
            Instructions(*record.instructions,
                         record.incorrectAnswers.size() == 1 ? TextIds::orderButOneByHand : TextIds::orderByHand);
        Globals::Instance().Set(StringTable::KeyOf(TextIds::createSentence), instructions);
        SetPrepared(ui.wordScrambleInstructionsLabel, instructions);
    }
    if (record.question) ShowQuestion(ui.questionLabel, *record.question, AskedInNative(*record.question));
    wsCorrectAnswer_ = record.wordScrambleCorrectAnswer;

    // The correct words come first and the surplus ones after them, so three correct words and one
    // surplus have places 0 to 2 and 3. Saved attempts refer to this order, which shuffling must
    // not touch.
    Lines words = record.correctAnswers;
    words.insert(words.end(), record.incorrectAnswers.begin(), record.incorrectAnswers.end());
    std::vector<engine::Ref<Object>> all;
    for (const Line& word : record.shuffle ? ConversationUIView::scrambleList(words) : words) {
        const std::string text = AnswerText(*word);
        Object& tile = AddWord(ui.wordScrambleAvailableTable->object(), ui.wordScrambleTextTemplate, text);
        // Who taps one word after another finds the next one where it was.
        ui.wordScrambleAvailableTable->KeepPlace(tile);
        // Shuffling loses the place, so it is found again by text among those without a tile. For
        // "the", "cat", "the" the first "the" shown gets 0 and the second gets 2. The tile must be
        // entered in tiles_ before the next search, or both would get 0.
        const int place = FindUniqueIndexOfText(text, words);
        tiles_[place] = {tile, word};
        all.emplace_back(tile);
        if (WordTile* pressed = tile.Get<WordTile>())
            pressed->onPress.Add(engine::Callback<void()>::Of([mode = engine::Ref(*this), place] {
                if (mode) mode->wordButtonClicked(place);
            }));
    }
    if (WordAreas* areas = Page()->GetBelow<WordAreas>(true)) areas->SetGroups({std::move(all)});

    const std::string id = wsCorrectAnswer_ ? wsCorrectAnswer_->id() : "";
    // The words of another question's attempt have no business here.
    if (!wsAttemptedId_.empty() && wsAttemptedId_ != id) return;
    // Pressing the saved places in turn rebuilds the sentence: "2|0|1" lays word 2 first. What is
    // not a number, or has no tile, is passed over. A place listed twice would take its word out
    // again.
    for (const std::string& place :
         engine::text::Split(record.wordScramblePreviousAnswerIndices, "|", engine::text::Empty::Drop))
        if (const auto number = engine::text::ParseInt(place)) wordButtonClicked(int(*number));
}

int WordScrambleMode::FindUniqueIndexOfText(const std::string& text, const Lines& words) const {
    for (int i = 0; i < int(words.size()); ++i)
        if (!tiles_.Has(i) && AnswerText(*words[size_t(i)]) == text) return i;
    return -1;
}

// The table's child order is the word order. Children without an entry in tiles_ are left out, and
// so is a tile that hangs under another parent at the moment.
List<int> WordScrambleMode::Sentence() const {
    List<int> places;
    for (const Object* word : Ui().wordScrambleSentenceTable->object().Children())
        for (const auto& [place, tile] : tiles_)
            if (tile.object.Get() == word) places.push_back(place);
    return places;
}

bool WordScrambleMode::IsInSentence(int place) const {
    const Tile* tile = tiles_.Find(place);
    return tile && tile->object && tile->object->Parent() == &Ui().wordScrambleSentenceTable->object();
}

// A toggle: the tile's present parent decides where it goes. An unknown place or a destroyed tile
// changes nothing, so callers need not check the number first.
void WordScrambleMode::wordButtonClicked(int place) {
    const Tile* tile = tiles_.Find(place);
    if (!tile || !tile->object) return;
    const ConversationUIHelper& ui = Ui();
    const auto& list = IsInSentence(place) ? ui.wordScrambleAvailableTable : ui.wordScrambleSentenceTable;
    tile->object->SetParent(&list->object());
    list->OnItemPlaced(*tile->object);
    View().refreshGrids();
    ShowButtons();
}

void WordScrambleMode::onWSClearButtonClicked() {
    // Moving a tile changes its parent but not tiles_, so the loop may go on over it.
    for (const auto& [place, tile] : tiles_)
        if (IsInSentence(place)) wordButtonClicked(place);
}

void WordScrambleMode::SetAttempt(const std::string& places) {
    // The id goes with the places so that SetUp can tell whose they are. Without places it is
    // emptied too, and SetUp then turns no question away.
    wsAttemptedId_ = places.empty() || !wsCorrectAnswer_ ? "" : wsCorrectAnswer_->id();
    GlobalVarService::Instance().Set(ConversationUIView::kAttempt, places);
}

void WordScrambleMode::KeepAttempt() {
    std::vector<std::string> places;
    // In an assessment the list stays empty, which clears any former attempt instead of saving
    // this one.
    if (!AdvModel::Instance().IsAssessment())
        for (const int place : Sentence()) places.push_back(std::to_string(place));
    SetAttempt(engine::text::Join(places, "|"));
}

void WordScrambleMode::onWSSubmitButtonClicked() {
    const std::string correct = wsCorrectAnswer_ ? AnswerText(*wsCorrectAnswer_) : "";
    std::vector<std::string> words;
    for (const int place : Sentence()) words.push_back(AnswerText(*tiles_.Find(place)->word));
    const std::string built = engine::text::Trim(engine::text::Join(words, " "));

    // The match is exact, including case and punctuation. The test for an answer is needed because
    // without one both texts could be empty and would count as equal.
    const bool isRight = wsCorrectAnswer_ && built == correct;
    const Button& button = *Ui().wordScrambleSubmitButton;
    if (isRight) {
        View().SparkleCorrectAnswer(button);
        ForgetAttempt();
    } else {
        Globals& globals = Globals::Instance();
        globals.Set("temp.adventure.ws.correct", correct);
        globals.Set("temp.adventure.ws.incorrect", built);
        KeepAttempt();
    }
    ShowVerdict(button, isRight);
    // Last, since the answer may bring the next question and with it other tiles.
    SendAnswer(isRight ? ScriptActionInputBase::CORRECT : 0);
}

// Transcripts are compared only when Says finds no match.
bool WordScrambleMode::SoundsLike(const ScriptContentVO& line, const std::string& word) const {
    return Says(line, word) ||
           Cobalt::Compare(Cobalt::GetTranscript(AnswerText(line), true), Cobalt::GetTranscript(word, true));
}

// At least one heard word must match a tile by Says; a likeness in sound alone does not start a
// new sentence. After that the looser SoundsLike picks the tiles, in the order the words were
// heard.
bool WordScrambleMode::OnWSVoiceResult(const List<std::string>& words) {
    const auto isThere = [&](const std::string& word) {
        return std::ranges::any_of(tiles_, [&](const auto& entry) { return Says(*entry.second.word, word); });
    };
    // What was laid before stays when none of it was said.
    if (std::ranges::none_of(words, isThere)) return false;
    onWSClearButtonClicked();
    int last = -1;
    for (const std::string& word : words) {
        // Of "The" and "the" nobody hears which it was: the next one in the sentence goes first, then those before.
        const auto turn = [&](int place) { return place > last ? place : place + int(tiles_.size()); };
        // Places after the last laid one keep their number and the others are put behind them.
        // With five tiles and place 2 laid last, 3 and 4 stay while 0 and 1 count as 5 and 6, so
        // of matches at 0 and 4 the latter wins. At the start last is -1, and the lowest place
        // wins.
        int next = -1;
        for (const auto& [place, tile] : tiles_)
            if (!IsInSentence(place) && (next < 0 || turn(place) < turn(next)) && SoundsLike(*tile.word, word))
                next = place;
        // A heard word without a free tile is skipped, and the rest are still laid.
        if (next < 0) continue;
        wordButtonClicked(next);
        last = next;
    }
    const auto submit = engine::Bind<&WordScrambleMode::onWSSubmitButtonClicked>(this);
    // The pending call is held in a field so that Reset can cancel it.
    spokenSubmit_ = engine::CallLater(*this, submit, kSpokenSubmitSeconds);
    return true;
}

}  // namespace game
