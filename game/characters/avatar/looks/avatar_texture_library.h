#pragma once

#include "engine/render/texture.h"

namespace game {

/// The textures of the bundle "avatars" by their file names, while the library of people is open.
class AvatarTextureLibrary {
public:
    static void StartLoadingAvatars();
    /// None for an id that the bundle lacks, and once the library is closed, which is logged. Letter case doesn't matter.
    static std::shared_ptr<engine::Texture> GetTexture(const std::string& id);
    static void EndLoadingAvatars();
    /// Forgets all textures; those who wear them keep them.
    static void Clear();
};

}  // namespace game
