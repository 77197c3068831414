/*
 * Plays a thing's sound in the first frame after its component is enabled, and gives clips to
 * audio sources.
 */
#include "game/ui/effect_view.h"

#include "game/ui/effect_sounds.h"

namespace game {

void EffectView::Frame() {
    if (std::exchange(isNew_, false)) EffectSounds::Instance().Play(thing);
}

void EffectClip::Created() {
    if (auto* source = Get<engine::AudioSource>()) source->SetClip(EffectSounds::Instance().ClipOf(thing));
}

}  // namespace game
