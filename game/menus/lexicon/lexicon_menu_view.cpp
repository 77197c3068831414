/*
 * Fills and lays out the pages of the word book: a strip of letters, the words under the open
 * letter, and a page of parts about the open word. The open letter, the open word and the list's
 * language are kept in the store, and changing one there calls the listener here that rebuilds
 * what depends on it. Rows and parts are copies of templates, and labels for the open word are
 * filled in place. While the menu shows, each frame also fits the book to the screen's shape and
 * takes a typed letter.
 */
#include "game/menus/lexicon/lexicon_menu_view.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/device/input.h"
#include "engine/text/text.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_bar.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/provided.h"
#include "game/learning/prefs.h"
#include "game/menus/lexicon/lexicon.h"
#include "game/menus/lexicon/lexicon_widgets.h"

namespace game {

using engine::Bind;
using engine::Object;
namespace text = engine::text;

namespace {

Globals& Store() { return Globals::Instance(); }

std::shared_ptr<List<std::string>> Letters() {
    return Store().Get<List<std::string>>(Store().Get<bool>(Lexicon::USE_NATIVE) ? Lexicon::NATIVE_ALPHABET
                                                                                 : Lexicon::ALPHABET);
}

// Asks for a new layout as well, since what remains or comes next has to be placed without the old
// children. A missing layout is passed over.
void DestroyChildren(engine::Layout* layout) {
    if (!layout) return;
    for (Object* child : layout->object().Children()) engine::Destroy(child);
    layout->RepositionSoon();
}

// Looks for a scroll bar anywhere below the given object, so callers pass one high enough to hold
// both the bar and what it scrolls. Null does nothing.
void ToBeginning(const Object* place) {
    if (auto* bar = place ? place->GetBelow<engine::ScrollBar>(true) : nullptr) bar->SetValue(0);
}

/// In units.
struct Shape {
    /// 0 for all between the sides.
    int listWidth;
    /// Between the word's page and the sides of the book: the list's side, and the other one.
    int before, behind;
    /// How high up the page the list ends and the word's page does, in parts of it.
    float listEnd, infoTop;
};
// Wide, the list goes down to the foot of the page (0) and the word's page up to its top (1), side
// by side. Tall, both end at 0.54, the list above that height and the word's page below it.
constexpr Shape kWide{288, 470, 40, 0, 1}, kTall{0, 106, 36, 0.54f, 0.54f};

}  // namespace

void LexiconMenuView::init() {
    AddLetters(*Store().Get<List<std::string>>(Lexicon::ALPHABET));
    Store().AddListener(Lexicon::ACTIVE_LETTER, Bind<&LexiconMenuView::LetterOnClick>(this), false);
    Store().AddListener(Lexicon::ACTIVE_WORD, Bind<&LexiconMenuView::SetWordInfo>(this), false);
    Store().AddListener(Lexicon::USE_NATIVE, Bind<&LexiconMenuView::ChangeAlphabet>(this), false);
    if (AudioButton) {
        AudioButton->onClick.AddOnce(Bind<&LexiconMenuView::PlayWord>(this));
        Store().AddListener(Prefs::voiceEnabled, Bind<&LexiconMenuView::ShowAudio>(this), false);
    }
    // The check keeps the callback from being added twice should init run again.
    if (const auto laidOut = Bind<&LexiconMenuView::OnInfoLaidOut>(this);
        InfoTable && !InfoTable->onReposition.Has(laidOut))
        InfoTable->onReposition.Add(laidOut);
    FlagMenuView::init();
}

void LexiconMenuView::OnVisibilityChange(bool visible) {
    FlagMenuView::OnVisibilityChange(visible);
    if (!visible) return;
    // The shape comes first: it may rebuild the list and move the scroll views, and the two calls
    // after it bring the open letter and word back into sight.
    FitShape();
    ShowLetter();
    ShowWord();
    Provided<IAnalyticsService>::Instance().LogScreen("Dictionary");
    EventTimerService::RunOnce(Bind<&LexiconMenuView::RepositionElements>(this), 0.4);
}

void LexiconMenuView::Frame() {
    if (Showing()) FitShape();
    FlagMenuView::Frame();
    // Asked again, because the base's Frame has run since the first time.
    if (!Showing()) return;
    // An adventure may show it before the player has ever opened it.
    if (Store().Get<std::string>(Lexicon::ACTIVE_LETTER).empty()) Lexicon::Instance().SetToDefaultLetterAndWord();
    TakeTyped();
}

// Runs each frame while the menu shows, so it returns early unless the shape, the page's height or
// the list's width has changed. It finds the sides by the distances it set last, so the layout
// must start out with those of kWide, as isTall_ starts out false.
void LexiconMenuView::FitShape() {
    const auto* screen = object().GetAbove<engine::UiRoot>();
    if (!screen || !page || !wordsPart || !infoPart) return;
    const bool isTall = screen->IsUpright();
    // `before` has to be read here, ahead of the exchange below that overwrites isTall_.
    const Shape &shape = isTall ? kTall : kWide, &before = isTall_ ? kTall : kWide;
    const int height = page->Height();
    // In the tall shape the list is as wide as the word's page: on a page 1000 wide, 1000 - 106 -
    // 36 = 858.
    const int listWidth = shape.listWidth > 0 ? shape.listWidth : page->Width() - shape.before - shape.behind;
    const bool isAsBefore = std::exchange(isTall_, isTall) == isTall && wordsPart->Width() == listWidth;
    // The exchange stands first so that the new height is stored in either case. Behind isAsBefore
    // it would be skipped on a change of shape, and the next frame would do all the work again.
    if (std::exchange(height_, height) == height && isAsBefore) return;

    wordsPart->SetWidth(listWidth);
    wordsPart->bottomAnchor.relative = shape.listEnd;
    infoPart->topAnchor.relative = shape.infoTop;
    // Which one is on the left goes by the language.
    for (engine::Anchor* side : {&infoPart->leftAnchor, &infoPart->rightAnchor}) {
        // The list's side is the one whose distance equals the old `before`, whatever its sign.
        // From wide to tall, anchors of 470 and -40 become 106 and -36; mirrored ones of 40 and
        // -470 become 36 and -106.
        const bool isListsSide = int(std::abs(side->absolute)) == before.before;
        side->absolute = std::copysign(float(isListsSide ? shape.before : shape.behind), side->absolute);
    }
    if (fold) fold->SetActive(!isTall);
    // This changes the template, so only rows copied from now on get the width. The list is
    // therefore built again below.
    if (auto* row = WordTemplate ? WordTemplate->Get<engine::Widget>() : nullptr) row->SetWidth(listWidth - 6);
    if (auto* grid = WordsGrid ? WordsGrid->Get<engine::Grid>() : nullptr) grid->cellWidth = float(listWidth);
    for (const auto& list : {LetterGrid, WordsGrid, InfoTable})
        if (auto* view = list ? list->object().GetAbove<engine::ScrollView>() : nullptr) view->ResetPosition();
    // Emptying ActiveLetter makes the same letter count as new; otherwise LetterOnClick would
    // return before building the list. With no letter open it still does nothing.
    LetterOnClick(std::exchange(ActiveLetter, {}));
    // The parts of the word's page measure their panel only in Start, so they are made anew to fit
    // the new width.
    SetWordInfo(Store().Get(Lexicon::ACTIVE_WORD));
    ShowLetter();
}

void LexiconMenuView::TakeTyped() {
    const std::string& typed = engine::Input::Instance().Typed();
    const Object* selected = engine::TouchEvents::Instance().Selected();
    // What is typed while an input field is selected belongs to that field.
    if (typed.empty() || (selected && selected->Get<engine::InputField>())) return;
    const std::string letter = Lexicon::InAlphabet(typed);
    const auto letters = Letters();
    // Sets only the store; the listener then opens the letter. Anything the alphabet in use
    // doesn't have is ignored.
    if (std::ranges::find(*letters, letter) != letters->end()) Store().Set(Lexicon::ACTIVE_LETTER, letter);
}

void LexiconMenuView::ShowWord() {
    // There is no list until AddWords has run for the first time.
    if (words_) words_->Reveal(Store().Get<std::string>(Lexicon::ACTIVE_WORD));
}

void LexiconMenuView::SelfOpen() { Dispatcher::Instance().Dispatch(OPEN); }
void LexiconMenuView::SelfHide() { Dispatcher::Instance().Dispatch(CLOSE); }

void LexiconMenuView::RepositionElements() {
    for (const auto& grid : {LetterGrid, WordsGrid})
        if (grid) grid->Reposition();
}

// Listens to the store's active letter, so it runs whoever changes it. The letter is remembered
// before the early return: an empty one leaves the list alone, but makes the next letter new even
// if it is the one from before.
void LexiconMenuView::LetterOnClick(const std::string& letter) {
    const bool isNew = !letter.empty() && letter != ActiveLetter;
    ActiveLetter = letter;
    if (!isNew) return;
    ShowLetter();
    ClearWords();
    const auto words = Store().Get<Lexicon::WordsByLetter>(
        Store().Get<bool>(Lexicon::USE_NATIVE) ? Lexicon::NATIVE_WORDS_BY_LETTER : Lexicon::WORDS_BY_LETTER);
    // The words are kept under small letters without accents, so "É" becomes "E" and then "e".
    // When nothing is found the list stays empty, as it was cleared above.
    if (const Set<std::string>* ids = words->Find(text::Lower(Lexicon::InAlphabet(letter))))
        AddWords(List<std::string>(ids->begin(), ids->end()));
    else
        engine::Log::Warning("No words found for {}", letter);
}

void LexiconMenuView::ShowLetter() {
    auto* strip = LetterGrid ? LetterGrid->object().GetAbove<engine::ScrollView>() : nullptr;
    const auto* panel = strip ? strip->Get<engine::Panel>() : nullptr;
    if (!panel) return;
    // Those of another alphabet may still be going.
    const std::vector<Object*> letters = LetterGrid->Sorted();
    const auto item = std::ranges::find(letters, Lexicon::InAlphabet(ActiveLetter), &Object::Name);
    // One that can be seen stays under the finger.
    if (item == letters.end() || panel->Shows((*item)->Position())) return;
    // How far the letter lies below the first one; half the panel's height less brings it to about
    // the middle. A letter 450 down in a panel 400 high moves the strip to 250.
    const float place = letters.front()->LocalPosition().y - (*item)->LocalPosition().y;
    strip->MoveTo({0, place - float(panel->Height()) / 2}, 0);
}

// The open word stays open and decides the letter, which may differ between the languages as the
// word is sorted by another column. With no open word it is the second entry of the alphabet,
// hence the check for more than one.
void LexiconMenuView::ChangeAlphabet() {
    ClearLetters();
    // Read after USE_NATIVE has changed, so this is already the new alphabet.
    const auto letters = Letters();
    AddLetters(*letters);
    const std::string active = Store().Get<std::string>(Lexicon::ACTIVE_WORD);
    if (!active.empty())
        Store().Set(Lexicon::ACTIVE_LETTER,
                    Lexicon::LetterOf(Lexicon::SortedWord(active, Lexicon::ListedColumn())));
    else if (letters->size() > 1)
        Store().Set(Lexicon::ACTIVE_LETTER, (*letters)[1]);
    RepositionElements();
}

void LexiconMenuView::AddLetters(const List<std::string>& letters) {
    for (const std::string& letter : letters) AddLetter(letter);
    if (LetterGrid) LetterGrid->Reposition();
}
void LexiconMenuView::AddLetter(const std::string& letter) {
    if (!LetterGrid || !LetterTemplate) return;
    Object& item = engine::widgets::AddChild(LetterGrid->object(), *LetterTemplate);
    // ShowLetter finds the item by this name, and LexiconUILetter takes its letter from its own
    // name, so it must be exactly the alphabet's entry.
    item.SetName(letter);
    item.SetActive(true);
    LetterGrid->RepositionSoon();
}

void LexiconMenuView::AddWords(const List<std::string>& ids) {
    if (!WordsGrid) return;
    if (!words_) words_ = WordsGrid->object().Add<LongList>();
    // The list gets the ids and AddWord as its way to make a row.
    words_->Show(ids, Bind<&LexiconMenuView::AddWord>(this));
    ShowWord();
}

void LexiconMenuView::AddWord(const std::string& id) {
    if (!WordsGrid || !WordTemplate) return;
    const std::string word = Lexicon::ListedWord(id);
    Object& item = engine::widgets::AddChild(WordsGrid->object(), *WordTemplate);
    item.SetName(word);
    for (engine::Label* label : item.GetAllBelow<engine::Label>(true)) {
        LabelText().Show(label, word, 0);
        // The label carries the id, not the word: LexiconUIWord reads it from there to open the
        // word and to mark the open one. Without it a click would put the wrong text into
        // ACTIVE_WORD.
        label->object().SetName(id);
    }
    item.SetActive(true);
    WordsGrid->RepositionSoon();
}

void LexiconMenuView::ClearLetters() {
    // Emptied first, so that the letter set afterwards counts as new even when both alphabets have
    // it.
    Store().Set(Lexicon::ACTIVE_LETTER, "");
    DestroyChildren(LetterGrid.Get());
    ClearWords();
}
void LexiconMenuView::ClearWords() {
    if (words_) words_->Clear();
    // The scroll bar is looked for from two levels above the grid.
    const Object* holder = WordsGrid ? WordsGrid->object().Parent() : nullptr;
    ToBeginning(holder ? holder->Parent() : nullptr);
}
void LexiconMenuView::ClearInfoGrid() {
    DestroyChildren(InfoTable.Get());
    ToBeginning(InfoPanel ? InfoPanel->Parent() : nullptr);
}

// Scrolls up only for the first layout after SetWordInfo. Later layouts find the flag used up and
// leave the page where the player has scrolled it.
void LexiconMenuView::OnInfoLaidOut() {
    // Only now its parts have their places, and those of the word before are out of the way.
    auto* view = std::exchange(isInfoNew_, false) ? InfoTable->object().GetAbove<engine::ScrollView>() : nullptr;
    if (view) view->ResetPosition();
}

// Copies a template into the table and switches it on. The result may be null, so each caller
// tests it before filling the part.
template <class Part>
Part* LexiconMenuView::AddPart(const engine::Ref<Object>& partTemplate) {
    if (!InfoTable || !partTemplate) return nullptr;
    Object& part = engine::widgets::AddChild(InfoTable->object(), *partTemplate);
    part.SetActive(true);
    return part.Get<Part>();
}

// A value that is no text counts as an empty id, which has no sound. The parts join the table in
// the order of the calls below, and an empty cell for forms, charts, examples or the picture adds
// none.
void LexiconMenuView::SetWordInfo(const engine::Value& value) {
    const std::string id = value.If<std::string>() ? *value.If<std::string>() : "";
    ClearInfoGrid();
    if (words_) words_->Reveal(id);
    const auto cell = [&](std::string_view column) { return Lexicon::Cell(id, column); };
    const auto show = [](const auto& label, const std::string& words) { LabelText().Show(label.Get(), words, 0); };
    show(WordLabel, cell("w"));
    show(PosLabel, text::Trim(cell("p")));
    show(CefrLabel, text::Trim(cell("c")));
    show(PronunciationIpaLabel, cell("ipa"));
    show(PronunciationSpelledLabel, cell("ph"));
    word_ = id.empty() ? nullptr : engine::Resources::Instance().LoadClip("sound/words/" + id);
    ShowAudio();
    AddDefinitions(id);
    AddForms(cell("af"));
    // A cell with exactly this text counts as having no charts. Passed on, it would fail to parse
    // and put the error line on the page.
    if (const std::string charts = cell("ch"); !charts.empty() && charts != "?@?@") AddCharts(charts);
    AddForms(cell("rf"));
    if (const std::string examples = cell("ae"); !examples.empty())
        if (auto* part = AddPart<LexiconUIAdditionalExamples>(AdditionalExamplesTemplate))
            part->SetAdditionalExamplesText(examples);
    if (const std::string picture = cell("i"); !picture.empty())
        if (auto* part = AddPart<LexiconUIImage>(ImageTemplate)) DownloadImage(picture, part->LexiconImageTexture.Get());
    // Must be set before the table is laid out, since OnInfoLaidOut uses it up.
    isInfoNew_ = true;
    if (InfoTable) InfoTable->RepositionSoon();
}

// Called for each new word and whenever the voice setting changes, as either can hide the button.
void LexiconMenuView::ShowAudio() {
    if (AudioButton) AudioButton->object().SetActive(word_ && Store().Get<bool>(Prefs::voiceEnabled));
}

void LexiconMenuView::PlayWord() {
    if (!voice_) voice_ = object().Add<engine::AudioSource>();
    voice_->isSpeech = true;
    voice_->SetClip(word_);
    voice_->Play();
}

// The three cells are lists matched by position. With definitions "a|b|c", examples "x||z" and
// places "p", "a" gets "x" with the name of activity "p", "b" gets no example, and "c" gets "z"
// with neither title nor place. Examples beyond the last definition are not shown.
void LexiconMenuView::AddDefinitions(const std::string& id) {
    const auto definitions = text::Split(Lexicon::Cell(id, "d"), "|"), examples = text::Split(Lexicon::Cell(id, "ex"), "|"),
               places = text::Split(Lexicon::Cell(id, "el"), "|");
    for (size_t i = 0; i < definitions.size(); ++i) {
        if (auto* part = AddPart<LexiconUIDefinition>(DefinitionTemplate)) part->SetDefinition(definitions[i]);
        if (i >= examples.size() || examples[i].empty()) continue;
        const std::string place = i < places.size() ? places[i] : "";
        const std::string title = place.empty() ? "" : Store().Get<std::string>("sheet.activities." + place + ".name");
        if (auto* part = AddPart<LexiconUIExample>(ExampleTemplate)) part->SetupExampleObject(examples[i], title, place);
    }
}

void LexiconMenuView::AddForms(const std::string& forms) {
    if (forms.empty()) return;
    if (auto* part = AddPart<LexiconUIAltForms>(AlternativeFormTemplate)) part->SetAltFormText(forms);
}

// Each chart is read in full before its part is made, so a bad one leaves no half-filled part.
// Charts before it stay on the page, the error line follows them, and those after it are left out.
void LexiconMenuView::AddCharts(const std::string& json) {
    try {
        const engine::Json charts = engine::Json::Parse(json);
        if (!charts.IsArray()) throw engine::JsonError("The charts are no array");
        for (const engine::Json& chart : charts.Items()) {
            const LexiconUIChart::Columns columns = LexiconUIChart::ReadColumns(chart);
            if (auto* part = AddPart<LexiconUIChart>(ChartTemplate)) part->SetupChart(chart["t"].Text(), columns);
        }
    } catch (const std::exception&) {
        // Whoever writes the course sees it on the page.
        AddForms("[FF0000]Chart JSON malformed[-]");
    }
}

}  // namespace game
