#pragma once

#include <string>

namespace game {

/// A native language that the player can choose.
struct LanguageVO {
    std::string id;
    std::string name;
    std::string foreign_name;
    std::string spreadsheet;
    bool enabled = false;
    std::string flag_url;
};

}  // namespace game
