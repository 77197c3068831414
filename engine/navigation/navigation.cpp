/*
 * Answers where one can walk by asking the enabled surfaces in turn, and keeps the lists of those
 * surfaces and of what stands in the way. Components put bare pointers to themselves into these
 * lists when they are switched on and take them out when switched off. A path comes from a
 * surface's mesh first, with the standing barriers shut, and is then bent round whoever stands on
 * it.
 */
#include "engine/navigation/navigation.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/navigation/mesh_maker.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/navigation/way_round.h"
#include "engine/physics/collider.h"

namespace engine {

namespace {

/// Whoever wants to go from there may be beside the ground, on a chair for example.
constexpr Vec3 kNear(1, 2, 1);
/// Further off, others who walk will be elsewhere by the time one gets there.
constexpr float kHeed = 4;
/// What people like to leave between them.
constexpr float kRoom = 0.1f;

}  // namespace

// What is in the way

void InTheWay::Enabled() { Navigation::Instance().inTheWay_.push_back(this); }
void InTheWay::Disabled() { std::erase(Navigation::Instance().inTheWay_, this); }

// NavigationSurface

void NavigationSurface::Enabled() { Navigation::Instance().surfaces_.push_back(this); }
void NavigationSurface::Disabled() { std::erase(Navigation::Instance().surfaces_, this); }

void NavigationSurface::Start() {
    if (!mesh) Guarded("NavigationSurface", [&] {
        mesh = NavigationMesh::FromFile(MakeNavigationMesh(GroundOfScenes()), Name());
    });
    if (!mesh) return;
    const auto colliders = object().GetAllBelow<Collider>(true);
    // A name without a collider still takes its place, as null, so that index n stays bit n of the
    // mesh's mask.
    for (const std::string& name : mesh->Barriers()) {
        const auto barrier = std::ranges::find(colliders, name, &Collider::Name);
        barriers_.push_back(barrier == colliders.end() ? nullptr : *barrier);
    }
}

// With barriers 0 and 2 on and 1 off this gives 1 + 4 = 5. A missing one leaves its bit clear, so
// ways lead through it.
uint32_t NavigationSurface::Closed() const {
    uint32_t closed = 0;
    for (size_t i = 0; i < barriers_.size(); ++i)
        if (barriers_[i] && barriers_[i]->IsOn()) closed |= 1u << i;
    return closed;
}

// Navigation

Navigation& Navigation::Instance() { return Single<Navigation>(); }

std::vector<Vec3> Navigation::Path(Vec3 from, Vec3 to, const Object* walker) {
    for (const NavigationSurface* surface : surfaces_) {
        if (!surface->mesh) continue;
        const NavigationMesh& mesh = *surface->mesh;
        const uint32_t closed = surface->Closed();
        const auto start = mesh.Find(from, kNear, closed);
        if (!start) continue;
        // A target far from the ground still gets a way, to the ground nearest to it. The start
        // gets no such second try.
        auto end = mesh.Find(to, kNear, closed);
        if (!end) end = mesh.Find(to, closed);
        if (!end) continue;

        std::vector<Standing> others;
        for (const InTheWay* other : inTheWay_) {
            const Vec3 position = other->object().Position();
            // Without a walker, an empty `makesWayFor` must not count as a match, hence the check
            // for null before it.
            if (&other->object() == walker || (walker && other->makesWayFor == walker)) continue;
            if (!other->Stays() && Distance(position, from) > kHeed) continue;
            const float touching = other->radius + NavigationMesh::kRadius;
            others.push_back({position, other->height, touching, touching + kRoom});
        }
        return LeadRound(mesh.Path(*start, *end, closed), std::move(others), mesh, closed,
                         walker ? walker->Forward() : Vec3());
    }
    return {};
}

bool Navigation::IsReachable(Vec3 from, Vec3 to) {
    for (const NavigationSurface* surface : surfaces_) {
        if (!surface->mesh) continue;
        const NavigationMesh& mesh = *surface->mesh;
        const uint32_t closed = surface->Closed();
        const auto start = mesh.Find(from, kNear, closed), end = mesh.Find(to, kNear, closed);
        if (!start || !end) continue;
        const std::vector<Vec3> way = mesh.Path(*start, *end, closed);
        // Where no way leads there the path ends at the nearest point instead, so its last corner
        // tells whether it arrived.
        if (!way.empty() && Distance(way.back(), end->point) < 0.1f) return true;
    }
    return false;
}

std::optional<Vec3> Navigation::Nearest(Vec3 point, float radius) {
    std::optional<Vec3> nearest;
    for (const NavigationSurface* surface : surfaces_) {
        const auto place = surface->mesh ? surface->mesh->Find(point, Vec3::One() * radius) : std::nullopt;
        // The reach is a box, whose corners lie further off than the radius. Each find shrinks the
        // radius, so a later surface must offer something at least as near.
        if (!place || Distance(place->point, point) > radius) continue;
        radius = Distance(place->point, point);
        nearest = place->point;
    }
    return nearest;
}

}  // namespace engine
