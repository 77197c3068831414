/*
 * Keeps the size and counts its changes; repeated, zero and negative sizes are ignored, so
 * `Aspect` never divides by 0.
 */
#include "engine/device/screen.h"

#include "engine/core/instances.h"

namespace engine {

Screen& Screen::Instance() { return Single<Screen>(); }

void Screen::Resize(int width, int height) {
    if ((width == width_ && height == height_) || width <= 0 || height <= 0) return;
    width_ = width;
    height_ = height;
    ++version_;
}

}  // namespace engine
