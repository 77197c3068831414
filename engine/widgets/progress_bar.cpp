/*
 * Shows a value by placing a foreground widget and a thumb along the bar, and tells listeners when
 * the value changes. `SetValue` limits the value, has `Show` lay out the widgets and then raises
 * the notices. `Show` works with 0..1 along the bar and turns that round for reversed directions.
 * A `Filled` sprite gets a fill amount in place of anchors.
 */
#include "engine/widgets/progress_bar.h"

#include "engine/widgets/notifying.h"
#include "engine/widgets/sprite.h"

namespace engine {

ProgressBar* ProgressBar::Current() { return Notifying<ProgressBar>::Now(); }

void ProgressBar::Created() {
    // The field may hold a value that didn't pass through `SetValue`. Limiting it here raises no
    // notice.
    value_ = Allowed(value_);
    Show();
}

float ProgressBar::Allowed(float value) const {
    value = std::isnan(value) ? 0 : Clamp01(value);
    // With 4 steps, 0.6 becomes 2.4, rounds to 2 and gives 0.5.
    return steps > 0 ? std::round(value * float(steps)) / float(steps) : value;
}

void ProgressBar::SetValue(float value) {
    value = Allowed(value);
    // Compared after rounding, so moves within one step raise nothing.
    if (value == value_) return;
    value_ = value;
    Show();
    // A set from inside a notice is stored and shown, but ends here.
    if (notifying_) return;
    // Clears the flag even if a notice throws.
    struct Restore {
        bool& notifying;
        ~Restore() { notifying = false; }
    } const restore{notifying_ = true};
    const Notifying<ProgressBar> now(*this);
    onChange();
}

void ProgressBar::SetDirection(BarDirection direction) {
    direction_ = direction;
    // A radial sprite keeps its own direction.
    if (Sprite* sprite = Filled(); sprite && sprite->GetFillDirection() != FillDirection::Radial)
        sprite->SetFillDirection(IsHorizontal() ? FillDirection::Horizontal : FillDirection::Vertical, IsReversed());
    Show();
}

Sprite* ProgressBar::Filled() const {
    Sprite* sprite = dynamic_cast<Sprite*>(foreground.Get());
    return sprite && sprite->GetMode() == Sprite::Mode::Filled ? sprite : nullptr;
}

void ProgressBar::Show() {
    auto [from, to] = Covered();
    Sprite* const filled = Filled();
    // Not turned round: the sprite itself fills from the other end.
    if (filled) filled->SetFillAmount(to);
    // Reversed, 0.2 to 0.7 becomes 0.3 to 0.8.
    if (IsReversed()) std::tie(from, to) = std::pair(1 - to, 1 - from);

    // The sides follow the bar's own, so that a change of its size needs no word to anybody.
    const auto at = [&](float along, float extra = 0) {
        // The inset changes sign along the way: with 4 units it is +4 at 0, +2 at 0.25 and -4 at
        // 1.
        return Anchor{&object(), along, inset * (1 - 2 * along) + extra};
    };
    if (foreground && !filled) {
        foreground->ClearAnchors();
        foreground->leftAnchor = IsHorizontal() ? at(from) : at(0);
        foreground->rightAnchor = IsHorizontal() ? at(to) : at(1);
        foreground->bottomAnchor = IsHorizontal() ? at(0) : at(from);
        foreground->topAnchor = IsHorizontal() ? at(1) : at(to);
        // An empty part is switched off.
        foreground->SetEnabled(to > from);
    }
    if (thumb) {
        const float along = IsReversed() ? 1 - value_ : value_;
        const float half = float(IsHorizontal() ? thumb->Width() : thumb->Height()) / 2;
        thumb->ClearAnchors();
        (IsHorizontal() ? thumb->leftAnchor : thumb->bottomAnchor) = at(along, -half);
        (IsHorizontal() ? thumb->rightAnchor : thumb->topAnchor) = at(along, half);
    }
}

}  // namespace engine
