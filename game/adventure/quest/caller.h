#pragma once

#include <memory>

namespace game {

class ActorVO;

/// Who waits for the player: the first one besides them in the cast of the goal to do now. None for a search.
std::shared_ptr<ActorVO> Caller();

}  // namespace game
