#include "game/devtools/leaks/known_types.h"

#include "engine/core/held_size.h"
// Made by the build.
#include "known_types/all.h"

namespace game {

void LearnTypes() {
#define LEARN(Type) engine::HeldSize::Learn<Type>();
    KNOWN_TYPES(LEARN)
#undef LEARN
}

}  // namespace game
