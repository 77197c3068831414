#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Shapes of a face by name, each with a weight, made by moving bones away from where they were when this woke.
class BlendShapeSimulator : public engine::Component {
public:
    /// Where a bone goes at weight 1: offsets to its place and, in degrees, to its turn.
    struct BoneBlendWeight {
        /// The bone's path below the simulator's object.
        std::string name;
        engine::Vec3 position = {};
        engine::Vec3 rotation = {};
        engine::Vec3 scale = engine::Vec3::One();
    };

    /// A shape that there isn't changes nothing.
    void SetBlendShape(const std::string& shape, float weight);
    /// Puts the bones back and forgets all weights.
    void ResetBlendShapes();
    /// A look's rows for the weights, each with its line end.
    std::string DumpCSV() const;

protected:
    void Created() override;
    void PhysicsStep() override;

private:
    void Pose(const BoneBlendWeight& pose) const;

    Dictionary<std::string, float> values_;
    /// By path, as they were found.
    Dictionary<std::string, BoneBlendWeight> originals_;
};

}  // namespace game
