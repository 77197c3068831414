/*
 * Registers the speech components with the engine under fixed text names, lets the lessons
 * register theirs, and binds ISpeech to Cobalt. Code that asks Provided for the interface is thus
 * served without naming Cobalt.
 */
#include "game/speech/speech_types.h"

#include "game/core/store/provided.h"
#include "game/speech/adv_recording_button.h"
#include "game/speech/cobalt.h"
#include "game/speech/lessons/lessons_types.h"
#include "game/speech/microphone_views.h"

namespace game {

void RegisterSpeechTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<AdvRecordingButton>("AdvRecordingButton");
    ComponentTypes::Register<MicrophoneDevices>("MicrophoneDevices");
    ComponentTypes::Register<MicrophoneLabel>("MicrophoneLabel");
    ComponentTypes::Register<MicrophoneVolume>("MicrophoneVolume");
    ComponentTypes::Register<PermissionHelper>("PermissionHelper");
    pronunciation::RegisterLessonsTypes();
    Provided<ISpeech>::By<Cobalt>();
}

}  // namespace game
