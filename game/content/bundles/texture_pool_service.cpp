/*
 * Hands out shared textures by path and counts how often each was handed out. A request is first
 * looked up under its path without extension; on a miss the picture is loaded, from the bundle or
 * from the local resources. Hits and loads alike pass through Pool, which adds one use, so a
 * texture must be released as often as it was received, by path or by pointer.
 */
#include "game/content/bundles/texture_pool_service.h"

#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "game/content/bundles/bundle_manager.h"

namespace game {

TexturePoolService& TexturePoolService::Instance() { return engine::Single<TexturePoolService>(); }

std::string TexturePoolService::CleanPath(const std::string& path) {
    return std::filesystem::path(path).replace_extension().string();
}

engine::Task<TexturePoolService::TexturePtr> TexturePoolService::GetTexture(std::string path) {
    const std::string clean = CleanPath(path);
    if (clean.empty()) co_return nullptr;
    if (TexturePtr pooled = UseAgain(clean)) co_return pooled;
    const BundleManager::BundlePtr images = co_await BundleManager::Instance().GetBundleAsync("images");
    // Somebody else may have waited for the same picture.
    if (TexturePtr pooled = UseAgain(clean)) co_return pooled;
    co_return images ? Pool(clean, co_await engine::Bundle::LoadPicture(images, clean)) : nullptr;
}

TexturePoolService::TexturePtr TexturePoolService::GetLocalTexture(const std::string& path) {
    const std::string clean = CleanPath(path);
    if (clean.empty()) return nullptr;
    if (TexturePtr pooled = UseAgain(clean)) return pooled;
    return Pool(clean, engine::Resources::Instance().LoadTexture(clean));
}

TexturePoolService::TexturePtr TexturePoolService::UseAgain(const std::string& clean) {
    const auto pooled = byPath_.find(clean);
    return pooled == byPath_.end() ? nullptr : Pool(clean, pooled->second);
}

// A null is neither stored nor counted, so a picture that failed to load is tried again at the
// next request.
TexturePoolService::TexturePtr TexturePoolService::Pool(const std::string& clean, const TexturePtr& texture) {
    if (!texture) return nullptr;
    byPath_[clean] = texture;
    // Counted by texture, not by path: when "ui/cat" and "cat" lead to the same one, a request for
    // each makes two uses.
    ++uses_[texture];
    return texture;
}

void TexturePoolService::Release(const std::string& path) {
    const std::string clean = CleanPath(path);
    const auto pooled = byPath_.find(clean);
    if (pooled == byPath_.end()) return engine::Log::Error("Trying to free a url that is not registered: {}", clean);
    // Passes a copy, because the other Release erases this map entry while it still compares
    // against its argument.
    Release(TexturePtr(pooled->second));
}

void TexturePoolService::Release(const TexturePtr& texture) {
    const auto uses = uses_.find(texture);
    if (uses == uses_.end()) return engine::Log::Error("Trying to free a texture that is not registered");
    if (--uses->second > 0) return;
    // Other paths may hold the same texture, so they all go with the last use.
    std::erase_if(byPath_, [&](const auto& pooled) { return pooled.second == texture; });
    uses_.erase(uses);
}

}  // namespace game
