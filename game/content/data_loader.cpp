/*
 * Reads a content sheet as text from the bundle "sheets", turning a name such as "levels" into the
 * path "config/levels".
 */
#include "game/content/data_loader.h"

#include "engine/assets/bundle.h"
#include "engine/core/instances.h"
#include "game/content/bundles/bundle_manager.h"

namespace game {

DataLoader& DataLoader::Instance() { return engine::Single<DataLoader>(); }

engine::Task<std::optional<std::string>> DataLoader::GetRawFileAsync(std::string name) {
    const std::string asset = "config/" + name;
    const std::shared_ptr<engine::Bundle> sheets = co_await BundleManager::Instance().GetBundleAsync("sheets");
    // Thrown rather than returned as none, so that a missing bundle can be told from a missing
    // sheet.
    if (!sheets) throw std::runtime_error("the sheets are not on the device");
    std::optional<std::string> text = sheets->Load<std::string>(asset);
    if (!text) engine::Log::Error("Could not open: {}", asset);
    co_return text;
}

}  // namespace game
