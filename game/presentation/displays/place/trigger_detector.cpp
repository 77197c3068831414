/*
 * Turns the player's coming and going in an area into two events, and ignores whatever has another
 * tag. `dispatchDisengage` sends the second one without any contact, too.
 */
#include "game/presentation/displays/place/trigger_detector.h"

#include "engine/physics/collider.h"
#include "game/core/common_tags.h"
#include "game/core/events/dispatcher.h"

namespace game {

void TriggerDetector::OnEnter(engine::Collider& other) {
    if (other.object().Tag() == CommonTags::Player) Dispatcher::Instance().Dispatch(ENGAGE);
}
void TriggerDetector::OnLeave(engine::Collider& other) {
    if (other.object().Tag() == CommonTags::Player) dispatchDisengage();
}
void TriggerDetector::dispatchDisengage() { Dispatcher::Instance().Dispatch(DISENGAGE); }

}  // namespace game
