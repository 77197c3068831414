#pragma once

#include "engine/scene/object.h"

namespace game {

/// Makes the spots of a place out of its model: an object named "vocab__bench" becomes the spot "bench" of the kind
/// "vocab". It stands behind the component that shows the model.
class PlaceSpots : public engine::Component {
protected:
    void Created() override;
};

}  // namespace game
