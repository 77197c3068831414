#pragma once

#include "engine/physics/physics.h"

namespace game {

/// What is in the way when somebody looks at a person: all that a tap meets, except for panes.
inline constexpr uint32_t kInSight = engine::Physics::kDefaultMask & ~(1u << engine::Layers::kTransparentFX);

/// How far away a ray meets the thing as it is drawn, if it does.
std::optional<float> SeenAt(const engine::Ray& ray, engine::Object& thing);
/// Whether a ray that meets this solid goes past what is drawn of it: houses, signs and the like are bumped into as
/// boxes, which are larger.
bool IsAir(const engine::Ray& ray, const engine::Object& solid);

}  // namespace game
