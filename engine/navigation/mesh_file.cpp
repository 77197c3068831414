/*
 * Checks a `MeshFile` and packs it into the bytes that Detour loads as one tile. `MakeDetourData`
 * tests counts and ranges first, because `JoinPolygons` and `IsConvex` rely on them for their
 * 16-bit keys and their sums. `JoinPolygons` then works out which polygons share an edge, as the
 * file itself says nothing of neighbours. A failed check throws `JsonError`, and no data is given.
 */
#include "engine/navigation/mesh_file.h"

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include <algorithm>
#include <unordered_map>

#include "engine/navigation/navigation_mesh.h"

namespace engine {

namespace {

constexpr unsigned short kNone = 0xFFFF;

void Check(bool isSound) {
    if (!isSound) throw JsonError("it is no ground to walk on");
}

/// Do the corners go once round a hollow-free area, seen from above? Detour relies on it, and may search for ever else.
bool IsConvex(const MeshFile& file, std::span<const uint32_t> corners) {
    const auto x = [&](size_t i) { return int64_t(file.points[3 * corners[i]]); };
    const auto z = [&](size_t i) { return int64_t(file.points[3 * corners[i] + 2]); };
    bool hasArea = false;
    // Any three corners in order are tried, not just adjacent ones, so an outline that crosses
    // itself or goes round twice fails too. The wanted way round gives a negative area: (0, 0),
    // (0, 1), (1, 1) in x and z give 0 * 1 - 1 * 1 = -1.
    for (size_t a = 0; a < corners.size(); ++a)
        for (size_t b = a + 1; b < corners.size(); ++b) {
            if (x(a) == x(b) && z(a) == z(b)) return false;
            for (size_t c = b + 1; c < corners.size(); ++c) {
                const int64_t area = (x(b) - x(a)) * (z(c) - z(a)) - (x(c) - x(a)) * (z(b) - z(a));
                if (area > 0) return false;
                hasArea = hasArea || area < 0;
            }
        }
    return hasArea;
}

/// As Detour wants them: each polygon's corners, then its neighbours beyond the edges that begin there.
std::vector<unsigned short> JoinPolygons(const MeshFile& file) {
    constexpr size_t kMost = MeshFile::kMostCorners;
    std::vector<unsigned short> joined(file.polygons.size() * 2 * kMost, kNone);
    std::unordered_map<uint32_t, unsigned short*> edges;
    for (size_t i = 0; i < file.polygons.size(); ++i) {
        // An empty polygon gives no corners here, and so fails the check below before its first
        // number is read.
        const auto corners = std::span(file.polygons[i]).subspan(std::min<size_t>(1, file.polygons[i].size()));
        Check(corners.size() >= 3 && corners.size() <= kMost && file.polygons[i][0] <= file.barriers.size());
        Check(std::ranges::all_of(corners, [&](uint32_t corner) { return corner < file.points.size() / 3; }));
        Check(IsConvex(file, corners));
        unsigned short* polygon = &joined[i * 2 * kMost];
        for (size_t edge = 0; edge < corners.size(); ++edge) {
            // Edge 3 to 7 is kept under the key 0x00030007; a polygon that goes from 7 to 3 looks
            // for just that.
            const uint32_t from = corners[edge], to = corners[(edge + 1) % corners.size()];
            polygon[edge] = static_cast<unsigned short>(from);
            unsigned short* neighbour = &polygon[kMost + edge];
            // The same edge is met the other way round from there.
            if (const auto other = edges.find(to << 16 | from); other != edges.end()) {
                *neighbour = static_cast<unsigned short>((other->second - joined.data()) / (2 * kMost));
                *other->second = static_cast<unsigned short>(i);
            }
            // No two lie on the same side of it.
            Check(edges.emplace(from << 16 | to, neighbour).second);
        }
    }
    return joined;
}

}  // namespace

std::vector<unsigned char> MeshFile::MakeDetourData() const {
    const size_t count = points.size() / 3;
    // Detour takes a neighbour's number with the top bit set for a border, so polygons stay below
    // 0x8000.
    Check(count < kNone && !polygons.empty() && polygons.size() < 0x8000 && barriers.size() <= kMostBarriers);
    Check(std::max({std::abs(corner.x), std::abs(corner.y), std::abs(corner.z)}) < kFarthest);
    std::vector<unsigned short> cells, flags;
    for (const uint32_t cell : points) {
        Check(cell <= 0xFFFF);
        cells.push_back(static_cast<unsigned short>(cell));
    }
    const std::vector<unsigned short> joined = JoinPolygons(*this);
    // Barrier 3 gets 2 << 2 = 8; the 15th still fits, as the top bit of 16. `JoinPolygons` has to
    // come first, for it refuses empty polygons and unknown barriers.
    for (const auto& polygon : polygons)
        flags.push_back(static_cast<unsigned short>(polygon[0] == 0 ? kGround : kFirstBarrier << (polygon[0] - 1)));
    const std::vector<unsigned char> areas(polygons.size());

    dtNavMeshCreateParams params{};
    params.verts = cells.data();
    params.vertCount = int(count);
    params.polys = joined.data();
    params.polyFlags = flags.data();
    params.polyAreas = areas.data();
    params.polyCount = int(polygons.size());
    params.nvp = int(kMostCorners);
    Bounds bounds;
    for (uint32_t i = 0; i < count; ++i) bounds.Add(Point(i));
    // Detour counts the cells from here, so it must be `corner` even where no point touches it.
    std::ranges::copy(std::array{corner.x, corner.y, corner.z}, params.bmin);
    std::ranges::copy(std::array{bounds.max.x, bounds.max.y, bounds.max.z}, params.bmax);
    params.walkableRadius = NavigationMesh::kRadius;
    params.cs = kCell;
    params.ch = kCellHeight;
    params.buildBvTree = true;
    unsigned char* made = nullptr;
    int size = 0;
    Check(dtCreateNavMeshData(&params, &made, &size));
    std::vector<unsigned char> data(made, made + size);
    dtFree(made);
    return data;
}

}  // namespace engine
