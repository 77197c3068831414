/*
 * Turns a slider into a handle whose length is the part in sight; `Covered` says where the handle
 * lies, and `Follow` turns a finger's place back into a value.
 */
#include "engine/widgets/layout/scroll_bar.h"

namespace engine {

void ScrollBar::Created() {
    Slider::Created();
    ShowSize();
}

void ScrollBar::SetSize(float size) {
    size = std::isnan(size) ? 1 : Clamp01(size);
    if (size == size_) return;
    size_ = size;
    ShowSize();
}

void ScrollBar::ShowSize() {
    Show();
    if (Widget* ground = Get<Widget>()) ground->SetEnabled(!IsHidden());
}

std::pair<float, float> ScrollBar::Covered() const {
    if (IsHidden()) return {0, 0};
    // The handle travels only over what it leaves free: size 0.25 and value 0.5 cover 0.375 to
    // 0.625.
    const float from = Value() * (1 - HandleLength());
    return {from, from + HandleLength()};
}

void ScrollBar::Follow(float along, bool justPressed) {
    const float length = HandleLength();
    if (length >= 1) return;
    if (justPressed) {
        // Held where it was taken; a press beside the handle brings its middle there.
        const auto [from, to] = Covered();
        grabbed_ = along >= from && along <= to ? along - from : length / 2;
    }
    // `Covered` in reverse: taken at 0.5 in that example, `grabbed_` is 0.125, and a finger at
    // 0.65 gives 0.525 / 0.75 = 0.7.
    SetValue((along - grabbed_) / (1 - length));
}

}  // namespace engine
