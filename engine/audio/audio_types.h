#pragma once

namespace engine {

/// Makes "AudioSource" and "AudioListener" known to scene data.
void RegisterAudioTypes();

}  // namespace engine
