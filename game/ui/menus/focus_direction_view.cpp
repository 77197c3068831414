/*
 * Passes the alignment stored under `prefs.nativeTextAlignment` on to the `KeyFocus` of the same
 * object, which is looked up at each change; without one nothing happens.
 */
#include "game/ui/menus/focus_direction_view.h"

#include "engine/text/text_layout.h"
#include "engine/widgets/touch/key_focus.h"
#include "game/core/store/globals.h"

namespace game {

void FocusDirectionView::Start() {
    Globals::Instance().AddListener("prefs.nativeTextAlignment", engine::Bind<&FocusDirectionView::OnAlignment>(this));
}

void FocusDirectionView::OnAlignment(int alignment) {
    if (auto* focus = Get<engine::KeyFocus>()) focus->rightToLeft = alignment == int(engine::TextAlignment::Right);
}

}  // namespace game
