#include "game/presentation/displays/place/person_tap.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/characters/actor_view.h"
#include "game/core/common_tags.h"
#include "game/core/store/globals.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/seen_along.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/script_item_view.h"

namespace game {

namespace {

constexpr float kReach = 100;

struct Sight {
    /// The first one there, if any.
    const ActorView* person = nullptr;
    /// How far one sees past people.
    float reach = kReach;
};

/// What the player sees along a ray.
Sight Along(const engine::Ray& ray) {
    Sight sight;
    for (const engine::RayHit& hit :
         engine::Physics::Instance().RaycastAll(ray, kReach, kInSight, engine::Physics::Triggers::Ignore)) {
        const engine::Object& met = hit.collider->object();
        if (const auto* person = met.GetAbove<ActorView>()) {
            if (!sight.person) sight.person = person;
        } else if (!IsAir(ray, met) && !SeeThrough::IsGone(met)) {
            sight.reach = hit.distance;
            break;
        }
    }
    return sight;
}

/// A thing that a script has put there may lie before somebody, or be seen past them: people's hulls are wider than
/// they are.
bool IsForThing(const engine::Ray& ray, const engine::Object& person) {
    constexpr float kHalfHead = 0.15f;
    const engine::Vec3 to = person.Position() - ray.origin;
    const engine::Vec2 way = engine::Vec2{ray.direction.x, ray.direction.z}.Normalized();
    float reach = to.Length();
    if (std::abs(to.x * way.y - to.z * way.x) > kHalfHead) reach = Along(ray).reach;
    return std::ranges::any_of(engine::World::Instance().FindAll<ScriptItemView>(),
                               [&](const ScriptItemView* thing) { return thing->IsMeant(ray, reach); });
}

/// Where several goals share a place, the one whose mark is seen: the one to do now, or else the last in the panel.
GoalIndicatorView* MarkOf(const ActorView& person) {
    GoalIndicatorView* mark = nullptr;
    for (GoalIndicatorView* one : engine::World::Instance().FindAll<GoalIndicatorView>()) {
        if (one->IsTalkWith(person.actorID)) return one;
        if (one->StandsOver(person.object().Position()) && !(mark && mark->IsPresent())) mark = one;
    }
    return mark;
}

}  // namespace

void PersonTap::OnClick() {
    const engine::Camera* camera = engine::Camera::Main();
    // Who looks for words wants to know what the person is called.
    if (!camera || Globals::Instance().Get<bool>("runtime.touchtag.enabled")) return;
    const engine::Vec2 tap = engine::TouchEvents::Instance().LastPosition();
    // Whoever stands far away is narrower than a finger.
    const float finger = engine::TouchEvents::DragThreshold();
    for (const engine::Vec2 beside :
         {engine::Vec2{}, engine::Vec2{-finger, 0}, engine::Vec2{finger, 0}, {0, -finger}, {0, finger}}) {
        const ActorView* person = Along(camera->ScreenRay(tap + beside)).person;
        if (!person || person->object().Tag() == CommonTags::Player) continue;
        if (IsForThing(camera->ScreenRay(tap), person->object())) return;
        if (GoalIndicatorView* mark = MarkOf(*person)) return mark->onClick();
    }
}

}  // namespace game
