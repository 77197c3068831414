#include "game/presentation/conversation/questions/word_tile.h"

#include "engine/widgets/panel.h"
#include "engine/widgets/touch/touch_events.h"

namespace game {

void WordTile::OnPress(bool pressed) {
    // The finger keeps its place on the word, wherever that goes now.
    DragItem::OnPress(pressed);
    if (!pressed) return;
    list_ = object().Parent();
    place_ = engine::WidgetBounds(object(), *list_).value_or(engine::Rect());
    onPress();
}

bool WordTile::HasLeft() const { return !list_ || !place_.Contains(engine::TouchEvents::Instance().PointOn(*list_)); }

void WordTile::OnDrag(engine::Vec2 delta) {
    if (IsDragged() || HasLeft()) DragItem::OnDrag(delta);
}

}  // namespace game
