/*
 * Keeps one table for the whole run that leads from a hash back to its constant's name, for
 * readable logs.
 */
#include "game/characters/animation/actor_hash_ids.h"

#include <unordered_map>

#include "engine/core/instances.h"

namespace game {

namespace {
struct ActorHashNames {
    std::unordered_map<int, std::string> namesByHash;
};
}  // namespace

void ActorHashIDs::GenerateNames() {
    auto& names = engine::Single<ActorHashNames>().namesByHash;
    // Each actor's `Start` comes through here; `emplace` leaves names that are already listed as
    // they are.
    engine::ForEachField<ActorHashIDs>([&](const auto& field) { names.emplace(*field.member, field.name); });
}

std::string ActorHashIDs::GetNameByHash(int hash) {
    const auto& names = engine::Single<ActorHashNames>().namesByHash;
    const auto found = names.find(hash);
    return found == names.end() ? "[Unknown name]" : found->second;
}

}  // namespace game
