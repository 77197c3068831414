#pragma once

namespace game {

/// Has `HeldSize` know every class that stands in a header of the engine or of the game.
void LearnTypes();

}  // namespace game
