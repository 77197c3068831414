#pragma once

#include <unordered_map>

#include "game/characters/animation/actor_animation.h"
#include "game/characters/movement/actor_movement.h"

namespace game {

/// An actor's body carries several movement controllers; this lets exactly one of them drive it. Each registers when it
/// starts and gets two contexts, which it may change at any time and which hold while it is the current one. Requests
/// of the others do nothing, so they may keep running.
class ActorControllerCrossbar : public engine::Component {
public:
    struct ControllerStateInfo {
        std::shared_ptr<ActorMovement::Context> movementContext;
        std::shared_ptr<ActorAnimation::AnimatorContext> animatorContext;
    };

    /// Doesn't make it the current one. A second time gives no contexts and is logged.
    ControllerStateInfo RegisterController(engine::Component* controller);
    /// One that isn't registered is logged, and the current one stays. None gives the body default contexts.
    /// Another one drops what was asked of the mover, a warp included.
    void SetController(engine::Component* controller);
    bool IsController(const engine::Component* controller) const { return currentController_.Get() == controller; }
    /// The current one's type; empty for none.
    std::string GetControllerName() const;

    // Requests to the mover, see `ActorMovement`. The first argument is who asks; none may while nobody is current.
    void MoveByVelocity(const engine::Component* controller, engine::Vec3 velocity) {
        Ask<&ActorMovement::MoveByVelocity>(controller, velocity);
    }
    void RotateByVelocity(const engine::Component* controller, engine::Vec3 angularVelocity) {
        Ask<&ActorMovement::RotateByVelocity>(controller, angularVelocity);
    }
    void MoveByRelativeVelocity(const engine::Component* controller, engine::Vec3 velocity) {
        Ask<&ActorMovement::MoveByRelativeVelocity>(controller, velocity);
    }
    void RotateByRelativeVelocity(const engine::Component* controller, engine::Vec3 angularVelocity) {
        Ask<&ActorMovement::RotateByRelativeVelocity>(controller, angularVelocity);
    }
    void MoveAlongGround(const engine::Component* controller, engine::Vec3 velocity) {
        Ask<&ActorMovement::MoveAlongGround>(controller, velocity);
    }
    void MoveForward(const engine::Component* controller, float speed) {
        Ask<&ActorMovement::MoveForward>(controller, speed);
    }
    void MoveRight(const engine::Component* controller, float speed) {
        Ask<&ActorMovement::MoveRight>(controller, speed);
    }
    void RotateRight(const engine::Component* controller, float angularSpeed) {
        Ask<&ActorMovement::RotateRight>(controller, angularSpeed);
    }
    void Warp(const engine::Component* controller, engine::Vec3 position, const engine::Quat& rotation) {
        Ask<&ActorMovement::Warp>(controller, position, rotation);
    }
    void SetRotation(const engine::Component* controller, const engine::Quat& rotation) {
        Ask<&ActorMovement::SetRotation>(controller, rotation);
    }

protected:
    void Created() override;

private:
    template <auto Request, class... Arguments>
    void Ask(const engine::Component* controller, const Arguments&... arguments) {
        if (IsController(controller) && avatarMovement_) std::invoke(Request, *avatarMovement_, arguments...);
    }

    engine::Ref<ActorAnimation> avatarAnimation_;
    engine::Ref<ActorMovement> avatarMovement_;
    std::unordered_map<engine::Ref<engine::Component>, ControllerStateInfo> controllerMap_;
    engine::Ref<engine::Component> currentController_;
};

}  // namespace game
