/*
 * Registers the two audio components under the names by which scene data refers to them.
 */
#include "engine/audio/audio_types.h"

#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"

namespace engine {

void RegisterAudioTypes() {
    ComponentTypes::Register<AudioSource>("AudioSource");
    ComponentTypes::Register<AudioListener>("AudioListener");
}

}  // namespace engine
