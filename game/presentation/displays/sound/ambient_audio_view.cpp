/*
 * Steers the volume of a looping place sound through one field, targetVolume_, which Frame
 * approaches step by step. Events for ducking, loading and the sound effects setting merely choose
 * a new target, so the latest one wins and a fade can turn round halfway. Start reads the
 * configuration, lets init find the source and begin in silence, and then subscribes.
 */
#include "game/presentation/displays/sound/ambient_audio_view.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/loading_service.h"
#include "game/learning/prefs.h"
#include "game/presentation/displays/sound/sound_properties.h"

namespace game {

using engine::Bind;

void AmbientAudioView::SetDuckedVolume(float part) { duckedVolume_ = std::clamp(part, 0.f, 1.f); }

void AmbientAudioView::Start() {
    const Configs& configs = AdvModel::Instance().configValues;
    SetDuckedVolume(configs.ducked_ambient_volume);
    // Must come before init, which takes loadingVolume as the first target.
    loadingVolume = configs.loading_ambient_volume;
    init();
    if (!source_) return;
    Dispatcher& events = Dispatcher::Instance();
    // The cast picks the overload without arguments, which heeds the player's setting.
    events.AddListener(AdvEvent::FADE_OUT_AMBIENT,
                       Bind<static_cast<void (AmbientAudioView::*)()>(&AmbientAudioView::FadeOut)>(this));
    events.AddListener(AdvEvent::FADE_IN_AMBIENT,
                       Bind<static_cast<void (AmbientAudioView::*)()>(&AmbientAudioView::FadeIn)>(this));
    events.AddListener(LoadingScreenEvents::VISIBILITY_CHANGED, Bind<&AmbientAudioView::setLoading>(this));
    Globals::Instance().AddListener(Prefs::sfxEnabled, Bind<&AmbientAudioView::OnSoundSettingsChanged>(this));
}

void AmbientAudioView::init() {
    source_ = Get<engine::AudioSource>();
    if (!source_)
        return engine::Log::Error("AmbientAudioView: {} has no audio source, which ambient sounds need", Name());
    const auto* properties = Get<SoundProperties>();
    // Without SoundProperties the source's own volume counts as full, so it has to be read before
    // it is set to 0 below.
    originalVolume_ = properties ? properties->originalVolume : source_->volume;
    targetVolume_ = loadingVolume;
    source_->volume = 0;
    source_->Play();
}

void AmbientAudioView::Frame() {
    if (targetVolume_ >= 0 && source_) SoundProperties::Fade(*source_, targetVolume_, originalVolume_, fadeTime);
}

// Switched-off sound effects come before loading: the target is then 0 even while the loading
// screen is up.
void AmbientAudioView::setLoading() {
    if (!Globals::Instance().Get<bool>(Prefs::sfxEnabled))
        targetVolume_ = 0;
    else
        targetVolume_ = LoadingService::Instance().visible() ? loadingVolume : originalVolume_;
}

void AmbientAudioView::OnSoundSettingsChanged() {
    if (Globals::Instance().Get<bool>(Prefs::sfxEnabled)) {
        FadeIn(ducked_);
    } else {
        FadeOut(true);
    }
}

// Notes the wish to duck first, because OnSoundSettingsChanged passes it on to FadeIn, or goes to
// silence when sound effects are off.
void AmbientAudioView::FadeOut() {
    ducked_ = true;
    OnSoundSettingsChanged();
}
void AmbientAudioView::FadeIn() {
    ducked_ = false;
    OnSoundSettingsChanged();
}

void AmbientAudioView::FadeOut(bool toZero) {
    ducked_ = true;
    // The ducked volume is a part of the full one: 0.25 of 0.8 gives 0.2.
    targetVolume_ = toZero ? 0 : duckedVolume_ * originalVolume_;
}
void AmbientAudioView::FadeIn(bool toDucked) {
    ducked_ = false;
    targetVolume_ = toDucked ? duckedVolume_ * originalVolume_ : originalVolume_;
}

}  // namespace game
