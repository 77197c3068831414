#pragma once

#include "engine/assets/resources.h"

namespace game {

/// Keeps textures for as long as its object is there.
class TexturePack : public engine::Component {
public:
    std::vector<std::shared_ptr<engine::Texture>> textures;

    static constexpr auto Fields() { return ListFields(engine::Field("textures", &TexturePack::textures)); }
};

}  // namespace game
