/*
 * Keeps three optional texts in one shared instance. Each setter stores its text before raising
 * the event, which carries no value, so listeners read the new one from here. Setting the same
 * text again raises it too.
 */
#include "game/adventure/qa_ui_interface_model.h"

#include "engine/core/instances.h"
#include "game/core/events/dispatcher.h"

namespace game {

QAUIInterfaceModel& QAUIInterfaceModel::Instance() { return engine::Single<QAUIInterfaceModel>(); }

void QAUIInterfaceModel::SetActivityID(Text id) {
    activityID_ = std::move(id);
    Dispatcher::Instance().Dispatch(QAUIInterfaceEvents::ACTIVITY_ID_CHANGED);
}

void QAUIInterfaceModel::SetGoalID(Text id) {
    goalID_ = std::move(id);
    Dispatcher::Instance().Dispatch(QAUIInterfaceEvents::GOAL_ID_CHANGED);
}

void QAUIInterfaceModel::SetModType(Text mode) {
    modType_ = std::move(mode);
    Dispatcher::Instance().Dispatch(QAUIInterfaceEvents::MOD_TYPE_CHANGED);
}

}  // namespace game
