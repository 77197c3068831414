/*
 * Sorts what stands below its object by name, as it is created. Solids named in `panes` change
 * their layer; drawn things named in the other lists get a child with a trigger in the shape of
 * their mesh. Those that may vanish also get a `SeeThrough` on that same child, where the rays of
 * `ClearView` find it.
 */
#include "game/presentation/cameras/camera_stop.h"

#include "engine/physics/collider.h"
#include "game/presentation/cameras/see_through.h"

namespace game {

namespace {

constexpr std::string_view kSolid = "_col";

// "tree_2_col" becomes "tree_2" and then "tree"; "tree2" stays, since digits count as a number
// only behind an underscore.
std::string WithoutNumber(std::string name) {
    if (name.ends_with(kSolid)) name.resize(name.size() - kSolid.size());
    const size_t end = name.find_last_not_of("0123456789");
    return end + 1 < name.size() && name[end] == '_' ? name.substr(0, end) : name;
}

}  // namespace

void CameraStop::Created() {
    for (const auto* solid : object().GetAllBelow<engine::Collider>(true))
        if (std::ranges::count(panes, WithoutNumber(solid->object().Name())) > 0)
            solid->object().SetLayer(engine::Layers::kTransparentFX);
    for (const auto* drawn : object().GetAllBelow<engine::MeshRenderer>(true)) {
        const std::string name = WithoutNumber(drawn->object().Name());
        const bool isHouse = std::ranges::count(houses, name) > 0;
        const bool isSeenThrough = isHouse || std::ranges::count(seeThrough, name) > 0;
        if (!isSeenThrough && std::ranges::count(things, name) == 0) continue;
        engine::Object& stop = engine::Object::New("CameraStop", &drawn->object());
        stop.SetLayer(engine::Layers::kIgnoreRaycast);
        auto& shape = stop.Add<engine::MeshCollider>();
        shape.isTrigger = true;
        shape.mesh = drawn->mesh;
        if (!isSeenThrough) continue;
        const engine::Object* place = drawn->object().Parent();
        auto& thing = stop.Add<SeeThrough>();
        thing.isHouse = isHouse;
        // By the full name, number included: "tree_2" must get its own solid, not that of
        // "tree_1".
        thing.solid = place ? place->Child(drawn->object().Name() + "_col") : nullptr;
    }
}

}  // namespace game
