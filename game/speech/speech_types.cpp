#include "game/speech/speech_types.h"

#include "game/speech/adv_recording_button.h"

namespace game {

void RegisterSpeechTypes() { engine::ComponentTypes::Register<AdvRecordingButton>("AdvRecordingButton"); }

}  // namespace game
