/*
 * Hands drags and wheel steps to the CamView on the object that TouchEvents has as its fallback.
 */
#include "game/presentation/cameras/over_scene.h"

#include "engine/widgets/touch/touch_events.h"

namespace game {

namespace {

// Looked up anew at each event; null without a fallback or if it has no CamView.
CamView* View() {
    const engine::Object* rig = engine::TouchEvents::Instance().fallback.Get();
    return rig ? rig->Get<CamView>() : nullptr;
}

}  // namespace

void OverScene::OnDragStart() {
    if (const CamView* view = View()) engine::TouchEvents::Instance().HandDragTo(view->object());
}

void OverScene::OnDrag(engine::Vec2 delta) {
    CamView* view = View();
    view ? view->OnDrag(delta) : PassOn();
}

void OverScene::OnScroll(float steps) {
    CamView* view = View();
    view ? view->OnScroll(steps) : PassOn();
}

}  // namespace game
