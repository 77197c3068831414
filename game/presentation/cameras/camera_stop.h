#pragma once

#include "engine/scene/object.h"

namespace game {

/// Keeps cameras out of what nobody bumps into, such as the crowns of trees; see `CameraWay`. Taps go through it. It
/// stands behind the component that shows the place.
class CameraStop : public engine::Component {
public:
    /// Their names; there may be a number behind them, as in "tree_2".
    std::vector<std::string> things;

    static constexpr auto Fields() { return ListFields(engine::Field("things", &CameraStop::things)); }

protected:
    void Created() override;
};

}  // namespace game
