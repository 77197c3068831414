/*
 * Derives an item's pack name from its path, "packs/cup.bundle" giving "cup", and describes the
 * item as text.
 */
#include "game/adventure/records/script_item_vo.h"

#include <filesystem>

namespace game {

std::string ScriptItemVO::objectPackFileName() const { return std::filesystem::path(objectPackURL).stem().string(); }

std::string ScriptItemVO::ToString() const {
    return engine::Format("[ScriptItemVO id={}, item label = {}]", id(), itemLabel);
}

}  // namespace game
