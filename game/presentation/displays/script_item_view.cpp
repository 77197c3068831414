/*
 * Reports a script's item by its itemID when the player enters its collider, and keeps
 * isPlayerThere up to date until the player leaves.
 */
#include "game/presentation/displays/script_item_view.h"

#include "engine/physics/collider.h"
#include "game/adventure/adv_event.h"
#include "game/core/common_tags.h"
#include "game/core/events/dispatcher.h"

namespace game {

void ScriptItemView::OnEnter(engine::Collider& other) {
    if (other.object().Tag() != CommonTags::Player) return;
    // Set before the dispatch, so that a listener already finds it true.
    isPlayerThere = true;
    Dispatcher::Instance().Dispatch(AdvEvent::SCRIPT_ITEM_TRIGGERED, itemID);
}

void ScriptItemView::OnLeave(engine::Collider& other) {
    if (other.object().Tag() == CommonTags::Player) isPlayerThere = false;
}

}  // namespace game
