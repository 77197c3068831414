#pragma once

namespace game {

/// The component types of this folder that scene data may name, and the game's layers.
void RegisterCoreTypes();

}  // namespace game
