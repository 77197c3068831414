#pragma once

namespace game {

/// Makes this folder's component types known.
void RegisterLoaderTypes();

}  // namespace game
