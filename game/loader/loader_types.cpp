/*
 * Makes this folder's components known to the engine by name and sets the loader's model behind
 * its interface.
 */
#include "game/loader/loader_types.h"

#include "game/core/store/provided.h"
#include "game/loader/loader_model.h"
#include "game/loader/loader_root.h"
#include "game/loader/loading_view.h"
#include "game/loader/music_view.h"
#include "game/loader/resume_view.h"
#include "game/loader/splash_screen.h"

namespace game {

void RegisterLoaderTypes() {
    using engine::ComponentTypes;
    // Must run before a scene that uses these names is created.
    ComponentTypes::Register<LoaderRoot>("LoaderRoot");
    ComponentTypes::Register<LoadingView>("LoadingView");
    ComponentTypes::Register<MusicView>("MusicView");
    ComponentTypes::Register<ResumeView>("ResumeView");
    ComponentTypes::Register<SplashScreen>("SplashScreen");
    // Lets code that knows only `ILoaderModel` reach `LoaderModel`.
    Provided<ILoaderModel>::By<LoaderModel>();
}

}  // namespace game
