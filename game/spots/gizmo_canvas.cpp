/*
 * Turns balls, boxes and lines into triangles of one coloured mesh. A line is a thin box, and
 * balls and boxes both end in Add, which moves a body into the world and appends it.
 */
#include "game/spots/gizmo_canvas.h"

#include <cmath>

namespace game {

using engine::Color;
using engine::Matrix;
using engine::Mesh;
using engine::Vec3;

namespace {

constexpr float kLineWidth = 0.02f;

/// Of radius 1, round enough for a mark.
Mesh MakeBall() {
    constexpr int kRings = 8, kSides = 12;
    Mesh ball;
    // Both ends are included, so the last side lies on the first and closes the seam. That makes 9
    // rows of 13 points, 117 in all.
    for (int ring = 0; ring <= kRings; ++ring)
        for (int side = 0; side <= kSides; ++side) {
            const float up = float(ring) / kRings * 180 * engine::kDegreesToRadians;
            const float around = float(side) / kSides * 360 * engine::kDegreesToRadians;
            ball.positions.push_back({std::sin(up) * std::cos(around), std::cos(up), std::sin(up) * std::sin(around)});
        }
    // On a ball of radius 1 around the origin, each point is its own normal.
    ball.normals = ball.positions;
    // A row is kSides + 1 long because of the doubled seam: at(2, 5) is 2 * 13 + 5 = 31.
    const auto at = [](int ring, int side) { return uint32_t(ring * (kSides + 1) + side); };
    for (int ring = 0; ring < kRings; ++ring)
        for (int side = 0; side < kSides; ++side)
            for (const uint32_t index : {at(ring, side), at(ring, side + 1), at(ring + 1, side), at(ring + 1, side),
                                         at(ring, side + 1), at(ring + 1, side + 1)})
                ball.indices.push_back(index);
    return ball;
}

}  // namespace

void GizmoCanvas::Sphere(Vec3 center, float radius, const Color& color) {
    static const Mesh ball = MakeBall();
    Add(ball, Matrix::Place(center, {}, Vec3::One() * radius), color);
}

void GizmoCanvas::Box(const Matrix& place, Vec3 center, Vec3 size, const Color& color) {
    Add(*Mesh::Box(size), place * Matrix::Place(center, {}, Vec3::One()), color);
}

void GizmoCanvas::Line(Vec3 from, Vec3 to, const Color& color) {
    // The box is centred on the middle and its z axis turned along the way. From (0, 0, 0) to (0,
    // 0, 2) it is 2 long around (0, 0, 1).
    const Vec3 way = to - from;
    Box(Matrix::Place((from + to) * 0.5f, engine::Quat::Look(way), Vec3::One()), {},
        {kLineWidth, kLineWidth, way.Length()}, color);
}

void GizmoCanvas::Add(const Mesh& body, const Matrix& place, const Color& color) {
    // Taken before anything is appended, as it shifts the body's indices: after one ball, index 13
    // of the next becomes 130.
    const auto first = uint32_t(mesh.positions.size());
    for (const Vec3& position : body.positions) mesh.positions.push_back(place.Point(position));
    for (const Vec3& normal : body.normals) mesh.normals.push_back(place.Direction(normal).Normalized());
    // Resizing fills only the new points, so earlier marks keep their colours.
    mesh.colors.resize(mesh.positions.size(), color);
    for (const uint32_t index : body.indices) mesh.indices.push_back(first + index);
}

}  // namespace game
