#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>

#include "engine/core/math.h"
#include "engine/render/texture.h"

namespace engine {

/// How a surface is drawn: one of the renderer's shaders with its properties by name. Renderers and widgets share
/// materials; a copy is a material of its own.
class Material {
public:
    /// The order of drawing: lower first. Opaque things come before transparent ones; from 2500 on it goes back to front.
    static constexpr int kBackground = 1000, kGeometry = 2000, kTransparent = 3000, kOverlay = 4000;

    using Property = std::variant<float, Color, Vec4, std::shared_ptr<Texture>>;

    /// "lit" (matte, with sun, sky and shadows), "unlit", "particle" (unlit, blended), "widget".
    std::string shader = "lit";
    int queue = kGeometry;

    void Set(const std::string& name, Property value) { properties_.insert_or_assign(name, std::move(value)); }
    bool Has(const std::string& name) const { return properties_.contains(name); }
    /// The property, or the default when it is not there or of another kind. Known to all shaders: "color" and "texture".
    template <class T>
    T Get(const std::string& name, T otherwise = {}) const {
        const auto found = properties_.find(name);
        const T* value = found == properties_.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : otherwise;
    }
    const std::map<std::string, Property>& Properties() const { return properties_; }

private:
    std::map<std::string, Property> properties_;
};

}  // namespace engine
