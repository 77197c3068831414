#pragma once

#include "engine/widgets/touch/touch_area.h"

namespace game {

/// Keeps the touch area beside it larger than the screen.
class FullScreenCollider : public engine::Component {
protected:
    void Start() override;
    void Frame() override;

private:
    engine::Ref<engine::TouchArea> boxCollider_;
};

}  // namespace game
