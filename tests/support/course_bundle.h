#pragma once

#include <filesystem>

#include "game/content/bundles/bundle_manager.h"
#include "game/content/downloads/content_manifest.h"

/// Puts a bundle of the sample course into a folder, as if it had been downloaded.
inline void CopyCourseBundle(const std::string& name, const std::string& folder) {
    const std::string file = game::BundleManager::GetMD5Name(name);
    const std::string packed = BINARY_DIR "/generated/downloads/" + game::ContentManifest::platformString() + "/" + file;
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(packed, folder + "/" + file, std::filesystem::copy_options::overwrite_existing);
}
