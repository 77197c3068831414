#pragma once

#include "engine/scene/object.h"

namespace game {

/// Turns the bones that keep a bent body smooth (lids, shoulders, elbows, hips) by a share of what the bones beside them
/// turn. It begins from the pose in which it is made, and goes back there when it is switched off.
class OrientLikeBones : public engine::Component {
public:
    struct OrientationInput {
        std::string_view sourceName, targetName;
        engine::Vec3 weight;

        constexpr OrientationInput(std::string_view source, std::string_view target, engine::Vec3 weight)
            : sourceName(source), targetName(target), weight(weight) {}
        constexpr OrientationInput(std::string_view source, std::string_view target, float weight)
            : OrientationInput(source, target, engine::Vec3{weight, weight, weight}) {}
    };

    /// The nearest descendant of this name, a direct child before all others; none when there is none.
    static engine::Object* FindRecursive(const engine::Object& trans, std::string_view childname);

protected:
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    struct Orientation {
        engine::Ref<engine::Object> source;
        engine::Vec3 sourceBaseRotation;
        engine::Ref<engine::Object> target;
        engine::Vec3 targetBaseRotation;
        engine::Vec3 weight;
    };
    std::vector<Orientation> orientations_;
};

}  // namespace game
