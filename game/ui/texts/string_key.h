#pragma once

#include "game/core/store/string_table.h"

namespace game {

/// The store's key for what a view is told to show: the id of a text in the string table, or a key, which has a dot.
inline std::string StringKey(const std::string& idOrKey) {
    return idOrKey.contains('.') ? idOrKey : StringTable::KeyOf(idOrKey);
}

}  // namespace game
