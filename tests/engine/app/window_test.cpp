/*
 * Opens real Window objects on SDL's offscreen driver and checks what reaches the game from them.
 * Components push SDL events from within their frames, the window's loop turns these into Input
 * and application calls, and the components note what they find a frame later. Window::Run returns
 * once a quit event or Application::Quit ends the loop. Further tests cover the remembered window
 * size, the shader cache switches and the failure to open without a screen. Several of them change
 * environment variables, which the whole process shares.
 */
#include "engine/app/window.h"

#include <SDL2/SDL.h>

#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

/// Does something to the window in each frame, and hears what becomes of it.
class Player : public Component {
public:
    std::vector<std::string> heard;

protected:
    void Frame() override {
        const Input& input = Input::Instance();
        for (const Touch& touch : input.Touches())
            heard.push_back(
                Format("touch {} {} at {:.0f} {:.0f}", touch.id, int(touch.phase), touch.position.x, touch.position.y));
        if (input.WentDown(Key::Q)) heard.push_back("Q");
        if (!input.Typed().empty()) heard.push_back(input.Typed());
        if (input.Wheel() != 0) heard.push_back(Format("wheel {}", input.Wheel()));

        // The input was read above, so what is pushed from here on is heard in a later frame.
        SDL_Event event{};
        switch (frame_++) {
            case 0: Press(SDL_MOUSEBUTTONDOWN); break;
            case 1:
                event.type = SDL_MOUSEMOTION;
                event.motion.x = 50;
                event.motion.y = 10;
                SDL_PushEvent(&event);
                break;
            case 2: Press(SDL_MOUSEBUTTONUP); break;
            // Down and up come within one frame, and both must still be heard. Finger positions
            // are fractions of the window: 0.5 and 0.25 of 200 by 100 are 100 and 25 from the top,
            // so 75 from the bottom.
            case 3:
                event.type = SDL_FINGERDOWN;
                event.tfinger.fingerId = 77;
                event.tfinger.x = 0.5f;
                event.tfinger.y = 0.25f;
                SDL_PushEvent(&event);
                event.type = SDL_FINGERUP;
                SDL_PushEvent(&event);
                break;
            case 4:
                event.type = SDL_KEYDOWN;
                event.key.keysym.sym = SDLK_q;
                SDL_PushEvent(&event);
                // SDL_Event is a union, so without clearing it the key's fields would be read as
                // part of the text event.
                event = {};
                event.type = SDL_TEXTINPUT;
                std::strcpy(event.text.text, "é");
                SDL_PushEvent(&event);
                event = {};
                event.type = SDL_MOUSEWHEEL;
                event.wheel.preciseY = -1;
                SDL_PushEvent(&event);
                break;
            case 5:
                event.type = SDL_WINDOWEVENT;
                event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
                SDL_PushEvent(&event);
                event.window.event = SDL_WINDOWEVENT_MINIMIZED;
                SDL_PushEvent(&event);
                break;
            case 7:
                event.type = SDL_QUIT;
                SDL_PushEvent(&event);
                break;
            default: break;
        }
    }
    void Paused(bool paused) override { heard.push_back(paused ? "paused" : "back"); }
    void Focused(bool focused) override { heard.push_back(focused ? "focused" : "left"); }
    void Quit() override { heard.push_back("quit"); }

private:
    static void Press(Uint32 type) {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        // The release comes from the same spot as the press, so the touch that moved to 50 ends at
        // 20 again.
        event.button.x = 20;
        event.button.y = 10;
        SDL_PushEvent(&event);
    }
    int frame_ = 0;
};

TEST_F(EngineTest, AWindowHandsOnWhatThePlayerDoesUntilItIsClosed) {
    // Has to be set before the window opens, since SDL picks its driver then.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window window(app, {.title = "test", .width = 200, .height = 100, .offScreen = false});
    EXPECT_EQ(Screen::Instance().Width(), 200);
    // Opening the window may queue events of its own, which the exact list below has no room for.
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    Player& player = Object::New("player").Add<Player>();
    window.Run();
    // The mouse is touch -1. The finger with SDL's id 77 becomes touch 0.
    EXPECT_THAT(player.heard,
                ElementsAre("touch -1 0 at 20 90", "touch -1 1 at 50 90", "touch -1 2 at 20 90", "touch 0 0 at 100 75",
                            "touch 0 2 at 100 75", "Q", "é", "wheel -1", "left", "paused", "quit"));
}

/// Presses one key after another, each for a frame, and notes which letter went down where.
class Typist : public Component {
public:
    struct Stroke {
        // What the key writes in the player's keyboard layout, while the scancode below is where
        // it sits on the board.
        SDL_Keycode writes;
        SDL_Scancode place;
        /// What it writes as it comes up.
        SDL_Keycode then = writes;
    };
    std::vector<Stroke> strokes;
    std::vector<std::string> seen;

protected:
    void Frame() override {
        const Input& input = Input::Instance();
        // A stroke takes two frames: the first pushes the key down, the second notes what is held
        // and pushes it up. With ten strokes, frame 20 finds none left and quits.
        const size_t at = frame_++ / 2;
        if (frame_ % 2 == 0) {
            std::string& letters = seen.emplace_back();
            for (char c = 'A'; c <= 'Z'; ++c)
                if (input.IsHeld(Key(c))) letters += c;
            // Letters before the sign are those known by what the key writes, those after it by
            // where the key is.
            letters += '@';
            for (char c = 'A'; c <= 'Z'; ++c)
                if (input.IsHeldAt(Key(c)) && input.WentDownAt(Key(c))) letters += c;
            Push(SDL_KEYUP, strokes[at].then, strokes[at].place);
        } else if (at == strokes.size()) {
            Application::Quit();
        } else {
            Push(SDL_KEYDOWN, strokes[at].writes, strokes[at].place);
        }
    }

private:
    static void Push(Uint32 type, SDL_Keycode writes, SDL_Scancode place) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = writes;
        event.key.keysym.scancode = place;
        SDL_PushEvent(&event);
    }
    size_t frame_ = 0;
};

TEST_F(EngineTest, AKeyIsKnownByItsLetterAndByItsPlace) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window window(app, {.title = "test", .width = 200, .height = 100, .offScreen = false});
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    Typist& typist = Object::New("typist").Add<Typist>();
    constexpr SDL_Keycode kArabicSad = 0x635, kSmallE = 0xe9;
    // A Latin letter counts as itself, so Z written at the W place gives Z@W. Where the key writes
    // another script or a punctuation mark, the place supplies the letter, so the Arabic one gives
    // W@W. The key for 2 has no letter to supply and gives a bare sign. Without a known place, the
    // letter stands in for it.
    typist.strokes = {{SDLK_w, SDL_SCANCODE_W},
                      // French.
                      {SDLK_z, SDL_SCANCODE_W},
                      {SDLK_m, SDL_SCANCODE_SEMICOLON},
                      {kSmallE, SDL_SCANCODE_2},
                      {kArabicSad, SDL_SCANCODE_W},
                      // Hebrew, and for typing fast in English.
                      {SDLK_QUOTE, SDL_SCANCODE_W},
                      {SDLK_COMMA, SDL_SCANCODE_W},
                      // The player goes from one keyboard to the other meanwhile.
                      {SDLK_w, SDL_SCANCODE_W, SDLK_z},
                      {SDLK_LEFT, SDL_SCANCODE_LEFT},
                      {SDLK_w, SDL_SCANCODE_UNKNOWN}};
    window.Run();
    // The eighth stroke goes down as W and comes up as Z. If it weren't released by its place, W
    // would still be held in the ninth, which has to be empty.
    EXPECT_THAT(typist.seen, ElementsAre("W@W", "Z@W", "M@", "@", "W@W", "W@W", "W@W", "W@W", "@", "W@W"));
}

/// Ends the application after a few frames.
class Impatient : public Component {
protected:
    void Frame() override {
        if (++frames_ == 3) Application::Quit();
    }

private:
    int frames_ = 0;
};

TEST_F(EngineTest, AWindowOpensAsThePlayerLeftIt) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    {
        // Closed at the end of this block, before the second window with the same title opens and
        // takes up its size.
        Window window(app, {.title = "test"});
        EXPECT_GE(Screen::Instance().Width(), 480);
        window.Resize(700, 500);
        Object::New("player").Add<Impatient>();
        window.Run();
        EXPECT_FLOAT_EQ(Screen::Instance().longestMove, 0.05f);
    }
    Window window(app, {.title = "test"});
    EXPECT_EQ(Screen::Instance().Width(), 700);
    EXPECT_EQ(Screen::Instance().Height(), 500);
}

TEST_F(EngineTest, OnAFullDiskTheGraphicsDriverKeepsNothing) {
    constexpr const char* kOff = "MESA_SHADER_CACHE_DISABLE";
    const auto isOff = [&] { return std::getenv(kOff) != nullptr; };
    // Copied into a string, because the pointer from getenv may not survive the setenv below.
    const std::string before = std::getenv("XDG_CACHE_HOME") ? std::getenv("XDG_CACHE_HOME") : "";
    // Cleared so that the checks show what these windows did and not what the environment came
    // with.
    unsetenv(kOff);
    setenv("XDG_CACHE_HOME", (folder.Path() + "/cache").c_str(), 1);
    { const Window window(app, {.width = 10, .height = 10, .offScreen = true}); }
    EXPECT_FALSE(isOff());
    // It never has room.
    setenv("XDG_CACHE_HOME", "/proc/cache", 1);
    { const Window window(app, {.width = 10, .height = 10, .offScreen = true}); }
    EXPECT_TRUE(isOff());
    // Put back for the tests that follow in this process. An empty value is treated as one that
    // wasn't set.
    before.empty() ? unsetenv("XDG_CACHE_HOME") : setenv("XDG_CACHE_HOME", before.c_str(), 1);
    for (const char* name : {kOff, "MESA_GLSL_CACHE_DISABLE"}) unsetenv(name);
}

TEST_F(EngineTest, WithoutAScreenThereIsNoWindow) {
    // The hint can name a driver just as the variable can, so both have to go before opening can
    // fail.
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    for (const char* screen : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(screen);
    EXPECT_THROW(Window(app, {}), std::runtime_error);
}

}  // namespace
