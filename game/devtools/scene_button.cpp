/*
 * Ties a scene change to the button on the same object; without a button, nothing happens.
 */
#include "game/devtools/scene_button.h"

#include "engine/scene/world.h"

namespace game {

void SceneButton::Start() {
    if (auto* button = Get<engine::Button>()) button->onClick.Add(engine::Bind<&SceneButton::Go>(this));
}
void SceneButton::Go() { engine::World::Instance().LoadSingle(scene).Drop(); }

}  // namespace game
