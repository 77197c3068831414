#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Gives all pieces of a person one box, a third larger than all of theirs, so that none is left out of the picture
/// while a part of the person is in it.
class FixBoundingBoxes : public engine::Component {
protected:
    void Start() override;
};

}  // namespace game
