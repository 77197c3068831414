#pragma once

#include <cstdint>

namespace engine {

/// The running application: everything in it lives between this object's constructor and its destructor. Tests make one
/// each and step it; a window's loop does the same with real time.
///
///     engine::Application app;
///     app.Step(0.1);
class Application {
public:
    Application();
    /// Routines and tasks go first, then scenes, then the single instances, newest first.
    ~Application();
    Application(const Application&) = delete;

    /// One frame, so many seconds after the last one:
    ///  1. clocks, input and its events; 2. fixed physics steps; 3. posted work, finished loads, requests and tasks;
    ///  4. `Frame`; 5. routines; 6. animators; 7. `LateFrame`; 8. destroyed objects go; 9. widget layout, drawing;
    ///  10. routines waiting for the frame's end, then 8 again.
    /// Pending `Start` calls run before each of them.
    void Step(double seconds = 1.0 / 60);
    /// Steps frames until so much time has passed.
    void Run(double seconds, double frame = 1.0 / 60);

    /// The device sent it to the background, or back.
    void Pause(bool paused);
    void Focus(bool focused);

    /// Asks for the end, from anywhere. The host's loop then stops; `Quit` notices go out once.
    static void Quit();
    static bool IsQuitting();

    /// Seconds between physics steps.
    static constexpr double kPhysicsStep = 0.02;

private:
    double physicsTime_ = 0;
    bool paused_ = false;
};

}  // namespace engine
