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

/// As Detour wants them: each polygon's corners, then its neighbours beyond the edges that begin there.
std::vector<unsigned short> JoinPolygons(const MeshFile& file) {
    constexpr size_t kMost = MeshFile::kMostCorners;
    std::vector<unsigned short> joined(file.polygons.size() * 2 * kMost, kNone);
    std::unordered_map<uint32_t, unsigned short*> edges;
    for (size_t i = 0; i < file.polygons.size(); ++i) {
        const auto corners = std::span(file.polygons[i]).subspan(std::min<size_t>(1, file.polygons[i].size()));
        Check(corners.size() >= 3 && corners.size() <= kMost && file.polygons[i][0] <= file.barriers.size());
        unsigned short* polygon = &joined[i * 2 * kMost];
        for (size_t edge = 0; edge < corners.size(); ++edge) {
            const uint32_t from = corners[edge], to = corners[(edge + 1) % corners.size()];
            Check(from < file.points.size() / 3);
            polygon[edge] = static_cast<unsigned short>(from);
            unsigned short* neighbour = &polygon[kMost + edge];
            // The same edge is met the other way round from there.
            if (const auto other = edges.find(to << 16 | from); other != edges.end()) {
                *neighbour = static_cast<unsigned short>((other->second - joined.data()) / (2 * kMost));
                *other->second = static_cast<unsigned short>(i);
            }
            edges[from << 16 | to] = neighbour;
        }
    }
    return joined;
}

}  // namespace

std::vector<unsigned char> MeshFile::MakeDetourData() const {
    const size_t count = points.size() / 3;
    Check(count < kNone && !polygons.empty() && polygons.size() < 0x8000 && barriers.size() <= kMostBarriers);
    std::vector<unsigned short> cells, flags;
    for (const uint32_t cell : points) cells.push_back(static_cast<unsigned short>(std::min(cell, 0xFFFFu)));
    const std::vector<unsigned short> joined = JoinPolygons(*this);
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
