#pragma once

#include "game/core/store/globals.h"

namespace game {

/// The table of the screens' texts: a row each, by id, and its text in the player's language.
struct StringTable {
    static std::string KeyOf(std::string_view id) { return std::string("sheet.strings.").append(id).append(".text"); }
    /// Empty when there is none.
    static std::string TextOf(std::string_view id) { return Globals::Instance().Get<std::string>(KeyOf(id)); }
};

}  // namespace game
