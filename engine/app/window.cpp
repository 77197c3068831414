/*
 * Opens the window with its OpenGL ES 3.0 context and turns what SDL reports into input, size
 * changes and pauses for the application. On screen, each round of the loop takes the waiting
 * events, steps the application by the time that passed, and then sleeps as long as the frame rate
 * asks. Drawing is hooked in as a step of the frame's draw phase, which finds the one live host
 * through a static pointer. Off screen, that hook is left out, and the screen's size is set
 * directly. The context has to exist before anything of the renderer or a canvas is made, and has
 * to outlive both.
 */
#include "engine/app/window.h"

#include <SDL2/SDL.h>
#include <fcntl.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <thread>

#include "engine/app/frame_pace.h"
#include "engine/assets/resources.h"
#include "engine/core/format.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/files/preferences.h"
#include "engine/render/gpu.h"
#include "engine/render/renderer.h"
#include "engine/vendor/desktop_notifications.h"

namespace engine {

namespace {

/// Of the mouse's axes, for each pixel.
constexpr float kMouseAxis = 0.05f;

/// In points, as all sizes of windows.
constexpr int kWidth = 1280, kHeight = 720, kLeastWidth = 480, kLeastHeight = 360;

/// Of the preferences.
constexpr char kKeptWidth[] = "window.width", kKeptHeight[] = "window.height", kKeptState[] = "window.state";
// Masks the window's flags both when they are stored and when they are read back, so a stored
// number can bring in no other flag. It also tells whether the window's present size is one worth
// keeping.
constexpr Uint32 kStates = SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN_DESKTOP;

/// Seconds of a frame that moves are still smooth at.
constexpr float kLongestMove = 0.05f;

using Time = std::chrono::steady_clock;

// SDL holds only its latest message, so this has to be called straight after the call that failed,
// before another one can replace it.
[[noreturn]] void Fail(const char* what) { throw std::runtime_error(Format("{}: {}", what, SDL_GetError())); }

// Goes by what the key writes, not by where it is. The three ranges count from their first key, so
// F5 becomes Key::F1 plus 4; this needs the values of Key to run on without gaps there. Left and
// right, or main and keypad, versions of a key become one.
Key KeyOf(SDL_Keycode code) {
    if (code >= SDLK_a && code <= SDLK_z) return Key('A' + (code - SDLK_a));
    if (code >= SDLK_0 && code <= SDLK_9) return Key('0' + (code - SDLK_0));
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + (code - SDLK_F1));
    switch (code) {
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_PAGEUP:
            return Key::PageUp;
        case SDLK_PAGEDOWN:
            return Key::PageDown;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return Key::Shift;
        case SDLK_LCTRL:
        case SDLK_RCTRL:
#ifdef __APPLE__
        // On Apple's systems the Command keys count as Control too, so shortcuts work with either.
        case SDLK_LGUI:
        case SDLK_RGUI:
#endif
            return Key::Control;
        case SDLK_LALT:
        case SDLK_RALT:
            return Key::Alt;
        case SDLK_BACKQUOTE:
            return Key::BackQuote;
        case SDLK_LEFTBRACKET:
            return Key('[');
        default:
            return Key::None;
    }
}

/// By its place on the keyboard; none for all but letters.
Key LetterAt(SDL_Scancode place) {
    const bool isLetter = place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z;
    return isLetter ? Key(int(Key::A) + (place - SDL_SCANCODE_A)) : Key::None;
}

// Input gets two keys: what the key writes and the letter of its place. On a French keyboard the
// key right of Tab writes A in the place of Q, so it is fed as A with the place Q. On a Russian
// one the same key writes no Latin letter, KeyOf gives None, and it is fed as Q for both. Keys
// with neither meaning are dropped.
void TakeKey(const SDL_Keysym& pressed, bool isDown) {
    // Some devices tell what a key writes alone.
    const bool hasPlace = pressed.scancode != SDL_SCANCODE_UNKNOWN;
    const Key place = hasPlace ? LetterAt(pressed.scancode) : KeyOf(pressed.sym);
    Key key = KeyOf(pressed.sym);
    // Where it writes no Latin letter, a key is known by the one that an English keyboard has there.
    if (key == Key::None) key = place;
    if (key != Key::None) Input::Instance().FeedKey(key, isDown, place);
}

/// Drawing in software takes and frees memory of some megabytes in every frame. Handed back to the system each time, it
/// has to be cleared and mapped anew, which costs a quarter of the frame.
void KeepFreedMemory() {
#ifdef __GLIBC__
    // Blocks below 4 MiB now come from the heap instead of a mapping of their own, which would go
    // back to the system as soon as it is freed. The second setting lets up to 16 MiB lie free at
    // the heap's end before that is handed back.
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
#endif
}

/// The driver keeps what it compiles, and a list of that in a file that it maps. The last room is for the player's
/// progress.
void SpareFullDisk() {
    // In bytes, 128 MiB. With less than this left, the driver's cache is switched off through the
    // environment, which has to happen before the driver starts, so the constructor calls this
    // ahead of making the context.
    constexpr uintmax_t kRoom = 128 << 20;
    const auto named = [](const char* name) -> std::string_view {
        const char* value = std::getenv(name);
        return value ? value : "";
    };
    // The first of these that is set and not empty wins: the driver's own folder, the user's cache
    // folder, then .cache in the home folder.
    std::filesystem::path folder = named("MESA_SHADER_CACHE_DIR");
    if (folder.empty()) folder = named("XDG_CACHE_HOME");
    if (folder.empty()) folder = std::filesystem::path(named("HOME")) / ".cache";
    std::error_code error;
    // It may have to be made yet, on the disk of the folder above.
    while (folder.has_relative_path() && !std::filesystem::exists(folder, error)) folder = folder.parent_path();
    const std::filesystem::space_info disk = std::filesystem::space(folder, error);
    // When the disk can't be asked, the cache stays as it is.
    if (error || disk.available >= kRoom) return;
    Log::Warning("The disk is nearly full: the graphics driver keeps nothing on it");
    // Older drivers know it by the second name.
    for (const char* name : {"MESA_SHADER_CACHE_DISABLE", "MESA_GLSL_CACHE_DISABLE"}) setenv(name, "true", 1);
}

/// The driver's list has holes, and writing into one ends the program once the disk is full. So it gets all of its room
/// now. Where there is none, memory takes the file's place.
void ReserveDriversList() {
#ifdef __linux__
    // Lists the mappings of this very process, so the driver must have opened its cache already:
    // the constructor calls this after the context is made.
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);) {
        // As in "7f5de000-7f5df000 rw-s 00000000 08:01 77   /home/zoe/.cache/mesa_shader_cache/index".
        uintptr_t begin = 0, end = 0;
        // Only shared, writable mappings matter, as only writing through those reaches the file.
        // The two hexadecimal numbers are the first address and the one after the last.
        if (!line.contains(" rw-s ") || !line.contains("/mesa_shader_cache") ||
            std::sscanf(line.c_str(), "%" SCNxPTR "-%" SCNxPTR, &begin, &end) != 2)
            continue;
        // The path is the first thing in the line with a slash, and it runs to the line's end, so
        // it may hold spaces.
        const std::string path = line.substr(line.find('/'));
        std::error_code error;
        const uintmax_t size = std::filesystem::file_size(path, error);
        const int file = open(path.c_str(), O_RDWR | O_CLOEXEC);
        // posix_fallocate returns its error rather than setting errno, so both ways to fail end up
        // in one number. It fills the holes up to the file's present size and leaves what is
        // written there as it is.
        const int problem = file < 0 ? errno : posix_fallocate(file, 0, off_t(size));
        if (file >= 0) close(file);
        if (problem == 0) continue;
        Log::Warning("The disk has no room for the graphics driver's list: {}", std::strerror(problem));
        // MAP_FIXED puts empty private memory at exactly the same addresses, so pointers that the
        // driver holds stay valid. From here on, what it writes there no longer reaches the file.
        mmap(reinterpret_cast<void*>(begin), end - begin, PROT_READ | PROT_WRITE,
             MAP_PRIVATE | MAP_ANONYMOUS | MAP_FIXED, -1, 0);
    }
#endif
}

/// As the player left it, else two thirds of a large screen, or what a small one has room for; always on the screen.
SDL_Point SizeOnScreen() {
    SDL_Rect room{0, 0, kWidth, kHeight};
    SDL_GetDisplayUsableBounds(0, &room);
    // The factor 81/160 is 9/10 of 9/16, so a window of 16 to 9 takes at most nine tenths of the
    // width as well. With room for 2560 by 1440 the height is min(960, 1296, 1296) = 960 and the
    // width 1706; with 1366 by 768 it is min(720, 691, 691) = 691 and the width 1228.
    const int height = std::min({std::max(kHeight, room.h * 2 / 3), room.h * 9 / 10, room.w * 81 / 160});
    const Preferences& kept = Preferences::Instance();
    // Stored sizes may come from a larger screen, so they are cut to this one. The upper limit is
    // never let below the lower one, because std::clamp demands that order.
    return {std::clamp(kept.GetInt(kKeptWidth, height * 16 / 9), kLeastWidth, std::max(room.w, kLeastWidth)),
            std::clamp(kept.GetInt(kKeptHeight, height), kLeastHeight, std::max(room.h, kLeastHeight))};
}

/// A frame buffer of any size with smooth edges.
class Canvas {
public:
    // Makes two frame buffers: a smooth one with up to four samples a pixel and depth, to draw
    // into, and a plain one with colour alone, to read from. Needs a current context, and throws
    // when the smooth one can't be made in this size.
    Canvas(int width, int height) : width_(width), height_(height) {
        GLint samples = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &samples);
        // The driver may offer fewer than four samples, and asking for more than it has is an
        // error.
        samples = std::min(samples, 4);
        const auto attach = [&](GLenum place, const gpu::SurfaceName& surface, GLint count, GLenum format) {
            glBindRenderbuffer(GL_RENDERBUFFER, surface);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, count, format, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, surface);
        };
        glBindFramebuffer(GL_FRAMEBUFFER, plain_);
        attach(GL_COLOR_ATTACHMENT0, plainColor_, 0, GL_RGBA8);
        glBindFramebuffer(GL_FRAMEBUFFER, smooth_);
        attach(GL_COLOR_ATTACHMENT0, color_, samples, GL_RGBA8);
        attach(GL_DEPTH_ATTACHMENT, depth_, samples, GL_DEPTH_COMPONENT24);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
            throw std::runtime_error(Format("no picture of {} by {} pixels can be drawn", width, height));
    }
    bool Fits(int width, int height) const { return width == width_ && height == height_; }
    void Bind() const { glBindFramebuffer(GL_FRAMEBUFFER, smooth_); }
    /// Leaves what was drawn bound for reading.
    void Resolve() const {
        // glReadPixels can't read a buffer with several samples, so the samples are first merged
        // into the plain one. OpenGL ES wants both rectangles of such a copy to be the same, so
        // nothing can be scaled here.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, smooth_);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, plain_);
        glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, plain_);
    }

    // Goes by way of the plain buffer because a copy that merges samples needs the same colour
    // format on both sides, and the window's may differ. Afterwards the window is bound again for
    // drawing and reading.
    void CopyToWindow() const {
        Resolve();
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }

private:
    int width_, height_;
    gpu::FrameName smooth_ = gpu::MakeFrame(), plain_ = gpu::MakeFrame();
    gpu::SurfaceName color_ = gpu::MakeSurface(), depth_ = gpu::MakeSurface(), plainColor_ = gpu::MakeSurface();
};

}  // namespace

// Owns the SDL window, its context and what is drawn with it; Window only passes calls on to it.
// There is one at a time, as current_ has room for one.
class Window::Host {
public:
    Host(Application& application, const Options& options);
    ~Host();

    void Run();
    void Raise();
    Screenshot TakePicture();
    void Resize(int width, int height);
    // Made at the first use, which must come after the context is there; the constructor itself
    // doesn't need it.
    Renderer& GetRenderer() {
        if (!renderer_) renderer_ = std::make_unique<Renderer>();
        return *renderer_;
    }

private:
    // Static so that it can be a frame step without an object. The step stays listed after the
    // host is gone, and then finds current_ null and does nothing.
    static void DrawStep() {
        if (current_) current_->DrawFrame();
    }
    void DrawFrame();
    /// Of the screen's size.
    const Canvas& GetCanvas();
    void TakeEvents();
    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_WindowEvent& event);
    void TakeSize();
    void ShowIcon(const std::string& name);
    void ToggleFullScreen();
    void KeepSize() const;
    void WaitForNextFrame();
    void TakeScreen();
    /// From the window's points to the screen's pixels, upwards.
    Vec2 ToScreen(float x, float y) const;
    int FingerOf(SDL_FingerID id, bool ended);
    void TakeButton(const SDL_MouseButtonEvent& event);

    static inline Host* current_ = nullptr;

    Application& application_;
    bool isOffScreen_;
    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    std::unique_ptr<Renderer> renderer_;
    std::optional<Canvas> canvas_;
    bool isSmooth_ = false;
    // Set while the window is minimized or the application is in the background; DrawFrame then
    // neither draws nor swaps.
    bool isHidden_ = false;
    FramePace pace_;
    /// The window may have lost what it showed.
    bool mustDraw_ = true;
    /// In this frame.
    bool hasShown_ = false;
    /// The next run opens the window as this one leaves it.
    bool keepsSize_ = false;
    /// While it neither fills the screen nor is maximized.
    SDL_Point size_{};
    /// The mouse's buttons that are down, by the numbers that touches have for them.
    std::vector<int> buttons_;
    /// In this frame, in pixels.
    Vec2 mouseWay_;
    /// Fingers take the lowest free places.
    std::vector<std::optional<SDL_FingerID>> fingers_;
    Time::time_point lastFrame_ = Time::now();
};

Window::Host::Host(Application& application, const Options& options)
    : application_(application), isOffScreen_(options.offScreen) {
    // The override priority beats a video driver named in the environment.
    if (isOffScreen_) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
    // Whoever comes back from another window has the button that they press.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // On screen an interrupt asks the application to quit; a script has nobody who would read that.
    if (isOffScreen_) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // Has to come before the context, as the driver reads its environment when it starts.
    SpareFullDisk();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("No screen can be had");
    // Where there is none, one that nobody sees would do, unless it was asked for.
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("There is no screen to play on");
    }

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    size_ = {options.width, options.height};
    // One missing measure is enough to drop both: 800 by 0 opens as if no size were given. Only
    // then, and only on screen, is the size taken from the preferences and stored again at the
    // end.
    if (size_.x <= 0 || size_.y <= 0) {
        keepsSize_ = !isOffScreen_;
        size_ = keepsSize_ ? SizeOnScreen() : SDL_Point{kWidth, kHeight};
        if (keepsSize_) flags |= Uint32(Preferences::Instance().GetInt(kKeptState)) & kStates;
    }
    window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size_.x, size_.y,
                               flags);
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
        // Copied first, since the cleaning up below may replace SDL's message.
        const std::string why = SDL_GetError();
        if (window_) SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error(Format("No window with OpenGL ES 3.0 can be had: {}", why));
    }
    current_ = this;
    ReserveDriversList();
    if (gpu::IsSoftware()) KeepFreedMemory();
    if (isOffScreen_) {
        Screen::Instance().Resize(size_.x, size_.y);
        return;
    }
    if (keepsSize_) SDL_SetWindowMinimumSize(window_, kLeastWidth, kLeastHeight);
    if (!options.icon.empty()) ShowIcon(options.icon);

    // There each pixel takes four looks, too many for 60 frames a second.
    isSmooth_ = !gpu::IsSoftware();
    // The order matters from here: the swap interval belongs to the context that is current, and
    // the Screen needs its size before the first frame is drawn.
    TakeScreen();
    TakeSize();
    FrameSteps::Add(FramePhase::Draw, Bind<&Host::DrawStep>());
    Device::Instance().ConnectSystem();
    LocalNotifications::Use(std::make_unique<DesktopNotifications>());
    Device::Instance().SetClipboardAccess(
        [] {
            // SDL allocates the text, so it has to be freed with SDL_free. A null result becomes
            // an empty string.
            const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
            return std::string(text ? text.get() : "");
        },
        [](const std::string& text) { SDL_SetClipboardText(text.c_str()); });
}

Window::Host::~Host() {
    // Taken apart in the reverse order of making. KeepSize still asks the window for its flags,
    // and the renderer and the canvas give back names that belong to the context, so all of this
    // precedes the deletion of context and window.
    current_ = nullptr;
    if (keepsSize_) KeepSize();
    renderer_.reset();
    canvas_.reset();
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Host::Run() {
    Screen::Instance().longestMove = kLongestMove;
    // Set anew, so that the time spent between making the window and getting here doesn't count as
    // a first, very long frame.
    lastFrame_ = Time::now();
    while (!Application::IsQuitting()) {
        TakeEvents();
        const Time::time_point now = Time::now();
        const double seconds = std::chrono::duration<double>(now - lastFrame_).count();
        lastFrame_ = now;
        application_.Step(seconds);
        WaitForNextFrame();
    }
}

const Canvas& Window::Host::GetCanvas() {
    const Screen& screen = Screen::Instance();
    // emplace destroys the old canvas before it makes the new one, so the two never take memory at
    // once. A reference from an earlier call is no longer valid after the size changed.
    if (!canvas_ || !canvas_->Fits(screen.Width(), screen.Height())) canvas_.emplace(screen.Width(), screen.Height());
    return *canvas_;
}

void Window::Host::DrawFrame() {
    if (isHidden_) return;
    // DrawChanged may leave out a frame in which nothing changed. After a window event the old
    // picture may be gone, so the renderer has to forget that it drew it.
    if (std::exchange(mustDraw_, false)) GetRenderer().Forget();
    if (isSmooth_) GetCanvas().Bind();
    hasShown_ = GetRenderer().DrawChanged();
    // Without a new picture there is no swap. hasShown_ then tells WaitForNextFrame that the
    // screen didn't hold this frame back.
    if (!hasShown_) return;
    if (isSmooth_) canvas_->CopyToWindow();
    SDL_GL_SwapWindow(window_);
}

void Window::Host::TakeScreen() {
    // Tells the pace whether swaps wait for the screen, which not every driver can do.
    pace_.Begin(SDL_GL_SetSwapInterval(1) == 0);
    SDL_DisplayMode mode;
    // SDL gives a negative index when it can't tell the display, and a rate of 0 when it doesn't
    // know that; the first display is asked then, and the former rate stays.
    if (SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window_), 0), &mode) == 0 && mode.refresh_rate > 0)
        Screen::Instance().refreshRate = mode.refresh_rate;
}

void Window::Host::WaitForNextFrame() {
    const Screen& screen = Screen::Instance();
    const int target =
        screen.targetFrameRate > 0 ? std::min(screen.targetFrameRate, screen.refreshRate) : screen.refreshRate;
    // A swap can time the frame only if there was one and the wanted rate is the screen's own.
    // With a target of 30 on a screen of 60, the pace is told that the frame isn't timed and gets
    // a length of 1/30 s. A target of 0 or less means the screen's rate.
    const bool isTimed = std::exchange(hasShown_, false) && target == screen.refreshRate;
    const std::chrono::duration<double> now = Time::now().time_since_epoch();
    const double wait = pace_.Wait(now.count(), 1.0 / std::max(target, 1), isTimed);
    if (wait > 0) std::this_thread::sleep_for(std::chrono::duration<double>(wait));
}

// Draws everything afresh into the canvas, even where frames go straight to the window, and shows
// nothing on it. The result has three bytes a pixel with the top row first.
Screenshot Window::Host::TakePicture() {
    const Screen& screen = Screen::Instance();
    Screenshot picture{screen.Width(), screen.Height(), {}};
    const Canvas& canvas = GetCanvas();
    canvas.Bind();
    GetRenderer().Draw();
    canvas.Resolve();
    std::vector<uint8_t> pixels(size_t(picture.width) * size_t(picture.height) * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);

    picture.pixels.reserve(pixels.size() / 4 * 3);
    const size_t row = size_t(picture.width) * 4;
    // OpenGL gives the lowest row first, so the rows are walked from the last to the first: of 360
    // rows, row 359 comes first. Every fourth byte, the alpha, is left out, so 640 by 360 pixels
    // shrink from 921600 bytes to 691200.
    for (size_t y = size_t(picture.height); y-- > 0;)
        for (size_t x = y * row; x < (y + 1) * row; x += 4)
            picture.pixels.insert(picture.pixels.end(), {pixels[x], pixels[x + 1], pixels[x + 2]});
    return picture;
}

void Window::Host::ShowIcon(const std::string& name) {
    const auto picture = Resources::Instance().LoadTexture(name);
    if (!picture) return;
    std::vector<uint8_t> pixels = picture->Pixels();
    const int width = picture->Width(), height = picture->Height();
    // The surface uses these pixels without copying them, so the vector has to live until the
    // surface is freed.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4,
                                                           SDL_PIXELFORMAT_RGBA32);
    if (!icon) return;
    SDL_SetWindowIcon(window_, icon);
    SDL_FreeSurface(icon);
}

void Window::Host::ToggleFullScreen() {
    const bool isFull = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP) != 0)
        Log::Warning("The window can't change to or from the full screen: {}", SDL_GetError());
}

// size_ is the size outside of the full screen, so a player who leaves while maximized gets the
// state back and, on leaving it, the former size too.
void Window::Host::KeepSize() const {
    Preferences& kept = Preferences::Instance();
    kept.SetInt(kKeptWidth, size_.x);
    kept.SetInt(kKeptHeight, size_.y);
    kept.SetInt(kKeptState, int(SDL_GetWindowFlags(window_) & kStates));
}

void Window::Host::Raise() {
    // Restoring also brings the event that ends the pause.
    if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window_);
    SDL_RaiseWindow(window_);
}

// On screen this only asks. The Screen learns of the new size when the window's event comes in and
// TakeSize runs, so it may still have the old one right after this call.
void Window::Host::Resize(int width, int height) {
    if (isOffScreen_)
        Screen::Instance().Resize(width, height);
    else
        SDL_SetWindowSize(window_, width, height);
}

void Window::Host::TakeSize() {
    int width = 0, height = 0;
    // A window of 1280 by 720 that gets maximized keeps 1280 by 720 here, while the Screen below
    // gets the new size in pixels.
    if (!(SDL_GetWindowFlags(window_) & kStates)) SDL_GetWindowSize(window_, &size_.x, &size_.y);
    SDL_GL_GetDrawableSize(window_, &width, &height);
    Screen::Instance().Resize(width, height);
}

// Points and pixels differ on dense screens. With 1280 by 720 points on 2560 by 1440 pixels, the
// point (320, 180) becomes (640, 1440 - 360) = (640, 1080).
Vec2 Window::Host::ToScreen(float x, float y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    const Screen& screen = Screen::Instance();
    return {x * float(screen.Width()) / float(std::max(width, 1)),
            float(screen.Height()) - y * float(screen.Height()) / float(std::max(height, 1))};
}

// Looks for the finger's own place first, then for a free one, then adds one. If fingers at 0 and
// 1 are down and the first lifts, it still gets 0, and the next finger takes 0 while the other
// keeps 1. Places are emptied but not removed, since removing one would renumber the fingers after
// it.
int Window::Host::FingerOf(SDL_FingerID id, bool ended) {
    auto place = std::ranges::find(fingers_, std::optional<SDL_FingerID>(id));
    if (place == fingers_.end()) place = std::ranges::find(fingers_, std::optional<SDL_FingerID>());
    if (place == fingers_.end()) place = fingers_.emplace(place);
    *place = ended ? std::nullopt : std::optional(id);
    return int(place - fingers_.begin());
}

void Window::Host::TakeButton(const SDL_MouseButtonEvent& event) {
    // SDL also reports touches as a mouse; those come in as fingers already and would count twice.
    if (event.which == SDL_TOUCH_MOUSEID) return;
    // Negative numbers keep the buttons apart from fingers, which count from 0. All buttons but
    // the left and the right share -3.
    const int button = event.button == SDL_BUTTON_LEFT ? -1 : event.button == SDL_BUTTON_RIGHT ? -2 : -3;
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    // Taken out first in both cases, so a button that is pressed twice without a release is listed
    // once.
    std::erase(buttons_, button);
    if (isDown) buttons_.push_back(button);
    Input::Instance().FeedTouch(
        {button, isDown ? Touch::Phase::Began : Touch::Phase::Ended, ToScreen(float(event.x), float(event.y))});
}

void Window::Host::TakeEvents() {
    // Sleeping players' screens may go dark when the game allows it.
    const bool staysAwake = Screen::Instance().sleepTimeout <= 0;
    // Being equal means that the two disagree: the screen should stay awake but the saver is on,
    // or the other way round. So SDL is called only when something has to change.
    if (staysAwake == bool(SDL_IsScreenSaverEnabled())) staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    mouseWay_ = {};
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
    // Fed in every frame, also with 0, so the axis falls back when the mouse rests. A way of 20
    // pixels to the right gives 1.
    Input::Instance().FeedAxis("Mouse X", mouseWay_.x * kMouseAxis);
    Input::Instance().FeedAxis("Mouse Y", mouseWay_.y * kMouseAxis);
}

void Window::Host::Take(const SDL_Event& event) {
    Input& input = Input::Instance();
    switch (event.type) {
        case SDL_QUIT:
            Application::Quit();
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            isHidden_ = true;
            application_.Pause(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            isHidden_ = false;
            application_.Pause(false);
            break;
        case SDL_WINDOWEVENT:
            TakeWindowEvent(event.window);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            TakeButton(event.button);
            break;
        case SDL_MOUSEMOTION: {
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            // SDL counts downwards and the Screen upwards, hence the minus. The ways of all events
            // in a frame add up.
            mouseWay_ += {float(event.motion.xrel), -float(event.motion.yrel)};
            const Vec2 at = ToScreen(float(event.motion.x), float(event.motion.y));
            // A window that comes up under the mouse says where that rests.
            const bool hasMoved = event.motion.xrel != 0 || event.motion.yrel != 0;
            if (buttons_.empty() && hasMoved) input.FeedHover(at);
            // While buttons are held, the mouse is a touch for each of them instead of hovering.
            for (const int button : buttons_) input.FeedTouch({button, Touch::Phase::Moved, at});
            break;
        }
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const auto phase = event.type == SDL_FINGERDOWN ? Touch::Phase::Began
                               : event.type == SDL_FINGERUP ? Touch::Phase::Ended
                                                            : Touch::Phase::Moved;
            const Screen& screen = Screen::Instance();
            // SDL gives fingers as parts of the window from its top left corner: (0.25, 0.25) on
            // 1920 by 1080 pixels becomes (480, 810).
            input.FeedTouch(
                {FingerOf(event.tfinger.fingerId, phase == Touch::Phase::Ended),
                 phase,
                 {event.tfinger.x * float(screen.Width()), (1 - event.tfinger.y) * float(screen.Height())}});
            break;
        }
        case SDL_MOUSEWHEEL: {
            // It may not have moved yet.
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            if (buttons_.empty()) input.FeedHover(ToScreen(float(x), float(y)));
            input.FeedWheel(event.wheel.preciseY);
            break;
        }
        case SDL_KEYDOWN:
            // A held key repeats, which must not switch the window to and fro, so only the first
            // press counts. That press is not passed on as a key.
            if (const SDL_Keysym& key = event.key.keysym;
                !event.key.repeat && (key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT))) {
                ToggleFullScreen();
                break;
            }
            [[fallthrough]];
        case SDL_KEYUP:
            TakeKey(event.key.keysym, event.type == SDL_KEYDOWN);
            break;
        case SDL_TEXTINPUT:
            input.FeedText(event.text.text);
            break;
        default:
            break;
    }
}

void Window::Host::TakeWindowEvent(const SDL_WindowEvent& event) {
    // Set for every kind of window event, as drawing once too often costs little and a lost
    // picture would stay until something in it changes.
    mustDraw_ = true;
    switch (event.event) {
        case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            TakeScreen();
            break;
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            TakeSize();
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            application_.Focus(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            application_.Focus(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            isHidden_ = true;
            application_.Pause(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
        // A minimized window may come back in either state, and both end the pause.
        case SDL_WINDOWEVENT_MAXIMIZED:
            isHidden_ = false;
            application_.Pause(false);
            break;
        default:
            break;
    }
}

Window::Window(Application& application, const Options& options)
    : host_(std::make_unique<Host>(application, options)) {}
// Stands here because Host is a complete type only in this file, which the unique_ptr needs to
// delete it.
Window::~Window() = default;

void Window::Run() { host_->Run(); }
void Window::Raise() { host_->Raise(); }
Screenshot Window::TakePicture() { return host_->TakePicture(); }
void Window::Resize(int width, int height) { host_->Resize(width, height); }
Renderer& Window::GetRenderer() { return host_->GetRenderer(); }

}  // namespace engine
