#pragma once

#include <optional>
#include <vector>

#include "engine/scene/object.h"

namespace engine {

class InTheWay;
class NavigationSurface;

/// Ways over the ground of all scenes: over their navigation surfaces, and round the agents and obstacles on them.
class Navigation {
public:
    static Navigation& Instance();

    /// The corners of the shortest way, both ends included. Where no way leads to the target, it ends as near to it as
    /// one can get, also before somebody who stands there. Empty when there is no ground near the start. `walker` is
    /// the object that wants to go, which is not in its own way.
    std::vector<Vec3> Path(Vec3 from, Vec3 to, const Object* walker = nullptr);
    /// Does a way lead there, whoever stands on it? For a place beside the ground, to the ground next to it.
    bool IsReachable(Vec3 from, Vec3 to);
    /// The nearest ground within the radius, whoever stands there.
    std::optional<Vec3> Nearest(Vec3 point, float radius);

private:
    friend class InTheWay;
    friend class NavigationSurface;
    std::vector<NavigationSurface*> surfaces_;
    std::vector<InTheWay*> inTheWay_;
};

}  // namespace engine
