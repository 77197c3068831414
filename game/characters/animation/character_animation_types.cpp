/*
 * Ties the animation components and the animator's state handlers to the names under which the
 * engine's registries know them.
 */
#include "game/characters/animation/character_animation_types.h"

#include "game/characters/animation/actor_animation.h"
#include "game/characters/animation/actor_animation_view.h"
#include "game/characters/animation/eye_focus_view.h"
#include "game/characters/animation/state_handlers.h"

namespace game {

// Has to run before anything is looked up by these names. A name is a key of its own: renaming a
// class doesn't change it, and data that uses it depends on its spelling.
void RegisterCharacterAnimationTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<ActorAnimation>("ActorAnimation");
    ComponentTypes::Register<ActorAnimationView>("ActorAnimationView");
    ComponentTypes::Register<AnimationProperties>("AnimationProperties");
    ComponentTypes::Register<EyeFocusView>("EyeFocusView");

    using engine::StateHandlers;
    // Handlers of animator states have their own registry, apart from the components.
    StateHandlers::Register<CustomTriggeredAnimHandler>("CustomTriggeredAnimHandler");
    StateHandlers::Register<CustomAmbientAnimHandler>("CustomAmbientAnimHandler");
    StateHandlers::Register<LocomotionStateHandler>("LocomotionStateHandler");
}

}  // namespace game
