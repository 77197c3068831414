#pragma once

#include "engine/scene/object.h"

namespace game {

/// Takes the scroll views below it back to their beginning, a frame after it is switched on.
class ResetMessageList : public engine::Component {
public:
    void Reset();

protected:
    void Enabled() override { resetLater_ = true; }
    void Frame() override;

private:
    bool resetLater_ = false;
};

}  // namespace game
