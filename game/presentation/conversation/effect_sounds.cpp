/*
 * Plays named clips through one audio source, made at the first sound that the player's setting
 * lets through and kept across scenes.
 */
#include "game/presentation/conversation/effect_sounds.h"

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "game/core/globals.h"
#include "game/learning/prefs.h"

namespace game {

EffectSounds& EffectSounds::Instance() { return engine::Single<EffectSounds>(); }

void EffectSounds::Play(const std::string& name) {
    if (!Globals::Instance().Get<bool>(Prefs::sfxEnabled)) return;
    if (!source_) {
        engine::Object& object = engine::Object::New("Effect sounds");
        object.KeepAcrossScenes();
        source_ = object.Add<engine::AudioSource>();
    }
    // The name comes without its folder: "tap" loads "sound/effects/tap".
    source_->PlayOnce(engine::Resources::Instance().LoadClip("sound/effects/" + name));
}

}  // namespace game
