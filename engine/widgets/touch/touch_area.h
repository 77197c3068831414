#pragma once

#include "engine/scene/object.h"

namespace engine {

/// Makes its object take touches, below a panel. It is as large as the object's widget, or has a size of its own. Rays
/// and bodies of the 3D scene don't meet it.
class TouchArea : public Component {
public:
    /// (0, 0) takes the widget's.
    Vec2 size;
    /// The middle's way from the widget's middle, or from the object.
    Vec2 center;
    /// Only what the widget draws there takes touches, and those beside it that nobody else takes, as its parts may be
    /// narrower than a finger.
    bool onlyDrawn = false;
    /// It keeps taps from what lies behind it, and lets that have drags and the wheel.
    bool onlyTaps = false;

    // In the object's own space.
    Rect LocalRect() const;
    /// Says only what is drawn, not whether the point lies in the rectangle.
    bool IsDrawnAt(Vec2 point) const;

    static constexpr auto Fields() {
        return ListFields(Field("size", &TouchArea::size), Field("center", &TouchArea::center),
                          Field("onlyDrawn", &TouchArea::onlyDrawn), Field("onlyTaps", &TouchArea::onlyTaps));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
