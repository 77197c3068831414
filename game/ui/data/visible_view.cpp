#include "game/ui/data/visible_view.h"

#include "engine/widgets/touch/activation.h"

namespace game {

void VisibleView::Enabled() {
    if (latest_ && changeValueWhen == ChangeValueEvent::ON_CHANGE) Listener(*latest_);
}

void VisibleView::Listener(bool value) {
    latest_ = value;
    // The object's own flag, whatever is above it: a menu that is hidden now may show again.
    const bool wanted = value != inverse;
    if (object().IsActiveSelf() != wanted) engine::widgets::SetActive(object(), wanted);
}

}  // namespace game
