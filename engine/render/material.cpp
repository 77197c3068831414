#include "engine/render/material.h"

namespace engine {

void ReadJson(const Json& json, std::shared_ptr<Material>& material) {
    material = nullptr;
    if (detail::IsNoValue(json)) return;
    if (!json.IsObject()) throw JsonError("a material is an object");
    auto read = std::make_shared<Material>();
    for (const auto& [name, value] : json.Members()) {
        if (name == "shader") {
            ReadJson(value, read->shader);
        } else if (name == "queue") {
            ReadJson(value, read->queue);
        } else if (value.IsArray() || value.Text().starts_with('#')) {
            Color color;
            ReadJson(value, color);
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
    material = std::move(read);
}

}  // namespace engine
