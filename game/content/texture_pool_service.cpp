/*
 * Hands out shared textures and counts their users, so that a path is loaded once while anyone
 * holds it. pool_ finds texture and count by path, paths_ finds the path by texture; both are
 * filled and emptied together. Each successful get needs one release, by path or by texture.
 */
#include "game/content/texture_pool_service.h"

#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"

namespace game {

TexturePoolService& TexturePoolService::Instance() { return engine::Single<TexturePoolService>(); }

// Only the last extension goes, so "ui/icon.png" and "ui/icon" share the entry "ui/icon".
std::string TexturePoolService::CleanPath(const std::string& path) {
    return std::filesystem::path(path).replace_extension().string();
}

engine::Task<TexturePoolService::TexturePtr> TexturePoolService::GetTexture(std::string path) {
    co_return GetLocalTexture(path);
}

TexturePoolService::TexturePtr TexturePoolService::GetLocalTexture(const std::string& path) {
    const std::string clean = CleanPath(path);
    if (clean.empty()) return nullptr;
    if (const auto pooled = pool_.find(clean); pooled != pool_.end()) {
        ++pooled->second.count;
        return pooled->second.texture;
    }
    TexturePtr texture = engine::Resources::Instance().LoadTexture(clean);
    if (!texture) return nullptr;
    pool_[clean] = {texture, 1};
    paths_[texture.get()] = clean;
    return texture;
}

void TexturePoolService::Release(const std::string& path) {
    const std::string clean = CleanPath(path);
    const auto pooled = pool_.find(clean);
    if (pooled == pool_.end()) return engine::Log::Error("Trying to free a url that is not registered: {}", clean);
    // After two gets the first release leaves 1 and stops here; the second reaches 0 and drops
    // both entries.
    if (--pooled->second.count > 0) return;
    paths_.erase(pooled->second.texture.get());
    pool_.erase(pooled);
}

void TexturePoolService::Release(const TexturePtr& texture) {
    const auto path = paths_.find(texture.get());
    if (path == paths_.end()) return engine::Log::Error("Trying to free a texture that is not registered");
    Release(std::string(path->second));
}

}  // namespace game
