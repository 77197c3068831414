#pragma once

#include "engine/animation/clip.h"
#include "engine/render/mesh.h"

namespace engine {

/// An object of a model, as its file holds it.
struct ModelNode {
    std::string name;
    /// Its place in the list, which comes before its own; -1 at the top.
    int parent = -1;
    Vec3 position;
    Quat rotation;
    Vec3 scale = Vec3::One();
    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials;
    std::vector<float> morphWeights;
    /// For a mesh with a skeleton, by their places in the list.
    std::vector<int> bones;
};

/// A tree of objects with meshes, and clips that move it, as a glTF 2.0 file (.glb) holds them. All that is made from
/// it shares its meshes, materials and textures.
class Model {
public:
    /// None for what is no whole file of the kind, which is logged. Built-in ones come by `Resources::LoadModel`.
    static std::shared_ptr<Model> FromFile(std::string_view bytes, std::string_view name);

    /// A file with one object at its top gives that one; several come below an object that is named like the file.
    /// What an object's name says of its mesh is told in `engine/models/node_names.h`.
    Object& Instantiate(Object* parent = nullptr) const;
    /// The same with the one object at the file's top, or the one that holds its several, being there already.
    void InstantiateInto(Object& top) const;
    const std::vector<ModelNode>& Nodes() const { return nodes_; }
    const std::shared_ptr<const ClipSet>& Clips() const { return clips_; }

private:
    bool HasOneTop() const;

    std::string name_;
    std::vector<ModelNode> nodes_;
    std::shared_ptr<const ClipSet> clips_;
};

/// A field of scene data: see `Resources::FindFor`.
void ReadJson(const Json& json, std::shared_ptr<Model>& model);

}  // namespace engine
