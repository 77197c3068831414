/*
 * Picks the entries of one model from a component's list, as copies in their order; an unknown
 * model gives an empty list.
 */
#include "game/characters/avatar/bones/bone_data.h"

#include <algorithm>
#include <iterator>

namespace game {

List<BoneData::Bones> BoneData::GetBones(const std::string& model) const {
    List<Bones> found;
    std::ranges::copy_if(bones, std::back_inserter(found), [&](const Bones& entry) { return entry.model == model; });
    return found;
}

}  // namespace game
