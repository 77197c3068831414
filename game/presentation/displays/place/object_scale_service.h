#pragma once

#include "engine/scene/object.h"

namespace game {

/// Makes things of any size fit.
class ObjectScaleService {
public:
    struct Fit {
        /// Keeps the proportions.
        engine::Vec3 scale;
        /// Brings the middle of what is seen to the object's own place.
        engine::Vec3 offset;
    };
    /// For an object to fill a box as far as it goes, by its meshes and widgets. What shows nothing keeps its scale.
    static Fit GetScale(engine::Vec3 target, engine::Object& object);
};

}  // namespace game
