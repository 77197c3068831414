/*
 * Gives the page the size and position of the frame that is on, before the base class's turn. Were
 * several on, the last would win.
 */
#include "game/services/account/sign_in_view.h"

namespace game {

void SignInView::Frame() {
    for (const auto& frame : frames) {
        if (!frame || !frame->IsOn() || !page) continue;
        SetPageWidth(frame->Width());
        page->SetHeight(frame->Height());
        page->object().Parent()->SetLocalPosition(frame->object().LocalPosition());
    }
    FlagMenuView::Frame();
}

}  // namespace game
