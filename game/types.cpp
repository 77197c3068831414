/*
 * Makes the component types known by calling one registration function for each part, the engine's
 * parts before the game's. The function keeps no list itself: a type is added in its part's own
 * function, and a new part needs a header and a call here.
 */
#include "game/types.h"

#include "engine/audio/audio_types.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/video/video_types.h"
#include "engine/widgets/widget_types.h"
#include "game/adventure/adventure_types.h"
#include "game/characters/characters_types.h"
#include "game/content/content_types.h"
#include "game/core/core_types.h"
#include "game/devtools/devtools_types.h"
#include "game/learning/learning_types.h"
#include "game/loader/loader_types.h"
#include "game/map/map_types.h"
#include "game/menus/menus_types.h"
#include "game/presentation/presentation_types.h"
#include "game/services/services_types.h"
#include "game/speech/speech_types.h"
#include "game/ui/ui_types.h"

namespace game {

void RegisterTypes() {
    // Nothing here guards against a second run; whether repeating is harmless depends on the
    // functions called.
    engine::RegisterRenderTypes();
    engine::RegisterSpaceTypes();
    engine::RegisterAudioTypes();
    engine::RegisterVideoTypes();
    engine::RegisterWidgetTypes();
    RegisterCoreTypes();
    RegisterUiTypes();
    RegisterContentTypes();
    RegisterLearningTypes();
    RegisterMenusTypes();
    RegisterServicesTypes();
    RegisterAdventureTypes();
    RegisterCharactersTypes();
    RegisterMapTypes();
    RegisterPresentationTypes();
    RegisterSpeechTypes();
    RegisterDevtoolsTypes();
    RegisterLoaderTypes();
}

}  // namespace game
