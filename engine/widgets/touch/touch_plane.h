#pragma once

#include "engine/scene/object.h"

namespace engine {

/// Where a point of the screen, in pixels, lies in an object's own space on its plane, for the camera that the current
/// touch came through.
Vec2 OnPlaneOf(const Object& object, Vec2 screenPoint);

}  // namespace engine
