#pragma once

#include <memory>
#include <string>

#include "engine/app/application.h"
#include "engine/app/screenshot.h"

namespace engine {

class Renderer;

/// Shows the application to a player: a window with what the cameras see, the player's touches, keys and text, and time
/// as it passes. Make it after the application; only one at a time.
///
/// Off screen nothing is shown and no time passes by itself. Frames are then drawn only when a picture is taken, so
/// that scripts run as fast as the machine allows; see `Script`.
class Window {
public:
    struct Options {
        std::string title = "Bramble";
        /// A picture among the resources; may be empty.
        std::string icon = {};
        /// 0 opens it as the player left it, at first in a size that suits the screen.
        int width = 0;
        int height = 0;
        bool offScreen = false;
    };

    /// Throws `std::runtime_error` where no window or no OpenGL ES 3.0 can be had.
    Window(Application& application, const Options& options);
    ~Window();
    Window(const Window&) = delete;

    /// Frames in real time until the application quits, at the rate that `Screen` asks for.
    void Run();
    /// To the front, also when it was minimized.
    void Raise();
    /// What the screen shows now, drawn afresh.
    Screenshot TakePicture();
    /// In pixels.
    void Resize(int width, int height);
    Renderer& GetRenderer();

private:
    class Host;
    std::unique_ptr<Host> host_;
};

}  // namespace engine
