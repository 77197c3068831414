/*
 * Small steps for bringing in a place: a name is cut from an address, the bundle awaited and
 * opened, its resources read ahead and its scene named, while their order is left to the caller.
 */
#include "game/content/bundles/place_bundle.h"

#include <filesystem>

namespace game {

namespace {
constexpr int kFramesToSettle = 3;
}  // namespace

// Without a slash find_last_of gives npos, and npos + 1 is 0, so the whole address is the name.
// "places/forest" gives "forest", "places/" an empty name.
std::string PlaceBundle::NameOf(const std::string& address) {
    const std::string name = address.substr(address.find_last_of("/\\") + 1);
    return name == "." || name == ".." ? "" : name;
}

engine::Task<BundleManager::BundlePtr> PlaceBundle::Open(std::string name) {
    if (name.empty()) co_return nullptr;
    BundleManager& bundles = BundleManager::Instance();
    co_await bundles.WaitForDownload(name);
    co_return co_await bundles.GetBundleAsync(name);
}

std::string PlaceBundle::SceneOf(const std::string& path) { return std::filesystem::path(path).stem().string(); }

engine::Task<engine::Resources::Kept> PlaceBundle::ReadAhead(BundleManager::BundlePtr bundle, std::string path) {
    // A text that the bundle lacks is replaced by an empty JSON object. The bundle itself must not
    // be null.
    co_return co_await engine::Resources::Instance().ReadAhead({bundle->Load<std::string>(path).value_or("{}")});
}

engine::Task<> PlaceBundle::Settle() {
    for (int i = 0; i < kFramesToSettle; ++i) co_await engine::Delay(0);
}

}  // namespace game
