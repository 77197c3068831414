/*
 * Plays a text of steps against a running application, as a user's hand would. A line's first word
 * picks a step and the rest are its arguments; the step feeds touches, keys or text to the input
 * and then runs frames, so that the application can react before the next line. Names of objects
 * become points on the screen through the cameras that show them. A step that fails throws, which
 * ends the play with a message and a picture.
 */
#include "engine/app/script.h"

#include <array>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <ranges>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/core/main_queue.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/net/web.h"
#include "engine/render/camera.h"
#include "engine/render/gpu.h"
#include "engine/render/renderer.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/widget.h"

namespace engine {

namespace {

constexpr double kFrame = 1.0 / 60;

// The carriage return is cut as well, so lines that end in the Windows way read the same. Blank
// text gives an empty view.
std::string_view Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

/// Between `least` and `most` of them, or an error that says what they are.
std::vector<double> Numbers(std::string_view text, size_t least, size_t most, std::string_view what) {
    std::vector<double> numbers;
    for (text = Trimmed(text); !text.empty(); text = Trimmed(text)) {
        double number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // from_chars also takes "inf" and "nan", which must not get into times and coordinates.
        if (error != std::errc() || !std::isfinite(number)) throw Script::Error(Format("expected {}", what));
        numbers.push_back(number);
        text.remove_prefix(size_t(end - text.data()));
        // A number ends at a blank or at the end of the text: "12px" and "1,2" are refused rather
        // than read as 12 and 1.
        if (!text.empty() && text[0] != ' ' && text[0] != '\t') throw Script::Error(Format("expected {}", what));
    }
    if (numbers.size() < least || numbers.size() > most) throw Script::Error(Format("expected {}", what));
    return numbers;
}

/// Scripts count from the top.
Vec2 FromTop(double x, double y) { return {float(x), float(Screen::Instance().Height()) - float(y)}; }

void CollectNamed(Object& object, std::string_view name, std::vector<Object*>& found) {
    // An inactive object hides everything below it from the search, too.
    if (!object.IsActive()) return;
    // What stands behind a "?" in a name is its settings.
    const std::string_view own = object.Name();
    if (own == name || own.substr(0, own.find('?')) == name) found.push_back(&object);
    for (Object* child : object.Children()) CollectNamed(*child, name, found);
}

/// The active objects of this name, or what lies below them, as in "Voices/End/Control".
std::vector<Object*> AllNamed(std::string_view path) {
    const size_t slash = path.find('/');
    std::vector<Object*> found;
    for (Object* root : World::Instance().AllRoots()) CollectNamed(*root, path.substr(0, slash), found);
    if (slash == path.npos) return found;
    // For "Voices/End/Control" the list holds the objects named "Voices" here, and each gives way
    // to its "End/Control", or to null, which is dropped next.
    for (Object*& object : found) object = object->Child(path.substr(slash + 1));
    std::erase_if(found, [](const Object* object) { return !object || !object->IsActive(); });
    return found;
}

/// What the screen shows. It must be the same when everything is drawn, also what can't be seen.
Screenshot TakePicture(Window& window) {
    Screenshot picture = window.TakePicture();
    window.GetRenderer().drawsHidden = true;
    const Screenshot all = window.TakePicture();
    // Put back before the comparison, which may throw; the picture of the failure would otherwise
    // be drawn with it on.
    window.GetRenderer().drawsHidden = false;
    // The first picture after a while may differ by itself: what moved then stands still in the next one.
    if (picture.pixels != all.pixels && window.TakePicture().pixels != all.pixels) {
        // Both ordinary pictures differ from the full one, so it wasn't movement. The file keeps
        // the full one.
        all.SavePng("failed_all.png");
        throw Script::Error("what can be seen was taken for hidden: failed_all.png has it");
    }
    return picture;
}

/// In real time, until the picture is there. Whatever else runs on the machine only makes frames longer, so the best of
/// several runs tells most.
void Measure(Script& script, const std::string& name) {
    constexpr int kRuns = 20, kFrames = 10;
    Renderer& renderer = script.GetWindow().GetRenderer();
    double best = HUGE_VAL;
    std::array<double, 2> leastWork{HUGE_VAL, HUGE_VAL};
    // In turn, so that both meet the same machine.
    for (int run = 0; run < kRuns; ++run) {
        // Even runs draw everything, odd ones leave out what is hidden. The last run, 19, is odd,
        // so the counts printed below are those of ordinary drawing, and the switch is left off.
        renderer.drawsHidden = run % 2 == 0;
        const std::clock_t work = std::clock();
        const auto start = std::chrono::steady_clock::now();
        for (int frame = 0; frame < kFrames; ++frame) {
            script.GetApplication().Step(kFrame);
            renderer.Draw();
            // Waits until the graphics card is done; without it the time would cover little more
            // than handing over the commands.
            glFinish();
        }
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        if (!renderer.drawsHidden) best = std::min(best, time.count() / kFrames);
        double& least = leastWork[renderer.drawsHidden];
        // Processor time for one frame in milliseconds: 50000 ticks at 1000000 a second are 50 ms,
        // and 5 ms for each of the ten frames.
        least = std::min(least, double(std::clock() - work) * 1000 / CLOCKS_PER_SEC / kFrames);
    }
    const Renderer::Counts& counts = renderer.LastFrame();
    std::printf("%s: %.1f ms a frame, %.1f ms of all processors (%.1f with what is hidden); %d calls, %d triangles, %d "
                "vertices moved\n",
                name.c_str(), best, leastWork[0], leastWork[1], counts.drawCalls, counts.triangles,
                counts.movedVertices);
    std::fflush(stdout);
}

}  // namespace

Script::Script(Application& application, Window& window) : application_(application), window_(window) {
    // Timers that look at the clock on the wall keep step with the frames.
    Clock& clock = Clock::Instance();
    // The second number is the local time's lead over UTC, divided by 3600: 7200 seconds ahead
    // give 2.
    clock.SetWallClock(clock.UtcNow(), (clock.Now() - clock.UtcNow()) / 3600);
    Add("wait", [](Script& script, const std::string& arguments) {
        script.Wait(Numbers(arguments, 1, 1, "a number of seconds")[0]);
    });
    Add("tap", [](Script& script, const std::string& arguments) {
        if (arguments.starts_with('"')) {
            // Three characters are the least, a name of one letter in its quotes. A lone quote
            // both starts and ends with one, and would pass without this.
            if (arguments.size() < 3 || !arguments.ends_with('"'))
                throw Error("expected an object's name between quotes");
            // May run many frames until the object can be reached; a point given in numbers is
            // tapped at once.
            return script.Tap(script.Await(arguments.substr(1, arguments.size() - 2)));
        }
        const auto at = Numbers(arguments, 2, 2, "two numbers or an object's name between quotes");
        script.Tap(FromTop(at[0], at[1]));
    });
    Add("drag", [](Script& script, const std::string& arguments) {
        const auto way = Numbers(arguments, 4, 5, "two points and perhaps seconds");
        script.Drag(FromTop(way[0], way[1]), FromTop(way[2], way[3]), way.size() > 4 ? way[4] : 0.3);
    });
    Add("type", [](Script& script, const std::string& arguments) {
        Input::Instance().FeedText(arguments);
        script.Frames(2);
    });
    Add("key", [](Script& script, const std::string& arguments) {
        const Key key = KeyByName(arguments);
        if (key == Key::None) throw Error(Format("there is no key \"{}\"", arguments));
        Input::Instance().FeedKey(key, true);
        // The key stays down over whole frames: pressed and released before the same frame, it
        // could go unnoticed by whoever asks if it is held.
        script.Frames(2);
        Input::Instance().FeedKey(key, false);
        script.Frames(1);
    });
    Add("size", [](Script& script, const std::string& arguments) {
        const auto size = Numbers(arguments, 2, 2, "width and height");
        // Checked before the conversion to int, which is undefined for numbers that don't fit.
        // Fractions are cut: 800.7 becomes 800.
        if (size[0] < 1 || size[1] < 1 || size[0] > 8192 || size[1] > 8192) throw Error("there is no such size");
        script.GetWindow().Resize(int(size[0]), int(size[1]));
        script.Frames(2);
    });
    Add("picture", [](Script& script, const std::string& arguments) {
        if (arguments.empty()) throw Error("expected a file's name");
        if (!TakePicture(script.GetWindow()).SavePng(arguments))
            throw Error(Format("\"{}\" can't be written", arguments));
    });
    Add("measure", Measure);
    // Ends this play after the current line, with success; it doesn't ask the application to quit.
    Add("quit", [](Script& script, const std::string&) { script.isOver_ = true; });
}

int Script::Play(std::string_view text, const std::string& name) {
    isOver_ = false;
    // Blank lines and remarks are counted too, so that the number in a message is the line's
    // number in the text.
    for (int number = 1; !text.empty() && !isOver_ && !Application::IsQuitting(); ++number) {
        const size_t end = text.find('\n');
        const std::string_view line = Trimmed(text.substr(0, end));
        // The last line may lack its line break; then everything is taken, and the loop ends.
        text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
        if (line.empty() || line[0] == '#') continue;
        try {
            PlayLine(line);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s:%d: %.*s: %s\n", name.c_str(), number, int(line.size()), line.data(),
                         error.what());
            // Taken straight from the window, since the checking TakePicture above may throw, and
            // here nothing would catch it.
            window_.TakePicture().SavePng("failed.png");
            return 1;
        }
    }
    return 0;
}

void Script::PlayLine(std::string_view line) {
    const std::string_view name = line.substr(0, line.find_first_of(" \t"));
    const auto step = steps_.find(name);
    if (step == steps_.end()) throw Error("there is no such step");
    // A step may replace itself while it runs.
    const Step run = step->second;
    // A line of one word leaves an empty text for the step, which decides whether that will do.
    run(*this, std::string(Trimmed(line.substr(name.size()))));
}

// The application's clock moves by a sixtieth of a second each frame, however long that takes.
// While workers or requests are busy, a frame is stretched to that length in real time, so they
// get about the time that the script believes to have passed; otherwise frames follow each other
// at once.
void Script::Frames(int count) {
    using namespace std::chrono;
    const auto isBusy = [] { return Workers::IsBusy() || (Instances::Exists<Web>() && Web::Instance().IsBusy()); };
    for (int i = 0; i < count && !Application::IsQuitting(); ++i) {
        const auto until = steady_clock::now() + duration<double>(kFrame);
        application_.Step(kFrame);
        while (isBusy() && steady_clock::now() < until) std::this_thread::sleep_for(microseconds(200));
    }
}

// Rounds up to whole frames: 0.5 seconds are 30 frames and 0.51 are 31. The small subtraction
// keeps a rounding error from adding a frame to an even number. Zero or less runs none.
void Script::Wait(double seconds) { Frames(int(std::ceil(seconds / kFrame - 1e-6))); }

void Script::Tap(Vec2 point) {
    Input& input = Input::Instance();
    input.FeedTouch({0, Touch::Phase::Began, point});
    // The finger is seen lying on the screen before it is lifted.
    Frames(2);
    input.FeedTouch({0, Touch::Phase::Ended, point});
    Frames(1);
}

void Script::Drag(Vec2 from, Vec2 to, double seconds) {
    Input& input = Input::Instance();
    input.FeedTouch({0, Touch::Phase::Began, from});
    Frames(1);
    // At least one move, so that a drag of 0 seconds still arrives. The usual 0.3 seconds make 18
    // moves, and 20 frames with those for putting down and lifting.
    const int steps = std::max(int(std::lround(seconds / kFrame)), 1);
    for (int i = 1; i <= steps; ++i) {
        input.FeedTouch({0, Touch::Phase::Moved, Lerp(from, to, float(i) / float(steps))});
        Frames(1);
    }
    input.FeedTouch({0, Touch::Phase::Ended, to});
    Frames(1);
}

// Looks once, without running a frame. Of several objects with the name, the first that a camera
// shows is taken, and the two errors tell a missing object from one out of sight.
Vec2 Script::Find(const std::string& name) const {
    const std::vector<Object*> found = AllNamed(name);
    if (found.empty()) throw Error(Format("there is no active object \"{}\"", name));
    for (const Object* object : found)
        if (const auto place = Shown(*object)) return *place;
    throw Error(Format("no camera shows \"{}\"", name));
}

Vec2 Script::Await(const std::string& name) {
    // Twenty seconds of the application's time.
    constexpr int kFrames = 20 * 60;
    for (int i = 0; i < kFrames && !Application::IsQuitting(); ++i) {
        // Collected anew in each round, since a frame may destroy objects and bring others.
        for (const Object* object : AllNamed(name)) {
            const auto place = Shown(*object);
            // Asks what a finger would meet at this point. A widget counts as reached when that is
            // itself, something inside it, or something around it, as with a label in a button.
            // One that lies under another window is waited for.
            const auto hit = place ? TouchEvents::Instance().At(*place) : std::nullopt;
            const Object* under = hit ? hit->object.Get() : nullptr;
            // What isn't flat is reached through whatever listens to the whole picture.
            if (place && (!object->Get<Widget>() ||
                          (under && (under == object || under->IsBelow(*object) || object->IsBelow(*under)))))
                return *place;
        }
        Frames(1);
    }
    // What isn't there at all is told as such.
    Find(name);
    // Reached when the object is there and a camera shows it, but something else took the touch to
    // the end.
    throw Error(Format("no finger reaches \"{}\"", name));
}

std::optional<Vec2> Script::Shown(const Object& object) {
    const Widget* widget = object.Get<Widget>();
    const TouchArea* area = object.Get<TouchArea>();
    // The middle of the touch area goes before that of the widget, as that is what a finger has to
    // hit. This one point decides: an object with its middle outside the picture counts as not
    // shown, even if an edge of it is visible.
    const Vec3 middle = area     ? object.ToWorld(area->LocalRect().Center())
                        : widget ? widget->WorldCenter()
                                 : object.Position();
    std::vector<Camera*> cameras = Camera::All();
    // Goes from the last camera back to the first; the first one that fits gives the point.
    for (const Camera* camera : std::views::reverse(cameras)) {
        if (!camera->Sees(object.Layer())) continue;
        const Vec3 seen = camera->WorldToScreen(middle);
        // The depth must lie between the camera's planes, which also rules out what is behind it,
        // and the point inside its part of the screen.
        if (seen.z >= camera->near && seen.z <= camera->far && camera->PixelRect().Contains(seen.XY()))
            return seen.XY();
    }
    return std::nullopt;
}

}  // namespace engine
