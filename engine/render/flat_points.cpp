/*
 * Gathers flat batches into one list of world space vertices and one of indices, then uploads
 * both. `Clear` starts a new gathering, `Add` appends to it, and `Upload` must come after the last
 * `Add`. Clips become numbers at each vertex, so batches with different clips can share a draw
 * call.
 */
#include "engine/render/flat_points.h"

namespace engine {

namespace {
/// An edge without softness.
constexpr float kSharp = 1e4f;
}  // namespace

// The last field reads `clip` and `sharpness` as one vector of four, so the two must stay
// neighbours in `Point`.
FlatPoints::FlatPoints()
    : buffer_(sizeof(Point), {{3, GL_FLOAT, false, offsetof(Point, position)},
                              {2, GL_FLOAT, false, offsetof(Point, uv)},
                              {4, GL_UNSIGNED_BYTE, true, offsetof(Point, color)},
                              {4, GL_FLOAT, false, offsetof(Point, clip)}}) {}

void FlatPoints::Clear() {
    points_.clear();
    indices_.clear();
}

void FlatPoints::Add(const FlatBatch& batch) {
    const auto first = uint32_t(points_.size());
    const Color tint = batch.material ? batch.material->MainColor() : Color();
    points_.reserve(first + batch.vertices.size());
    for (const FlatVertex& vertex : batch.vertices)
        points_.push_back({batch.place.Point(vertex.position),
                           gpu::FromTop(vertex.uv),
                           gpu::Pack(vertex.color * tint),
                           {},
                           {kSharp, kSharp}});

    if (batch.clip) {
        const FlatBatch::Clip& clip = *batch.clip;
        const Vec2 middle = clip.area.Center();
        const Vec2 half{std::max(clip.area.width * 0.5f, 1e-6f), std::max(clip.area.height * 0.5f, 1e-6f)};
        // With a half width of 100 and a softness of 10 the sharpness is 10, and a vertex 50 right
        // of the middle gets 0.5 as its place.
        const Vec2 sharpness{clip.softness.x > 0 ? half.x / clip.softness.x : kSharp,
                             clip.softness.y > 0 ? half.y / clip.softness.y : kSharp};
        const Matrix toClip = clip.toClip * batch.place;
        for (size_t i = 0; i < batch.vertices.size(); ++i) {
            const Vec2 way = toClip.Point(batch.vertices[i].position).XY() - middle;
            points_[first + i].clip = {way.x / half.x, way.y / half.y};
            points_[first + i].sharpness = sharpness;
        }
    }

    const size_t count = batch.vertices.size();
    for (size_t i = 0; i + 2 < batch.indices.size(); i += 3) {
        const uint32_t a = batch.indices[i], b = batch.indices[i + 1], c = batch.indices[i + 2];
        // Indices move behind the earlier batches: with 4 points before it, 0, 1, 2 becomes 4, 5,
        // 6. A triangle that names a missing vertex is left out.
        if (a < count && b < count && c < count) indices_.insert(indices_.end(), {first + a, first + b, first + c});
    }
}

void FlatPoints::Upload() {
    if (indices_.empty()) return;
    buffer_.Upload(points_.data(), points_.size());
    buffer_.UploadIndices(indices_.data(), indices_.size());
}

}  // namespace engine
