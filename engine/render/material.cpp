/*
 * Stores a material's properties and texture placements by name, and reads materials from JSON.
 * The reader takes `shader` and `queue` for itself and turns each other member into a property
 * whose type follows from the form of its value.
 */
#include "engine/render/material.h"

namespace engine {

void Material::Set(const std::string& name, Property value) { properties_.insert_or_assign(name, std::move(value)); }

const Surface& Material::GetSurface() const {
    const Surface* surface = Surface::Find(shader);
    // An unknown shader falls back to "unlit", which must therefore be registered.
    return surface ? *surface : *Surface::Find("unlit");
}

void Material::SetPlacement(const std::string& texture, const Placement& placement) {
    placements_.insert_or_assign(texture, placement);
}

Material::Placement Material::GetPlacement(const std::string& texture) const {
    const auto found = placements_.find(texture);
    return found == placements_.end() ? Placement() : found->second;
}

void ReadJson(const Json& json, std::shared_ptr<Material>& material) {
    material = nullptr;
    if (detail::IsNoValue(json)) return;
    if (!json.IsObject()) throw JsonError("a material is an object");
    auto read = std::make_shared<Material>();
    for (const auto& [name, value] : json.Members()) {
        if (name == "shader") {
            ReadJson(value, read->shader);
        } else if (name == "queue") {
            // Text with a leading # has to be tested before other text, or a colour would be read
            // as a texture.
            ReadJson(value, read->queue);
        } else if (value.IsArray() || value.Text().starts_with('#')) {
            Color color;
            ReadJson(value, color);
            // An array stays a colour only under the name "color"; elsewhere its numbers become a
            // plain vector.
            if (value.IsArray() && name != "color")
                read->Set(name, Vec4{color.r, color.g, color.b, color.a});
            else
                read->Set(name, color);
        } else if (value.IsText()) {
            std::shared_ptr<Texture> texture;
            ReadJson(value, texture);
            read->Set(name, std::move(texture));
        } else {
            float number = 0;
            ReadJson(value, number);
            read->Set(name, number);
        }
    }
    // Handed over last, so a failed read leaves null, not half a material.
    material = std::move(read);
}

}  // namespace engine
