#pragma once

#include "engine/physics/contact_target.h"
#include "engine/scene/object.h"

namespace game {

/// On an area: tells when the player walks in and out. The events have no payload.
class TriggerDetector : public engine::Component, public engine::ContactTarget {
public:
    static constexpr std::string_view ENGAGE = "TRIGGER.ENGAGE";
    static constexpr std::string_view DISENGAGE = "TRIGGER.DISENGAGE";

    void OnEnter(engine::Collider& other) override;
    void OnLeave(engine::Collider& other) override;
    /// For buttons and animations.
    void dispatchDisengage();
};

}  // namespace game
