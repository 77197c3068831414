/*
 * Checks an object's direct children by name before searching below them one after another,
 * passing over inactive ones with all they hold.
 */
#include "engine/animation/body_parts.h"

namespace engine {

Object* FindPart(const Object& root, std::string_view name) {
    for (Object* child : root.Children())
        if (child->IsActive() && child->Name() == name) return child;
    for (Object* child : root.Children())
        if (Object* found = child->IsActive() ? FindPart(*child, name) : nullptr) return found;
    return nullptr;
}

}  // namespace engine
