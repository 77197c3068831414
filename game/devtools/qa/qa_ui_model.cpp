/*
 * Holds the module's single instance, and on its start logs a line and hides the loading screen.
 */
#include "game/devtools/qa/qa_ui_model.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/core/modules/loading_service.h"

namespace game {

QAUIModel& QAUIModel::Instance() { return engine::Single<QAUIModel>(); }

void QAUIModel::Start() {
    engine::Log::Info("Starting QA UI");
    LoadingService::Instance().Hide();
}

}  // namespace game
