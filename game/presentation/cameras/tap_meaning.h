#pragma once

#include <string>
#include <vector>

#include "engine/core/math.h"

namespace engine {
class Camera;
}

namespace game {

class GoalIndicatorView;
class ScriptItemView;

/// What a tap on the scene was meant for. Thin posts and whoever follows the player let it pass.
struct TapMeaning {
    enum class Kind {
        /// Somebody over whom a goal's mark stands, or with whom the talk to do now is.
        Talk,
        /// One that a script has put there.
        Thing,
        Person,
        /// Or whatever else one can walk to; for the sky and far houses the place's edge.
        Ground,
        /// While words are looked for: all that has a shape.
        Word,
        Sky,
    };

    Kind kind = Kind::Sky;
    /// Where the tap met it; by a mark that only shows, where its talk is held.
    engine::Vec3 place = {};
    /// The talk's.
    GoalIndicatorView* mark = nullptr;
    const ScriptItemView* thing = nullptr;
    /// The ids of those that it bears, while words are looked for.
    std::vector<std::string> words = {};

    static TapMeaning Of(const engine::Camera& camera, engine::Vec2 tap);
};

}  // namespace game
