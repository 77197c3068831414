#pragma once

#include "engine/widgets/touch/focus_order.h"

namespace engine::focus {

/// What an arrow key leads to from a thing: what stands nearest in its direction, whatever that belongs to. None where
/// nothing does, and where the thing has its own use for the key, such as a slider. A way back, see `BackKey`, stands
/// only right beside or in line.
Object* Next(const Object& from, Key arrow, const std::vector<Object*>& things);

}  // namespace engine::focus
