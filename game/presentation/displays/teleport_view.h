#pragma once

#include "engine/physics/contact_target.h"
#include "engine/scene/object.h"

namespace game {

/// A step into it takes the player to the spot "teleporterDestination" of the same id; or somebody else, whose object
/// has that name.
class TeleportView : public engine::Component, public engine::ContactTarget {
public:
    std::string teleportTag;

    void OnEnter(engine::Collider& other) override;
};

}  // namespace game
