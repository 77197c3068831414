#pragma once

#include "engine/scene/object.h"

namespace engine {

/// The nearest active object of this name below another: a body may be one of several, of which one shows.
Object* FindPart(const Object& root, std::string_view name);

}  // namespace engine
