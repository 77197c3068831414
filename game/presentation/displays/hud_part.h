#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// On a button or card that lies over the scene. What belongs to the scene, a goal's mark or a thing's word, doesn't
/// stick out from behind it.
class HudPart : public engine::Component {
public:
    /// The places of those in sight, in units from the screen's middle.
    static std::vector<engine::Rect> Places();
    /// Does a part of the widget worth mentioning lie behind one of them?
    static bool Hides(const std::vector<engine::Rect>& places, const engine::Widget& widget);

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace game
