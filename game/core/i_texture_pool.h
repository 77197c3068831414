#pragma once

#include <string>

#include "engine/core/task.h"
#include "engine/render/texture.h"

namespace game {

/// Pictures by path, shared by all who show them. Each one that was given is released once, by itself or by its path.
class ITexturePool {
public:
    using TexturePtr = std::shared_ptr<engine::Texture>;

    virtual ~ITexturePool() = default;
    /// None when there is no such picture.
    virtual engine::Task<TexturePtr> GetTexture(std::string path) = 0;
    /// One that ships with the game, at once.
    virtual TexturePtr GetLocalTexture(const std::string& path) = 0;
    virtual void Release(const std::string& path) = 0;
    virtual void Release(const TexturePtr& texture) = 0;
};

}  // namespace game
