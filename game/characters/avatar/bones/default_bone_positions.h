#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Remembers the pose of the head below its object, and puts it back.
class DefaultBonePositions : public engine::Component {
public:
    void GetDefaultBonePositions();
    void ResetBones();

private:
    struct OriginalBone {
        engine::Vec3 pos;
        /// In degrees.
        engine::Vec3 rot;
        engine::Vec3 scale;
    };
    /// By name; of two with one name, the first.
    Dictionary<std::string, OriginalBone> bones_;
};

}  // namespace game
