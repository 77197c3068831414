/*
 * Records the local poses of the active bones from "Head" downwards and writes them back by name.
 * `GetDefaultBonePositions` has to run before `ResetBones`, which otherwise finds nothing to put
 * back.
 */
#include "game/characters/avatar/bones/default_bone_positions.h"

#include <algorithm>

#include "game/characters/avatar/bones/active_bones.h"

namespace game {

void DefaultBonePositions::GetDefaultBonePositions() {
    // Cleared before the search, so without an active head the record stays empty and a reset
    // moves nothing.
    bones_.clear();
    const auto all = ActiveBones(object());
    const auto head = std::ranges::find(all, "Head", &engine::Object::Name);
    if (head == all.end()) return;
    for (const engine::Object* bone : ActiveBones(**head))
        if (!bones_.Has(bone->Name()))
            bones_[bone->Name()] = {bone->LocalPosition(), bone->LocalEuler(), bone->LocalScale()};
}

void DefaultBonePositions::ResetBones() {
    for (engine::Object* bone : ActiveBones(object())) {
        const OriginalBone* original = bones_.Find(bone->Name());
        if (!original) continue;
        bone->SetLocalPosition(original->pos);
        bone->SetLocalEuler(original->rot);
        bone->SetLocalScale(original->scale);
    }
}

}  // namespace game
