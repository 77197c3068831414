/*
 * Lets the mouse mark a stretch of the label's text. A press sets the fixed end, a drag moves the
 * other one, and Select() keeps both the stripped text for the clipboard and the rectangles to
 * draw. LateFrame() removes the marks once the label's text changes, but leaves the copied text
 * available.
 */
#include "game/devtools/console/copyable_text.h"

#include <algorithm>

#include "engine/device/device.h"
#include "engine/widgets/touch/touch_events.h"

namespace game {

using engine::Input;
using engine::Key;
using engine::Label;
using engine::TouchEvents;

namespace {
bool IsMouse() { return TouchEvents::Instance().Current().id < 0; }
}  // namespace

int CopyableText::PlaceOfTouch() const {
    return Get<Label>()->CaretAt(TouchEvents::Instance().PointOn(object()));
}

void CopyableText::OnPress(bool pressed) {
    if (!pressed || !IsMouse() || !Get<Label>()) return;
    from_ = PlaceOfTouch();
    Select(from_, from_);
}

void CopyableText::OnDrag(engine::Vec2) {
    if (!IsMouse() || !Get<Label>()) return PassOn();
    Select(from_, PlaceOfTouch());
}

void CopyableText::OnKey(Key key) {
    const Label* label = Get<Label>();
    if (!label || !Input::Instance().IsHeld(Key::Control)) return;
    if (key == Key::A) Select(0, int(label->Text().size()));
    if (key == Key::C && !selection_.empty()) engine::Device::Instance().SetClipboard(selection_);
}

void CopyableText::Select(int from, int to) {
    Label& label = *Get<Label>();
    // Dragging backwards works as well: from 9 to 4 selects the five characters 4 to 8.
    const auto [first, last] = std::minmax(from, to);
    selection_ = engine::StripMarkup(std::string_view(label.Text()).substr(size_t(first), size_t(last - first)));
    std::vector<Label::Mark> marks;
    for (const engine::Rect& at : label.SelectionRects(first, last)) marks.push_back({at, selectionColor});
    // Empty without marks, so that LateFrame() has nothing to compare.
    marked_ = marks.empty() ? "" : label.Text();
    label.SetMarks(std::move(marks));
}

void CopyableText::LateFrame() {
    Label* label = Get<Label>();
    if (marked_.empty() || !label || label->Text() == marked_) return;
    label->SetMarks({});
    marked_.clear();
}

}  // namespace game
