#include "game/presentation/conversation/questions/word_tile.h"

#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/touch_events.h"

namespace game {

void WordTile::OnPress(bool pressed) {
    // The finger keeps its place on the word, wherever that goes now.
    DragItem::OnPress(pressed);
    if (pressed) {
        list_ = object().Parent();
        place_ = engine::WidgetBounds(object(), *list_).value_or(engine::Rect());
    }
    // The words that it leaves close up only when it is let go: nobody can drop it between words that move away.
    if (auto* words = list_ ? list_->Get<engine::Layout>() : nullptr) words->SetEnabled(!pressed);
    if (pressed) onPress();
}

bool WordTile::HasLeft() const { return !list_ || !place_.Contains(engine::TouchEvents::Instance().PointOn(*list_)); }

void WordTile::OnDrag(engine::Vec2 delta) {
    if (IsDragged() || HasLeft()) DragItem::OnDrag(delta);
}

}  // namespace game
