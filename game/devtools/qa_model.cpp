/*
 * Keeps the testers' switches in one instance and tells the dispatcher when visibility is set,
 * even to the same value.
 */
#include "game/devtools/qa_model.h"

#include "engine/core/instances.h"
#include "game/core/dispatcher.h"
#include "game/core/env_model.h"

namespace game {

QAModel& QAModel::Instance() { return engine::Single<QAModel>(); }
void QAModel::Begin() { allowQATools = EnvModel::Instance().defaultQAToolsEnabled(); }

void QAModel::SetQaUIVisible(bool visible) {
    // Stored before the event goes out, since listeners read it back.
    qaUIVisible_ = visible;
    Dispatcher::Instance().Dispatch(QAModelEvents::QA_UI_VISIBLE_CHANGED);
}

}  // namespace game
