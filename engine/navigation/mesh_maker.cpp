/*
 * Builds a walkable mesh from a `Ground` with Recast and gives it as the JSON text of a
 * `MeshFile`. Triangles become solid cells, these become open floor, the floor is split into
 * regions, and their outlines become polygons; each stage reads what an earlier one made, so the
 * order is fixed. Barriers are marked on the floor as areas of their own, so that their places
 * become separate polygons. If there are spots, the result is loaded once as a `NavigationMesh`,
 * and polygons without a way to them are dropped.
 */
#include "engine/navigation/mesh_maker.h"

#include <recastnavigation/Recast.h>

#include <memory>
#include <numeric>
#include <stdexcept>

#include "engine/core/format.h"
#include "engine/navigation/mesh_file.h"
#include "engine/navigation/navigation_mesh.h"

namespace engine {

namespace {

constexpr float kCell = MeshFile::kCell, kCellHeight = MeshFile::kCellHeight;
/// Who walks there: as tall, up such steps and slopes.
constexpr float kHeight = 1.85f, kStep = 0.35f, kSlope = 60;

// For lengths along the ground only, as cells are half as high as they are wide. 0.5 gives 5.
int Cells(float length) { return int(std::lround(length / kCell)); }

void Check(bool done) {
    if (!done) throw std::runtime_error("nobody could stand there");
}

/// Recast's own things, freed as it wants.
template <auto Make, auto Free>
auto Made() {
    using Type = std::remove_pointer_t<decltype(Make())>;
    // With the deleter in the type, each thing is freed by its own function when it goes out of
    // scope, also when a `Check` throws.
    return std::unique_ptr<Type, decltype([](Type* made) { Free(made); })>(Make());
}

std::string ToText(const MeshFile& file) {
    const auto list = [](const std::vector<uint32_t>& numbers) {
        Json::Array items;
        for (const uint32_t number : numbers) items.emplace_back(int64_t(number));
        return items;
    };
    Json::Array polygons;
    for (const auto& polygon : file.polygons) polygons.emplace_back(list(polygon));
    const auto [x, y, z] = file.corner;
    return Json(JsonObject{{"corner", Json::Array{x, y, z}},
                           {"barriers", Json::Array(file.barriers.begin(), file.barriers.end())},
                           {"points", list(file.points)},
                           {"polygons", std::move(polygons)}})
        .Dump();
}

/// The convex outline, seen from above, of the points and all that is as near to them as people keep from walls.
std::vector<Vec3> OutlineAround(const std::vector<Vec3>& points) {
    // Eight points go around each one, so that a barrier of a single point has an area too.
    std::vector<Vec3> near;
    for (const Vec3& point : points)
        for (float angle = 0; angle < 360; angle += 45)
            near.push_back(point + Quat::AroundAxis(Vec3::Up(), angle) * Vec3(0, 0, NavigationMesh::kRadius));
    std::ranges::sort(near, {}, [](const Vec3& point) { return std::pair(point.x, point.z); });
    std::vector<Vec3> outline;
    // Once there and once back, leaving out whatever would make a hollow.
    for (int way = 0; way < 2; ++way) {
        // The second way must not take back corners of the first, so only those from here on can
        // go.
        const size_t first = outline.size();
        for (const Vec3& point : near) {
            while (outline.size() >= first + 2 &&
                   Cross(outline.back() - outline[outline.size() - 2], point - outline.back()).y <= 0)
                outline.pop_back();
            outline.push_back(point);
        }
        outline.pop_back();
        std::ranges::reverse(near);
    }
    return outline;
}

/// Gives the barriers' places areas of their own, from 1 on.
void MarkBarriers(rcContext& context, const Ground& ground, rcCompactHeightfield& field) {
    // Numbers up to 15 also keep clear of `RC_WALKABLE_AREA`, which is 63.
    if (ground.barriers.size() > MeshFile::kMostBarriers)
        throw std::runtime_error(Format("{} barriers are too many", ground.barriers.size()));
    for (size_t i = 0; i < ground.barriers.size(); ++i) {
        const std::vector<Vec3>& points = ground.barriers[i].points;
        // A barrier needs at least one point. Its foot is taken a step lower, so that floor just
        // below it counts: a foot at 1 marks from 0.65 up.
        const auto [low, high] = std::ranges::minmax(points, {}, &Vec3::y);
        const std::vector<Vec3> outline = OutlineAround(points);
        rcMarkConvexPolyArea(&context, &outline.front().x, int(outline.size()), low.y - kStep, high.y,
                             static_cast<unsigned char>(i + 1), field);
    }
}

/// Leaves out the polygons that no way joins with one of the spots.
void LeaveOutUnreached(MeshFile& file, const std::vector<Vec3>& spots) {
    const auto mesh = NavigationMesh::FromFile(ToText(file), "of all ground");
    Check(mesh != nullptr);
    // Two places count as joined if the path's last point comes within 0.1 of the goal, so `Path`
    // must give at least one point.
    const auto isJoined = [&](const NavigationMesh::Place& one, const NavigationMesh::Place& other) {
        return Distance(mesh->Path(one, other).back(), other.point) < 0.1f;
    };
    // One for all that are joined with each other.
    std::vector<NavigationMesh::Place> starts;
    for (const Vec3& spot : spots)
        if (const auto place = mesh->Find(spot, Vec3::One());
            place && std::ranges::none_of(starts, [&](const auto& start) { return isJoined(start, *place); }))
            starts.push_back(*place);
    // The points all stay, even unused ones, so that the corners of the remaining polygons keep
    // their places.
    std::erase_if(file.polygons, [&](const std::vector<uint32_t>& polygon) {
        Vec3 middle;
        for (const uint32_t corner : std::span(polygon).subspan(1)) middle += file.Point(corner);
        // The first number is the barrier, hence one less to divide by.
        const auto place = mesh->Find(middle / float(polygon.size() - 1), Vec3::One());
        return !place || std::ranges::none_of(starts, [&](const auto& start) { return isJoined(start, *place); });
    });
}

}  // namespace

std::string MakeNavigationMesh(const Ground& ground) {
    Bounds bounds;
    for (const Vec3& point : ground.triangles) bounds.Add(point);
    // Without triangles there is no first point to take the address of further down.
    Check(!bounds.IsEmpty());
    int width = 0, depth = 0;
    rcCalcGridSize(&bounds.min.x, &bounds.max.x, kCell, &width, &depth);

    rcContext context(false);
    const auto solid = Made<&rcAllocHeightfield, &rcFreeHeightField>();
    Check(rcCreateHeightfield(&context, *solid, width, depth, &bounds.min.x, &bounds.max.x, kCell, kCellHeight));
    const int count = int(ground.triangles.size() / 3);
    // Triangles that are too steep keep this area: nobody walks on them, but they still stand in
    // the way.
    std::vector<unsigned char> areas(size_t(count), RC_NULL_AREA);
    std::vector<int> corners(size_t(count) * 3);
    std::iota(corners.begin(), corners.end(), 0);
    const float* points = &ground.triangles.front().x;
    rcMarkWalkableTriangles(&context, kSlope, points, int(corners.size()), corners.data(), count, areas.data());
    // The height is rounded up, so that no lower gap passes: 37 cells, and 7 for a step.
    const int height = int(std::ceil(kHeight / kCellHeight)), step = int(std::lround(kStep / kCellHeight));
    Check(rcRasterizeTriangles(&context, points, areas.data(), count, *solid, step));
    // This one opens spans and the next two close some. After them it could open again what they
    // had closed.
    rcFilterLowHangingWalkableObstacles(&context, step, *solid);
    rcFilterLedgeSpans(&context, height, step, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);

    const auto open = Made<&rcAllocCompactHeightfield, &rcFreeCompactHeightfield>();
    Check(rcBuildCompactHeightfield(&context, height, step, *solid, *open));
    // Keeps people off walls, though not off barriers, which is why `OutlineAround` adds the same
    // radius.
    Check(rcErodeWalkableArea(&context, Cells(NavigationMesh::kRadius), *open));
    MarkBarriers(context, ground, *open);
    Check(rcBuildDistanceField(&context, *open));
    Check(rcBuildRegions(&context, *open, 0, Cells(0.5f) * Cells(0.5f), Cells(2) * Cells(2)));

    const auto outlines = Made<&rcAllocContourSet, &rcFreeContourSet>();
    // With corners often enough to follow an arched bridge.
    Check(rcBuildContours(&context, *open, 1.3f, Cells(1.5f), *outlines));
    const auto mesh = Made<&rcAllocPolyMesh, &rcFreePolyMesh>();
    Check(rcBuildPolyMesh(&context, *outlines, MeshFile::kMostCorners, *mesh) && mesh->npolys > 0);

    MeshFile file;
    file.corner = {mesh->bmin[0], mesh->bmin[1], mesh->bmin[2]};
    for (const Ground::Barrier& barrier : ground.barriers) file.barriers.push_back(barrier.name);
    file.points.assign(mesh->verts, mesh->verts + 3 * mesh->nverts);
    for (int i = 0; i < mesh->npolys; ++i) {
        // Corners fill the first half of a polygon's numbers and neighbours the second, which is
        // left out, as `MeshFile` works them out again.
        const std::span corners(mesh->polys + 2 * i * mesh->nvp, size_t(mesh->nvp));
        std::vector<uint32_t>& polygon = file.polygons.emplace_back();
        polygon.push_back(mesh->areas[i] == RC_WALKABLE_AREA ? 0 : mesh->areas[i]);
        std::ranges::copy_if(corners, std::back_inserter(polygon),
                             [](unsigned short corner) { return corner != RC_MESH_NULL_IDX; });
    }
    if (!ground.spots.empty()) LeaveOutUnreached(file, ground.spots);
    return ToText(file);
}

}  // namespace engine
