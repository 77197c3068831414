#pragma once

#include "engine/render/screen_picture.h"

namespace game {

/// The first thing that is seen: fades the splash picture out over another one, then loads the scene "Loader" in place
/// of everything.
class SplashScreen : public engine::Component {
public:
    std::shared_ptr<engine::Texture> splashImage;
    std::shared_ptr<engine::Texture> loadingImage;
    /// In seconds.
    float fadeTime = 0.3f;
    /// Draw the picture below in the shape `loadingImageAspect`, width by height, and not in its own.
    bool forceLoadingImageAspect = false;
    float loadingImageAspect = 0;
    int framesBeforeFade = 1;

    /// Of the splash picture.
    float alpha = 1;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("splashImage", &SplashScreen::splashImage),
                          Field("loadingImage", &SplashScreen::loadingImage),
                          Field("fadeTime", &SplashScreen::fadeTime),
                          Field("forceLoadingImageAspect", &SplashScreen::forceLoadingImageAspect),
                          Field("loadingImageAspect", &SplashScreen::loadingImageAspect),
                          Field("framesBeforeFade", &SplashScreen::framesBeforeFade));
    }

protected:
    void Created() override;
    void Frame() override;

private:
    void ShowAlpha();

    engine::Ref<engine::ScreenPicture> splash_, loading_;
};

}  // namespace game
