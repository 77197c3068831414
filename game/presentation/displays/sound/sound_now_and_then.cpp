/*
 * Plays a place's sound at intervals, counting down in frames where an adventure is loaded, free
 * navigation is on and no loading screen shows; otherwise the countdown stands still.
 */
#include "game/presentation/displays/sound/sound_now_and_then.h"

#include "engine/core/clock.h"
#include "game/adventure/adv_model.h"
#include "game/core/modules/loading_service.h"
#include "game/ui/effect_sounds.h"

namespace game {

void SoundNowAndThen::Frame() {
    const AdvModel& adventure = AdvModel::Instance();
    if (adventure.id.empty() || !adventure.freeNavEnabled() || LoadingService::Instance().visible()) return;
    wait_ -= engine::Clock::Instance().Frame();
    if (wait_ > 0) return;
    wait_ = every;
    EffectSounds::Instance().PlayBeside(thing);
}

}  // namespace game
