#pragma once

namespace game {

/// Makes this folder's part of the game known: its component types, and what it provides to the folders below.
void RegisterSpotTypes();

}  // namespace game
