#include "game/speech/adv_voice_recorder.h"

#include "game/core/dispatcher.h"

namespace game {

namespace {
constexpr std::string_view kState = "runtime.pronunciation.recording.state";
constexpr std::string_view kIsEnabled = "runtime.pronunciation.recording.enabled";
constexpr std::string_view kVisibility = "runtime.adv.error";
}  // namespace

void AdvVoiceRecorder::Begin() {
    Globals::Instance().Set(kState, State::idle);
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener("ADV_START_RECORDING", engine::Bind<&AdvVoiceRecorder::OnStartRecording>(this));
    dispatcher.AddListener("ADV_STOP_RECORDING", engine::Bind<&AdvVoiceRecorder::OnStopRecording>(this));
    Globals::Instance().Set(kIsEnabled, true);
}

void AdvVoiceRecorder::OnStartRecording() {
    Globals& globals = Globals::Instance();
    if (globals.Get<State>(kState) != State::idle || !globals.Get<bool>(kIsEnabled)) return;
    globals.Set(kState, State::recording);
    globals.Set(kIsEnabled, false);
}

void AdvVoiceRecorder::OnStopRecording() {
    Globals& globals = Globals::Instance();
    if (globals.Get<State>(kState) != State::recording) return;
    Dispatcher::Instance().Dispatch("ADV_RECOGNIZER_ERROR");
    globals.Set(kVisibility, ButtonVisibility::error);
    globals.Set(kState, State::idle);
}

void AdvVoiceRecorder::Reset() {
    Globals& globals = Globals::Instance();
    const bool isDisabled = globals.Get<bool>("runtime.adv.disableSpeakup");
    globals.Set(kVisibility, isDisabled ? ButtonVisibility::disabled : ButtonVisibility::enabled);
    globals.Set(kIsEnabled, true);
}

}  // namespace game
