/*
 * Measures what an object shows and works out the scale and offset that fit it into a box, without
 * applying them.
 */
#include "game/presentation/displays/place/object_scale_service.h"

#include "engine/render/mesh.h"
#include "engine/widgets/panel.h"

namespace game {

using engine::Object;

namespace {

/// Objects that are off count nothing, whatever those above them are.
void AddMeshes(const Object& object, engine::Bounds& bounds) {
    if (object.IsActiveSelf())
        if (const auto* mesh = object.Get<engine::MeshRenderer>()) bounds.Add(mesh->WorldBounds());
    for (const Object* child : object.Children()) AddMeshes(*child, bounds);
}

}  // namespace

ObjectScaleService::Fit ObjectScaleService::GetScale(engine::Vec3 target, Object& object) {
    const engine::Vec3 place = object.Position();
    // At the origin, the world bounds are relative to the object's own place. It is put back after
    // measuring.
    object.SetPosition({});
    engine::Bounds bounds;
    AddMeshes(object, bounds);
    if (const auto widgets = engine::WidgetBounds(object, object)) {
        bounds.Add(engine::Vec3(widgets->x, widgets->y, 0));
        bounds.Add(engine::Vec3(widgets->Right(), widgets->Top(), 0));
    }
    object.SetPosition(place);

    const engine::Vec3 size = bounds.Size();
    float factor = INFINITY;
    // A size of 1, 4, 0 in a box of 2, 2, 2 gives 2, 0.5 and infinity. The flat side is skipped
    // and the smallest, 0.5, is taken, so no side sticks out.
    for (const float ratio : {target.x / size.x, target.y / size.y, target.z / size.z})
        if (std::isfinite(ratio)) factor = std::min(factor, ratio);
    if (!std::isfinite(factor)) factor = 1;
    return {.scale = object.LocalScale() * factor, .offset = bounds.Center() * -factor};
}

}  // namespace game
