/*
 * Tests a ray against a thing's drawn mesh instead of its larger solid. IsAir finds the drawn
 * thing by the solid's name and asks SeenAt, which builds a collider from the mesh for that one
 * question and destroys it before it returns.
 */
#include "game/presentation/cameras/seen_along.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh.h"

namespace game {

std::optional<float> SeenAt(const engine::Ray& ray, engine::Object& thing) {
    const auto* drawn = thing.Get<engine::MeshRenderer>();
    if (!drawn) return std::nullopt;
    engine::Object& object = engine::Object::New("Shape", &thing);
    auto& shape = object.Add<engine::MeshCollider>();
    shape.isTrigger = true;
    shape.mesh = drawn->mesh;
    const auto met = shape.Raycast(ray);
    DestroyNow(&object);
    return met ? std::optional(met->distance) : std::nullopt;
}

bool IsAir(const engine::Ray& ray, const engine::Object& solid) {
    constexpr std::string_view kSolid = "_col";
    const std::string& name = solid.Name();
    if (!solid.Parent() || !name.ends_with(kSolid)) return false;
    // For "house_col" this looks for "house" under the same parent.
    engine::Object* thing = solid.Parent()->Child(name.substr(0, name.size() - kSolid.size()));
    return thing && thing->Get<engine::MeshRenderer>() && !SeenAt(ray, *thing);
}

}  // namespace game
