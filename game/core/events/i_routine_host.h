#pragma once

#include "engine/scene/component.h"

namespace game {

/// Knows the component whose routines go on while modules come and go.
class IRoutineHost {
public:
    virtual ~IRoutineHost() = default;
    virtual engine::Component* RoutineHost() const = 0;
};

}  // namespace game
