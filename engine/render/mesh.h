#pragma once

#include <map>
#include <optional>

#include "engine/render/material.h"
#include "engine/scene/object.h"

namespace engine {

/// A body of triangles. Everything stays readable; call `Changed` after writing.
class Mesh {
public:
    struct Part {
        uint32_t firstIndex = 0;
        uint32_t indexCount = 0;
    };
    /// Added to the vertices by a renderer's weight for it.
    struct Morph {
        std::string name;
        std::vector<Vec3> positions, normals;
    };
    struct Influence {
        uint16_t bones[4] = {0, 0, 0, 0};
        float weights[4] = {0, 0, 0, 0};
    };

    std::string name;
    std::vector<Vec3> positions, normals;
    /// From the texture's lower left corner.
    std::vector<Vec2> uvs;
    std::vector<Color> colors;
    /// Empty for a mesh without a skeleton.
    std::vector<Influence> influences;
    /// From the mesh's space into each bone's, at rest.
    std::vector<Matrix> bindPoses;
    /// Clockwise seen from outside, three a triangle.
    std::vector<uint32_t> indices;
    /// One for each material.
    std::vector<Part> parts;
    std::vector<Morph> morphs;

    void Changed();
    uint32_t Version() const { return version_; }
    const Bounds& GetBounds() const;
    /// The same body with few triangles, for when it is seen from afar; made at the first call.
    std::shared_ptr<Mesh> Coarse() const;

    static std::shared_ptr<Mesh> Box(Vec3 size);
    /// Facing back, towards a camera that looks forward.
    static std::shared_ptr<Mesh> Quad(float width, float height);

private:
    friend class MeshRenderer;
    void MeasureBounds() const;

    uint32_t version_ = 1;
    mutable uint32_t boundsVersion_ = 0;
    mutable Bounds bounds_;
    /// Of the vertices that a bone moves, and of what a morph adds to any vertex.
    mutable std::vector<Bounds> boneBounds_, morphBounds_;
    mutable std::shared_ptr<Mesh> coarse_;
    mutable uint32_t coarseVersion_ = 0;
};

/// Meshes come with a model, not from scene data.
inline void ReadJson(const Json&, std::shared_ptr<Mesh>&) { throw JsonError("a mesh comes with a model"); }

/// Draws a mesh at its object, or where its bones take it.
class MeshRenderer : public Component {
public:
    std::shared_ptr<Mesh> mesh;
    /// One for each part; the last one serves the parts that have none. These may be shared with other renderers.
    std::vector<std::shared_ptr<Material>> materials;
    bool castsShadow = true;
    bool receivesShadow = true;
    /// The mesh itself isn't drawn.
    bool isOnlyShadow = false;
    /// For a mesh with a skeleton: one for each bind pose.
    std::vector<Ref<Object>> bones;
    /// 0..1 by the morph's place in the mesh; missing ones count 0.
    std::vector<float> morphWeights;

    /// A copy of the material that only this renderer uses, made at the first call.
    Material& OwnMaterial(size_t part = 0);
    void SetMorph(std::string_view name, float weight);
    float GetMorph(std::string_view name) const;
    /// Around what is drawn now, in the world; right after a move too.
    Bounds WorldBounds() const;
    /// The mesh's own box, or the one that was set: it then goes with the object, whatever the bones and morphs do.
    Bounds LocalBounds() const { return localBounds_ ? *localBounds_ : mesh ? mesh->GetBounds() : Bounds(); }
    void SetLocalBounds(const Bounds& bounds) { localBounds_ = bounds; }

    /// All that are on.
    static const std::vector<MeshRenderer*>& All();

    static constexpr auto Fields() {
        return ListFields(Field("mesh", &MeshRenderer::mesh), Field("materials", &MeshRenderer::materials),
                          Field("castsShadow", &MeshRenderer::castsShadow),
                          Field("receivesShadow", &MeshRenderer::receivesShadow),
                          Field("onlyShadow", &MeshRenderer::isOnlyShadow), Field("bones", &MeshRenderer::bones),
                          Field("morphWeights", &MeshRenderer::morphWeights), Field("own", &MeshRenderer::own_));
    }

protected:
    void Enabled() override;
    void Disabled() override;

private:
    /// A copied renderer gets copies of the materials that are its original's own.
    void SettleMaterials();

    /// Those of `materials` that no other renderer uses, at their places.
    std::vector<std::shared_ptr<Material>> own_;
    const MeshRenderer* owner_ = nullptr;
    std::optional<Bounds> localBounds_;
};

}  // namespace engine
