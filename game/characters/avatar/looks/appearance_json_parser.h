#pragma once

#include <optional>

#include "engine/render/mesh.h"
#include "game/core/store/collections.h"

namespace game {

/// Looks as JSON: which pieces show, the textures and colours of their parts, and small changes to bones. It sits on a
/// person or on one body, and dresses what is below it.
class AppearanceJSONParser : public engine::Component {
public:
    struct JSONProperty {
        std::string type;
        std::string name;
        List<std::string> values;

        static constexpr auto Fields() {
            return ListFields(engine::Field("type", &JSONProperty::type), engine::Field("name", &JSONProperty::name),
                              engine::Field("values", &JSONProperty::values));
        }
    };
    struct JSONMaterial {
        std::string name;
        std::string shader;
        List<JSONProperty> properties;

        static constexpr auto Fields() {
            return ListFields(engine::Field("name", &JSONMaterial::name), engine::Field("shader", &JSONMaterial::shader),
                              engine::Field("properties", &JSONMaterial::properties));
        }
    };
    struct JSONMesh {
        std::string name;
        List<JSONMaterial> materials;

        static constexpr auto Fields() {
            return ListFields(engine::Field("name", &JSONMesh::name), engine::Field("materials", &JSONMesh::materials));
        }
    };
    /// Three numbers each: added to the bone's place and, in degrees, to its turn, and multiplied into its scale.
    struct JSONTransform {
        List<std::string> position{"0", "0", "0"}, rotation{"0", "0", "0"}, scale{"1", "1", "1"};

        static constexpr auto Fields() {
            return ListFields(engine::Field("position", &JSONTransform::position),
                              engine::Field("rotation", &JSONTransform::rotation),
                              engine::Field("scale", &JSONTransform::scale));
        }
    };
    struct JSONBone {
        std::string name;
        JSONTransform transform;

        static constexpr auto Fields() {
            return ListFields(engine::Field("name", &JSONBone::name), engine::Field("transform", &JSONBone::transform));
        }
    };
    struct JSONAvatar {
        std::string model;
        List<JSONMesh> meshes;
        std::optional<List<JSONBone>> bones;

        static constexpr auto Fields() {
            return ListFields(engine::Field("model", &JSONAvatar::model), engine::Field("meshes", &JSONAvatar::meshes),
                              engine::Field("bones", &JSONAvatar::bones));
        }
    };

    /// Takes a document; nothing shows of it yet. Throws `engine::JsonError` for what is none, and keeps the last one.
    void InitializeAppearance(const std::string& appearance);
    /// Dresses what is below. Bones change from where they are: twice gives twice the change. Throws `AppearanceError`
    /// for a colour that is none.
    void UpdateAppearance();
    /// Takes the bones of a document in place of the last one's, and changes them at once.
    void LoadBonesOnly(const std::string& boneJSON);
    std::string GetModel() const;
    /// The document's bones as a document of their own; empty without any.
    const std::string& onlyBoneJSON() const { return onlyBoneJSON_; }

    /// Gives a piece materials with all properties that the document tells, by their types. One with a shader that there
    /// isn't is logged, and the piece stays as it was.
    static void SetMaterials(const JSONMesh& mesh, engine::MeshRenderer& renderer);

private:
    void ExtractBoneData();
    void SetActiveMeshes();
    void SetBoneTransforms();
    static std::shared_ptr<engine::Material> MakeMaterial(const JSONMaterial& json);

    JSONAvatar avatar_;
    std::string onlyBoneJSON_;
    bool initialized_ = false;
};

}  // namespace game
