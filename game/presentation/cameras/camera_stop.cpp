#include "game/presentation/cameras/camera_stop.h"

#include "engine/physics/collider.h"

namespace game {

void CameraStop::Created() {
    for (const auto* drawn : object().GetAllBelow<engine::MeshRenderer>(true)) {
        const std::string& name = drawn->object().Name();
        if (std::ranges::find(things, name.substr(0, name.find('_'))) == things.end()) continue;
        engine::Object& stop = engine::Object::New("CameraStop", &drawn->object());
        stop.SetLayer(engine::Layers::kIgnoreRaycast);
        auto& shape = stop.Add<engine::MeshCollider>();
        shape.isTrigger = true;
        shape.mesh = drawn->mesh;
    }
}

}  // namespace game
