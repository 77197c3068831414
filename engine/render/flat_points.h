#pragma once

#include "engine/render/draw_queue.h"
#include "engine/render/gpu.h"

namespace engine {

/// The vertices of flat batches on their way to the graphics processor, in the space of the world and with their clips,
/// so that batches with the same texture are drawn by one call.
class FlatPoints {
public:
    FlatPoints();

    void Clear();
    void Add(const FlatBatch& batch);
    size_t IndexCount() const { return indices_.size(); }
    void Upload();
    const gpu::VertexBuffer& Buffer() const { return buffer_; }

private:
    struct Point {
        Vec3 position;
        Vec2 uv;
        uint32_t color = 0;
        /// Where in the clip rectangle, -1..1, and how sharp its edges are.
        Vec2 clip, sharpness;
    };
    gpu::VertexBuffer buffer_;
    std::vector<Point> points_;
    std::vector<uint32_t> indices_;
};

}  // namespace engine
