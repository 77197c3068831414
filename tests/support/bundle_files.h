#pragma once

#include <filesystem>

#include "engine/assets/bundle.h"

/// Writes a bundle with these files, by name; its folder is made if need be.
inline void WriteBundle(const std::string& path, const std::vector<std::pair<std::string, std::string>>& files) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    engine::BundleWriter writer(path);
    for (const auto& [name, bytes] : files) writer.Add(name, bytes);
    writer.Finish();
}
