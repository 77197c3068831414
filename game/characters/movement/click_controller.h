#pragma once

#include "game/characters/movement/nav_common.h"

namespace game {

/// Sends the body to where the pointer is pressed, for all controllers of its object.
class ClickController : public engine::Component {
protected:
    void Start() override;
    void Frame() override;

private:
    void ChooseNextLocation(engine::Vec2 pointer);

    std::vector<engine::Ref<INav>> navs_;
};

}  // namespace game
