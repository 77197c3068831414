#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Writes what shows below its object as a document for `AppearanceJSONParser`.
class AppearanceJSONDump : public engine::Component {
public:
    std::string model = "female";
    /// A document of bones alone, whose content goes into the one that is written; empty for none.
    std::string boneJSON;

    /// A material whose shader the manifest lacks has no properties in it, which is logged.
    std::string ToString() const;

    static constexpr auto Fields() {
        return ListFields(engine::Field("model", &AppearanceJSONDump::model),
                          engine::Field("boneJSON", &AppearanceJSONDump::boneJSON));
    }

private:
    static engine::Json GetMesh(engine::MeshRenderer& renderer);
    static engine::Json GetMaterial(const engine::Material& material);
    static engine::Json PropertyValue(const engine::Material& material, const std::string& property,
                                      const std::string& type);
};

/// Logs the document of the `AppearanceJSONDump` beside it when the space key is pressed, in halves for logs that cut
/// long lines.
class DebugDumpJSON : public engine::Component {
protected:
    void Frame() override;
};

/// The same, whole.
class ManualJSONDump : public engine::Component {
protected:
    void Frame() override;
};

}  // namespace game
