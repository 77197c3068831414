#pragma once

#include <string>

namespace game {

/// The store's key for what a view is told to show: the id of a text in the string table, or a key, which has a dot.
inline std::string StringKey(const std::string& idOrKey) {
    return idOrKey.contains('.') ? idOrKey : "sheet.strings." + idOrKey + ".text";
}

}  // namespace game
