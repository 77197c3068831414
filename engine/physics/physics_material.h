#pragma once

#include "engine/core/enums.h"
#include "engine/core/fields.h"

namespace engine {

/// How a surface rubs and bounces.
struct PhysicsMaterial {
    /// What two surfaces that touch make of their values. Where they ask for different ways, the later one here holds.
    enum class Combine { Average, Minimum, Multiply, Maximum };

    std::string name;
    /// While it slides, and while it holds.
    float dynamicFriction = 0.6f;
    float staticFriction = 0.6f;
    /// 0 stays where it falls, 1 comes back as fast.
    float bounciness = 0;
    Combine frictionCombine = Combine::Average;
    Combine bounceCombine = Combine::Average;

    static constexpr auto Fields() {
        using Material = PhysicsMaterial;
        return ListFields(Field("name", &Material::name), Field("dynamicFriction", &Material::dynamicFriction),
                          Field("staticFriction", &Material::staticFriction),
                          Field("bounciness", &Material::bounciness),
                          Field("frictionCombine", &Material::frictionCombine),
                          Field("bounceCombine", &Material::bounceCombine));
    }
};
constexpr auto EnumMembers(PhysicsMaterial::Combine) {
    return std::array{EnumMember{"Average", 0}, EnumMember{"Minimum", 1}, EnumMember{"Multiply", 2},
                      EnumMember{"Maximum", 3}};
}

}  // namespace engine
