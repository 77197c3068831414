#pragma once

#include "engine/render/gpu.h"
#include "engine/render/renderer.h"
#include "engine/render/world_meshes.h"

namespace engine {

class Camera;
class Light;

/// How far the sun's light reaches round a camera. What stands still is drawn once for as long as the camera stays
/// near; from then on only the places of what moves are drawn anew.
class ShadowMap {
public:
    ShadowMap();

    void Draw(const Camera& camera, const Light& sun, WorldMeshes& meshes, Renderer::Counts& counts);
    void Bind() const { glBindTexture(GL_TEXTURE_2D, map_.picture); }
    /// From the world into the map, 0..1 each; the last one is the way from the sun.
    const Matrix& ToMap() const { return toMap_; }
    /// In metres.
    float Texel() const { return 2 * radius_ / float(kSize); }

    static constexpr int kSize = 2048;

private:
    struct Layer {
        Layer();
        gpu::PictureName picture = gpu::MakePicture();
        gpu::FrameName frame = gpu::MakeFrame();
    };
    struct Area {
        int left, bottom, right, top;
    };

    /// Gives false when what the camera sees is still inside.
    bool Place(const Camera& camera, const Light& sun);
    void CollectCasters(const Camera& camera, const Light& sun, WorldMeshes& meshes);
    size_t StampOfStill() const;
    void DrawCasters(const Light& sun, WorldMeshes& meshes, bool moving, Renderer::Counts& counts);
    void Restore(const Area& area) const;
    void AddMovingArea(Area area);

    gpu::Program program_;
    GLint toClipPlace_;
    /// `still_` keeps what stands still; `map_` has all.
    Layer still_, map_;
    Quat turn_;
    Matrix toSun_, toClip_, toMap_;
    Vec3 center_;
    float radius_ = 0;
    float nearest_ = 0;
    size_t stamp_ = 0;
    std::vector<const WorldMeshes::Body*> casters_;
    std::vector<Area> movingAreas_;
    std::vector<uint32_t> indices_;
};

}  // namespace engine
