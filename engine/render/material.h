#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>

#include "engine/core/math.h"
#include "engine/render/surface.h"
#include "engine/render/texture.h"

namespace engine {

/// How a surface is drawn: one of the renderer's shaders with its properties by name. Renderers and widgets share
/// materials; a copy is a material of its own.
class Material {
public:
    /// The order of drawing: lower first. Opaque things come before transparent ones; from
    /// `kFirstBlended` on it goes back to front.
    static constexpr int kGeometry = 2000, kFirstBlended = 2500, kTransparent = 3000, kOverlay = 4000;

    using Property = std::variant<float, Color, Vec4, std::shared_ptr<Texture>>;

    std::string name;
    /// "lit" (matte, with sun, sky and shadows), "unlit", "particle" (unlit, blended), "widget", or a name that was added
    /// as a `Surface`. The first two blend by their alpha from the queue's place 2500 on.
    ///
    /// Known to all are "color" and "texture"; to "lit" and "unlit" also the numbers "doubleSided" (1 shows the backs
    /// of triangles too) and "cutoff" (what has less alpha is left out).
    std::string shader = "lit";
    int queue = kGeometry;

    void Set(const std::string& name, Property value);
    bool Has(const std::string& name) const { return properties_.contains(name); }
    /// The property, or the default when it is not there or of another kind.
    template <class T>
    T Get(const std::string& name, T otherwise = {}) const {
        const auto found = properties_.find(name);
        const T* value = found == properties_.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : otherwise;
    }

    /// As its shader's name has them drawn; that of a name which there isn't is "unlit".
    const Surface& GetSurface() const;
    Color MainColor() const { return Get<Color>(GetSurface().color); }
    std::shared_ptr<Texture> MainTexture() const { return Get<std::shared_ptr<Texture>>(GetSurface().texture); }
    bool IsDoubleSided() const { return GetSurface().isDoubleSided || Get<float>("doubleSided") > 0; }

    /// Where a texture's lower left corner lies in it, and how often it is repeated. Of the main texture it is drawn.
    struct Placement {
        Vec2 offset;
        Vec2 scale{1, 1};
        bool operator==(const Placement&) const = default;
    };
    void SetPlacement(const std::string& texture, const Placement& placement);
    Placement GetPlacement(const std::string& texture) const;

private:
    std::map<std::string, Property> properties_;
    /// Those that were ever set.
    std::map<std::string, Placement> placements_;
};

/// {"shader": "unlit", "queue": 3000, "color": "#FFD6A8", "texture": "theme/paper", "cutoff": 0.5}: "color" and a text
/// that begins with # are colours, any other text is a texture, four numbers are a vector.
void ReadJson(const Json& json, std::shared_ptr<Material>& material);

}  // namespace engine
