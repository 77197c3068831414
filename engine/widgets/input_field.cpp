/*
 * Edits a text with keys and touches and shows it in a label. Input reaches Replace, which filters
 * it through Accepted; Changed then shows the result and calls onChange. Show builds shown_ from
 * text_, FindRows cuts it into rows, and ShowMarks lays the selection and the caret on the label.
 * caret_ and anchor_ are byte offsets into text_, rows are offsets into shown_; ToShown and
 * FromShown translate, because a password is shown as dots. After a change of text_, Show has to
 * run before rows_ is used again.
 */
#include "engine/widgets/input_field.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/touch_events.h"

namespace engine {

namespace {

// Three bytes in UTF-8, which ToShown and FromShown reckon with.
constexpr std::string_view kDot = "•";
// Seconds that the caret is on, and then off.
constexpr double kBlink = 0.5;
// How deep change notices may nest before Changed stops calling them.
constexpr int kMostNotices = 16;

// In UTF-8 the bytes after a character's first have the form 10xxxxxx. "é" is C3 A9, so index 1 is
// inside it.
bool IsInside(const std::string& text, int index) { return (uint8_t(text[size_t(index)]) & 0xC0) == 0x80; }

char32_t CharacterAt(const std::string& text, int index) {
    // Four bytes hold the longest character. A following one may be cut, but only the first is
    // used.
    const std::u32string characters = text::ToUtf32(std::string_view(text).substr(size_t(index), 4));
    return characters.empty() ? 0 : characters.front();
}

/// The places in a text, which is valid UTF-8, at which a caret can stand.
int Next(const std::string& text, int index) {
    // Steps over combining marks too, so that the caret doesn't part a letter from its accent: in
    // "e" with a combining acute, which takes two bytes, the place after 0 is 3.
    const int end = int(text.size());
    if (index >= end) return end;
    do ++index;
    while (index < end && (IsInside(text, index) || text::IsMark(CharacterAt(text, index))));
    return index;
}
int Previous(const std::string& text, int index) {
    // The mirror of Next: it goes back until it stands on a character that isn't a mark.
    if (index <= 0) return 0;
    do --index;
    while (index > 0 && (IsInside(text, index) || text::IsMark(CharacterAt(text, index))));
    return index;
}

}  // namespace

// Text

void InputField::Created() {
    if (!label) label = object().GetBelow<Label>(true);
    // A text that was set beforehand is filtered too, but without a change notice.
    text_ = Accepted(text_, {}, {});
    caret_ = anchor_ = int(text_.size());
    Show();
}

void InputField::SetText(std::string_view text) {
    std::string accepted = Accepted(text, {}, {});
    // Compared after filtering, so setting the same text again neither moves the caret nor calls
    // onChange.
    if (accepted == text_) return;
    text_ = std::move(accepted);
    caret_ = anchor_ = int(text_.size());
    Changed();
}

void InputField::SetPlaceholder(std::string_view placeholder) {
    placeholder_ = placeholder;
    Show();
}

std::string InputField::Accepted(std::string_view typed, std::string_view before, std::string_view after) const {
    // The limit counts characters, not bytes; 0 means none.
    size_t room = limit > 0 ? size_t(limit) : std::string_view::npos;
    // The lower bound keeps the unsigned number from wrapping when the text is already too long.
    // With a limit of 10, 4 characters before and 3 after, there is room for 3.
    if (limit > 0) room -= std::min(room, text::ToUtf32(before).size() + text::ToUtf32(after).size());
    const std::u32string lead = text::ToUtf32(before), rest = text::ToUtf32(after);
    std::u32string taken;
    // Looks at both sides and at what was taken so far: "1.2.3" pasted into an empty Float field
    // becomes "1.23".
    const auto has = [&](char32_t c) { return (lead + taken + rest).find(c) != lead.npos; };
    for (char32_t c : text::ToUtf32(typed)) {
        if (taken.size() >= room) break;
        // A line break passes in a multiline field; other control characters, tabs included, are
        // dropped.
        if (c == '\n' ? !isMultiline : c < ' ' || c == 0x7F) continue;
        const bool isFirst = lead.empty() && taken.empty();
        // The beginning counts as following a blank, which gives a Name its first capital.
        const char32_t last = !taken.empty() ? taken.back() : !lead.empty() ? lead.back() : U' ';
        const bool isDigit = c >= '0' && c <= '9';
        bool fits = true;
        switch (kind) {
            case InputKind::Any:
                break;
            case InputKind::Integer:
                // A minus has to be the first character, and can't go in front of another one.
                fits = isDigit || (c == '-' && isFirst && !has('-'));
                break;
            case InputKind::Float:
                fits = isDigit || (c == '-' && isFirst && !has('-')) || (c == '.' && !has('.'));
                break;
            case InputKind::Alphanumeric:
                fits = text::IsLetter(c) || text::IsDigit(c);
                break;
            case InputKind::Username:
                fits = text::IsLetter(c) || text::IsDigit(c);
                // Lowering may give several characters; the first is taken.
                c = text::ToUtf32(text::Lower(text::ToUtf8(c))).front();
                break;
            case InputKind::Name:
                // Blanks, apostrophes and hyphens can't come first or twice in a row, and a letter
                // after a blank becomes a capital: "anna  maria" with two blanks turns into "Anna
                // Maria".
                fits = text::IsLetter(c) || text::IsMark(c) ||
                       ((c == ' ' || c == '\'' || c == U'’' || c == '-') && !isFirst && last != c);
                if (last == ' ') c = text::ToUtf32(text::Upper(text::ToUtf8(c))).front();
                break;
        }
        if (fits) taken += c;
    }
    return text::ToUtf8(taken);
}

// Puts a text in place of the bytes from `from` up to `to`, which must be in order and at
// character bounds.
void InputField::Replace(int from, int to, std::string_view with) {
    const std::string before = text_.substr(0, size_t(from)), after = text_.substr(size_t(to));
    // The replaced part isn't passed on, so it doesn't count towards the limit: a selection in a
    // full field can be typed over.
    const std::string taken = Accepted(with, before, after);
    caret_ = anchor_ = from + int(taken.size());
    // A rejected character changes nothing and gives no notice. With a selection it goes on,
    // because Delete removes text by replacing it with nothing.
    if (from == to && taken.empty()) return;
    text_ = before + taken + after;
    Changed();
}

void InputField::Delete(int otherwiseTo) {
    // A selection goes as a whole; otherwise it deletes from the caret to the given place, on
    // either side.
    const int other = caret_ == anchor_ ? otherwiseTo : anchor_;
    Replace(std::min(caret_, other), std::max(caret_, other), {});
}

void InputField::Changed() {
    // First, so that a listener finds rows and caret that fit the new text.
    Show();
    // A listener that sets the text gets here again from within its own call. At the 16th level
    // the text still changes, but onChange is no longer called.
    if (notices_ >= kMostNotices) {
        Log::Error("{}: the change notices of this field keep changing it", Name());
        return;
    }
    // Declared before the counter, so it is released after the counter has written to this field
    // for the last time.
    const Hold<InputField> self(this);
    struct Count {
        int& notices;
        // A destructor, so that it also counts down when a listener throws.
        ~Count() { --notices; }
    } const count{++notices_};
    onChange();
}

// Caret and selection

void InputField::Select(int from, int to) {
    const auto place = [this](int index) {
        // Out of range goes to the nearest end, and an index within a character to that
        // character's beginning.
        index = std::clamp(index, 0, int(text_.size()));
        return index < int(text_.size()) && IsInside(text_, index) ? Previous(text_, index) : index;
    };
    anchor_ = place(from);
    caret_ = place(to);
    Show();
}

std::string InputField::Selection() const {
    // The caret may stand before the anchor. With a braced list minmax returns copies instead of
    // references.
    const auto [from, to] = std::minmax({caret_, anchor_});
    return text_.substr(size_t(from), size_t(to - from));
}

// The anchor stays when selecting; otherwise both go to the same place and the selection is gone.
void InputField::MoveCaret(int to, bool selects) { Select(selects ? anchor_ : to, to); }

int InputField::Before(int index) const { return Previous(text_, index); }
int InputField::After(int index) const { return Next(text_, index); }
// Skips blanks, then the word before them: in "one two " it gets from 8 to 4. Only a blank parts
// words, a line break doesn't.
int InputField::WordBefore(int index) const {
    while (index > 0 && text_[size_t(Before(index))] == ' ') index = Before(index);
    while (index > 0 && text_[size_t(Before(index))] != ' ') index = Before(index);
    return index;
}
// Skips blanks first, then the word: in "one two" it gets from 3 to 7.
int InputField::WordAfter(int index) const {
    const int end = int(text_.size());
    while (index < end && text_[size_t(index)] == ' ') index = After(index);
    while (index < end && text_[size_t(index)] != ' ') index = After(index);
    return index;
}

bool InputField::IsFocused() const { return IsOn() && TouchEvents::Instance().Selected() == &object(); }
// Gives up the focus only if it has it, so that another object's selection isn't cleared.
void InputField::SetFocused(bool focused) {
    if (focused)
        TouchEvents::Instance().Select(&object());
    else if (IsFocused())
        TouchEvents::Instance().Select(nullptr);
}
InputField* InputField::Focused() {
    const Object* selected = TouchEvents::Instance().Selected();
    InputField* field = selected ? selected->Get<InputField>() : nullptr;
    return field && field->IsOn() ? field : nullptr;
}

// What the player does

void InputField::OnPress(bool pressed) {
    // With shift held, a press in a focused field extends the selection; otherwise it starts a new
    // one there.
    if (pressed) CaretToTouch(Input::Instance().IsHeld(Key::Shift) && IsFocused());
}
// The anchor stays where the press has put it.
void InputField::OnDrag(Vec2) { CaretToTouch(true); }
void InputField::OnDoubleClick() {
    // Finds the end first and goes back from there: with the caret at 5 in "one two" it selects
    // from 4 to 7.
    const int end = WordAfter(caret_);
    Select(WordBefore(end), end);
}

void InputField::OnSelect(bool selected) {
    // Without the focus the selection is dropped, but the caret keeps its place.
    if (!selected) anchor_ = caret_;
    ShowLine(selected);
    Show();
}

void InputField::ShowLine(bool focused) {
    // lineColor_ has a value just while the line counts as focused, so a second call of the same
    // kind does nothing and can't store the focus colour as the old one.
    if (!line || focused == lineColor_.has_value()) return;
    if (focused) {
        lineColor_ = line->GetColor();
        line->SetColor(focusColor);
        return;
    }
    // Whoever coloured it meanwhile has the last word.
    if (line->GetColor() == focusColor) line->SetColor(*lineColor_);
    lineColor_.reset();
}

void InputField::OnText(const std::string& typed) {
    // Without this an empty text would delete the selection.
    if (typed.empty()) return;
    const auto [from, to] = std::minmax({caret_, anchor_});
    Replace(from, to, typed);
}

void InputField::OnKey(Key key) {
    Input& input = Input::Instance();
    // Relies on the order of Key: what comes before Up is taken except for Tab and Escape, and a
    // multiline field also takes the keys from Up to Down. In a single line those aren't taken.
    const bool isForText = key < Key::Up ? key != Key::Tab && key != Key::Escape
                                         : key == Key::Home || key == Key::End || key == Key::BackQuote ||
                                               (isMultiline && key <= Key::Down);
    if (isForText) input.Take(key);
    const bool shift = input.IsHeld(Key::Shift), control = input.IsHeld(Key::Control);
    const auto [from, to] = std::minmax({caret_, anchor_});
    const int row = RowOf(ToShown(caret_));
    if (key == Key::Left || key == Key::Right) {
        // In a row that runs from right to left, the left key goes forward in the text.
        const bool isBack = (key == Key::Left) != rows_[size_t(row)].isRightToLeft;
        // Without shift an arrow first closes the selection, at the edge that it points to.
        if (from != to && !shift)
            MoveCaret(isBack ? from : to, false);
        else if (isBack)
            MoveCaret(control ? WordBefore(caret_) : Before(caret_), shift);
        else
            MoveCaret(control ? WordAfter(caret_) : After(caret_), shift);
    } else if (key == Key::Home || key == Key::End) {
        // A single line's row is just the piece in sight, so Home and End go by the whole text
        // there.
        const bool isWhole = control || !isMultiline;
        const Row& at = rows_[size_t(row)];
        if (key == Key::Home)
            MoveCaret(isWhole ? 0 : FromShown(at.begin), shift);
        else
            MoveCaret(isWhole ? int(text_.size()) : FromShown(at.end), shift);
    } else if ((key == Key::Up || key == Key::Down) && isMultiline) {
        // Past the first or last row the caret goes to the beginning or end of the text. Otherwise
        // it keeps its distance from the row's beginning, measured anew at each step, so a short
        // row on the way shortens it.
        const int next = row + (key == Key::Up ? -1 : 1);
        const Row& at = rows_[size_t(row)];
        if (next < 0 || next >= int(rows_.size()))
            MoveCaret(next < 0 ? 0 : int(text_.size()), shift);
        else
            MoveCaret(FromShown(PlaceAt(rows_[size_t(next)], Length(at.begin, ToShown(caret_), at.isRightToLeft))),
                      shift);
    } else if (key == Key::Backspace) {
        // The place is used only when nothing is selected.
        Delete(control ? WordBefore(caret_) : Before(caret_));
    } else if (key == Key::Delete) {
        Delete(control ? WordAfter(caret_) : After(caret_));
    } else if (key == Key::Enter && isMultiline) {
        Replace(from, to, "\n");
    } else if (key == Key::Enter) {
        const Hold<InputField> self(this);
        onSubmit();
    } else if (control && key == Key::A) {
        Select(0, int(text_.size()));
    } else if (control && (key == Key::C || key == Key::X) && from != to && !isPassword) {
        // A password gets neither copied nor cut.
        Device::Instance().SetClipboard(Selection());
        // Something is selected here, so Delete removes that and ignores its argument.
        if (key == Key::X) Delete(caret_);
    } else if (control && key == Key::V) {
        // Goes the way of typed text, so it is filtered and replaces the selection.
        OnText(Device::Instance().Clipboard());
    }
}

void InputField::CaretToTouch(bool selects) {
    const Label* in = label.Get();
    if (!in || rows_.empty()) return;
    const Vec2 point = in->object().ToLocal(TouchEvents::Instance().LastHit().point).XY();
    // Goes down while the point is below the row's lower edge. Touches above the first row or
    // below the last in sight count for those rows.
    int row = firstRow_;
    while (row + 1 < firstRow_ + rowsInSight_ && point.y < CaretRect(row, rows_[size_t(row)].begin).y) ++row;
    const Row& at = rows_[size_t(row)];
    // Where the row's text begins, which is its right end when it runs from right to left; the
    // distance is then measured leftwards.
    const float begin = CaretRect(row, at.begin).x;
    MoveCaret(FromShown(PlaceAt(at, at.isRightToLeft ? begin - point.x : point.x - begin)), selects);
}

// What is shown

void InputField::Disabled() { Show(); }

void InputField::LateFrame() {
    const Label* in = label.Get();
    if (!in) return;
    // The rows depend on the label's size, so a new size needs new rows. Otherwise just the marks
    // are renewed, which makes the caret blink.
    if (in->Width() != shownWidth_ || in->Height() != shownHeight_)
        Show();
    else if (IsFocused())
        ShowMarks();
}

int InputField::ToShown(int index) const {
    if (!isPassword) return index;
    // A letter with its marks is one dot. In the password "añb" index 3 has two places before it
    // and becomes 2 * 3 = 6.
    int places = 0;
    for (int i = 0; i < index; i = After(i)) ++places;
    return places * int(kDot.size());
}

int InputField::FromShown(int index) const {
    if (!isPassword) return index;
    int at = 0;
    // The way back: 6 / 3 = 2 places from the beginning, which is index 3 in "añb".
    for (int places = index / int(kDot.size()); places > 0; --places) at = After(at);
    return at;
}

// Lays the part out by itself and takes its width. Markup is off, so that typed brackets are
// measured as they stand.
float InputField::Length(int from, int to, bool isRightToLeft) const {
    if (to <= from) return 0;
    const std::string part = shown_.substr(size_t(from), size_t(to - from));
    TextStyle style = label->Style();
    style.overflow = TextOverflow::Resize;
    style.markup = false;
    return TextLayout(isRightToLeft ? text::ToDisplayOrder(part) : part, label->GetFont().get(), style).width;
}

int InputField::PlaceAt(const Row& row, float length) const {
    float before = 0;
    for (int at = row.begin; at < row.end;) {
        const int next = Next(shown_, at);
        const float after = Length(row.begin, next, row.isRightToLeft);
        // The nearer side of a letter wins: for one from 10 to 18, a length of 13 gives the place
        // before it and 15 the place after it. Beyond the last letter it is the row's end.
        if (length < (before + after) * 0.5f) return at;
        before = after;
        at = next;
    }
    return row.end;
}

// The last row that begins at or before the index. A blank at which a row was broken belongs to
// the row before it.
int InputField::RowOf(int shownIndex) const {
    size_t row = 0;
    while (row + 1 < rows_.size() && rows_[row + 1].begin <= shownIndex) ++row;
    return int(row);
}

std::string InputField::RowText(const Row& row) const {
    const std::string part = shown_.substr(size_t(row.begin), size_t(row.end - row.begin));
    return row.isRightToLeft ? text::ToDisplayOrder(part) : part;
}

void InputField::FindRows(const Label& in) {
    const auto isRightToLeft = [this](int begin, int end) {
        const std::string part = shown_.substr(size_t(begin), size_t(end - begin));
        // A part counts as running from right to left when ordering it for display changes it.
        return text::ToDisplayOrder(part) != part;
    };
    // Leaves space for the caret, which is 2 wide.
    const float room = float(in.Width()) - 2;
    const int end = int(shown_.size()), caret = ToShown(caret_);
    rows_.clear();
    if (!isMultiline) {
        const bool turned = isRightToLeft(0, end);
        // firstPlace_ stays from one call to the next, so the text scrolls only when it must. The
        // caret can't be left of it.
        firstPlace_ = std::min(firstPlace_, caret);
        while (firstPlace_ > 0 && firstPlace_ < end && IsInside(shown_, firstPlace_)) --firstPlace_;
        // Halves the way to the first place from which the text up to `to` fits.
        const auto fitsFrom = [&](int from, int to) {
            if (from >= to || Length(from, to, turned) <= room) return from;
            // The text from low is too wide, from high it fits. With letters 10 wide, room for 100
            // and the caret after the 15th, this ends at 5.
            int low = from, high = to;
            while (Next(shown_, low) < high) {
                int middle = (low + high) / 2;
                while (middle > low && IsInside(shown_, middle)) --middle;
                // Going back to a character's beginning may end at low again; the next place makes
                // sure that the range shrinks.
                if (middle == low) middle = Next(shown_, low);
                (Length(middle, to, turned) > room ? low : high) = middle;
            }
            return high;
        };
        firstPlace_ = fitsFrom(firstPlace_, caret);
        // Nothing is left free at the end while there is more at the beginning.
        if (firstPlace_ > 0) firstPlace_ = std::min(firstPlace_, fitsFrom(0, end));
        int last = end;
        // What follows the caret is too wide, so this looks for the last end that fits. The text
        // up to the caret fits already, which makes it a sound lower bound. If the text starts at
        // 2 and 10 letters fit, the row ends at 12.
        if (Length(firstPlace_, end, turned) > room) {
            int low = caret, high = end;
            while (Next(shown_, low) < high) {
                int middle = (low + high) / 2;
                while (middle > low && IsInside(shown_, middle)) --middle;
                if (middle == low) middle = Next(shown_, low);
                (Length(firstPlace_, middle, turned) > room ? high : low) = middle;
            }
            last = low;
        }
        rows_.push_back({firstPlace_, last, turned});
        firstRow_ = 0;
        rowsInSight_ = 1;
        return;
    }

    TextStyle style = in.Style();
    style.width = room;
    style.overflow = TextOverflow::ResizeHeight;
    style.maxLines = 0;
    style.markup = false;
    TextLayout layout(shown_, in.GetFont().get(), style);
    // The layout covers the text from `from` on, so its letter places are counted from there.
    for (size_t i = 0, from = 0; i < layout.lines.size();) {
        const TextLayout::Line& line = layout.lines[i];
        // A line without letters stands at the end of the text.
        Row row{end, end, false};
        if (line.letterCount > 0) {
            row.begin = int(from) + layout.letters[size_t(line.firstLetter)].begin;
            const TextLayout::Letter* last = &layout.letters[size_t(line.firstLetter + line.letterCount - 1)];
            // A line break at the end isn't part of the row.
            row.end = int(from) + (last->isBreak ? last->begin : last->end);
        }
        row.isRightToLeft = isRightToLeft(row.begin, row.end);
        // Letters that join may take more room than the layout thought: the last words go down then.
        const int whole = row.end;
        while (row.isRightToLeft && Length(row.begin, row.end, true) > room) {
            const size_t blank = shown_.rfind(' ', size_t(row.end - 1));
            // A single word that is too wide stays whole, which also ends the loop.
            if (blank == shown_.npos || int(blank) <= row.begin) break;
            row.end = int(blank);
        }
        rows_.push_back(row);
        // An unshortened row leaves the layout valid, and the next line follows.
        if (row.end == whole) {
            ++i;
            continue;
        }
        // The rest is laid out anew behind the blank: a row cut at 14 makes it start from 15.
        from = size_t(row.end) + 1;
        layout = TextLayout(std::string_view(shown_).substr(from), in.GetFont().get(), style);
        i = 0;
    }
    // At least 1, as it is divided by next.
    const float advance = std::max(layout.lineHeight + style.spacing.y, 1.0f);
    // The last row needs no gap below it: with a line height of 24, a size of 20 and no extra
    // spacing, a height of 68 holds (68 + 4) / 24 = 3 rows.
    rowsInSight_ =
        std::clamp(int((float(in.Height()) + layout.lineHeight - layout.size) / advance), 1, int(rows_.size()));
    const int row = RowOf(caret);
    // Scrolls just far enough to have the caret in sight: with 3 rows in sight from row 0 and the
    // caret in row 5, row 3 becomes the first.
    firstRow_ = std::clamp(firstRow_, row - rowsInSight_ + 1, row);
    // When the text has become shorter, no empty rows stay below it.
    firstRow_ = std::clamp(firstRow_, 0, int(rows_.size()) - rowsInSight_);
}

void InputField::Show() {
    // Starts the blinking anew, so that the caret is visible right after a change or a move.
    blinksSince_ = Clock::Instance().SinceStart();
    shown_ = text_;
    if (isPassword) {
        shown_.clear();
        for (int i = 0; i < int(text_.size()); i = After(i)) shown_ += kDot;
    }
    Label* in = label.Get();
    if (!in) {
        // Without a label there is still one row, because OnKey looks up the caret's row.
        rows_ = {{0, int(shown_.size()), false}};
        return;
    }
    shownWidth_ = in->Width();
    shownHeight_ = in->Height();
    FindRows(*in);

    in->SetOverflow(TextOverflow::Clamp);
    const bool isHint = text_.empty() && !placeholder_.empty();
    // The hint's colour is written as markup. Typed text goes without, so that brackets in it show
    // as they are.
    in->SetMarkup(isHint);
    if (isHint) {
        // Two hexadecimal digits for each part: 0.5 becomes 128, written 80.
        const auto part = [](float value) { return int(std::lround(Clamp01(value) * 255)); };
        in->SetText(Format("[{:02X}{:02X}{:02X}]{}", part(placeholderColor.r), part(placeholderColor.g),
                           part(placeholderColor.b), placeholder_));
    } else {
        std::string lines;
        // The label gets only the rows in sight, so its first line is firstRow_, which CaretRect
        // counts from.
        for (int row = firstRow_; row < firstRow_ + rowsInSight_; ++row) {
            if (row > firstRow_) lines += '\n';
            lines += RowText(rows_[size_t(row)]);
        }
        in->SetText(lines);
    }
    // Comes last, because the marks are placed by the layout of the text that the label has now.
    ShowMarks();
}

Rect InputField::CaretRect(int row, int shownIndex) const {
    const Row& at = rows_[size_t(row)];
    const TextLayout& layout = label->Layout();
    // Bounded, in case the label's layout has fewer lines than there are rows in sight.
    const auto line = std::min(size_t(row - firstRow_), layout.lines.size() - 1);
    const TextLayout::Line& shown = layout.lines[line];
    // A caret rectangle knows where the label has put its text.
    Rect rect = label->CaretRect(shown.letterCount > 0 ? layout.letters[size_t(shown.firstLetter)].begin
                                                       : int(label->Text().size()));
    // The label may show the hint then, and the caret stands at its beginning.
    if (text_.empty()) return rect;
    const float length = Length(at.begin, shownIndex, at.isRightToLeft);
    rect.x += at.isRightToLeft ? shown.width - length : length;
    return rect;
}

void InputField::ShowMarks() {
    Label* in = label.Get();
    if (!in) return;
    std::vector<Label::Mark> marks;
    // Without the focus the list stays empty, which removes the old marks.
    if (IsFocused()) {
        const auto [from, to] = std::minmax({ToShown(caret_), ToShown(anchor_)});
        for (int row = firstRow_; row < firstRow_ + rowsInSight_ && from != to; ++row) {
            const Row& at = rows_[size_t(row)];
            // The selection's share of this row; rows outside of it get no mark.
            const int first = std::max(from, at.begin), last = std::min(to, at.end);
            if (first >= last) continue;
            // In a row from right to left the end lies left of the beginning, hence the smaller x
            // and the absolute width.
            const Rect begin = CaretRect(row, first), end = CaretRect(row, last);
            marks.push_back(
                {{std::min(begin.x, end.x), begin.y, std::abs(end.x - begin.x), begin.height}, selectionColor});
        }
        const double since = Clock::Instance().SinceStart() - blinksSince_;
        // On in the first half of each second: at 1.2 the rest is 0.2 and it shows, at 0.7 it
        // doesn't.
        if (std::fmod(since, kBlink * 2) < kBlink) {
            Rect caret = CaretRect(RowOf(ToShown(caret_)), ToShown(caret_));
            caret.width = 2;
            // In the text's colour, but opaque even when the text is faint.
            marks.push_back({caret, in->GetColor().WithAlpha(1)});
        }
    }
    in->SetMarks(std::move(marks));
}

}  // namespace engine
