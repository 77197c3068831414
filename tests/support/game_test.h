/*
 * Builds the fixture for tests of game code. The engine fixture is constructed first and brings
 * the application, the log hook and the persistent folder; then the constructor registers each
 * group of the game's types. GoogleTest makes a new fixture object for every test, so the
 * registration runs again each time.
 */
#pragma once

#include "game/adventure/adventure_types.h"
#include "game/characters/characters_types.h"
#include "game/content/content_types.h"
#include "game/core/core_types.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/learning_types.h"
#include "game/loader/loader_types.h"
#include "game/map/map_types.h"
#include "game/menus/menus_types.h"
#include "game/presentation/presentation_types.h"
#include "game/services/services_types.h"
#include "game/speech/speech_types.h"
#include "tests/support/engine_test.h"

/// A test with an empty application and store of its own, and the game's folders registered.
class GameTest : public EngineTest {
public:
    GameTest() {
        game::RegisterCoreTypes();
        game::RegisterContentTypes();
        game::RegisterLearningTypes();
        game::RegisterLoaderTypes();
        game::RegisterMenusTypes();
        game::RegisterServicesTypes();
        game::RegisterAdventureTypes();
        game::RegisterCharactersTypes();
        game::RegisterMapTypes();
        game::RegisterPresentationTypes();
        game::RegisterSpeechTypes();
    }

    // Members are initialized before the constructor's body, so both instances are fetched before
    // any type is registered.
    game::Globals& globals = game::Globals::Instance();
    game::Dispatcher& dispatcher = game::Dispatcher::Instance();
};
