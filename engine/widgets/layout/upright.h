#pragma once

#include "engine/widgets/widget.h"

namespace engine {

/// How its object lies on an upright screen. For the widget beside it, these sides stand in for all of its own, and the
/// sizes where they are given. It is as before when the screen gets wide again.
class Upright : public Component {
public:
    Anchor left, right, bottom, top;
    /// 0 for its own.
    int width = 0, height = 0;
    /// For what has no sides.
    Vec2 move;
    /// Where it was meanwhile, and goes back to.
    Vec3 ownPlace;
    float scale = 1;
    /// In degrees, to the left.
    float turn = 0;

    static constexpr auto Fields() {
        return ListFields(Field("left", &Upright::left), Field("right", &Upright::right),
                          Field("bottom", &Upright::bottom), Field("top", &Upright::top),
                          Field("width", &Upright::width), Field("height", &Upright::height),
                          Field("move", &Upright::move), Field("scale", &Upright::scale), Field("turn", &Upright::turn),
                          Field("ownPlace", &Upright::ownPlace), Field("isOn", &Upright::isOn_));
    }

protected:
    void Enabled() override { Fit(); }
    void Frame() override { Fit(); }

private:
    void Fit();
    void SwapShape(Widget& widget);

    /// Meanwhile the widget's own sides and sizes are kept in these members. A copy needs to know.
    bool isOn_ = false;
};

}  // namespace engine
