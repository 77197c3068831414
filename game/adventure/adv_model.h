#pragma once

#include <string>

#include "engine/core/instances.h"

namespace game {

/// The running adventure.
class AdvModel {
public:
    static AdvModel& Instance() { return engine::Single<AdvModel>(); }

    /// The activity that it plays; empty while none runs.
    std::string id;
};

}  // namespace game
