#include "engine/audio/audio_types.h"

#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/scene/measured_types.h"

namespace engine {

void RegisterAudioTypes() {
    using ComponentTypes = MeasuredTypes;
    ComponentTypes::Register<AudioSource>("AudioSource");
    ComponentTypes::Register<AudioListener>("AudioListener");
}

}  // namespace engine
