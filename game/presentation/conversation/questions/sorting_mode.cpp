/*
 * Builds a sorting question and checks it. SetUp makes a cell for each category and an object for
 * each word, which starts in the pool or in the category where it was right last time. From then
 * on the object tree is the state: a word is sorted where its parent says, and the buttons, the
 * check and the clearing all read it from there. Submitting compares that with sortingWords_,
 * keeps the outcome in Globals for the next SetUp and sends the answer. SetUp only adds, so Reset
 * has to come before the next one.
 */
#include "game/presentation/conversation/questions/sorting_mode.h"

#include "engine/core/log.h"
#include "engine/widgets/touch/drag.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/questions/word_areas.h"
#include "game/presentation/conversation/tag_translation.h"

namespace game {

using engine::Object;
using engine::Ref;

namespace {

// The entry of sortingWords_ for words that belong to no category. It gets no cell: its words are
// right when they lie outside all of them.
constexpr std::string_view kDistractors = "distractors";
/// By word the category where it was right at the last attempt, for the next time that the question comes.
constexpr std::string_view kSortedRight = "adventure.correctlySortedWords";
/// By category the words that were wrong there.
constexpr std::string_view kSortedWrong = "adventure.incorrectlySortedWords";

// Words are compared by this text, so two that read the same count as the same word. Without a
// label it is empty.
std::string TextOf(const Object& word) {
    const engine::Label* label = word.GetBelow<engine::Label>(true);
    return label ? label->Text() : "";
}

// Takes null too, since callers pass a Parent() unchecked.
void ResetScroll(const Object* object) {
    if (auto* view = object ? object->GetBelow<engine::ScrollView>(true) : nullptr) view->ResetPosition();
}

}  // namespace

void SortingMode::Bind() {
    Ui().sortingSubmitButton->onClick.Add(engine::Bind<&SortingMode::onSortingSubmitButtonClicked>(this));
    Ui().sortingClearButton->onClick.Add(engine::Bind<&SortingMode::onSortingClearButtonClicked>(this));
}

// Kept in isEnabled_, because LateFrame sets both buttons again and would undo a state given to
// them directly.
void SortingMode::SetButtonsEnabled(bool enabled) {
    isEnabled_ = enabled;
    ShowButtons();
}

// Both buttons need two things: they are allowed, and at least one word lies in a category.
void SortingMode::ShowButtons() {
    const auto isSorted = [](const Object* cell) {
        // A destroyed cell can still be among the children, so the doomed ones are passed over
        // before anything below them is read.
        const auto* words = cell->IsDoomed() ? nullptr : cell->GetBelow<UIWordCloud>(true);
        return words && !words->object().Children().empty();
    };
    const bool isBegun = std::ranges::any_of(Ui().sortingCategoryGrid->object().Children(), isSorted);
    Ui().sortingSubmitButton->SetEnabled(isEnabled_ && isBegun);
    Ui().sortingClearButton->SetEnabled(isEnabled_ && isBegun);
}

void SortingMode::RefreshGrids() {
    Ui().sortingCategoryGrid->RepositionSoon();
    Ui().sortingAvailableTable->RepositionSoon();
}

// The words are destroyed through their own list and not through their parents, as they may lie in
// the pool, in a cell or in neither. The instruction is emptied here because SetUp writes it only
// if the record has one.
void SortingMode::Reset() {
    // Also one that a finger holds.
    for (const Ref<Object>& word : std::exchange(wordsToSort_, {})) engine::Destroy(word.Get());
    for (Object* cell : Ui().sortingCategoryGrid->object().Children()) engine::Destroy(cell);
    sortingWords_.clear();
    Ui().sortingInstructionLabel->SetText("");
}

void SortingMode::SetUp(const ConversationUIParams& record, bool) {
    const ConversationUIHelper& ui = Ui();
    if (record.instructions) SetPrepared(ui.sortingInstructionLabel, AskedInNative(*record.instructions));
    if (record.question) ShowQuestion(ui.questionLabel, *record.question, AskedInNative(*record.question));
    sortingWords_ = record.sortingAnswers;

    // By title the object that holds a category's words, so that a word can be put straight into
    // it below.
    Dictionary<std::string, Ref<Object>> cells;
    for (const auto& [title, words] : sortingWords_) {
        if (title == kDistractors) continue;
        Object& cell =
            ConversationUIView::AddCopy(ui.sortingCategoryGrid->object(), ui.sortingCategoryTemplate, title);
        // A title without a line in the record keeps its cell and just gets no translation.
        const auto* line = record.sortingTitles.Find(title);
        if (const auto* tag = line ? cell.GetBelow<TagTranslation>() : nullptr)
            SetPrepared(tag->translation, AnswerInNative(**line), 0);
        if (!cells.Has(title)) cells[title] = cell.GetBelow<UIWordCloud>(true)->object();
    }
    // No real width equals 0, so FitCells sees a change and sizes the new cells. Otherwise, with
    // as much room as for the last question, it would return early and leave them at the
    // template's size.
    ui.sortingCategoryGrid->cellWidth = 0;
    FitCells();

    Dictionary<std::string, std::vector<Ref<Object>>> groups;
    auto* pool = ui.sortingAvailableTable->Get<UIWordCloud>();
    // The words of the categories first, then those that belong nowhere; unless the record asks
    // for shuffling, they appear in this order.
    Lines words = record.correctAnswers;
    words.insert(words.end(), record.incorrectAnswers.begin(), record.incorrectAnswers.end());
    const auto sorted = Globals::Instance().Get<Dictionary<std::string, std::string>>(kSortedRight);
    for (const Line& line : record.shuffle ? ConversationUIView::scrambleList(words) : words) {
        const std::string text = AnswerText(*line);
        Object* holder = &ui.sortingAvailableTable->object();
        // A word goes back to its category only if that exists in this question and the word is
        // still right there. What was remembered may come from another question, so in any other
        // case it starts in the pool.
        if (const std::string* title = sorted->Find(text)) {
            const Ref<Object>* cell = cells.Find(*title);
            if (!cell)
                engine::Log::Warning("{} does not exist", *title);
            else if (WordSortedCorrectly(text, *title))
                holder = cell->Get();
        }
        Object& word = AddWord(*holder, ui.sortingWordTemplate, text);
        if (TagTranslation* tag = word.Get<TagTranslation>()) {
            SetPrepared(tag->translation, AnswerInNative(*line), 0);
            tag->MakeRoom();
        }
        wordsToSort_.emplace_back(word);
        if (pool) pool->KeepPlace(word);
        // A word that fits several categories counts in each of their groups, since it may end up
        // in any of them.
        for (const auto& [title, cell] : cells)
            if (WordSortedCorrectly(text, title)) groups[title].emplace_back(word);
    }
    // The areas get every category's full set at the start, so that they can reserve the height
    // before anything is sorted.
    if (WordAreas* areas = Page()->GetBelow<WordAreas>(true)) {
        std::vector<std::vector<Ref<Object>>> contents;
        for (const auto& [title, group] : groups) contents.push_back(group);
        areas->SetGroups(std::move(contents));
    }
    // The last one's may have been moved to its end.
    ui.sortingAvailableTable->Reposition();
    // After the layout above, so that the list goes to the start of what it now holds.
    ResetScroll(ui.sortingAvailableTable->object().Parent());
}

// The one taken off the count is the distractors' entry. With three categories in a room of 900 by
// 300, a wide screen puts 3 in a line, each 300 by 300 * 3 / 3 = 300. An upright one puts 1 in a
// line, each 900 by 300 * 1 / 3 = 100.
void SortingMode::FitCells() {
    engine::Grid& grid = *Ui().sortingCategoryGrid;
    const engine::Widget& room = *grid.Get<engine::Widget>();
    const auto* screen = grid.object().GetAbove<engine::UiRoot>();
    const int count = std::max(int(sortingWords_.size()) - 1, 1);
    grid.maxPerLine = screen && screen->IsUpright() ? 1 : count;
    const int width = room.Width() / grid.maxPerLine, height = room.Height() * grid.maxPerLine / count;
    const bool isSameWidth = std::exchange(grid.cellWidth, float(width)) == float(width);
    // The height's exchange stands left of the && so that it runs even when the width has changed;
    // otherwise the grid would keep its old cell height.
    if (std::exchange(grid.cellHeight, float(height)) == float(height) && isSameWidth) return;
    for (const Object* cell : grid.object().Children())
        if (engine::Widget* widget = cell->Get<engine::Widget>()) widget->SetSize(width, height);
    grid.RepositionSoon();
}

// Looks at the tree again instead of waiting for events. FitCells returns at once if the size is
// the same, so calling it here is cheap and catches a turned screen.
void SortingMode::LateFrame() {
    ShowButtons();
    if (Page()->IsActive()) FitCells();
}

// False for a category that the question doesn't have. With kDistractors it tells whether a word
// belongs outside.
bool SortingMode::WordSortedCorrectly(std::string_view word, std::string_view category) const {
    const Lines* words = sortingWords_.Find(category);
    return words && std::ranges::any_of(*words, [&](const Line& line) { return AnswerText(*line) == word; });
}

void SortingMode::onSortingSubmitButtonClicked() {
    const ConversationUIHelper& ui = Ui();
    int errors = 0;
    Dictionary<std::string, std::string> right;
    Dictionary<std::string, List<std::string>> wrong;
    // Words found in some cell. Those missing here are in the pool or held, and each is an error
    // unless it is a distractor. With four words to sort and one distractor, three sorted rightly
    // and two left over make one error.
    Set<Ref<Object>> placed;
    for (const Object* cell : ui.sortingCategoryGrid->object().Children()) {
        if (cell->IsDoomed()) continue;
        // The category is read back from the cell's label, so that has to show the title just as
        // sortingWords_ has it.
        const std::string title = TextOf(*cell);
        for (Object* word : cell->GetBelow<UIWordCloud>(true)->object().Children()) {
            placed.Add(word);
            const std::string text = TextOf(*word);
            if (WordSortedCorrectly(text, title)) {
                // One category for each text: of two equal words that are both right, the first
                // cell's counts.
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
    // Once all is right, nothing is remembered and the question starts afresh next time. After an
    // error the right words are kept, and SetUp puts them back in their places.
    if (errors == 0) {
        globals.Set(kSortedRight, Share(Dictionary<std::string, std::string>()));
        globals.Set(kSortedWrong, nullptr);
        View().SparkleCorrectAnswer(*ui.sortingSubmitButton);
    } else {
        globals.Set(kSortedRight, Share(std::move(right)));
        globals.Set(kSortedWrong, Share(std::move(wrong)));
    }
    ShowVerdict(*ui.sortingSubmitButton, errors == 0);
    SendAnswer(errors == 0 ? ScriptActionInputBase::CORRECT : 0);
}

// Moves all sorted words back to the pool. What Globals remember of the last attempt stays, so a
// later SetUp can still use it.
void SortingMode::onSortingClearButtonClicked() {
    const ConversationUIHelper& ui = Ui();
    Object& table = ui.sortingAvailableTable->object();
    const auto* container = table.GetAbove<engine::DropContainer>();
    // Words go where the container keeps what is dropped on it, which need not be the table
    // itself.
    Object& home = container ? container->Holder() : table;
    for (const Object* cell : ui.sortingCategoryGrid->object().Children()) {
        UIWordCloud& cloud = *cell->GetBelow<UIWordCloud>(true);
        // A copy, because SetParent takes each word out of the list of children while the loop
        // runs.
        const std::vector<Object*> words(cloud.object().Children().begin(), cloud.object().Children().end());
        for (Object* word : words) {
            const engine::Vec3 place = word->LocalPosition();
            word->SetParent(&home);
            word->SetLocalPosition({place.x, place.y, 0});
        }
        cloud.Reposition();
        ResetScroll(cell);
    }
    ui.sortingCategoryGrid->RepositionSoon();
    // At once, unlike the grid, because the scroll position is reset right after it.
    ui.sortingAvailableTable->Reposition();
    ResetScroll(table.Parent());
}

}  // namespace game
