/*
 * Reads the source files and checks that includes run only downwards through the layers. Each
 * folder of the game has a height, its place in the list, and a file may include from its own
 * folder or a lower one. The engine may not include the game at all.
 */
#include <filesystem>
#include <map>
#include <regex>

#include "engine/files/files.h"
#include "tests/support/game_test.h"

namespace fs = std::filesystem;

/// What a folder includes lies in itself or lower in the house. Adventures, people, what is seen of them and spoken
/// answers know each other and stand above all that is here.
TEST(FoldersTest, NoIncludeRunsUpwards) {
    const std::vector<std::string> upwards = {"core",  "ui",    "content", "learning",  "services",   "loader",
                                              "menus", "map", "spots", "speech", "adventure", "characters", "presentation", "devtools"};
    // A folder that is not in the list gets the list's length, 14, and so stands above all others:
    // including it from a checked folder fails.
    const auto height = [&](const std::string& folder) {
        return std::ranges::find(upwards, folder) - upwards.begin();
    };
    const auto top = height("spots");
    const std::regex include("#include \"game/([a-z]+)/[^\"]+\"");
    size_t files = 0;
    for (const auto& entry : fs::recursive_directory_iterator(SOURCE_DIR "/game")) {
        const std::string path = fs::relative(entry.path(), SOURCE_DIR "/game").generic_string();
        const std::string own = path.substr(0, path.find('/'));
        // Only folders below spots, which is at 8, are checked. So map at 7 may include menus at
        // 6, but ui at 1 may not.
        if (!entry.is_regular_file() || height(own) >= top) continue;
        ++files;
        const std::string text = *engine::Files::Read(entry.path().string());
        // The iterator points into text, so text has to be a variable that outlives the loop.
        for (std::sregex_iterator found(text.begin(), text.end(), include), end; found != end; ++found) {
            const std::string other = (*found)[1];
            EXPECT_LE(height(other), height(own)) << path << " has " << found->str();
        }
    }
    // Without this, a wrong path or an empty folder would pass with nothing checked.
    EXPECT_GT(files, 100u);
    for (const auto& entry : fs::recursive_directory_iterator(SOURCE_DIR "/engine"))
        if (entry.is_regular_file())
            EXPECT_FALSE(engine::Files::Read(entry.path().string())->contains("#include \"game/")) << entry.path();
}
