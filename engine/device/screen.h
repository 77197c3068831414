#pragma once

#include "engine/core/math.h"

namespace engine {

/// The size of what is drawn to, in pixels. The host sets it; tests set any.
class Screen {
public:
    static Screen& Instance();

    int Width() const { return width_; }
    int Height() const { return height_; }
    float Aspect() const { return float(width_) / float(height_); }
    /// Another number after each change of size.
    uint32_t Version() const { return version_; }
    void Resize(int width, int height);

    /// Hertz.
    int refreshRate = 60;
    /// Seconds until the device sleeps; with 0 and below it never does.
    int sleepTimeout = 0;
    /// Frames a second that the game asks for; 0 leaves it to the screen.
    int targetFrameRate = 0;
    /// Seconds by which what fades or slides goes on in one frame, at most. A window has less, so that a frame that
    /// loads a scene doesn't swallow a fade.
    float longestMove = 1;

private:
    int width_ = 1280;
    int height_ = 720;
    uint32_t version_ = 1;
};

}  // namespace engine
