#pragma once

#include "engine/scene/object.h"

namespace game {

/// Flies its object: W, A, S and D or the arrows, E up and Q down, Shift faster; dragging looks round.
class FlyCamera : public engine::Component {
protected:
    void Frame() override;

private:
    std::optional<engine::Vec2> last_;
};

}  // namespace game
