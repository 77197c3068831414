#pragma once

#include "engine/scene/object.h"

namespace game {

/// Marks the object below which a scene keeps what belongs to its activities. It does nothing itself.
class ActivityDataManager : public engine::Component {};

}  // namespace game
