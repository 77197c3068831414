/*
 * Fades the object's audio source to the loadingVolume of its SoundProperties, then removes
 * itself. Start sets the target last, so a missing part leaves it at -1 and Frame idle.
 */
#include "game/presentation/displays/sound/ambient_audio_initial_ramp.h"

#include "engine/core/log.h"
#include "game/presentation/displays/sound/ambient_audio_view.h"
#include "game/presentation/displays/sound/sound_properties.h"

namespace game {

using engine::Log;

void AmbientAudioInitialRamp::Start() {
    source_ = Get<engine::AudioSource>();
    if (!source_)
        return Log::Error("AmbientAudioInitialRamp: {} has no audio source, which ambient sounds need", Name());
    const auto* properties = Get<SoundProperties>();
    if (!properties) return Log::Error("AmbientAudioInitialRamp: Could not find SoundProperties");
    targetVolume_ = properties->loadingVolume;
}

void AmbientAudioInitialRamp::Frame() {
    if (targetVolume_ < 0 || !source_) return;
    if (source_->volume == targetVolume_) return engine::Destroy(this);
    if (Get<AmbientAudioView>()) engine::Destroy(this);
    // The target is also the full volume, so the way up from silence takes fadeTime seconds
    // whatever the target is.
    SoundProperties::Fade(*source_, targetVolume_, targetVolume_, fadeTime);
}

}  // namespace game
