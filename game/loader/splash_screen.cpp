/*
 * Lays the splash picture over the loading picture, waits framesBeforeFade frames, lowers alpha to
 * 0 and then asks for the next scene. Frame goes through these stages by its two counters, and
 * ShowAlpha carries alpha over to the pictures.
 */
#include "game/loader/splash_screen.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/device/screen.h"
#include "engine/scene/world.h"

namespace game {

void SplashScreen::Created() {
    loading_ = object().Add<engine::ScreenPicture>();
    loading_->picture = loadingImage;
    if (forceLoadingImageAspect) loading_->aspect = loadingImageAspect;
    splash_ = object().Add<engine::ScreenPicture>();
    splash_->picture = splashImage;
    splash_->order = 1;
    ShowAlpha();
}

void SplashScreen::Frame() {
    const float step = std::min(engine::Clock::Instance().Frame(), engine::Screen::Instance().longestMove);
    if (framesBeforeFade > 0) {
        --framesBeforeFade;
    } else if (alpha > 0) {
        // With a fadeTime of 0.3, a step of 0.03 seconds takes 0.1 off alpha.
        alpha = std::max(alpha - step / fadeTime, 0.0f);
        ShowAlpha();
    } else {
        engine::World::Instance().LoadSingle("Loader").Drop();
    }
}

void SplashScreen::ShowAlpha() {
    if (splash_) splash_->color.a = alpha;
    // The lower picture stays disabled until the splash has begun to fade.
    if (loading_) loading_->SetEnabled(alpha < 1);
}

}  // namespace game
