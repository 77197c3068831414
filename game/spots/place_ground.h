#pragma once

#include <string_view>

#include "engine/navigation/ground.h"

namespace engine {
class Model;
}

namespace game {

/// Of a place's model, by the names of its objects.
engine::Ground GroundOf(const engine::Model& place);
/// Whether an object of a place's model marks where people stand.
bool IsStandingPlace(std::string_view objectName);

}  // namespace game
