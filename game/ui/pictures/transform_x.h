#pragma once

#include "engine/scene/object.h"

namespace game {

class TransformX {
public:
    /// The first descendant of this name, a direct child before all others; none when there is none. `activeOnly` leaves
    /// out what lies below direct children that are off, but nothing further down.
    static engine::Object* FindChildRecursively(const engine::Object& transform, std::string_view name,
                                                bool activeOnly = false);
};

}  // namespace game
