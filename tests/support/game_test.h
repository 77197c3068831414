#pragma once

#include "game/core/core_types.h"
#include "game/core/dispatcher.h"
#include "tests/support/engine_test.h"

/// A test with an empty application and store of its own, and the types of the core registered.
class GameTest : public EngineTest {
public:
    GameTest() { game::RegisterCoreTypes(); }

    game::Globals& globals = game::Globals::Instance();
    game::Dispatcher& dispatcher = game::Dispatcher::Instance();
};
