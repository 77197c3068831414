#include "game/presentation/cameras/camera_stop.h"

#include "engine/physics/collider.h"
#include "game/presentation/cameras/see_through.h"

namespace game {

namespace {

std::string WithoutNumber(const std::string& name) {
    const size_t end = name.find_last_not_of("0123456789");
    return end + 1 < name.size() && name[end] == '_' ? name.substr(0, end) : name;
}

}  // namespace

void CameraStop::Created() {
    for (const auto* drawn : object().GetAllBelow<engine::MeshRenderer>(true)) {
        const std::string name = WithoutNumber(drawn->object().Name());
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
