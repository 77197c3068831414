#pragma once

#include "engine/scene/object.h"

namespace game {

/// Where to look at somebody: at their face, else where a camera that follows them looks, else at where they stand.
engine::Vec3 LookPoint(const engine::Object& body);

}  // namespace game
