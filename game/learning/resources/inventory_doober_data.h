#pragma once

#include "game/learning/resources/resource_vo.h"

namespace game {

/// A change of something in the inventory, for the button that shows it: the value of "runtime.inventory.doober".
struct InventoryDooberData {
    std::shared_ptr<ResourceVO> resource;
    int count = 0;
};

}  // namespace game
