#include "game/presentation/cameras/camera_stop.h"

#include "engine/physics/collider.h"
#include "game/presentation/cameras/see_through.h"

namespace game {

void CameraStop::Created() {
    for (const auto* drawn : object().GetAllBelow<engine::MeshRenderer>(true)) {
        const std::string name = drawn->object().Name().substr(0, drawn->object().Name().find('_'));
        const bool isSeenThrough = std::ranges::count(seeThrough, name) > 0;
        if (!isSeenThrough && std::ranges::count(things, name) == 0) continue;
        engine::Object& stop = engine::Object::New("CameraStop", &drawn->object());
        stop.SetLayer(engine::Layers::kIgnoreRaycast);
        auto& shape = stop.Add<engine::MeshCollider>();
        shape.isTrigger = true;
        shape.mesh = drawn->mesh;
        if (isSeenThrough) stop.Add<SeeThrough>();
    }
}

}  // namespace game
