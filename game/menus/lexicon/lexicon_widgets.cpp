/*
 * The pieces that the word book's pages are made of: letters, words, and the texts, examples and
 * charts of a word's page. A letter or word writes itself to the store when clicked and listens to
 * the same key, so its mark is right whoever made the change. The other parts are filled through
 * their setters, while Start fits them to the panel they lie in. A chart is first read into
 * columns, then built column by column, and at last made high enough for the longest.
 */
#include "game/menus/lexicon/lexicon_widgets.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/text/number.h"
#include "engine/text/text.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/store/globals.h"
#include "game/menus/lexicon/lexicon.h"
#include "game/ui/input/command_view.h"

namespace game {

using engine::Bind;
using engine::Label;
using engine::Object;
namespace text = engine::text;

namespace {

// At most one state is on. An index past the end turns all of them off, and empty places in the
// list are skipped.
void ShowOneOf(const std::vector<engine::Ref<Object>>& states, size_t shown) {
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i]) states[i]->SetActive(i == shown);
}

void SetText(Label* label, const std::string& words) { LabelText().Show(label, words, 0); }

/// The way to an activity, which leaves the menu open.
void LeadTo(engine::Button* button, const std::string& title, const std::string& activityId) {
    if (!button) return;
    SetText(button->object().GetBelow<Label>(true), title);
    CommandView* command = button->Get<CommandView>();
    // A command already on the button is used again, so setting the button up twice doesn't make
    // one click run two commands.
    if (!command) command = &button->object().Add<CommandView>();
    command->command = "map_confirm " + activityId;
    command->closeOnClick = false;
}

// Gives 0 when there is no panel above, which callers have to expect.
float PanelWidth(const Object& object) {
    const engine::Panel* panel = object.GetAbove<engine::Panel>();
    return panel ? std::floor(float(panel->Width())) : 0;
}

bool IsSet(std::string_view setting) {
    return Globals::Instance().Get<bool>(engine::Format("sheet.config.{}.value", setting));
}
std::string Setting(std::string_view setting) {
    return Globals::Instance().Get<std::string>(engine::Format("sheet.config.{}.value", setting));
}
std::string Underlined(const std::string& words, std::string_view setting) {
    return IsSet(setting) ? "[u]" + words + "[/u]" : words;
}

}  // namespace

void LexiconUILetter::Start() {
    for (Label* label : object().GetAllBelow<Label>(true)) label->SetText(Name());
    Globals::Instance().AddListener(Lexicon::ACTIVE_LETTER, Bind<&LexiconUILetter::OnLetter>(this));
}
void LexiconUILetter::OnClick() { Globals::Instance().Set(Lexicon::ACTIVE_LETTER, Name()); }
void LexiconUILetter::OnLetter(const std::string& active) {
    // Cuts by characters, not bytes, so a letter like "É" stays whole. Only the first one counts:
    // an item named "Ee" is compared as "E".
    const std::string mine = text::ToUtf8(text::ToUtf32(Name()).substr(0, 1));
    // State 0 is the open letter here and 1 any other, the reverse of LexiconUIWord. An empty
    // active letter marks none.
    ShowOneOf(states, !active.empty() && text::Upper(mine) == Lexicon::InAlphabet(active) ? 0 : 1);
}

void LexiconUIWord::Start() {
    if (!myLabel) myLabel = object().GetBelow<Label>(true);
    Globals::Instance().AddListener(Lexicon::ACTIVE_WORD, Bind<&LexiconUIWord::OnWord>(this));
}
void LexiconUIWord::SetLabel(const std::string& words) { SetText(myLabel.Get(), words); }
void LexiconUIWord::OnClick() {
    // The label's name is the word's id, put there by LexiconMenuView::AddWord; its text is only
    // what the player sees.
    if (myLabel) Globals::Instance().Set(Lexicon::ACTIVE_WORD, myLabel->Name());
}
void LexiconUIWord::OnWord(const std::string& active) {
    // State 1 is the open word, 0 any other.
    ShowOneOf(states, myLabel && myLabel->Name() == active ? 1 : 0);
}

void LexiconUIText::Start() {
    const float width = PanelWidth(object()) - margin;
    // Without a panel the label keeps the width it has.
    if (Label* label = TextLabel(); label && width > 0) label->SetWidth(int(width));
}

void LexiconUIDefinition::SetDefinition(const std::string& words) { SetText(DefinitionLabel.Get(), words); }

void LexiconUIExample::Start() {
    // The base's Start reads the margin, so the indent must be added before it. Each run adds it
    // once more, so Start may run only once.
    margin += exampleLabelIndent;
    LexiconUIText::Start();
}
void LexiconUIExample::SetExampleText(const std::string& words) { SetText(ExampleLabel.Get(), words); }
void LexiconUIExample::SetExampleButton(const std::string& title, const std::string& activityId) {
    LeadTo(ExampleButton.Get(), title, activityId);
    if (ExampleButton) ExampleButton->object().SetActive(false);
}
void LexiconUIExample::SetupExampleObject(const std::string& example, const std::string& title,
                                          const std::string& activityId) {
    SetExampleText(example);
    SetExampleButton(title, activityId);
}

// Puts each form on its own line: "go | went|gone" gives three lines without the spaces. The outer
// Trim drops the line breaks that empty forms at either end leave; an empty one in between stays
// as a blank line.
void LexiconUIAltForms::SetAltFormText(const std::string& words) {
    std::vector<std::string> forms = text::Split(words, "|");
    for (std::string& form : forms) form = text::Trim(form);
    SetText(AltFormLabel.Get(), text::Trim(text::Join(forms, "\n")));
}

void LexiconUIAdditionalExamples::SetAdditionalExamplesText(const std::string& words) {
    SetText(AdditionalExamplesLabel.Get(), words);
}

// Chooses how many columns stand side by side. From a width of 1900 on, the grid keeps its own
// number; below that it is two, or one where two don't fit. With cells 400 wide, a panel of 850
// leaves 750 and gives one, and a panel of 1000 leaves 900 and gives two.
void LexiconUIChart::Start() {
    const int width = int(PanelWidth(object())) - 100;
    if (CenteringContainer) CenteringContainer->SetWidth(width);
    if (!ColumnGrid || width >= 1900) return;
    ColumnGrid->maxPerLine = float(width) < 2 * ColumnGrid->cellWidth ? 1 : 2;
    ColumnGrid->RepositionSoon();
}

// Throws on a chart it can't read, and AddCharts turns that into a line on the page.
LexiconUIChart::Columns LexiconUIChart::ReadColumns(const engine::Json& chart) {
    if (!chart.IsObject() || !chart["c"].IsArray()) throw engine::JsonError("A chart needs its columns");
    Columns columns;
    for (const engine::Json& column : chart["c"].Items()) {
        if (!column.IsObject() || !column["r"].IsArray()) throw engine::JsonError("A column needs its cells");
        std::string title = column["t"].Text();
        // A column without a title gets its position, which AddColumn later hides. As titles must
        // differ, a first column titled "2" followed by one without a title is refused.
        if (title.empty()) title = text::FromNumber(columns.size() + 1);
        if (columns.Has(title)) throw std::invalid_argument("Two columns have the title " + title);
        List<std::string>& cells = columns[title];
        // A cell that is no text is shown as its JSON, so the number 3 becomes "3".
        for (const engine::Json& cell : column["r"].Items()) cells.push_back(cell.IsText() ? cell.Text() : cell.Dump());
    }
    return columns;
}

void LexiconUIChart::SetupChart(const std::string& title, const Columns& columns) {
    SetChartTitle(title);
    AddChart(columns);
}
void LexiconUIChart::SetChartTitle(const std::string& title) {
    SetText(ChartTitleLabel.Get(), Underlined(title, "underline_lexicon_chart_title"));
}
void LexiconUIChart::AddChart(const Columns& columns) {
    if (!ColumnGrid || !ChartColumnTemplate) return;
    for (const auto& [title, cells] : columns) AddColumn(title, cells);
    // Only after all columns are in, because it counts their cells.
    MakeRoom();
    ColumnGrid->RepositionSoon();
}

// Makes all cards higher by what the longest column lacks. The cells' y is negative below the
// card's top: a card 200 high with cells at -50 has room for 150, which is 3 whole rows of 40.
// With 5 cells, 2 * 40 = 80 is missing. Starting from 0, it never makes a card smaller.
void LexiconUIChart::MakeRoom() {
    const std::vector<Object*> columns = ColumnGrid->Sorted();
    float missing = 0;
    for (const Object* column : columns) {
        const auto* card = column->Get<engine::Widget>();
        const auto* cells = column->GetBelow<engine::Grid>(true);
        if (!card || !cells) continue;
        const float room = float(card->Height()) + cells->object().LocalPosition().y;
        const float lines = float(cells->Sorted().size()) - std::floor(room / cells->cellHeight);
        missing = std::max(missing, lines * cells->cellHeight);
    }
    for (const Object* column : columns)
        if (auto* card = column->Get<engine::Widget>()) card->SetHeight(card->Height() + int(missing));
    // The grid's own cells grow too, or the next line of columns would overlap the higher cards.
    ColumnGrid->cellHeight += missing;
}

void LexiconUIChart::AddColumn(const std::string& title, const List<std::string>& cells) {
    Object& column = engine::widgets::AddChild(ColumnGrid->object(), *ChartColumnTemplate);
    column.SetActive(true);
    Label* titleLabel = column.GetBelow<Label>(true);
    auto* cellGrid = column.GetBelow<engine::Layout>(true);
    SetText(titleLabel, Underlined(title, "underline_lexicon_chart_column_titles"));
    if (!cellGrid) return;
    if (titleLabel && text::ParseInt(title)) {
        titleLabel->object().SetActive(false);
        cellGrid->object().SetLocalPosition(cellGrid->object().LocalPosition() +
                                            engine::Vec3{0, float(titleLabel->Height()), 0});
    }
    const std::string empty = Setting("lexicon_empty_chart_entry");
    for (const std::string& cell : cells) {
        // The icon needs both its template and the setting. Lacking either, an empty cell becomes
        // an ordinary entry with the replacement text.
        if (cell == empty && ChartEmptyEntryTemplate && IsSet("lexicon_use_empty_icon_chart")) {
            engine::widgets::AddChild(cellGrid->object(), *ChartEmptyEntryTemplate).SetActive(true);
        } else if (ChartEntryTemplate) {
            Object& entry = engine::widgets::AddChild(cellGrid->object(), *ChartEntryTemplate);
            entry.SetActive(true);
            SetText(entry.GetBelow<Label>(true), cell == empty ? Setting("lexicon_empty_chart_replace") : cell);
        }
    }
    cellGrid->RepositionSoon();
}

void LexiconUILearnedLoc::SetLearnedLocButton(const std::string& title, const std::string& activityId) {
    LeadTo(LocButton.Get(), title, activityId);
}

}  // namespace game
