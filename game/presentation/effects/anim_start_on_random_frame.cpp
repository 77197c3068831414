/*
 * Each enabling plays the named state from a random point between 0 and 1; without an animator
 * nothing happens.
 */
#include "game/presentation/effects/anim_start_on_random_frame.h"

#include "game/presentation/effects/chance.h"

namespace game {

void Anim_StartOnRandomFrame::Enabled() {
    if (auto* animator = Get<engine::Animator>()) animator->Play(engine::NameHash(clipName), Chance(0, 1));
}

}  // namespace game
