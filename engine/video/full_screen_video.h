#pragma once

#include "engine/render/screen_picture.h"
#include "engine/video/video_player.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

/// Covers the whole screen with a video, all of it on black, takes every touch and silences all other sounds. It goes
/// when the video has ended or can't be played, or when the player taps it or presses Escape.
class FullScreenVideo : public Component, public TouchTarget {
public:
    /// A built-in video by its path below `assets/`, as in "videos/intro.mp4", or any source that a `VideoPlayer`
    /// takes. It replaces the one that is there.
    static FullScreenVideo& Play(const std::string& source);
    void Close() { Destroy(&object()); }

protected:
    void Created() override;
    void Frame() override;
    void LateFrame() override;
    void OnClick() override { Close(); }

private:
    void OnEnded(VideoPlayer&) { Close(); }
    void OnError(VideoPlayer&, const std::string& why);

    Ref<VideoPlayer> player_;
    Ref<ScreenPicture> picture_;
};

}  // namespace engine
