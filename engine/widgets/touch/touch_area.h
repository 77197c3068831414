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

    /// In the object's own space.
    Rect LocalRect() const;

    static constexpr auto Fields() {
        return ListFields(Field("size", &TouchArea::size), Field("center", &TouchArea::center));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
