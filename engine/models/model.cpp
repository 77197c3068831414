/*
 * Turns the bytes of a glTF file into a `Model`, and a model into objects in the scene. `FromFile`
 * keeps the nodes as a flat list in which parents come before children; `InstantiateInto` walks
 * that list twice, first for the objects, then for their meshes. The two `ReadJson` functions let
 * scene data name a model, or take just its clips.
 */
#include "engine/models/model.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/models/gltf_reader.h"
#include "engine/models/node_names.h"
#include "engine/physics/collider.h"

namespace engine {

namespace {

void AddMesh(Object& object, const ModelNode& node, const std::vector<Object*>& objects) {
    const MeshUse use = MeshUseOf(node.name);
    // Materials, morph weights and bones of such a node go unused, for nothing draws it.
    if (use == MeshUse::Solid || use == MeshUse::Trigger) {
        auto& collider = object.Add<MeshCollider>();
        collider.mesh = node.mesh;
        collider.isTrigger = use == MeshUse::Trigger;
        return;
    }
    auto& renderer = object.Add<MeshRenderer>();
    renderer.mesh = node.mesh;
    renderer.materials = node.materials;
    renderer.morphWeights = node.morphWeights;
    renderer.castsShadow = use != MeshUse::Shadowless;
    for (const int bone : node.bones) renderer.bones.emplace_back(objects[size_t(bone)]);
}

}  // namespace

std::shared_ptr<Model> Model::FromFile(std::string_view bytes, std::string_view name) {
    try {
        GltfContent content = ReadGltf(bytes);
        auto model = std::make_shared<Model>();
        // Without a slash `rfind` gives `npos`, and adding 1 wraps to 0, so the whole name stays;
        // "a/b.glb" gives "b.glb".
        model->name_ = name.substr(name.rfind('/') + 1);
        model->nodes_ = std::move(content.nodes);
        model->clips_ = std::make_shared<ClipSet>(std::move(content.clips));
        return model;
    } catch (const std::exception& error) {
        Log::Error("The model \"{}\" can't be read: {}", name, error.what());
        return nullptr;
    }
}

Object& Model::Instantiate(Object* parent) const {
    // Inactive until all is there, so that the first `Created` finds the whole of it.
    Object& root = Object::NewInactive(HasOneTop() ? nodes_.front().name : name_, parent);
    // The top's place is set here because `InstantiateInto` leaves the object it is given where it
    // is.
    if (HasOneTop()) {
        root.SetLocalPosition(nodes_.front().position);
        root.SetLocalRotation(nodes_.front().rotation);
        root.SetLocalScale(nodes_.front().scale);
    }
    InstantiateInto(root);
    root.SetActive(true);
    return root;
}

void Model::InstantiateInto(Object& top) const {
    std::vector<Object*> objects;
    for (const ModelNode& node : nodes_) {
        // The list is empty for the first node alone. With a single top that must be it, as a
        // parent comes before its children.
        if (objects.empty() && HasOneTop()) {
            objects.push_back(&top);
            continue;
        }
        Object* object = &Object::New(node.name, node.parent < 0 ? &top : objects[size_t(node.parent)]);
        object->SetLocalPosition(node.position);
        object->SetLocalRotation(node.rotation);
        object->SetLocalScale(node.scale);
        objects.push_back(object);
    }
    // Only now, since a bone may have any place in the list, also one after the mesh's own node.
    for (size_t i = 0; i < nodes_.size(); ++i)
        if (nodes_[i].mesh) AddMesh(*objects[i], nodes_[i], objects);
}

bool Model::HasOneTop() const { return std::ranges::count(nodes_, -1, &ModelNode::parent) == 1; }

void ReadJson(const Json& json, std::shared_ptr<Model>& model) {
    model = Resources::Instance().FindFor<Model>(json, "model");
}

void ReadJson(const Json& json, std::shared_ptr<const ClipSet>& clips) {
    std::shared_ptr<Model> model;
    ReadJson(json, model);
    // Whoever has them holds the file they are of, so that it is read once.
    if (model)
        clips = {model, model->Clips().get()};
    else
        clips = nullptr;
}

}  // namespace engine
