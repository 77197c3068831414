#include "game/speech/adv_recording_button.h"

#include "game/core/dispatcher.h"

namespace game {

void AdvRecordingButton::Frame() {
    SetPressed(button_ && button_->GetState() == engine::Button::State::Pressed);
}

void AdvRecordingButton::SetPressed(bool pressed) {
    if (std::exchange(pressed_, pressed) == pressed) return;
    Dispatcher::Instance().Dispatch(pressed ? "ADV_START_RECORDING" : "ADV_STOP_RECORDING");
}

}  // namespace game
