#pragma once

// Read once for all tests. Each source still includes what it uses.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/precompiled.h"
#include "tests/support/game_test.h"
