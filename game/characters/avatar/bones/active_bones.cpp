/*
 * Lists an object and its active descendants depth first.
 */
#include "game/characters/avatar/bones/active_bones.h"

namespace game {

std::vector<engine::Object*> ActiveBones(engine::Object& object) {
    std::vector<engine::Object*> bones;
    const auto add = [&](auto& self, engine::Object& bone) -> void {
        // An inactive bone ends the walk here, so nothing below it is listed either.
        if (!bone.IsActive()) return;
        bones.push_back(&bone);
        for (engine::Object* child : bone.Children()) self(self, *child);
    };
    add(add, object);
    return bones;
}

}  // namespace game
