/*
 * Keeps one list of the pictures that are switched on, hands out a sorted copy of it for drawing,
 * and works out from the screen's size, the area and the shape where a picture lies in pixels.
 */
#include "engine/render/screen_picture.h"

#include "engine/device/screen.h"

namespace engine {

namespace {
std::vector<ScreenPicture*>& On() {
    static std::vector<ScreenPicture*> pictures;
    return pictures;
}
}  // namespace

void ScreenPicture::Enabled() { On().push_back(this); }
void ScreenPicture::Disabled() { std::erase(On(), this); }

std::vector<ScreenPicture*> ScreenPicture::All() {
    std::vector<ScreenPicture*> pictures = On();
    // Stable, so pictures of equal order stay in the order in which they were enabled.
    std::ranges::stable_sort(pictures, {}, &ScreenPicture::order);
    return pictures;
}

Rect ScreenPicture::PixelRect() const {
    const auto screenWidth = float(Screen::Instance().Width()), screenHeight = float(Screen::Instance().Height());
    const Rect room{area.x * screenWidth, area.y * screenHeight, area.width * screenWidth, area.height * screenHeight};
    float width = room.width, height = room.height;
    const float shape = aspect > 0 ? aspect : picture ? float(picture->Width()) / float(picture->Height()) : 0;
    if (fit != Fit::Stretch && shape > 0 && height > 0) {
        const bool isWider = shape > width / height;
        // In an area of 1000 by 500, a square picture becomes 1000 by 1000 with Cover and 500 by
        // 500 with Contain.
        if (isWider == (fit == Fit::Cover))
            width = height * shape;
        else
            height = width / shape;
    }
    // Halves in whole pixels, so that a picture of the screen's size stays sharp.
    return {std::floor(room.Center().x) - std::floor(width / 2), std::floor(room.Center().y) - std::floor(height / 2),
            width, height};
}

}  // namespace engine
