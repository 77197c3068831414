/*
 * Rewrites the keys of a scope into keys of the store; a key that fits no prefix passes through
 * unchanged.
 */
#include "game/core/store/simple_data_provider.h"

namespace game {

std::string SimpleDataProvider::Key(std::string_view key) const {
    if (path_.empty() || !key.starts_with("this.")) return std::string(key);
    // Cuts off "this" but keeps its dot, which then joins the path and the rest.
    return std::string(path_).append(key.substr(4));
}

AggregateDataProvider::AggregateDataProvider(const Dictionary<std::string, std::string>& map) {
    for (const auto& [name, root] : map) map_.push_back({"this." + name + ".", root});
}

std::string AggregateDataProvider::Key(std::string_view key) const {
    for (const Scope& scope : map_)
        if (key.starts_with(scope.prefix)) return std::string(scope.root).append(key.substr(scope.prefix.size() - 1));
    return std::string(key);
}

}  // namespace game
