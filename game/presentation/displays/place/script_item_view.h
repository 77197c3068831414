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

    /// The one that a tap along this ray is meant for, if any: it may be thin or have holes. What is seen there hides a
    /// thing that lies well behind it.
    static const ScriptItemView* Meant(const engine::Ray& ray);

    void OnEnter(engine::Collider& other) override;
    void OnLeave(engine::Collider& other) override;

private:
    bool IsMeant(const engine::Ray& ray, float reach) const;
};

}  // namespace game
