/*
 * Finds the script item that a tap's ray is meant for, and tells when the player walks into one.
 * `Meant` first measures how far the ray gets before something seen stops it, then lets each thing
 * judge by its own mesh bounds in `IsMeant`, so the ray needn't hit a collider of the thing. The
 * contact methods work apart from that: they keep `isPlayerThere`, and dispatch the item's id on
 * entry.
 */
#include "game/presentation/displays/place/script_item_view.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "engine/render/mesh.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_event.h"
#include "game/characters/actor_view.h"
#include "game/core/common_tags.h"
#include "game/core/events/dispatcher.h"
#include "game/presentation/cameras/sight.h"

namespace game {

bool ScriptItemView::IsMeant(const engine::Ray& ray, float reach) const {
    // Metres: about a fingertip's on the thing, and what the thing may stand in, such as a fountain's edge.
    constexpr float kNear = 0.5f, kSurroundings = 1.5f;
    engine::Bounds seen;
    for (const engine::MeshRenderer* mesh : object().GetAllBelow<engine::MeshRenderer>()) seen.Add(mesh->WorldBounds());
    if (seen.IsEmpty()) return false;
    // How far along the ray its nearest point to the centre lies; this is in metres only if the
    // direction has length 1. It is negative for a thing behind the origin, which the last line
    // refuses.
    const float distance = Dot(seen.Center() - ray.origin, ray.direction);
    const engine::Vec3 met = ray.At(distance);
    // A tall thing counts all the way up.
    const engine::Vec3 nearest{seen.Center().x, std::clamp(met.y, seen.min.y, seen.max.y), seen.Center().z};
    // With something seen at 4 m, a thing at 5.4 m still counts, one at 5.6 m doesn't.
    return distance > 0 && distance < reach + kSurroundings && Distance(nearest, met) < kNear;
}

const ScriptItemView* ScriptItemView::Meant(const engine::Ray& ray) {
    const auto things = engine::World::Instance().FindAll<ScriptItemView>();
    if (things.empty()) return nullptr;
    // People's hulls are wider than they are.
    constexpr float kHalfHead = 0.15f;
    const auto seen = Sight::First(ray, [&](const ActorView& person) {
        return Sight::GoesAlong(person) || Sight::Beside(ray, person.object()) > kHalfHead;
    });
    // Where nothing is seen, only the nearness to the ray decides.
    const float reach = seen ? seen->distance : INFINITY;
    const auto meant = std::ranges::find_if(things, [&](const auto* thing) { return thing->IsMeant(ray, reach); });
    return meant == things.end() ? nullptr : *meant;
}

void ScriptItemView::OnEnter(engine::Collider& other) {
    if (other.object().Tag() != CommonTags::Player) return;
    isPlayerThere = true;
    Dispatcher::Instance().Dispatch(AdvEvent::SCRIPT_ITEM_TRIGGERED, itemID);
}

void ScriptItemView::OnLeave(engine::Collider& other) {
    if (other.object().Tag() == CommonTags::Player) isPlayerThere = false;
}

}  // namespace game
