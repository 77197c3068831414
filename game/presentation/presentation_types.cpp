/*
 * Runs the registrations of the cameras, conversations, displays, effects and spots one after
 * another, so that a single call at the start covers these areas.
 */
#include "game/presentation/presentation_types.h"

#include "game/presentation/cameras/camera_types.h"
#include "game/presentation/conversation/conversation_types.h"
#include "game/presentation/displays/display_types.h"
#include "game/presentation/effects/effect_types.h"
#include "game/spots/spot_types.h"

namespace game {

void RegisterPresentationTypes() {
    RegisterCameraTypes();
    RegisterConversationTypes();
    RegisterDisplayTypes();
    RegisterEffectTypes();
    RegisterSpotTypes();
}

}  // namespace game
