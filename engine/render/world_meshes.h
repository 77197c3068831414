#pragma once

#include <unordered_map>

#include "engine/render/gpu.h"
#include "engine/render/mesh.h"

namespace engine {

struct WorldVertex {
    Vec3 position;
    /// Three signed numbers of 10 bits.
    uint32_t normal = 0;
    Vec2 uv;
    uint32_t color = 0;
};

/// The vertices of all mesh renderers, kept in the space of the world, so that what looks alike is drawn by one call,
/// whatever its place, bones and colour. What stands still is uploaded once; what moves, once in each frame that shows
/// it.
class WorldMeshes {
public:
    /// One material's part of a mesh.
    struct Piece {
        std::shared_ptr<Material> material;
        Color tint;
        Material::Placement placement;
        uint32_t firstIndex = 0, indexCount = 0;
        /// The vertices of the mesh that it uses.
        uint32_t least = 0, count = 0;
        /// Where they are in the buffer.
        uint32_t place = 0;
    };
    struct Body {
        Ref<MeshRenderer> renderer;
        std::shared_ptr<Mesh> mesh;
        std::vector<Piece> pieces;
        Bounds bounds;
        bool isMoving = false;
        bool isMirrored = false;
        /// The frame of its last change; 0 for none since it is here.
        uint64_t changedIn = 0;

    private:
        friend class WorldMeshes;
        uint32_t meshVersion = 0;
        size_t placeStamp = 0;
        uint32_t vertexCount = 0;
        uint32_t slot = 0, slotSize = 0;
        std::vector<float> weights;
        std::vector<Vec3> morphedPositions, morphedNormals;
        /// The plane of each triangle, by its place in the mesh; outside is where it gives more than 0.
        std::vector<Vec4> planes;
        uint64_t seenIn = 0, writtenIn = 0;
        bool isStale = true;
    };

    WorldMeshes();

    /// Takes in what has changed since the last frame.
    void Update();
    const std::vector<Body*>& Bodies() const { return bodies_; }
    /// Has its vertices ready for the next `Upload`.
    void Show(Body& body);
    /// Triangles of a piece that is shown, without those that turn their backs on the eye: a point with w 1, or the way
    /// to it with w 0. That spares the graphics driver half of the work.
    static void AddIndices(const Body& body, const Piece& piece, const Vec4& eye, std::vector<uint32_t>& to);
    void Upload();
    gpu::VertexBuffer& Buffer(bool moving) { return moving ? moving_ : still_; }
    int WrittenVertices() const { return int(written_); }

private:
    void Lay(Body& body);
    void Morph(Body& body);
    static void Write(Body& body, WorldVertex* to);
    uint32_t Take(uint32_t size);
    void GiveBack(Body& body);

    std::unordered_map<const Identity*, Body> all_;
    std::vector<Body*> bodies_;
    uint64_t frame_ = 1;
    size_t written_ = 0;

    gpu::VertexBuffer still_, moving_;
    std::vector<WorldVertex> movingVertices_, scratch_;
    size_t uploadedMoving_ = 0;
    struct Gap {
        uint32_t first, size;
    };
    /// In order of place; the last one reaches to the buffer's end.
    std::vector<Gap> gaps_;
};

}  // namespace engine
