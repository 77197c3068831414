#include "game/content/content_types.h"

#include "engine/scene/measured_types.h"
#include "game/content/activity_data_manager.h"
#include "game/content/bundles/bundle_init.h"
#include "game/content/bundles/texture_pool_service.h"
#include "game/content/downloads/task_dispatcher.h"
#include "game/content/language_service.h"
#include "game/core/store/provided.h"

namespace game {

void RegisterContentTypes() {
    engine::MeasuredTypes::Register<ActivityDataManager>("ActivityDataManager");
    engine::MeasuredTypes::Register<BundleInit>("BundleInit");
    engine::MeasuredTypes::Register<TaskDispatcher>("TaskDispatcher");
    Provided<ILanguageService>::By<LanguageService>();
    Provided<ITexturePool>::By<TexturePoolService>();
}

}  // namespace game
