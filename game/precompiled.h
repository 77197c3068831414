#pragma once

// Read once for all sources of the game. Each source still includes what it uses.
#include "engine/assets/resources.h"
#include "engine/device/input.h"
#include "engine/precompiled.h"
#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/scalar.h"
#include "game/core/store/simple_data_provider.h"
