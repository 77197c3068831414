/*
 * Runs a question in which words are sorted into categories. setupSorting makes a cell for each
 * category and a tile for each word, and puts words that were right at the last attempt straight
 * back into their category. Where a word lies is not recorded anywhere: submitting reads it from
 * the parents of the tiles, counts the errors and stores the outcome in globals for the next
 * setup. Clearing moves the words out of the cells but leaves those globals alone.
 */
#include "engine/core/log.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/drag.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/tag_translation.h"

namespace game {

using engine::Object;
using engine::Ref;

namespace {

constexpr std::string_view kDistractors = "distractors";
/// By word the category where it was right at the last attempt, for the next time that the question comes.
constexpr std::string_view kSortedRight = "adventure.correctlySortedWords";
/// By category the words that were wrong there.
constexpr std::string_view kSortedWrong = "adventure.incorrectlySortedWords";

std::string TextOf(const Object& word) {
    const engine::Label* label = word.GetBelow<engine::Label>(true);
    return label ? label->Text() : "";
}

void ResetScroll(const Object* object) {
    if (auto* view = object ? object->GetBelow<engine::ScrollView>(true) : nullptr) view->ResetPosition();
}

}  // namespace

void ConversationUIView::setupSorting(const ConversationUIParams& record) {
    const ConversationUIHelper& ui = *uiHelper_;
    BeginQuestion(record, ui.sortingPanel);
    if (record.instructions) SetPrepared(ui.sortingInstructionLabel, record.instructions->textNative());
    if (record.question) ShowQuestion(ui.questionLabel, *record.question, AskedInNative(*record.question));
    sortingWords_ = record.sortingAnswers;

    engine::Grid& grid = *ui.sortingCategoryGrid;
    // One entry is taken to be the distractors, which get no cell, hence the minus one. With 900
    // to share and three categories beside the distractors, each cell is 300 wide. The lower limit
    // of 1 prevents a division by zero.
    const int width = grid.Get<engine::Widget>()->Width() / std::max(int(sortingWords_.size()) - 1, 1);
    grid.cellWidth = float(width);
    Dictionary<std::string, Ref<Object>> cells;
    for (const auto& [title, words] : sortingWords_) {
        if (title == kDistractors) continue;
        Object& cell = AddCopy(grid.object(), ui.sortingCategoryTemplate, title);
        if (engine::Widget* widget = cell.Get<engine::Widget>()) widget->SetWidth(width);
        if (!cells.Has(title)) cells[title] = cell.GetBelow<UIWordCloud>(true)->object();
    }

    Lines words = record.correctAnswers;
    words.insert(words.end(), record.incorrectAnswers.begin(), record.incorrectAnswers.end());
    const auto sorted = Globals::Instance().Get<Dictionary<std::string, std::string>>(kSortedRight);
    for (const Line& line : record.shuffle ? scrambleList(words) : words) {
        const std::string text = AnswerText(*line);
        // A word starts among the available ones unless the last attempt gives it a category
        // below.
        Object* holder = &ui.sortingAvailableTable->object();
        if (const std::string* title = sorted->Find(text)) {
            const Ref<Object>* cell = cells.Find(*title);
            // The saved entries name only word and category, not the question. So the category
            // must have a cell here, and the word must still belong to it, before the tile is put
            // there.
            if (!cell)
                engine::Log::Warning("{} does not exist", *title);
            else if (WordSortedCorrectly(text, *title))
                holder = cell->Get();
        }
        Object& word = AddWord(*holder, ui.sortingWordTemplate, text);
        if (const TagTranslation* tag = word.Get<TagTranslation>())
            SetPrepared(tag->translation, line->textNative(playerIsMale_, speakerIsMale_), 0);
        // Submitting goes through this list to find the words that lie in no cell.
        wordsToSort_.emplace_back(word);
    }
}

// Words are compared by text, so two tiles with the same text are equally right. An unknown
// category makes the word wrong. The distractors can be asked for like any other category.
bool ConversationUIView::WordSortedCorrectly(std::string_view word, std::string_view category) const {
    const Lines* words = sortingWords_.Find(category);
    return words && std::ranges::any_of(*words, [&](const Line& line) { return AnswerText(*line) == word; });
}

void ConversationUIView::onSortingSubmitButtonClicked() {
    const ConversationUIHelper& ui = *uiHelper_;
    int errors = 0;
    Dictionary<std::string, std::string> right;
    Dictionary<std::string, List<std::string>> wrong;
    Set<Ref<Object>> placed;
    for (const Object* cell : ui.sortingCategoryGrid->object().Children()) {
        // A cell about to be destroyed can still be among the children, and its words must not
        // count.
        if (cell->IsDoomed()) continue;
        // The label's text is the key into sortingWords_, so it has to match the category title
        // exactly.
        const std::string title = TextOf(*cell);
        for (Object* word : cell->GetBelow<UIWordCloud>(true)->object().Children()) {
            // Wrong words are noted as well, or the loop over wordsToSort_ would count them a
            // second time.
            placed.Add(word);
            const std::string text = TextOf(*word);
            if (WordSortedCorrectly(text, title)) {
                // If the same text lies rightly in two categories, the first one found is kept.
                if (!right.Has(text)) right[text] = title;
            } else {
                ++errors;
                wrong[title].push_back(text);
            }
        }
    }
    // Also one that another finger holds.
    for (const Ref<Object>& word : wordsToSort_)
        if (word && !placed.Has(word) && !WordSortedCorrectly(TextOf(*word), kDistractors)) ++errors;

    Globals& globals = Globals::Instance();
    if (errors == 0) {
        // An empty dictionary rather than null, because setupSorting searches it without a test.
        globals.Set(kSortedRight, Share(Dictionary<std::string, std::string>()));
        globals.Set(kSortedWrong, nullptr);
        SparkleCorrectAnswer(*ui.sortingSubmitButton);
    } else {
        globals.Set(kSortedRight, Share(std::move(right)));
        globals.Set(kSortedWrong, Share(std::move(wrong)));
    }
    ShowVerdict(*ui.sortingSubmitButton, errors == 0);
    // Sent after the globals are stored, since the answer may bring the next question.
    SendAnswer(errors == 0 ? ScriptActionInputBase::CORRECT : 0);
}

void ConversationUIView::onSortingClearButtonClicked() {
    const ConversationUIHelper& ui = *uiHelper_;
    Object& table = ui.sortingAvailableTable->object();
    const auto* container = table.GetAbove<engine::DropContainer>();
    // Where a drop container encloses the table, its holder takes the words; otherwise the table
    // does.
    Object& home = container ? container->Holder() : table;
    for (const Object* cell : ui.sortingCategoryGrid->object().Children()) {
        UIWordCloud& cloud = *cell->GetBelow<UIWordCloud>(true);
        // A copy, since each SetParent changes the list of children being walked.
        const std::vector<Object*> words(cloud.object().Children().begin(), cloud.object().Children().end());
        for (Object* word : words) {
            // The local x and y are carried over as they are, and only the depth is set to 0.
            const engine::Vec3 place = word->LocalPosition();
            word->SetParent(&home);
            word->SetLocalPosition({place.x, place.y, 0});
        }
        cloud.Reposition();
        ResetScroll(cell);
    }
    ui.sortingCategoryGrid->RepositionSoon();
    // Laid out at once, so that the scroll view is reset with the words already in place.
    ui.sortingAvailableTable->Reposition();
    ResetScroll(table.Parent());
}

}  // namespace game
