#pragma once

#include "engine/scene/object.h"

namespace engine::widgets {

/// Sets the object's own flag. Switched on with no direct child active, it switches its children on likewise.
void SetActive(Object& object, bool on);
/// A copy of a template as last child, at the parent's place and on its layer.
Object& AddChild(Object& parent, const Object& original);

}  // namespace engine::widgets
