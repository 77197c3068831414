#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// On a button or card that lies over the scene. What belongs to the scene, a goal's mark or a thing's word, doesn't
/// stick out from behind it.
class HudPart : public engine::Component {
public:
    /// The places of those in sight, in units from the screen's middle.
    static std::vector<engine::Rect> Places();
    /// Whoever is covered less than this, in units, may stay.
    static constexpr float kSlight = 8;
    /// Does a part of the widget worth mentioning, wider and higher than `kSlight`, lie behind one of them?
    static bool Hides(const std::vector<engine::Rect>& places, const engine::Widget& widget);
    /// So far down, in units, the widget is free of those in the screen's upper half.
    static float WayDown(std::vector<engine::Rect> places, const engine::Widget& widget);
    /// The same for all of them: past those in the lower half it goes to the left, or to the right where it would leave
    /// the screen, which begins at `edge`.
    static engine::Vec2 WayClear(std::vector<engine::Rect> places, const engine::Widget& widget, float edge);
    /// Where something in the scene is free of those in sight, as near as can be to where it would show: there, to the
    /// left of them, above or below. It gets smaller where it must, down to half its size.
    static engine::Rect Free(const engine::Rect& wanted, const engine::Rect& screen);

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace game
