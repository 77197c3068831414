/*
 * Searches the store's keys by pattern or prefix and deletes by prefix, all through the sorted
 * copy that Globals::ListFrom returns.
 */
#include "game/core/store/globals_lookup_x.h"

#include "engine/text/regex.h"

namespace game {

List<std::string> GlobalsLookupX::Find(std::string_view regex) {
    const engine::Regex pattern(regex);
    List<std::string> keys = StartsWith("");
    std::erase_if(keys, [&](const std::string& key) { return !pattern.Matches(key); });
    return keys;
}

List<std::string> GlobalsLookupX::StartsWith(std::string_view prefix) { return Globals::Instance().ListFrom(prefix); }

bool GlobalsLookupX::DeleteTree(std::string_view prefix) {
    bool all = true;
    // `&=` doesn't cut short, so the remaining keys are deleted even after one had to stay.
    for (const std::string& key : StartsWith(prefix)) all &= Globals::Instance().Delete(key);
    return all;
}

}  // namespace game
