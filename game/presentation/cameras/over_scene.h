#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "game/presentation/cameras/cam_view.h"

namespace game {

/// On what floats over the scene and is only tapped, such as a goal's mark: a drag that begins there and the wheel move
/// the view as they do beside it.
class OverScene : public engine::Component, public engine::TouchTarget {
public:
    void OnDragStart() override;
    void OnDrag(engine::Vec2 delta) override;
    void OnScroll(float steps) override;
};

}  // namespace game
