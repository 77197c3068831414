#include "engine/widgets/touch/touch_area.h"

#include "engine/core/lists.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/widget.h"

namespace engine {

void TouchArea::Enabled() { TouchEvents::Instance().areas_.push_back(this); }
void TouchArea::Disabled() {
    TouchEvents& events = TouchEvents::Instance();
    TakeOut(events.areas_, this);
    events.Leave(object());
}

Rect TouchArea::LocalRect() const {
    const Widget* widget = Get<Widget>();
    const Rect own = widget ? widget->LocalRect() : Rect{};
    const Vec2 middle = own.Center() + center;
    const Vec2 extent = size.x > 0 && size.y > 0 ? size : Vec2{own.width, own.height};
    return {middle.x - extent.x * 0.5f, middle.y - extent.y * 0.5f, extent.x, extent.y};
}

}  // namespace engine
