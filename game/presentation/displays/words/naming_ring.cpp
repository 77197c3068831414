/*
 * Works out in each frame whether the ring may show, and while it does, turns Enter or the space
 * bar into a tap on the middle of the screen. OnMode drops the selection when the mode comes on,
 * since IsFree says no as long as something has the key focus. The tap goes to the CamView of the
 * touch events' fallback object.
 */
#include "game/presentation/displays/words/naming_ring.h"

#include "engine/device/screen.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/store/globals.h"
#include "game/presentation/cameras/cam_view.h"

namespace game {

using engine::Key;
using engine::KeyFocus;
using engine::TouchEvents;

namespace {

constexpr std::string_view kIsOn = "runtime.touchtag.enabled";

engine::Vec2 Middle() {
    const engine::Screen& screen = engine::Screen::Instance();
    return {float(screen.Width()) / 2, float(screen.Height()) / 2};
}

}  // namespace

void NamingRing::Start() { Globals::Instance().AddListener(kIsOn, engine::Bind<&NamingRing::OnMode>(this), false); }

void NamingRing::OnMode(bool isOn) {
    // Whoever has pressed the button by key goes on with the things, not with the buttons.
    if (isOn && KeyFocus::HasFocus()) TouchEvents::Instance().Select(nullptr);
}

bool NamingRing::IsFree() const {
    return isByKeys_ && Globals::Instance().Get<bool>(kIsOn) && !KeyFocus::HasFocus() && KeyFocus::IsSceneOpen();
}

void NamingRing::Frame() {
    engine::Input& input = engine::Input::Instance();
    // A touch wins over a key in the same frame; without either the last answer stays.
    if (!input.Touches().empty())
        isByKeys_ = false;
    else if (!input.KeysDown().empty())
        isByKeys_ = true;
    // Asked before SetActive, so that the key press that brings the ring up doesn't tap too.
    const bool wasSeen = ring->IsActive();
    ring->SetActive(IsFree());
    if (!ring->IsActive()) return;
    for (const Key key : {Key::Enter, Key::Space}) {
        if (!input.WentDown(key)) continue;
        input.Take(key);
        // Nobody names what they can't see pointed at.
        auto* scene = wasSeen ? TouchEvents::Instance().fallback->Get<CamView>() : nullptr;
        if (scene) scene->Tap(Middle());
    }
}

}  // namespace game
