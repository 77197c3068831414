/*
 * Turns a setting into a file address when it names an existing folder below the generated files
 * or, failing that, the built-in ones; any other setting comes back unchanged.
 */
#include "game/content/bundles/asset_host.h"

#include <filesystem>

#include "engine/files/files.h"
#include "engine/text/query.h"

namespace game {

std::string AddressOfHost(const std::string& setting) {
    const engine::Files& files = engine::Files::Instance();
    for (const std::string& root : {files.Generated(), files.BuiltIn()}) {
        const auto folder = root.empty() ? std::nullopt : engine::Files::Below(root, setting);
        // The path goes without its leading slash, since the prefix already ends in one.
        if (folder && engine::Files::Exists(*folder))
            return "file:///" +
                   engine::text::PercentEncode(std::filesystem::absolute(*folder).relative_path().string());
    }
    return setting;
}

}  // namespace game
