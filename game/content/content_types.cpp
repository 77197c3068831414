/*
 * Makes the content classes known to the rest of the game: components are registered with the
 * engine under a string, and services are provided by interface, so that their users needn't name
 * the class behind it.
 */
#include "game/content/content_types.h"

#include "game/content/activity_data_manager.h"
#include "game/content/bundles/bundle_init.h"
#include "game/content/bundles/texture_pool_service.h"
#include "game/content/downloads/task_dispatcher.h"
#include "game/content/language_service.h"
#include "game/core/store/provided.h"

namespace game {

void RegisterContentTypes() {
    engine::ComponentTypes::Register<ActivityDataManager>("ActivityDataManager");
    engine::ComponentTypes::Register<BundleInit>("BundleInit");
    engine::ComponentTypes::Register<TaskDispatcher>("TaskDispatcher");
    Provided<ILanguageService>::By<LanguageService>();
    Provided<ITexturePool>::By<TexturePoolService>();
}

}  // namespace game
