#pragma once

#include <string>

namespace engine {
class Object;
}

namespace game {

struct LevelUtilities {
    /// Puts the root objects of a loaded scene below `root`, where they are, so that they go with it.
    static void GatherGameObjects(engine::Object* root, const std::string& sceneName);
};

}  // namespace game
