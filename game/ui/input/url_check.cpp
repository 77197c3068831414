/*
 * Lets the player select text in a label, copy it and open its links. Press and drag events set
 * the two ends of the selection, and HighlightText stores them with the text in marked_, from
 * which Mark draws. LateFrame keeps the marks in step with the label. The string to copy is made
 * when a drag ends.
 */
#include "game/ui/input/url_check.h"

#include "engine/device/device.h"
#include "engine/device/host_page.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/touch_events.h"

namespace game {

namespace {
constexpr float kCaretWidth = 2;

/// The word round a character, as places in the text: from behind the last white space up to the next.
std::pair<int, int> WordAt(const std::string& text, int character) {
    int begin = 0, place = 0;
    // White space is judged by whole characters, while places count their bytes. In "ab cd",
    // character 3 gives 3 to 5.
    for (const char32_t c : engine::text::ToUtf32(text)) {
        const int next = place + int(engine::text::ToUtf8(c).size());
        if (engine::text::IsWhiteSpace(c)) {
            if (place >= character) return {place == character ? next : begin, place};
            begin = next;
        }
        place = next;
    }
    return {begin, int(text.size())};
}
}  // namespace

void URL_Check::HighlightText() {
    if (!label_) return;
    // The box stays empty here, as Mark fills it in.
    marked_ = {selectionStart_, selectionEnd_, {}, label_->Text()};
    Mark();
}

void URL_Check::LateFrame() {
    if (!marked_ || !label_) return;
    // With another text the places mean nothing any more, so the selection goes. With another box
    // they still hold, and just the rectangles are made anew.
    if (label_->Text() != marked_->text)
        Cleanup();
    else if (label_->LocalRect() != marked_->box)
        Mark();
}

void URL_Check::Mark() {
    marked_->box = label_->LocalRect();
    std::vector<engine::Label::Mark> marks;
    for (const engine::Rect& rect : label_->SelectionRects(marked_->start, marked_->end))
        marks.push_back({rect, selectionColor});
    engine::Rect caret = label_->CaretRect(marked_->end);
    // The caret stands in the middle of its place: at 100 it covers 99 to 101.
    caret.x -= kCaretWidth * 0.5f;
    caret.width = kCaretWidth;
    marks.push_back({caret, caretColor});
    label_->SetMarks(std::move(marks));
}

void URL_Check::Cleanup() {
    selection.clear();
    marked_.reset();
    if (label_) label_->SetMarks({});
}

bool URL_Check::ProcessEvent(engine::Key key) {
    if (!label_ || key != engine::Key::C) return false;
    if (engine::Input::Instance().IsHeld(engine::Key::Control)) engine::Device::Instance().SetClipboard(selection);
    return true;
}

void URL_Check::OnPress(bool pressed) {
    if (pressed) pressedAt_ = Touched();
}

void URL_Check::OnClick() {
    Cleanup();
    if (!label_) return;
    const std::string url = label_->UrlAt(engine::TouchEvents::Instance().LastHit().point);
    if (!url.empty()) engine::HostPage::Instance().openWindow(url);
}

void URL_Check::OnDoubleClick() {
    if (!label_ || label_->Text().empty()) return;
    const int character = label_->CharacterAtWorld(engine::TouchEvents::Instance().LastHit().point);
    std::tie(selectionStart_, selectionEnd_) = WordAt(label_->Text(), character);
    HighlightText();
}

void URL_Check::OnDragStart() {
    Cleanup();
    // The copy keys come here from now on.
    engine::TouchEvents::Instance().Select(&object());
    // The finger has moved on since it was put down, so the selection starts at the place that
    // OnPress kept.
    selectionStart_ = pressedAt_;
    selectionEnd_ = Touched();
    HighlightText();
}

void URL_Check::OnDrag(engine::Vec2) {
    selectionEnd_ = Touched();
    HighlightText();
}

void URL_Check::OnDragEnd() {
    selectionEnd_ = Touched();
    if (label_) {
        // A drag may run backwards: from 9 to 4 takes the 5 bytes from 4 on. The places count the
        // markup too, so it is stripped after the cut.
        const auto [from, to] = std::minmax(selectionStart_, selectionEnd_);
        selection = engine::StripMarkup(std::string_view(label_->Text()).substr(size_t(from), size_t(to - from)));
    }
    HighlightText();
    // The marks stay, since marked_ has its own copy of the places.
    selectionStart_ = selectionEnd_ = 0;
}

int URL_Check::Touched() const {
    return label_ ? label_->CaretAt(engine::TouchEvents::Instance().PointOn(label_->object())) : 0;
}

}  // namespace game
