/*
 * Sends an object's navigating controllers to the spot in the scene under a fresh press: a ray
 * from the main camera through the pressed point finds it, and each INav collected at start gets
 * it as its destination.
 */
#include "game/characters/movement/click_controller.h"

#include "engine/device/input.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"

namespace game {

void ClickController::Start() {
    for (INav* nav : object().GetAll<INav>()) navs_.emplace_back(nav);
}

void ClickController::Frame() {
    for (const engine::Touch& touch : engine::Input::Instance().Touches())
        if (touch.phase == engine::Touch::Phase::Began && (touch.id == 0 || touch.id == -1))
            ChooseNextLocation(touch.position);
}

void ClickController::ChooseNextLocation(engine::Vec2 pointer) {
    const engine::Camera* camera = engine::Camera::Main();
    const auto hit = camera ? engine::Physics::Instance().Raycast(camera->ScreenRay(pointer)) : std::nullopt;
    // A missing camera ends here like a ray that hits nothing, and the destinations stay as they
    // were.
    if (!hit) return;
    for (const engine::Ref<INav>& nav : navs_)
        if (nav) nav->navInfo().NavigateTo(hit->point, engine::Quat());
}

}  // namespace game
