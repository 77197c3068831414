#pragma once

#include "engine/core/math.h"
#include "engine/physics/contact_target.h"
#include "engine/scene/object.h"

namespace game {

/// On a thing that a script has put into the scene: tells when the player walks into it.
class ScriptItemView : public engine::Component, public engine::ContactTarget {
public:
    std::string itemID;
    bool isPlayerThere = false;

    /// Whether a tap along this ray is meant for the thing, which may be thin or have holes. What the ray meets at
    /// `reach` hides a thing that lies well behind it.
    bool IsMeant(const engine::Ray& ray, float reach) const;

    void OnEnter(engine::Collider& other) override;
    void OnLeave(engine::Collider& other) override;
};

}  // namespace game
