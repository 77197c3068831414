#pragma once

#include "engine/scene/object.h"

namespace game {

/// Keeps cameras out of what nobody bumps into, such as the crowns of trees; see `CameraWay`. Taps go through it. It
/// stands behind the component that shows the place.
class CameraStop : public engine::Component {
public:
    /// Their names; there may be a number behind them, as in "tree_2".
    std::vector<std::string> things;
    /// Those that also vanish while they would hide much of the picture, see `SeeThrough`.
    std::vector<std::string> seeThrough;

    static constexpr auto Fields() {
        return ListFields(engine::Field("things", &CameraStop::things),
                          engine::Field("seeThrough", &CameraStop::seeThrough));
    }

protected:
    void Created() override;
};

}  // namespace game
