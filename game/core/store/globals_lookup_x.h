#pragma once

#include "game/core/store/globals.h"

namespace game {

/// Searches of the store's keys. They give copies, sorted, so the store may change while the caller goes through them.
class GlobalsLookupX {
public:
    /// The keys in which a regular expression matches anywhere. Goes through the whole store. Throws
    /// `engine::RegexError`.
    static List<std::string> Find(std::string_view regex);
    /// By plain text: "sheet.a" finds "sheet.ab" too.
    static List<std::string> StartsWith(std::string_view prefix);
    /// Deletes every key that begins with the prefix. False when one of them has listeners and therefore stays, unset.
    static bool DeleteTree(std::string_view prefix);
};

}  // namespace game
