#pragma once

namespace game {

/// Everything that scenes and templates can name, the engine's components included.
void RegisterTypes();

}  // namespace game
