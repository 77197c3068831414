/*
 * Searches a tree of objects by name, depth first: at each object its direct children are tried
 * before the search enters their subtrees in order.
 */
#include "game/ui/pictures/transform_x.h"

namespace game {

engine::Object* TransformX::FindChildRecursively(const engine::Object& transform, std::string_view name, bool activeOnly) {
    if (engine::Object* child = transform.Child(name)) return child;
    for (const engine::Object* child : transform.Children())
        if (!activeOnly || child->IsActive())
            if (engine::Object* found = FindChildRecursively(*child, name)) return found;
    return nullptr;
}

}  // namespace game
