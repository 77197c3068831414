/*
 * Fades an audio source towards a target volume. Created remembers the source's volume as the full
 * one and silences it; from then on Frame moves the current share of it by limited steps, while
 * the listeners change only the target and the disabled flag.
 */
#include "game/loader/music_view.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/device/screen.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/game_config_model.h"

namespace game {

using engine::Bind;

void MusicView::Created() {
    src_ = Get<engine::AudioSource>();
    if (!src_) return;
    // The source is silenced in the same step, so the music rises from nothing instead of starting
    // at full volume.
    initialVolume_ = std::exchange(src_->volume, 0.0f);
    // The source may have begun before this, at its full volume, and the frame that loads the scene is a long one.
    Play();
}

void MusicView::Start() {
    if (!src_) {
        engine::Log::Error("There is no audio source for the music on \"{}\"", Name());
        return SetEnabled(false);
    }
    Globals& globals = Globals::Instance();
    globals.AddListener("env.menu_music", Bind<&MusicView::OnMenuMusicEnable>(this));
    globals.AddListener(Prefs::sfxEnabled, Bind<&MusicView::OnMusicVolumeChange>(this));
    Dispatcher::Instance().AddListener(GameConfigEvent::MUSIC_VOLUME_CHANGED,
                                       Bind<&MusicView::OnMusicVolumeChange>(this));
}

void MusicView::OnMusicVolumeChange() {
    SetVolume(Globals::Instance().Get<bool>(Prefs::sfxEnabled) ? GameConfigModel::Instance().musicVolume() : 0);
}

void MusicView::SetVolume(float volume) { targetVolume_ = engine::Clamp01(volume); }

void MusicView::Play() {
    if (src_ && src_->Playing()) src_->Play();
}

// A full volume of 0 can't be divided by, so the share counts as 0 then.
float MusicView::currentVolume() const { return initialVolume_ > 0 ? src_->volume / initialVolume_ : 0; }
void MusicView::SetCurrentVolume(float volume) { src_->volume = initialVolume_ * volume; }

void MusicView::Frame() {
    if (!src_) return;
    const float now = currentVolume();
    // At a fadeSpeed of 1, a frame of 0.02 seconds changes the share by at most 0.02. The cap
    // keeps one long frame from making the volume jump.
    const float step = fadeSpeed * std::min(engine::Clock::Instance().Frame(), engine::Screen::Instance().longestMove);
    // Disabling cuts to silence at once; after enabling, the volume climbs from 0 step by step.
    SetCurrentVolume(musicDisabled_ ? 0 : std::clamp(targetVolume_, now - step, now + step));
}

}  // namespace game
