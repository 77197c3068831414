/*
 * Decides whose contexts steer the mover and the animation of one body. Registering stores a pair
 * of contexts for a controller and hands the same pair back, so what the controller changes in it
 * later is seen here as well. SetController passes the stored pair on to both parts and notes who
 * is current; the requests in the header are let through by that note.
 */
#include "game/characters/movement/actor_controller_crossbar.h"

#include "engine/core/demangle.h"
#include "engine/core/log.h"

namespace game {

namespace {
/// With its namespace.
std::string FullName(const engine::Component& controller) { return engine::Demangle(typeid(controller).name()); }
}  // namespace

void ActorControllerCrossbar::Created() {
    // Takes the part that the object has, or adds one.
    const auto take = [&]<class T>(engine::Ref<T>& part) {
        part = Get<T>();
        if (!part) part = object().Add<T>();
    };
    take(avatarAnimation_);
    take(avatarMovement_);
}

ActorControllerCrossbar::ControllerStateInfo ActorControllerCrossbar::RegisterController(
    engine::Component* controller) {
    const ControllerStateInfo info{std::make_shared<ActorMovement::Context>(),
                                   std::make_shared<ActorAnimation::AnimatorContext>()};
    // try_emplace leaves an existing entry alone, so the contexts of the first registration stay
    // in force. The second caller gets two null pointers.
    if (controllerMap_.try_emplace(controller, info).second) return info;
    engine::Log::Error("Controller already registered: {}", FullName(*controller));
    return {};
}

void ActorControllerCrossbar::SetController(engine::Component* controller) {
    // Fresh contexts stand for no controller. They are new at each call, so passing none twice
    // drops the mover's requests twice, while setting the same controller again keeps them.
    ControllerStateInfo info{std::make_shared<ActorMovement::Context>(),
                             std::make_shared<ActorAnimation::AnimatorContext>()};
    if (controller) {
        const auto found = controllerMap_.find(controller);
        if (found == controllerMap_.end()) {
            engine::Log::Error("Controller not registered, but trying to set it as the main controller: {}",
                               FullName(*controller));
            // Left before anything is touched, so the contexts and the current controller still
            // belong together.
            return;
        }
        info = found->second;
    }
    if (avatarAnimation_) avatarAnimation_->SetContext(info.animatorContext);
    if (avatarMovement_) avatarMovement_->SetContext(info.movementContext);
    currentController_ = controller;
}

std::string ActorControllerCrossbar::GetControllerName() const {
    return currentController_ ? currentController_->Type().name : std::string();
}

}  // namespace game
