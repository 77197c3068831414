#pragma once

#include <memory>
#include <string>

#include "engine/core/instances.h"

namespace engine {
class Texture;
}

namespace game {

/// Tells a module which activity it plays: set right before the module is loaded.
class MiniGameDataModel {
public:
    static MiniGameDataModel& Instance() { return engine::Single<MiniGameDataModel>(); }

    std::string activity = "words1_task1";
    std::string label;
    int stars = 0;
    std::shared_ptr<engine::Texture> background;
    float backgroundAspect = 0;
    std::string backgroundURL;
    std::string parameters;
};

}  // namespace game
