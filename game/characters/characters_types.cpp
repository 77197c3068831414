/*
 * Registers the types of characters by calling the registrations for animation, avatar and
 * movement in turn.
 */
#include "game/characters/characters_types.h"

#include "game/characters/animation/character_animation_types.h"
#include "game/characters/avatar/avatar_types.h"
#include "game/characters/movement/movement_types.h"

namespace game {

void RegisterCharactersTypes() {
    RegisterCharacterAnimationTypes();
    RegisterAvatarTypes();
    RegisterMovementTypes();
}

}  // namespace game
