/*
 * Plays at random until the time is over, the application quits or something is wrong. `Play`
 * repeats three steps: `Act` does one thing, the script waits a moment, and `Watch` checks that
 * the game still answers, that loading ends and that memory stays in bounds. Each deed is noted,
 * and the last ones go into the error that `Fail` throws, with a picture if it can be saved. The
 * chances decide what is done, where and for how long.
 */
#include "game/devtools/restless_player.h"

#include <unistd.h>

#include <fstream>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/globals.h"

namespace game {

using engine::Clock;
using engine::Format;
using engine::Input;
using engine::Key;
using engine::Vec2;

namespace {

// In seconds; loading gets twenty times as long.
constexpr double kPatience = 60;
constexpr double kMinute = 60;
constexpr size_t kRemembered = 30;

/// What the process holds, in megabytes.
double Weight() {
    // The file's first two numbers are the whole and the resident size, both in pages: 50000
    // resident pages of 4096 bytes are 204.8 MB.
    double all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

template <class List>
auto& Any(List& list, double chance) {
    // With five entries, 0.5 gives index 2. The bound keeps a chance of 1 inside the list, which
    // must not be empty.
    return list[std::min(size_t(chance * double(std::size(list))), std::size(list) - 1)];
}

}  // namespace

// Sets the watch's times anew, so that what passed before the call doesn't count as silence.
void RestlessPlayer::Play(double seconds) {
    const double start = Clock::Instance().SinceStart();
    answeredAt_ = start;
    nextWeighing_ = start + 10 * kMinute;
    const auto now = [] { return Clock::Instance().SinceStart(); };
    while (now() < start + seconds && !engine::Application::IsQuitting()) {
        Act();
        // From 0.05 to 2.05 seconds. Squaring favours short waits: a chance of 0.5 waits 0.55.
        script_.Wait(0.05 + Chance() * Chance() * 2);
        Watch();
    }
    // Whoever plays next finds the device as it was.
    engine::Device::Instance().SetNetwork(engine::Reachability::LocalArea);
    std::printf("played restlessly for %.0f s, %.0f MB\n", now() - start, Weight());
}

Vec2 RestlessPlayer::AnyPoint() {
    const auto& screen = engine::Screen::Instance();
    return {float(Chance() * screen.Width()), float(Chance() * screen.Height())};
}

// One draw picks the deed by bands: below 0.7 a button, up to 0.8 a drag, up to 0.88 a key, then
// text, window size, network and a look away. The rest, and a draw for a button when none is
// found, end in a tap anywhere. Playing by keys alone skips all this.
void RestlessPlayer::Act() {
    static constexpr std::pair<int, int> kSizes[] = {{1280, 720}, {960, 720}, {1600, 720}, {420, 860}, {1280, 800}};
    if (hands_ == Hands::Keys) return PressKey();
    const double what = Chance();
    if (what < 0.7) {
        if (TapButton()) return;
    } else if (what < 0.8) {
        const Vec2 from = AnyPoint(), to = AnyPoint();
        Note(Format("drag {:.0f} {:.0f} {:.0f} {:.0f}", from.x, from.y, to.x, to.y));
        return script_.Drag(from, to, Chance());
    } else if (what < 0.88) {
        return PressKey();
    } else if (what < 0.9) {
        // Accented and Arabic letters, so text beyond ASCII and from right to left is tried too.
        Note("type");
        return Input::Instance().FeedText("Añ عرب!");
    } else if (what < 0.91) {
        const auto [width, height] = Any(kSizes, Chance());
        Note(Format("size {} {}", width, height));
        return script_.GetWindow().Resize(width, height);
    } else if (what < 0.92) {
        const bool isThere = Chance() < 0.7;
        Note(isThere ? "network" : "no network");
        return engine::Device::Instance().SetNetwork(isThere ? engine::Reachability::LocalArea
                                                             : engine::Reachability::None);
    } else if (what < 0.93) {
        Note("look away");
        engine::Application& application = script_.GetApplication();
        // Focus goes before the pause and comes back after it, with five frames in between.
        application.Focus(false);
        application.Pause(true);
        script_.Frames(5);
        application.Pause(false);
        return application.Focus(true);
    }
    const Vec2 point = AnyPoint();
    Note(Format("tap {:.0f} {:.0f}", point.x, point.y));
    script_.Tap(point);
}

bool RestlessPlayer::TapButton() {
    std::vector<std::pair<Vec2, std::string>> found;
    for (const engine::Button* button : engine::World::Instance().FindAll<engine::Button>()) {
        const auto place = button->IsOn() ? engine::Script::Shown(button->object()) : std::nullopt;
        if (!place) continue;
        const auto hit = engine::TouchEvents::Instance().At(*place);
        // Counts when a touch at that place would reach this very button; one that lies under
        // something else is left out.
        if (hit && hit->object.Get() == &button->object()) found.emplace_back(*place, hit->object->Name());
    }
    if (found.empty()) return false;
    // A button within reach is the sign of life that `Watch` waits for, whatever the tap then
    // does.
    answeredAt_ = Clock::Instance().SinceStart();
    const auto& [place, name] = Any(found, Chance());
    Note("tap " + name);
    script_.Tap(place);
    // Now and then a second tap follows at the same place, whatever the first one has changed
    // there.
    if (Chance() < 0.15) {
        Note("again");
        script_.Tap(place);
    }
    return true;
}

void RestlessPlayer::PressKey() {
    static constexpr Key kKeys[] = {Key::Escape, Key::Tab, Key::Enter, Key::Space, Key::Left, Key::Right,    Key::Down,
                                    Key::Up,     Key::W,   Key::A,     Key::S,     Key::D,    Key::Backspace};
    const Key key = Any(kKeys, Chance());
    Note(Format("key {}", int(key)));
    Input::Instance().FeedKey(key, true);
    // Held for 1 to about 120 frames, mostly few: a chance of 0.5 gives 31.
    script_.Frames(1 + int(Chance() * Chance() * 120));
    Input::Instance().FeedKey(key, false);
}

void RestlessPlayer::Watch() {
    const double now = Clock::Instance().SinceStart();
    // By keys alone no button is looked for, so a key focus or an open scene is the sign of life.
    if (hands_ == Hands::Keys && (engine::KeyFocus::HasFocus() || engine::KeyFocus::IsSceneOpen())) answeredAt_ = now;
    if (!Globals::Instance().Get<bool>("runtime.loading"))
        loadingSince_ = -1;
    else if (loadingSince_ < 0)
        loadingSince_ = now;
    // The waits of whoever loads are in the time of the clock on the wall, which passes slower here.
    if (loadingSince_ >= 0) {
        // Loading isn't silence: the minute of patience starts afresh when it ends. Loading itself
        // may take 20 * 60 = 1200 seconds.
        answeredAt_ = now;
        if (now - loadingSince_ > 20 * kPatience) Fail("The loading screen stays.");
    }
    if (now - answeredAt_ > kPatience) Fail("Nothing answers any more.");

    if (now < nextWeighing_) return;
    nextWeighing_ += 10 * kMinute;
    const double weight = Weight();
    std::printf("%.0f MB after %.0f minutes\n", weight, now / kMinute);
#if !__has_feature(address_sanitizer)
    // The first weighing, after ten minutes, is what later ones are held against: 400 MB allow up
    // to 550. The fixed 50 MB leave a small start some room.
    if (weight_ > 0 && weight > weight_ * 1.25 + 50)
        Fail(Format("Memory grew from {:.0f} to {:.0f} MB.", weight_, weight));
#endif
    // Set once and after the comparison, so slow growth adds up against the first weight.
    if (weight_ == 0) weight_ = weight;
}

// Called before the deed, so that one which never returns or throws is in the trail as well. The
// oldest of more than 30 drops out.
void RestlessPlayer::Note(std::string what) {
    done_.push_back(std::move(what));
    if (done_.size() > kRemembered) done_.pop_front();
}

std::string RestlessPlayer::Trail() const {
    std::string text;
    for (const std::string& step : done_) text += "\n    " + step;
    return text;
}

// Ends the play by throwing. The text names the focused module and the deeds from the oldest kept
// to the newest, and mentions the picture if it was saved.
void RestlessPlayer::Fail(const std::string& what) const {
    std::string text = what + " In \"" + ModuleManagerService::Instance().focusedName() + "\", after:" + Trail();
    if (script_.GetWindow().TakePicture().SavePng("stuck.png")) text += "\nSee stuck.png.";
    throw engine::Script::Error(text);
}

}  // namespace game
