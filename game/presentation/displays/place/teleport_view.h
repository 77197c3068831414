#pragma once

#include "engine/physics/contact_target.h"
#include "engine/scene/object.h"

namespace game {

/// Takes the player to the spot "teleporterDestination" of the same id, or somebody else, whose object has that name:
/// once the player has come into it after a tap on what stands there, a lift's doors for example. Whoever only passes is
/// left alone.
class TeleportView : public engine::Component, public engine::ContactTarget {
public:
    std::string teleportTag;

    void OnEnter(engine::Collider& other) override;
    void OnInside(engine::Collider& other) override { OnEnter(other); }

private:
    bool IsPlayersAim();
};

}  // namespace game
