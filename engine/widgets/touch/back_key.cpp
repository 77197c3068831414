#include "engine/widgets/touch/back_key.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/device/input.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"

namespace engine {

namespace {

struct BackKeys {
    std::vector<BackKey*> all;
    uint64_t answeredIn = ~uint64_t(0);
};

/// Who goes about has led the focus to a button, and Escape gives that up first. It came by itself to who waits for an
/// answer.
bool IsFocusLed() {
    return KeyFocus::HasFocus() && !FocusStart::Of(*TouchEvents::Instance().Selected()) && KeyFocus::IsSceneOpen();
}

}  // namespace

void BackKey::Enabled() { Single<BackKeys>().all.push_back(this); }
void BackKey::Disabled() { std::erase(Single<BackKeys>().all, this); }

void BackKey::Take() { Single<BackKeys>().answeredIn = Clock::Instance().FrameNumber(); }

bool BackKey::IsTaken() { return Single<BackKeys>().answeredIn == Clock::Instance().FrameNumber(); }

void BackKey::Frame() {
    // The first one that has its turn answers for all.
    if (!Input::Instance().WentDown(Key::Escape) || IsTaken() || IsFocusLed()) return;
    Button* button = Answering();
    if (!button) return;
    Take();
    button->Click();
}

Button* BackKey::Answering() {
    const std::vector<BackKey*>& all = Single<BackKeys>().all;
    for (size_t i = all.size(); i-- > 0;) {
        Button* button = all[i]->Get<Button>();
        if (button && button->IsEnabled() && focus::ReachOf(button->object()) == focus::Reach::Free) return button;
    }
    return nullptr;
}

}  // namespace engine
