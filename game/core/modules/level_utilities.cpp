/*
 * Moves the root objects of one loaded scene below a given object; a missing object, name or scene
 * is logged as an error and nothing moves.
 */
#include "game/core/modules/level_utilities.h"

#include "engine/core/log.h"
#include "engine/scene/world.h"

namespace game {

using engine::Log;

void LevelUtilities::GatherGameObjects(engine::Object* root, const std::string& sceneName) {
    if (!root) return Log::Error("LevelUtilities - GatherGameObjects: Root gameobject for gathering cannot be null");
    if (sceneName.empty()) return Log::Error("LevelUtilities - GatherGameObjects: scene name cannot be null or empty");
    const engine::Scene* scene = engine::World::Instance().Find(sceneName);
    if (!scene) return Log::Error("LevelUtilities - GatherGameObjects: invalid scene found for {}", sceneName);
    // A copy, since an object that gets a parent stops being a root while the loop still runs.
    const std::vector<engine::Object*> roots(scene->Roots().begin(), scene->Roots().end());
    // `root` may lie in this scene itself and can't go below itself.
    for (engine::Object* object : roots)
        if (object != root) object->SetParent(root, true);
}

}  // namespace game
