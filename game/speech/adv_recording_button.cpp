/*
 * Polls a button each frame and reports only changes of its state, so that a press starts a
 * recording and a release or disabling stops it.
 */
#include "game/speech/adv_recording_button.h"

#include "game/core/events/dispatcher.h"
#include "game/speech/spoken_answers.h"

namespace game {

void HoldToSpeak::Frame() { SetPressed(button_ && button_->GetState() == engine::Button::State::Pressed); }

void HoldToSpeak::SetPressed(bool pressed) {
    if (std::exchange(pressed_, pressed) != pressed) OnHold(pressed);
}

void AdvRecordingButton::OnHold(bool pressed) {
    Dispatcher::Instance().Dispatch(pressed ? SpokenAnswers::START : SpokenAnswers::STOP);
}

}  // namespace game
