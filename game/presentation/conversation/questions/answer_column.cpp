/*
 * Stacks the answers from the top down at one common height, and has itself laid out again once
 * its widget's rectangle differs from the one it last arranged in.
 */
#include "game/presentation/conversation/questions/answer_column.h"

namespace game {

using engine::Rect;
using engine::Widget;

void AnswerColumn::Arrange(const std::vector<engine::Object*>& children) {
    const Widget* column = Get<Widget>();
    if (!column) return;
    const Rect room = arrangedIn_ = column->LocalRect();
    // Four places in a height of 400 with gaps of 14 share (400 - 42) / 4 = 89.5, so each answer
    // is 89 high.
    const float share = (room.height - gap * float(places - 1)) / float(places);
    const int height = std::clamp(int(share), least, most);
    float top = room.Top();
    for (engine::Object* child : children) {
        Widget* answer = child->Get<Widget>();
        if (!answer) continue;
        answer->SetSize(int(room.width), height);
        const engine::Vec2 pivot = engine::PivotOffset(answer->GetPivot());
        Put(*child, {room.x + pivot.x * room.width, top - (1 - pivot.y) * float(height)});
        top -= float(height) + gap;
    }
}

void AnswerColumn::LateFrame() {
    const Widget* column = Get<Widget>();
    if (column && !(column->LocalRect() == arrangedIn_)) RepositionSoon();
}

}  // namespace game
