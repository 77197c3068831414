#pragma once

#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/app/window.h"
#include "engine/core/math.h"

namespace engine {

class Object;

/// Plays the application without a player, from a text with one step a line:
///
///     wait 1.5                       seconds
///     tap 640 360                    pixels from the picture's top left corner
///     tap "Object name"              in the middle of the first active object of that name that a finger reaches;
///                                    waits for it, 20 s at most
///     drag 100 300 400 300 0.5       from, to, seconds
///     type some text
///     key Escape
///     size 1024 768
///     picture out.png                fails when the renderer left out what can be seen
///     measure the park               writes what a frame costs here, with what the graphics driver does beside it, and
///                                    what it would cost to draw what is hidden too
///     quit
///     # a remark
///
/// Time passes in steps of a sixtieth of a second as fast as the machine allows, and in real time while workers or
/// requests are under way.
class Script {
public:
    struct Error : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    /// Gets what follows the step's name. It throws to fail the script.
    using Step = std::function<void(Script&, const std::string& arguments)>;

    Script(Application& application, Window& window);

    /// Another kind of step, or another meaning of one.
    void Add(const std::string& name, Step step) { steps_[name] = std::move(step); }

    /// The program's exit code: 0, or 1 when a step is unknown or failed, which is written to the error output with
    /// `name` and the line; "failed.png" then shows what there was to see. Ends at the last line, at `quit`, or
    /// when the application quits.
    int Play(std::string_view text, const std::string& name);

    // For steps.
    void Wait(double seconds);
    void Frames(int count);
    /// From the screen's lower left corner.
    void Tap(Vec2 point);
    void Drag(Vec2 from, Vec2 to, double seconds);
    /// The middle of an object on the screen; throws `Error` when there is none that a camera shows.
    Vec2 Find(const std::string& name) const;
    /// The same, once a finger reaches it there: pages take touches when their entrance is over. Throws `Error` when
    /// none does within 20 s.
    Vec2 Await(const std::string& name);
    /// Where a camera shows the middle of an object, or of what takes its touches, if one does.
    static std::optional<Vec2> Shown(const Object& object);
    Application& GetApplication() { return application_; }
    Window& GetWindow() { return window_; }

private:
    void PlayLine(std::string_view line);

    Application& application_;
    Window& window_;
    std::map<std::string, Step, std::less<>> steps_;
    bool isOver_ = false;
};

}  // namespace engine
