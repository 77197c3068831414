#pragma once

#include <memory>
#include <string>

#include "game/core/store/collections.h"

namespace game {

class ResourceVO;

/// What an expression asks of one resource.
struct ResourceRequirement {
    /// None when there is no such resource.
    std::shared_ptr<ResourceVO> vo;
    /// The change of the count, or the number that it is compared with.
    int amount = 0;
    /// "==", "!=", ">", "<", ">=" or "<="; empty for a change.
    std::string operation;
    bool isMet = false;
};

}  // namespace game
