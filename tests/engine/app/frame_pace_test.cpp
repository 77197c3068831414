/*
 * Simulates a clock and a driver to check that the waits FramePace asks for give the right number
 * of pictures a second.
 */
#include "engine/app/frame_pace.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

namespace {

constexpr double kLength = 1.0 / 60;

/// Pictures in the third second of a window whose frames take so long to draw.
int PicturesASecond(double work, bool promised, bool waits) {
    FramePace pace;
    pace.Begin(promised);
    int pictures = 0;
    for (double now = 100; now < 103;) {
        now += work;
        // A driver that waits holds the picture until the next refresh: 0.020 of work misses the
        // one at 0.0167 and shows at 0.0333, hence 30 a second. The tiny addition puts the time
        // just past the refresh.
        if (waits) now = std::ceil(now / kLength) * kLength + 1e-9;
        // The first two seconds are left for the pace to settle.
        pictures += now >= 102;
        now += pace.Wait(now, kLength, true);
    }
    return pictures;
}

TEST(FramePaceTest, AScreenGetsItsPicturesAtItsRateWhetherTheDriverWaitsOrNot) {
    EXPECT_NEAR(PicturesASecond(0.004, true, true), 60, 1);
    EXPECT_NEAR(PicturesASecond(0.004, true, false), 60, 1);
    EXPECT_NEAR(PicturesASecond(0.004, false, false), 60, 1);
    EXPECT_NEAR(PicturesASecond(0.015, true, false), 60, 1);
    // Slow ones come as they are ready.
    EXPECT_NEAR(PicturesASecond(0.025, true, false), 40, 1);
    EXPECT_NEAR(PicturesASecond(0.020, true, true), 30, 1);
}

TEST(FramePaceTest, WhatShowsNothingIsTimedToo) {
    FramePace pace;
    pace.Begin(true);
    double now = 5;
    int frames = 0;
    for (; now < 6; ++frames) now += 0.002 + pace.Wait(now + 0.002, kLength, false);
    EXPECT_NEAR(frames, 60, 1);
}

}  // namespace
