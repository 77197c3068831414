#pragma once

#include "game/presentation/displays/line_bubble.h"

namespace game {

/// The bubble of a line that waits until the player confirms it.
class PromptBubble : public LineBubble {
protected:
    void Enabled() override { Count(1); }
    void Disabled() override { Count(-1); }

private:
    static void Count(int more);
};

}  // namespace game
