#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/render/material.h"

namespace engine {

class Camera;

struct FlatVertex {
    Vec3 position;
    /// From the texture's lower left corner.
    Vec2 uv;
    Color color;
};

/// Triangles that change often and are drawn without light: widgets, particles, pictures in screen rectangles.
struct FlatBatch {
    /// In the space of `place`, three for each triangle by `indices`.
    std::vector<FlatVertex> vertices;
    std::vector<uint32_t> indices;
    Matrix place;
    /// None draws in plain colour. A coverage texture gives the alpha.
    std::shared_ptr<Texture> texture;
    /// None for the plain widget shader.
    std::shared_ptr<Material> material;
    int queue = Material::kTransparent;
    /// Within a queue place, lower first; equal ones back to front.
    int order = 0;
    int layer = 0;
    /// Only what lies in this rectangle of the clip space shows, with soft edges of so many units.
    struct Clip {
        /// From the world.
        Matrix toClip;
        Rect area;
        Vec2 softness;
    };
    std::optional<Clip> clip;
};

/// A place that nothing behind it shows through.
struct FlatCover {
    /// In the world: bottom left, top left, top right, bottom right.
    std::array<Vec3, 4> corners;
    /// What comes earlier in the queue lies behind it.
    int queue = 0;
};

/// Whatever the renderer shall draw apart from meshes. Add it while it is on; it is asked for each camera that is
/// drawn, and what it hands over must stay as it is until the frame is drawn.
class FlatSource {
public:
    virtual ~FlatSource() = default;
    virtual void Collect(const Camera& camera, std::vector<const FlatBatch*>& out) = 0;
    /// What `Collect` will give hides so much of what is drawn before it. Asked first, so that this need not be drawn.
    virtual void CollectCovers(const Camera& camera, std::vector<FlatCover>& out) { (void)camera, (void)out; }

    static void Add(FlatSource& source);
    static void Remove(FlatSource& source);
    static const std::vector<FlatSource*>& All();
};

}  // namespace engine
