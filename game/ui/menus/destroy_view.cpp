/*
 * Destroys the object when the value differs from `inverse`: with that set, on false.
 */
#include "game/ui/menus/destroy_view.h"

namespace game {

void DestroyView::Listener(bool value) {
    if (value != inverse) engine::Destroy(&object());
}

}  // namespace game
