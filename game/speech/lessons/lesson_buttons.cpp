/*
 * Turns taps on the lesson's buttons into events for the dispatcher, or into direct calls where
 * the lesson is left or a line skipped. LessonButton hooks OnTap to the button beside it, and the
 * classes that override Created call that first and then listen to the store. What they hear
 * prepares the tap: AckButton keeps the time of the last change, PlayExampleButton the sound to
 * play, and the replay buttons go on or off with the recording.
 */
#include "game/speech/lessons/lesson_buttons.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/audio/microphone.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/audio_clip_container.h"
#include "game/core/color_hex_x.h"
#include "game/core/events/dispatcher.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/pronunciation_vars.h"

namespace game::pronunciation {

using engine::Bind;
using Vars = PronunciationVars;

namespace {

void Raise(std::string_view event) { Dispatcher::Instance().Dispatch(event); }

/// A word with a sound in it; the letters that stand for the sound are in brackets.
std::string ExampleOf(const std::string& sound) {
    // Each line is a sound, a space and its example. The space belongs to the comparison, so that
    // "T" doesn't match a line for "TH".
    const auto examples = engine::Resources::Instance().LoadText("speech/examples");
    if (examples)
        for (const std::string& line : engine::text::Split(*examples, "\n"))
            if (line.starts_with(sound + " ")) return line.substr(sound.size() + 1);
    engine::Log::Error("There is no example of the sound {}", sound);
    return {};
}

}  // namespace

void LessonButton::Created() { Get<engine::Button>()->onClick.AddOnce(Bind<&LessonButton::OnTap>(this)); }

void AckButton::Created() {
    LessonButton::Created();
    for (const auto key : {Vars::OVERALL_STATE, Vars::CONTENT_STATE})
        Globals::Instance().AddListener(key, Bind<&AckButton::OnChange>(this));
}

// A change of either state restarts the wait, and a tap within the double-click time after it
// skips nothing. ACK isn't held back by this.
void AckButton::OnChange() { lastChange_ = engine::Clock::Instance().SinceStart(); }

void AckButton::OnTap() {
    ContentStateMachine& content = ContentStateMachine::Instance();
    if (!content.IsPrompt()) return Raise("ACK");
    // A line that can't be said is passed over by touch.
    if (engine::Clock::Instance().SinceStart() - lastChange_ > engine::TouchEvents::kDoubleClick) content.Skip();
}

void RetryButton::OnTap() { Raise("RETRY"); }
void IntroCompleteButton::OnTap() {
    Raise("INTRO_COMPLETE");
    // This page has said so already, and there is nothing to choose on the next one.
    if (engine::Microphone::Instance().Devices().empty()) Raise("INACTIVE_MIC_ACK");
}
void AcknowledgeInactiveMicButton::OnTap() { Raise("INACTIVE_MIC_ACK"); }
void ConfirmChangeFocusButton::OnTap() { Raise("CHANGE_FOCUS_CONFIRM"); }
void PlayPromptButton::OnTap() { Raise("PLAY_PROMPT_AUDIO"); }
void PlayRepeatButton::OnTap() { Raise("PLAY_REPEAT_AUDIO"); }
void PlayRepeatWordButton::OnTap() { Raise("PLAY_REPEAT_WORD_AUDIO"); }
void LeaveLessonButton::OnTap() { Pronunciation::Instance().Quit(); }

void PlayFocusedPhonemeButton::OnTap() {
    Dispatcher::Instance().Dispatch("PLAY_PHONEME_AUDIO", Globals::Instance().Get<std::string>(Vars::FOCUSED_PHONEME));
}

void PlayExampleButton::Created() {
    LessonButton::Created();
    for (const auto key : {Vars::PHONEMES, Vars::PHONEME_SCORES})
        Globals::Instance().AddListener(key, Bind<&PlayExampleButton::OnSounds>(this));
}

void PlayExampleButton::OnSounds() {
    const auto scores = Globals::Instance().Get<Array<float>>(Vars::PHONEME_SCORES);
    // Where several went wrong, the one that the lesson teaches.
    const auto worst = std::ranges::min_element(*scores);
    sound_ = Data::GetPhonemeAt(int(worst - scores->begin()));
    for (size_t i = 0; i < scores->size(); ++i)
        if ((*scores)[i] == *worst && Data::GetPhonemeAt(int(i)) == Data::Taught()) sound_ = Data::Taught();
    // The sound is chosen by now, so a button without a label can still play it.
    if (!word || sound_.empty()) return;
    // One pair of brackets gives three parts: "sm[i]le" becomes "sm", "i" and "le", and the middle
    // one is coloured. Any other count leaves the label as it was.
    const auto parts = engine::text::SplitAtAny(ExampleOf(sound_), "[]");
    if (parts.size() == 3)
        word->SetText(parts[0] + ColorHexX::ToHexString(color) + parts[1] + "[-]" + parts[2]);
}

void PlayExampleButton::OnTap() { Dispatcher::Instance().Dispatch("PLAY_PHONEME_AUDIO", sound_); }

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
