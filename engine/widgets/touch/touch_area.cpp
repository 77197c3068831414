/*
 * Enters each area into `TouchEvents` while it is on, and tells `TouchEvents::At` which rectangle
 * it covers and whether its widget draws anything at a point, both in the object's own space.
 */
#include "engine/widgets/touch/touch_area.h"

#include <cmath>

#include "engine/core/lists.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/widget.h"

namespace engine {

void TouchArea::Enabled() { TouchEvents::Instance().areas_.push_back(this); }
void TouchArea::Disabled() {
    TouchEvents& events = TouchEvents::Instance();
    // Taken out first, so that a handler told by `Leave` can't find this area again.
    TakeOut(events.areas_, this);
    events.Leave(object());
}

Rect TouchArea::LocalRect() const {
    const Widget* widget = Get<Widget>();
    const Rect own = widget ? widget->LocalRect() : Rect{};
    const Vec2 middle = own.Center() + center;
    // Both sides must be above zero: {80, 0} still takes the widget's size.
    const Vec2 extent = size.x > 0 && size.y > 0 ? size : Vec2{own.width, own.height};
    return {middle.x - extent.x * 0.5f, middle.y - extent.y * 0.5f, extent.x, extent.y};
}

bool TouchArea::IsDrawnAt(Vec2 point) const {
    const Widget* widget = Get<Widget>();
    if (!widget) return false;
    std::vector<Widget::Shape> shapes;
    widget->Fill(shapes, widget->GetColor());
    for (const Widget::Shape& shape : shapes)
        for (size_t quad = 0; quad + 3 < shape.vertices.size(); quad += 4) {
            const FlatVertex &low = shape.vertices[quad], &high = shape.vertices[quad + 2];
            const Vec3 size = high.position - low.position;
            // Vertices 0 and 2 are opposite corners. From x = 10 to 30, a point at 15 gives 0.25,
            // which also picks the place in the texture.
            const Vec2 part{(point.x - low.position.x) / size.x, (point.y - low.position.y) / size.y};
            if (!Rect{0, 0, 1, 1}.Contains(part)) continue;
            const Vec2 place{std::lerp(low.uv.x, high.uv.x, part.x), std::lerp(low.uv.y, high.uv.y, part.y)};
            if (!shape.texture || shape.texture->ShowsAt(place)) return true;
        }
    return false;
}

}  // namespace engine
