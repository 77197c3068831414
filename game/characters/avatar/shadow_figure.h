#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Casts the shadow of the body that shows: a slim figure on its bones, which only the sun sees. The many pieces that a
/// person wears cast none of their own.
class ShadowFigure : public engine::Component {
protected:
    void Start() override;
};

}  // namespace game
