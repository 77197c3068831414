#include "game/presentation/conversation/questions/star_rating.h"

namespace game {

using engine::Key;

void StarRating::OnKey(Key key) {
    const int count = int(stars.size());
    const int step = (key == Key::Right) - (key == Key::Left);
    if (step != 0)
        chosen_ = std::clamp(chosen_ + (IsReversed() ? -step : step), 1, count);
    else if (key > Key::Digit0 && int(key) <= int(Key::Digit0) + count)
        chosen_ = int(key) - int(Key::Digit0);
    else if ((key == Key::Enter || key == Key::Space) && chosen_ > 0)
        // The middle of the star, as a finger would meet it.
        SetValue((float(chosen_) - 0.5f) / float(count));
}

void StarRating::OnSelect(bool selected) {
    if (!selected) chosen_ = 0;
}

void StarRating::LateFrame() {
    const float count = float(stars.size());
    const int full = Value() > 0 ? int(std::lround(Value() * count)) : chosen_;
    for (int i = 0; i < int(stars.size()); ++i)
        if (stars[size_t(i)]) stars[size_t(i)]->SetEnabled(i < full);
}

}  // namespace game
