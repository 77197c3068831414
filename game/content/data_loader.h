#pragma once

#include <optional>
#include <string>

#include "engine/core/task.h"

namespace game {

/// The raw texts of content sheets, which lie in the bundle "sheets".
class DataLoader {
public:
    static DataLoader& Instance();

    /// By the sheet's name without folder or extension. None when there is no such sheet, which is logged; throws when
    /// the bundle can't be had. Done when the call returns, as long as the bundle is open.
    engine::Task<std::optional<std::string>> GetRawFileAsync(std::string name);
};

}  // namespace game
