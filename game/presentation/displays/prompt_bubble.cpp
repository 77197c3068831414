/*
 * Keeps the number of enabled prompt bubbles in `Globals`: each adds one when enabled and takes it
 * back when disabled.
 */
#include "game/presentation/displays/prompt_bubble.h"

#include "game/core/store/globals.h"
#include "game/presentation/displays/exploring_view.h"

namespace game {

void PromptBubble::Count(int more) {
    Globals& globals = Globals::Instance();
    globals.Set(ExploringView::PROMPTS, globals.Get<int>(ExploringView::PROMPTS) + more);
}

}  // namespace game
