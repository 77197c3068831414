/*
 * Enters the effect components in the engine's registry, each class under a text name that equals
 * its class name. The entries are made when RegisterEffectTypes runs, so it has to be called
 * before one of these components is looked up by name.
 */
#include "game/presentation/effects/effect_types.h"

#include "game/presentation/effects/anim_start_on_random_frame.h"
#include "game/presentation/effects/fade.h"
#include "game/presentation/effects/fx_auto_destroy.h"
#include "game/presentation/effects/fx_connect_dots.h"
#include "game/presentation/effects/fx_fountain_control.h"
#include "game/presentation/effects/fx_particles_lerp_to_point.h"
#include "game/presentation/effects/fx_sparkle.h"
#include "game/presentation/effects/fx_spawn.h"
#include "game/presentation/effects/texture_pack.h"
#include "game/presentation/effects/utility_simple_uv_scroll.h"

namespace game {

void RegisterEffectTypes() {
    using engine::ComponentTypes;
    // The string stands apart from the class: renaming the class leaves it as it is, while
    // changing the string breaks a lookup by the old name. A new component needs its header above
    // and a line here.
    ComponentTypes::Register<Anim_StartOnRandomFrame>("Anim_StartOnRandomFrame");
    ComponentTypes::Register<Fade>("Fade");
    ComponentTypes::Register<FX_AutoDestroy>("FX_AutoDestroy");
    ComponentTypes::Register<FX_ConnectDots>("FX_ConnectDots");
    ComponentTypes::Register<FX_FountainControl>("FX_FountainControl");
    ComponentTypes::Register<FX_Particles_LerpToPoint>("FX_Particles_LerpToPoint");
    ComponentTypes::Register<FX_Sparkle>("FX_Sparkle");
    ComponentTypes::Register<FX_SpawnFXOnEnable>("FX_SpawnFXOnEnable");
    ComponentTypes::Register<FXTestSpawn>("FXTestSpawn");
    ComponentTypes::Register<TexturePack>("TexturePack");
    ComponentTypes::Register<UtilitySimpleUVScroll>("UtilitySimpleUVScroll");
}

}  // namespace game
