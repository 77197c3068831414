#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Collects marks, in the world, into one mesh with colours.
class GizmoCanvas {
public:
    engine::Mesh mesh;

    void Sphere(engine::Vec3 center, float radius, const engine::Color& color);
    /// In the space that `place` leads out of.
    void Box(const engine::Matrix& place, engine::Vec3 center, engine::Vec3 size, const engine::Color& color);
    void Line(engine::Vec3 from, engine::Vec3 to, const engine::Color& color);

private:
    void Add(const engine::Mesh& body, const engine::Matrix& place, const engine::Color& color);
};

}  // namespace game
