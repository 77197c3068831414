#pragma once

#include "engine/physics/contact_target.h"
#include "engine/scene/object.h"

namespace game {

/// On a thing that a script has put into the scene: tells when the player walks into it.
class ScriptItemView : public engine::Component, public engine::ContactTarget {
public:
    std::string itemID;
    bool isPlayerThere = false;

    void OnEnter(engine::Collider& other) override;
    void OnLeave(engine::Collider& other) override;
};

}  // namespace game
