/*
 * Play puts a whole video screen on one object: a camera and touch area for taps, a black ground,
 * a picture and a VideoPlayer. Created builds these parts and binds the player's notices, and
 * LateFrame then hands the player's current texture to the picture. A tap, Escape, the end of the
 * video or an error leads to Close.
 */
#include "engine/video/full_screen_video.h"

#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/scene/world.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_area.h"

namespace engine {

namespace {
/// Over every picture and every camera.
constexpr int kTop = 1'000'000;
}  // namespace

FullScreenVideo& FullScreenVideo::Play(const std::string& source) {
    if (FullScreenVideo* there = World::Instance().FindFirst<FullScreenVideo>()) DestroyNow(&there->object());
    Object& object = Object::New("FullScreenVideo");
    object.KeepAcrossScenes();
    auto& video = object.Add<FullScreenVideo>();
    // A file below the built-in folder wins. Without one, the source goes to the player as it was
    // given.
    const auto builtIn = Files::Below(Files::Instance().BuiltIn(), source);
    video.player_->SetSource(builtIn && Files::Exists(*builtIn) ? *builtIn : source);
    video.player_->Play();
    return video;
}

// Play uses player_ straight after Add, so it must be set here and not in a later step.
void FullScreenVideo::Created() {
    // Far from all else: its camera shows nothing and is there for the touches.
    object().SetPosition({0, -100'000, 0});
    object().SetLayer(Layers::kIgnoreRaycast);
    auto& camera = object().Add<Camera>();
    camera.orthographic = true;
    camera.near = -1;
    camera.far = 1;
    camera.depth = float(kTop);
    camera.clear = Camera::Clear::Nothing;
    camera.cullingMask = 1u << Layers::kIgnoreRaycast;
    object().Add<EventCamera>();
    object().Add<Panel>().SetDepth(kTop);
    object().Add<TouchArea>().size = {100, 100};

    auto& ground = object().Add<ScreenPicture>();
    ground.picture = Texture::FromPixels(1, 1, {0, 0, 0, 255});
    ground.fit = ScreenPicture::Fit::Stretch;
    ground.order = kTop;
    picture_ = object().Add<ScreenPicture>();
    picture_->fit = ScreenPicture::Fit::Contain;
    picture_->order = kTop + 1;

    player_ = object().Add<VideoPlayer>();
    player_->isAlone = true;
    player_->onEnded.Add(Bind<&FullScreenVideo::OnEnded>(this));
    player_->onError.Add(Bind<&FullScreenVideo::OnError>(this));
}

void FullScreenVideo::Frame() {
    if (Input::Instance().WentDown(Key::Escape)) Close();
}

// Fetched anew each time, since the player makes another texture when the picture's size changes.
void FullScreenVideo::LateFrame() { picture_->picture = player_->Picture(); }

// The player logs a failure itself only when onError has no listener, so it is logged here.
void FullScreenVideo::OnError(VideoPlayer&, const std::string& why) {
    Log::Error("The video {}", why);
    Close();
}

}  // namespace engine
