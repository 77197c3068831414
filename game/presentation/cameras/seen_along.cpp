#include "game/presentation/cameras/seen_along.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh.h"

namespace game {

bool IsSeenAlong(const engine::Ray& ray, engine::Object& thing) {
    const auto* drawn = thing.Get<engine::MeshRenderer>();
    if (!drawn) return false;
    engine::Object& object = engine::Object::New("Shape", &thing);
    auto& shape = object.Add<engine::MeshCollider>();
    shape.isTrigger = true;
    shape.mesh = drawn->mesh;
    const bool isMet = shape.Raycast(ray).has_value();
    DestroyNow(&object);
    return isMet;
}

bool IsAir(const engine::Ray& ray, const engine::Object& solid) {
    constexpr std::string_view kSolid = "_col";
    const std::string& name = solid.Name();
    if (!solid.Parent() || !name.ends_with(kSolid)) return false;
    engine::Object* thing = solid.Parent()->Child(name.substr(0, name.size() - kSolid.size()));
    return thing && thing->Get<engine::MeshRenderer>() && !IsSeenAlong(ray, *thing);
}

}  // namespace game
