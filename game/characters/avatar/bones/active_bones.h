#pragma once

#include "engine/scene/object.h"

namespace game {

/// The object and all below it that is active, parents first.
std::vector<engine::Object*> ActiveBones(engine::Object& object);

}  // namespace game
