#pragma once

#include "engine/scene/object.h"

namespace game {

/// Keeps cameras out of what nobody bumps into, such as the crowns of trees; see `CameraWay`. Taps go through it. It
/// stands behind the component that shows the place.
class CameraStop : public engine::Component {
public:
    /// Their names; there may be a number behind them, as in "tree_2".
    std::vector<std::string> things;
    /// Those that vanish while they would hide much of the picture, see `SeeThrough`: on a walk the camera passes them.
    std::vector<std::string> seeThrough;

    /// The same for what is missed when it is gone.
    std::vector<std::string> houses;
    /// Solids that one looks through, see `kInSight`.
    std::vector<std::string> panes;

    static constexpr auto Fields() {
        return ListFields(engine::Field("things", &CameraStop::things),
                          engine::Field("seeThrough", &CameraStop::seeThrough),
                          engine::Field("houses", &CameraStop::houses), engine::Field("panes", &CameraStop::panes));
    }

protected:
    void Created() override;
};

}  // namespace game
