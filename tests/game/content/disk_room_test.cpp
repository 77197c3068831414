#include "game/content/downloads/disk_room.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(DiskRoomTest, WhatWouldFillTheDiskIsRefused) {
    EXPECT_THROW(game::CheckDiskRoom("/tmp", int64_t(1) << 60), std::runtime_error);
    EXPECT_NO_THROW(game::CheckDiskRoom("/tmp", 0));
}
