#pragma once

// Read once for all sources of the game. Each source still includes what it uses.
#include "engine/precompiled.h"
#include "game/core/events/dispatcher.h"
