#pragma once

#include "engine/core/fields.h"

namespace engine {

/// What the file of a navigation mesh holds, as JSON.
struct MeshFile {
    /// The sizes of a cell, in which points are told.
    static constexpr float kCell = 0.1f, kCellHeight = 0.05f;
    static constexpr size_t kMostBarriers = 15, kMostCorners = 6;
    /// Of a place from the middle of everything: nobody walks there, and numbers so large are past counting in cells.
    static constexpr float kFarthest = 10'000;

    /// The lowest corner of the place.
    Vec3 corner;
    std::vector<std::string> barriers;
    /// x, y and z of each.
    std::vector<uint32_t> points;
    /// Convex: first the barrier that stands there, from 1 on, or 0, and then the corners by their places among the
    /// points.
    std::vector<std::vector<uint32_t>> polygons;

    Vec3 Point(uint32_t place) const {
        const uint32_t* at = &points[3 * place];
        return corner + Vec3(float(at[0]) * kCell, float(at[1]) * kCellHeight, float(at[2]) * kCell);
    }

    /// A polygon's flag in there says who can get to it: everybody, or nobody while the nth barrier stands, as bit n
    /// from the first one's on. Throws `JsonError` for what is no ground.
    std::vector<unsigned char> MakeDetourData() const;
    static constexpr unsigned short kGround = 1, kFirstBarrier = 2;

    static constexpr auto Fields() {
        return ListFields(Field("corner", &MeshFile::corner), Field("barriers", &MeshFile::barriers),
                          Field("points", &MeshFile::points), Field("polygons", &MeshFile::polygons));
    }
};

}  // namespace engine
