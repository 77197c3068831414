/*
 * Lets a rating be given by finger or by key. A choice made with the keyboard waits in chosen_
 * until it is given through Follow, and a press or the loss of the selection drops it. Shown
 * prefers that choice to the slider's value, and LateFrame lights the stars from it.
 */
#include "game/presentation/conversation/questions/star_rating.h"

namespace game {

using engine::Key;

void StarRating::OnKey(Key key) {
    const int count = int(stars.size());
    const int step = (key == Key::Right) - (key == Key::Left);
    const bool isGiven = key == Key::Enter || key == Key::Space;
    if (step != 0)
        chosen_ = std::clamp(Shown() + (IsReversed() ? -step : step), 1, count);
    else if (key > Key::Digit0 && int(key) <= int(Key::Digit0) + count)
        chosen_ = int(key) - int(Key::Digit0);
    // The middle of the star, as a finger would meet it.
    if (chosen_ > 0 && (isGiven || canChange))
        Follow((float(std::exchange(chosen_, 0)) - 0.5f) / float(count), true);
}

// With five stars and five steps, choosing the third gives (3 - 0.5) / 5 = 0.5, and ceil(2.5) / 5
// = 0.6 is three stars.
void StarRating::Follow(float along, bool) {
    // The first half of a star means that star too.
    SetValue(steps > 0 ? std::ceil(along * float(steps)) / float(steps) : along);
}

void StarRating::OnPress(bool pressed) {
    chosen_ = 0;
    Slider::OnPress(pressed);
}

void StarRating::OnSelect(bool selected) {
    if (!selected) chosen_ = 0;
}

int StarRating::Shown() const { return chosen_ > 0 ? chosen_ : int(std::lround(Value() * float(stars.size()))); }

void StarRating::LateFrame() {
    const int full = Shown();
    for (int i = 0; i < int(stars.size()); ++i)
        if (stars[size_t(i)]) stars[size_t(i)]->SetEnabled(i < full);
}

}  // namespace game
