#include "engine/app/frame_pace.h"

#include <algorithm>

namespace engine {

void FramePace::Begin(bool pictureWaits) {
    pictureWaits_ = pictureWaits;
    pictures_ = 0;
}

double FramePace::Wait(double now, double length, bool isTimed) {
    if (!pictureWaits_ || !isTimed) {
        pictures_ = 0;
        due_ = std::max(due_ + length, now);
        // After a clock or a rate that jumped.
        due_ = std::min(due_, now + length);
        return due_ - now;
    }
    due_ = now;
    // A screen takes a few pictures in advance, and its rate is known in whole numbers only.
    constexpr int kEnough = 20, kInAdvance = 4;
    constexpr double kRounding = 0.97;
    if (pictures_ == 0 || now - since_ >= pictures_ * length) {
        since_ = now;
        pictures_ = 1;
        return 0;
    }
    ++pictures_;
    if (pictures_ >= kEnough && now - since_ < (pictures_ - kInAdvance) * length * kRounding) pictureWaits_ = false;
    return 0;
}

}  // namespace engine
