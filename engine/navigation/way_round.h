#pragma once

#include "engine/navigation/navigation_mesh.h"

namespace engine {

/// Somebody or something round that stands on the ground.
struct Standing {
    Vec3 position;
    float height = 0;
    /// How near the middle of a walker's body may come to it, and how near it should.
    float touching = 0, passing = 0;
};

/// Leads a way round those who stand on it, over the same ground. Where somebody stands on its end it ends before them,
/// and where there is no room to pass it goes on as if nobody were there.
/// Of two that are as long, it takes the one that needs the smaller turn from where the walker looks.
std::vector<Vec3> LeadRound(std::vector<Vec3> way, std::vector<Standing> others, const NavigationMesh& mesh,
                            uint32_t closed, Vec3 facing);

}  // namespace engine
