#pragma once

#include <filesystem>

#include "tests/support/bundle_files.h"
#include "tests/support/temporary_folder.h"

/// The built-in files for a test: what it adds here, and no others.
class ShippedSheets {
public:
    ShippedSheets() { engine::Files::Instance().SetBuiltIn(folder_.Path()); }

    void AddText(const std::string& name, const std::string& text) {
        engine::Files::Write(folder_ / (name + ".txt"), text);
    }
    void AddFile(const std::string& name, const std::string& source) {
        std::filesystem::create_directories(std::filesystem::path(folder_ / name).parent_path());
        std::filesystem::copy_file(source, folder_ / name);
    }
    /// All content sheets, by name.
    void AddSheets(const std::vector<std::pair<std::string, std::string>>& sheets) {
        auto files = sheets;
        for (auto& [name, text] : files) name = "config/" + name + ".json";
        WriteBundle(folder_ / "bundles/sheets.bundle", files);
    }

private:
    TemporaryFolder folder_;
};
