#pragma once

#include <string>
#include <vector>

#include "engine/core/math.h"

namespace engine {

class Mesh;

/// What a place is made of for those who walk in it.
struct Ground {
    /// Floors, and all that is in the way: three points a triangle, clockwise seen from outside.
    std::vector<Vec3> triangles;
    /// Upright, and without a hollow seen from above. They stop people until they go.
    struct Barrier {
        std::string name;
        std::vector<Vec3> points;
    };
    std::vector<Barrier> barriers;
    /// Ground that no way joins with one of these is left out. Without any, all of it counts.
    std::vector<Vec3> spots;

    void Add(const Mesh& mesh, const Matrix& toWorld);
};

/// Of the colliders that are on in the loaded scenes, but for bodies and triggers.
Ground GroundOfScenes();

}  // namespace engine
