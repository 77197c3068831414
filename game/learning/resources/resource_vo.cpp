#include "game/learning/resources/resource_vo.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/resources/resource_model.h"

namespace game {

void ResourceVO::SetCurrentCount(int count) {
    scalar.SetValue(count);
    // It may be one of several in a payment, which a listener that fails must not cut short.
    engine::Guarded("telling of a resource's count", [&] { Dispatcher::Instance().Dispatch(COUNT_CHANGED, id()); });
    // No listener does this: a milestone changes counts, and an event can't be raised while it is being told.
    engine::Guarded("the milestones", [] { ResourceModel::Instance().CompleteProgressions(); });
}

std::string ResourceVO::name() const { return ExpressionEngine::Instance().getStringValue(nameStr); }
std::string ResourceVO::description() const { return ExpressionEngine::Instance().getStringValue(descriptionStr); }

std::string ResourceVO::ToString() const {
    return engine::Format("[Resource id={}, name = {}, description = {}, icon URL = {}]", id(), name(), description(),
                          iconURL);
}

}  // namespace game
