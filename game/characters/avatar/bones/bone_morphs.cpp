/*
 * Carries the pose of one body over to others through one shared `Offered`. `GetBoneMorphs` enters
 * its active bones there by name and then sets `ready`; `ApplyBoneMorphs` waits for that in
 * `Frame`, copies the local transforms of bones with the same names, and rests from then on.
 */
#include "game/characters/avatar/bones/bone_morphs.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/characters/avatar/bones/active_bones.h"

namespace game {

using engine::Object;

namespace {

struct Offered {
    // References to the bones and not copies of their pose: whoever applies them gets the pose
    // they have at that moment.
    Dictionary<std::string, engine::Ref<Object>> morphs;
    bool ready = false;
};

}  // namespace

const Dictionary<std::string, engine::Ref<Object>>& GetBoneMorphs::morphs() { return engine::Single<Offered>().morphs; }
bool GetBoneMorphs::ready() { return engine::Single<Offered>().ready; }

void GetBoneMorphs::Start() {
    auto& offered = engine::Single<Offered>();
    for (Object* bone : ActiveBones(object())) {
        const engine::Vec3 position = bone->LocalPosition(), scale = bone->LocalScale();
        const engine::Quat rotation = bone->LocalRotation();
        engine::Log::Info("{} Position: ({:.2f}, {:.2f}, {:.2f}) Rotation: ({:.2f}, {:.2f}, {:.2f}, {:.2f}) Scale: "
                          "({:.2f}, {:.2f}, {:.2f})",
                          bone->Name(), position.x, position.y, position.z, rotation.x, rotation.y, rotation.z,
                          rotation.w, scale.x, scale.y, scale.z);
        // Of a body that is gone nothing can be taken over.
        if (engine::Ref<Object>& morph = offered.morphs[bone->Name()]; !morph) morph = bone;
    }
    offered.ready = true;
}

void ApplyBoneMorphs::Frame() {
    // Asked anew in each frame, so it doesn't matter which of the two bodies starts first.
    if (init_ || !GetBoneMorphs::ready()) return;
    for (Object* bone : ActiveBones(object())) {
        const auto* morph = GetBoneMorphs::morphs().Find(bone->Name());
        // `ready` stays set when the offering body is gone, so an entry can be there and its bone
        // not.
        if (!morph || !*morph) continue;
        bone->SetLocalPosition((*morph)->LocalPosition());
        bone->SetLocalRotation((*morph)->LocalRotation());
        bone->SetLocalScale((*morph)->LocalScale());
    }
    // Set even if no name matched: a body that is offered later is not taken over.
    init_ = true;
}

}  // namespace game
