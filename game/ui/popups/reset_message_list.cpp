/*
 * Sends the scroll views below it back to their start and updates their bars.
 */
#include "game/ui/popups/reset_message_list.h"

#include "engine/widgets/layout/scroll_view.h"

namespace game {

void ResetMessageList::Frame() {
    // The exchange clears the flag, so later frames leave the scrolling alone.
    if (std::exchange(resetLater_, false)) Reset();
}

void ResetMessageList::Reset() {
    for (engine::ScrollView* view : object().GetAllBelow<engine::ScrollView>()) {
        view->ResetPosition();
        view->UpdateScrollBars();
    }
}

}  // namespace game
