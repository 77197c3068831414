/*
 * Reads a navigation mesh from its file and answers questions about it with Detour: the nearest
 * ground, the way between two places, and whether a straight line stays on the ground. A `Place`
 * from `Find` carries the polygon that `Path` and `IsClear` start from. Each question brings its
 * own mask of closed barriers, so the mesh itself doesn't change when one opens.
 */
#include "engine/navigation/navigation_mesh.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/navigation/mesh_file.h"

namespace engine {

struct NavigationMesh::Ways {
    /// What `mesh` works on.
    std::vector<unsigned char> data;
    // Works on `data` without owning it, so it is declared after it and destroyed before it.
    dtNavMesh mesh;
    dtNavMeshQuery query;
    Vec3 middle, size;

    explicit Ways(const MeshFile& file) : data(file.MakeDetourData()) {
        if (dtStatusFailed(mesh.init(data.data(), int(data.size()), 0)) || dtStatusFailed(query.init(&mesh, 2048)))
            throw JsonError("it is too large");
        Bounds bounds;
        for (uint32_t i = 0; i < file.points.size() / 3; ++i) bounds.Add(file.Point(i));
        middle = bounds.Center();
        size = bounds.Size();
    }

    static dtQueryFilter Open(uint32_t closed) {
        dtQueryFilter filter;
        // The product puts bit 0 of the mask on the first barrier's flag and bit n n places above
        // it. Polygons that bear one of these flags are left out.
        filter.setExcludeFlags(static_cast<unsigned short>(closed * MeshFile::kFirstBarrier));
        return filter;
    }
};

NavigationMesh::NavigationMesh(std::unique_ptr<Ways> ways) : ways_(std::move(ways)) {}
NavigationMesh::~NavigationMesh() = default;

std::shared_ptr<NavigationMesh> NavigationMesh::FromFile(std::string_view bytes, std::string_view name) {
    // A mesh that Detour refuses throws a JsonError too, so it ends like a malformed file: logged,
    // and null.
    try {
        MeshFile file;
        ReadRecord(Json::Parse(bytes), file);
        std::shared_ptr<NavigationMesh> mesh(new NavigationMesh(std::make_unique<Ways>(file)));
        mesh->barriers_ = std::move(file.barriers);
        return mesh;
    } catch (const JsonError& error) {
        Log::Error("The navigation mesh {} can't be read: {}", name, error.what());
        return nullptr;
    }
}

std::optional<NavigationMesh::Place> NavigationMesh::Find(Vec3 point, Vec3 reach, uint32_t closed) const {
    // This is false for what is no number, too.
    constexpr float kFarthest = MeshFile::kFarthest;
    const Vec3 far = point - ways_->middle;
    if (!(std::abs(far.x) < kFarthest && std::abs(far.y) < kFarthest && std::abs(far.z) < kFarthest))
        return std::nullopt;
    const dtQueryFilter filter = Ways::Open(closed);
    Place place;
    ways_->query.findNearestPoly(&point.x, &reach.x, &filter, &place.polygon, &place.point.x);
    // It looks through the boxes around the polygons, which reach further than these.
    const Vec3 away = place.point - point;
    const bool isInReach = std::abs(away.x) <= reach.x && std::abs(away.y) <= reach.y && std::abs(away.z) <= reach.z;
    // Detour leaves the polygon 0 where it finds none.
    return place.polygon && isInReach ? std::optional(place) : std::nullopt;
}

std::optional<NavigationMesh::Place> NavigationMesh::Find(Vec3 point, uint32_t closed) const {
    const Vec3 away = point - ways_->middle;
    // Wide enough for all of the ground: if that spans -10 to 10 and the point is at 30, the reach
    // is 30 + 20 = 50, and the far edge is 40 away.
    return Find(point, Vec3(std::abs(away.x), std::abs(away.y), std::abs(away.z)) + ways_->size, closed);
}

std::vector<Vec3> NavigationMesh::Path(const Place& from, const Place& to, uint32_t closed) const {
    constexpr int kMost = 256;
    const dtQueryFilter filter = Ways::Open(closed);
    dtPolyRef polygons[kMost];
    int count = 0;
    // When it can't get to the target, Detour gives the polygons up to the nearest one it reached,
    // so a count above 0 doesn't mean arrival.
    ways_->query.findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &filter, polygons, &count, kMost);
    if (count == 0) return {};
    Vec3 end = to.point;
    if (polygons[count - 1] != to.polygon) {
        // The last one it got to is near the target; from there it goes on as far as there is ground.
        Vec3 near;
        int more = 0;
        ways_->query.closestPointOnPoly(polygons[count - 1], &to.point.x, &near.x, nullptr);
        // It writes the polygons it crosses, beginning with the one it starts in, so they go over
        // the last entry. With a count of 5 and 3 more they fill 4 to 6, and the last is 5 + 3 - 2
        // = 6.
        ways_->query.moveAlongSurface(polygons[count - 1], &near.x, &to.point.x, &filter, &end.x, polygons + count - 1,
                                      &more, kMost - count + 1);
        const dtPolyRef last = polygons[count + more - 2];
        // Seen from above it may have got there, on another floor.
        ways_->query.getPolyHeight(last, &end.x, &end.y);
        // The search has led past that point, and back.
        ways_->query.findPath(from.polygon, last, &from.point.x, &end.x, &filter, polygons, &count, kMost);
        if (count == 0) return {};
    }

    std::vector<Vec3> corners(kMost);
    ways_->query.findStraightPath(&from.point.x, &end.x, polygons, count, &corners.front().x, nullptr, nullptr, &count,
                                  kMost);
    corners.resize(size_t(count));
    return corners;
}

bool NavigationMesh::IsClear(const Place& from, Vec3 to, uint32_t closed) const {
    const dtQueryFilter filter = Ways::Open(closed);
    float part = 0;
    Vec3 normal;
    int count = 0;
    ways_->query.raycast(from.polygon, &from.point.x, &to.x, &filter, &part, &normal.x, nullptr, &count, 0);
    // A ray that meets no edge leaves a huge number here. One that does leaves the part of the
    // line before the edge, from 0 to 1.
    return part > 1;
}

void ReadJson(const Json& json, std::shared_ptr<NavigationMesh>& mesh) {
    mesh = Resources::Instance().FindFor<NavigationMesh>(json, "navigation mesh");
}

}  // namespace engine
