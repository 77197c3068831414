#pragma once

#include "game/content/content_types.h"
#include "game/core/core_types.h"
#include "game/core/dispatcher.h"
#include "game/learning/learning_types.h"
#include "game/menus/menus_types.h"
#include "game/services/services_types.h"
#include "tests/support/engine_test.h"

/// A test with an empty application and store of its own, and the game's folders registered.
class GameTest : public EngineTest {
public:
    GameTest() {
        game::RegisterCoreTypes();
        game::RegisterContentTypes();
        game::RegisterLearningTypes();
        game::RegisterMenusTypes();
        game::RegisterServicesTypes();
    }

    game::Globals& globals = game::Globals::Instance();
    game::Dispatcher& dispatcher = game::Dispatcher::Instance();
};
