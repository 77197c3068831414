/*
 * Lays out buttons by the width of their words, in one row if they fit and else below each other.
 * Arrange measures the buttons, picks the form, sets the row's height and then places them from
 * the top. It also remembers the words and the width it worked with. LateFrame compares these with
 * the present ones and asks for a new pass when they differ.
 */
#include "game/ui/input/button_row.h"

namespace game {

using engine::Label;
using engine::Object;
using engine::Widget;

namespace {

/// Free room at both sides of the words, beside what the button itself keeps free.
constexpr float kAir = 28;

float WidthOf(const Widget& button) {
    const Label* label = button.object().GetBelow<Label>();
    if (!label) return float(button.Width());
    // A button of 200 with a label of 160 keeps 40 free; words of 90 then need 90 + 40 + 28 = 158.
    return label->NaturalSize().x + float(button.Width() - label->Width()) + kAir;
}

}  // namespace

void ButtonRow::Arrange(const std::vector<Object*>& children) {
    arranged_ = Words();
    Widget* row = Get<Widget>();
    if (!row) return;
    width_ = row->Width();
    const float room = float(row->Width());
    struct Place {
        Widget* button;
        float width;
    };
    std::vector<Place> buttons;
    float together = 0, widest = 0;
    for (Object* child : children)
        if (Widget* button = child->Get<Widget>()) {
            const float width = std::min(WidthOf(*button), room);
            buttons.push_back({button, width});
            together += width + gap;
            widest = std::max(widest, width);
        }
    // The sum holds one gap too many: widths of 100 and 120 with a gap of 16 give 252, but need
    // 236.
    const bool isOneRow = together - gap <= room;

    float height = 0;
    for (const Place& place : buttons) {
        const float own = float(place.button->Height());
        height = isOneRow ? std::max(height, own) : height + own + (height > 0 ? rowGap : 0);
    }
    row->SetHeight(int(height));

    const engine::Rect rect = row->LocalRect();
    // The distance from the row's end to the far side of the next button. In one row it shrinks,
    // so that the last button touches the end; in a stack it stays.
    float fromEnd = isOneRow ? together - gap : widest;
    float top = rect.Top();
    for (const Place& place : buttons) {
        const float width = isOneRow ? place.width : widest;
        const float own = float(place.button->Height());
        place.button->SetWidth(int(std::lround(width)));
        const float left = mirrored ? rect.x + fromEnd - width : rect.Right() - fromEnd;
        const engine::Vec2 pivot = engine::PivotOffset(place.button->GetPivot());
        Put(place.button->object(), {left + pivot.x * width, top - own + pivot.y * own});
        if (isOneRow)
            fromEnd -= width + gap;
        else
            top -= own + rowGap;
    }
}

void ButtonRow::LateFrame() {
    const Widget* row = Get<Widget>();
    if (Words() != arranged_ || (row && row->Width() != width_)) RepositionSoon();
}

std::vector<std::string> ButtonRow::Words() const {
    std::vector<std::string> words;
    for (const Object* child : Sorted())
        if (const Label* label = child->GetBelow<Label>()) words.push_back(label->Text());
    return words;
}

}  // namespace game
