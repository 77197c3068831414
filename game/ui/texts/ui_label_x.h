#pragma once

#include "engine/widgets/label.h"

namespace game {

/// Where the characters of a label are. An index is a place in the label's text, in bytes; where nothing is drawn, the
/// bounds are a point at the origin. "World" bounds lie along the world's axes, all others are in the label's own space.
class UILabelX {
public:
    static engine::Bounds GetCharacterBoundsAtIndex(const engine::Label& label, int index);
    static engine::Bounds GetCharacterWorldPositionAtIndex(const engine::Label& label, int index);
    /// Round the two characters.
    static engine::Bounds GetCharacterBoundsBetweenIndices(const engine::Label& label, int start, int stop);
    static engine::Bounds GetCharacterWorldBoundsBetweenIndices(const engine::Label& label, int start, int stop);
    static engine::Bounds GetTextBounds(const engine::Label& label);
};

}  // namespace game
