/*
 * Makes the components that move actors known to the engine, each under a name: the body's
 * movement, the crossbar, and the controllers for standing, keys, navigation and clicks. Nothing
 * here runs by itself, so RegisterMovementTypes has to be called before these names are looked up.
 */
#include "game/characters/movement/movement_types.h"

#include "game/characters/movement/click_controller.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/keyboard_controllers.h"
#include "game/characters/movement/keyboard_walk.h"
#include "game/characters/movement/movement_disabled.h"
#include "game/characters/movement/nav_animation.h"
#include "game/characters/movement/nav_follow.h"
#include "game/characters/movement/nav_hybrid.h"
#include "game/characters/movement/nav_move_to_final_position.h"
#include "game/characters/movement/nav_raw.h"

namespace game {

void RegisterMovementTypes() {
    using engine::ComponentTypes;
    // The name is a string of its own: renaming a class doesn't change it, and whatever refers to
    // the component by name depends on it.
    ComponentTypes::Register<ActorMovement>("ActorMovement");
    ComponentTypes::Register<ActorControllerCrossbar>("ActorControllerCrossbar");
    ComponentTypes::Register<EngagedInPlace>("EngagedInPlace");
    ComponentTypes::Register<MovementDisabled>("MovementDisabled");
    // Their base KeyboardController has no entry, as it has no Frame and does nothing with the
    // keys by itself.
    ComponentTypes::Register<KeyboardAnimator>("KeyboardAnimator");
    ComponentTypes::Register<KeyboardRaw>("KeyboardRaw");
    ComponentTypes::Register<KeyboardHybrid>("KeyboardHybrid");
    ComponentTypes::Register<KeyboardWalk>("KeyboardWalk");
    ComponentTypes::Register<NavHybrid>("NavHybrid");
    ComponentTypes::Register<NavMoveToFinalPosition>("NavMoveToFinalPosition");
    ComponentTypes::Register<NavFollow>("NavFollow");
    ComponentTypes::Register<NavRaw>("NavRaw");
    ComponentTypes::Register<NavAnimation>("NavAnimation");
    ComponentTypes::Register<ClickController>("ClickController");
}

}  // namespace game
