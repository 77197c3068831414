#include "game/speech/lessons/lesson_buttons.h"

#include "game/core/audio_clip_container.h"
#include "game/core/dispatcher.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/pronunciation_vars.h"

namespace game::pronunciation {

using engine::Bind;
using Vars = PronunciationVars;

namespace {
void Raise(std::string_view event) { Dispatcher::Instance().Dispatch(event); }
}  // namespace

void LessonButton::Created() { Get<engine::Button>()->onClick.AddOnce(Bind<&LessonButton::OnTap>(this)); }

void AckButton::OnTap() {
    // A line that can't be said is passed over by touch.
    ContentStateMachine& content = ContentStateMachine::Instance();
    content.IsPrompt() ? content.Skip() : Raise("ACK");
}

void RetryButton::OnTap() { Raise("RETRY"); }
void IntroCompleteButton::OnTap() { Raise("INTRO_COMPLETE"); }
void AcknowledgeInactiveMicButton::OnTap() { Raise("INACTIVE_MIC_ACK"); }
void ConfirmChangeFocusButton::OnTap() { Raise("CHANGE_FOCUS_CONFIRM"); }
void PlayPromptButton::OnTap() { Raise("PLAY_PROMPT_AUDIO"); }
void PlayRepeatButton::OnTap() { Raise("PLAY_REPEAT_AUDIO"); }
void PlayRepeatWordButton::OnTap() { Raise("PLAY_REPEAT_WORD_AUDIO"); }
void LeaveLessonButton::OnTap() { Pronunciation::Instance().Quit(); }

void PlayFocusedPhonemeButton::OnTap() {
    Dispatcher::Instance().Dispatch("PLAY_PHONEME_AUDIO", Globals::Instance().Get<std::string>(Vars::FOCUSED_PHONEME));
}

void RecordingReplayButton::Created() {
    LessonButton::Created();
    Globals::Instance().AddListener(Vars::RECORDED_AUDIO, Bind<&RecordingReplayButton::OnRecording>(this));
}

void RecordingReplayButton::OnRecording() {
    const bool isThere = Globals::Instance().Get<AudioClipContainer>(Vars::RECORDED_AUDIO)->clip != nullptr;
    Get<engine::TouchArea>()->SetEnabled(isThere);
    Get<engine::Button>()->SetEnabled(isThere);
}

void RecordingButton::OnHold(bool pressed) { Raise(pressed ? "START_RECORDING" : "STOP_RECORDING"); }

}  // namespace game::pronunciation
