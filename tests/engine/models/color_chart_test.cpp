/*
 * Checks when a picture that is only a color chart can be turned into vertex colors. A small
 * picture with two shaded strips is laid on single triangles: one that stays within a strip gets
 * its colors, and others that would look different afterwards are refused and left unchanged.
 */
#include "engine/models/color_chart.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// Two strips, each red or green and darker towards its lower end, with a spot in the middle of the second one.
std::shared_ptr<Texture> Strips(uint8_t alpha = 255) {
    std::vector<uint8_t> pixels;
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            // Goes from 250 in the top row down to 250 - 31 * 4 = 126 in the bottom one. The spot
            // in row 16 has 186 in both red and green.
            const auto shade = uint8_t(250 - y * 4);
            const bool isSpot = x == 24 && y == 16;
            pixels.insert(pixels.end(), {uint8_t(x < 16 || isSpot ? shade : 0), uint8_t(x < 16 ? 0 : shade), 0, alpha});
        }
    return Texture::FromPixels(32, 32, pixels);
}

/// One triangle with these places in the picture.
Mesh Triangle(Vec2 a, Vec2 b, Vec2 c) {
    Mesh mesh;
    mesh.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    mesh.uvs = {a, b, c};
    mesh.indices = {0, 1, 2};
    mesh.parts = {{0, 3}};
    return mesh;
}

TEST(ColorChartTest, AStripOfAChartGivesItsColorsToTheVertices) {
    // The second coordinate counts from the bottom, so the first corner is the middle of row 0
    // with 250, and the second that of row 31 with 126. The third lies between rows 15 and 16,
    // with 190 and 186, which makes 188.
    Mesh mesh = Triangle({0.25f, 1 - 0.5f / 32}, {0.25f, 0.5f / 32}, {0.25f, 0.5f});
    ASSERT_TRUE(TakeColorsFromChart(mesh, mesh.parts[0], *Strips()));
    EXPECT_EQ(mesh.colors[0], Color(250 / 255.0f, 0, 0));
    EXPECT_EQ(mesh.colors[1], Color(126 / 255.0f, 0, 0));
    EXPECT_NEAR(mesh.colors[2].r, 188 / 255.0f, 1e-5);
}

TEST(ColorChartTest, AnyOtherPictureStays) {
    // In the first case the corners themselves miss the spot, so the picture has to be looked at
    // along the way between them. The last one fails for its alpha of 100 alone.
    const struct {
        const char* why;
        Mesh mesh;
        std::shared_ptr<Texture> picture;
    } cases[] = {
        {"a spot between the corners", Triangle({24.5f / 32, 1}, {24.5f / 32, 0}, {24.5f / 32, 0.2f}), Strips()},
        {"an area", Triangle({0.1f, 0.1f}, {0.1f, 0.9f}, {0.4f, 0.1f}), Strips()},
        {"from one strip to the other", Triangle({0.1f, 0.5f}, {0.9f, 0.5f}, {0.9f, 0.5f}), Strips()},
        {"repeated", Triangle({0.25f, 0}, {0.25f, 2}, {0.25f, 1}), Strips()},
        {"glass", Triangle({0.25f, 0}, {0.25f, 1}, {0.25f, 1}), Strips(100)},
    };
    for (const auto& [why, mesh, picture] : cases) {
        // A copy, since the cases are constant and the function writes into the mesh it is given.
        Mesh changed = mesh;
        EXPECT_FALSE(TakeColorsFromChart(changed, changed.parts[0], *picture)) << why;
        EXPECT_TRUE(changed.colors.empty()) << why;
    }
}

}  // namespace
