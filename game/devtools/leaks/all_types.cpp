// A library of its own, since to compile this takes longer than all that one change of a header asks for otherwise.
#include "engine/core/held_size.h"
// Made by the build.
#include "known_types/all.h"
#include "known_types/digest.h"

extern "C" {

/// Of a program that was made of the same headers: no other can load this.
void MADE_OF_HEADERS();

void LearnAllTypes() {
    MADE_OF_HEADERS();
#define LEARN(Type) engine::HeldSize::Learn<Type>();
    KNOWN_TYPES(LEARN)
#undef LEARN
}

}  // extern "C"
