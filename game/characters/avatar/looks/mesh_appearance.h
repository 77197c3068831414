#pragma once

#include <map>
#include <optional>

#include "engine/render/mesh.h"
#include "game/core/store/collections.h"

namespace game {

/// Owns how the parts of a person's piece look: a plain colour, or a texture in a tint. They are made anew each time the
/// piece is shown again. No two people share a material.
///
/// A part that the piece lacks throws `AppearanceError`.
class MeshAppearance : public engine::Component {
public:
    using TexturePtr = std::shared_ptr<engine::Texture>;

    void SetColor(int material, const std::string& color, bool doubleSided);
    /// The texture is an id of `AvatarTextureLibrary`. `raw` are the cells of the look's row, for writing it back.
    void SetTexture(int material, const std::string& texture, const engine::Color& tint, bool doubleSided,
                    List<std::string> raw);
    void SetHair(int material, const std::string& texture, const engine::Color& tint, const std::string& specTexture,
                 const engine::Color& specColor, List<std::string> raw);
    /// Dresses each part that waits for this texture, which may be none.
    void OnTextureReady(const std::string& id, const TexturePtr& texture);

    /// The row of a part with a texture, else none.
    const List<std::string>* GetAppearance(int material) const;
    /// The text of a part's plain colour, else none.
    const std::string* GetColor(int material) const;

protected:
    void Enabled() override;

private:
    struct MaterialState {
        int material = 0;
        std::string texture = {};
        engine::Color tint = {};
        bool hair = false;
        std::string specTexture = {};
        engine::Color specColor = {};
        bool doubleSided = false;
        List<std::string> raw = {};
        /// What the library gave for the id: by the time the piece is shown again, the library is closed.
        std::optional<TexturePtr> given = {};
    };
    struct ColorState {
        int material = 0;
        std::string color;
        bool doubleSided = false;
    };

    void Apply(MaterialState state);
    void Apply(const ColorState& state);
    void Put(int material, std::shared_ptr<engine::Material> made);

    /// By part. What waits for its texture, what has got it, and plain colours.
    std::map<int, MaterialState> pending_, active_;
    std::map<int, ColorState> colors_;
};

}  // namespace game
