#pragma once

namespace game {

/// Has `HeldSize` know every class that stands in a header of the engine or of the game. They are in a library beside
/// the program; one that is missing or made of other headers is built first, which takes half a minute. Throws
/// `std::runtime_error` when there is none that fits the program.
void LearnTypes();

}  // namespace game
