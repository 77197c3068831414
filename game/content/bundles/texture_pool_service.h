#pragma once

#include <unordered_map>

#include "game/core/i_texture_pool.h"

namespace game {

/// One texture for each picture, however many views show it; it goes when the last of them has released it. A path
/// names the same picture with and without its extension. Those that don't ship with the game lie in the bundle
/// "images".
class TexturePoolService : public ITexturePool {
public:
    static TexturePoolService& Instance();

    engine::Task<TexturePtr> GetTexture(std::string path) override;
    TexturePtr GetLocalTexture(const std::string& path) override;
    void Release(const std::string& path) override;
    void Release(const TexturePtr& texture) override;

    static std::string CleanPath(const std::string& path);

private:
    TexturePtr UseAgain(const std::string& clean);
    TexturePtr Pool(const std::string& clean, const TexturePtr& texture);

    /// Several paths may lead to the same one: folders can be left out, and letter case doesn't matter.
    std::unordered_map<std::string, TexturePtr> byPath_;
    std::unordered_map<TexturePtr, int> uses_;
};

}  // namespace game
