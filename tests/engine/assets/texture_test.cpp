/*
 * Checks that textures decode PNG and JPEG bytes, refuse broken ones with a reason, and keep their
 * pixels right through releases and partial updates. Pictures are encoded in memory from known
 * pixels, loaded with FromFile and compared byte by byte, or within bounds for JPEG, which loses
 * detail.
 */
#include "engine/render/texture.h"

#include "tests/support/engine_test.h"
#include "tests/support/picture_files.h"

using namespace engine;
using testing::ElementsAreArray;
using testing::HasSubstr;

namespace {

// Four bytes a pixel, each following its own pattern, so swapped channels or rows show up. Pixel 1
// is 7, 254, 100, 250. The cast wraps larger pictures around: at pixel 52 the alpha is 255 - 260 =
// -5, stored as 251.
std::vector<uint8_t> Pixels(int width, int height) {
    std::vector<uint8_t> pixels;
    for (int i = 0; i < width * height; ++i)
        for (const int part : {i * 7, 255 - i, i % 3 * 100, 255 - i * 5}) pixels.push_back(uint8_t(part));
    return pixels;
}

TEST(Texture, APictureKeepsItsRowsColoursAndAlpha) {
    const std::vector<uint8_t> pixels = Pixels(5, 3);
    const auto png = Texture::FromFile(PngOf(5, 3, pixels));
    ASSERT_TRUE(png);
    EXPECT_EQ(png->Width(), 5);
    EXPECT_EQ(png->Height(), 3);
    EXPECT_THAT(png->Pixels(), ElementsAreArray(pixels));

    // Alpha is 0 here, but a JPEG has none to store, so 255 is expected back.
    std::vector<uint8_t> red(16 * 16 * 4, 0);
    for (size_t i = 0; i < red.size(); i += 4) red[i] = 255;
    const auto jpeg = Texture::FromFile(JpegOf(16, 16, red));
    ASSERT_TRUE(jpeg);
    EXPECT_GT(jpeg->Pixels()[0], 240);
    EXPECT_LT(jpeg->Pixels()[1], 15);
    EXPECT_EQ(jpeg->Pixels()[3], 255);
}

TEST(Texture, NoPartOfAPictureIsAPicture) {
    // The step grows with the file, which keeps it to at most 200 cuts for each picture.
    for (const std::string& whole : {PngOf(64, 64, Pixels(64, 64)), JpegOf(64, 64, Pixels(64, 64))}) {
        ASSERT_TRUE(Texture::FromFile(whole));
        // Only the checksum of a PNG's last mark may be missing.
        for (size_t size = 0; size + 4 < whole.size(); size += 1 + whole.size() / 200)
            ASSERT_FALSE(Texture::FromFile(whole.substr(0, size))) << size << " of " << whole.size();
    }
}

TEST(Texture, WhatIsNoUsablePictureSaysWhy) {
    std::string huge = PngOf(1, 1, Pixels(1, 1));
    // Bytes 16 to 23 of a PNG hold width and height, here 16383 each, or about a gigabyte at four
    // bytes a pixel. The explicit length 8 is needed because the literal begins with a zero byte.
    huge.replace(16, 8, std::string("\0\0\x3F\xFF\0\0\x3F\xFF", 8));
    std::string endless = huge;
    // Both sides are 2147483647, so multiplying them in 32 bits would overflow.
    endless.replace(16, 8, std::string("\x7F\xFF\xFF\xFF\x7F\xFF\xFF\xFF", 8));
    std::string why;
    EXPECT_FALSE(Texture::FromFile("GIF89a", &why));
    EXPECT_THAT(why, HasSubstr("no PNG or JPEG"));
    EXPECT_FALSE(Texture::FromFile(huge, &why));
    EXPECT_THAT(why, HasSubstr("too large"));
    EXPECT_FALSE(Texture::FromFile(endless, &why));
    // A table with more codes than a decoder has room for.
    const std::string codes =
        std::string("\xFF\xC4\x10\x03\0", 5) + std::string(16, '\xFF') + std::string(16 * 255, 'x');
    // The table announces 255 codes for each of 16 lengths, 4080 in all. Its length field, 0x1003
    // or 4099, fits that: 2 for itself, 1 for the table's id, 16 counts and 4080 symbols.
    EXPECT_FALSE(Texture::FromFile("\xFF\xD8" + codes + "\xFF\xD9", &why));
    EXPECT_THAT(why, HasSubstr("damaged"));
    EXPECT_FALSE(Texture::FromFile(""));
}

TEST(Texture, ReleasedPixelsComeBackAndChangesStay) {
    std::vector<uint8_t> pixels = Pixels(5, 3);
    const auto png = Texture::FromFile(PngOf(5, 3, pixels));
    png->Release();
    EXPECT_THAT(png->Pixels(), ElementsAreArray(pixels));
    // Released again, so the update meets a texture without its pixels and must still leave the
    // others as they were.
    png->Release();
    const uint8_t green[] = {0, 255, 0, 255};
    png->Update(1, 0, 1, 1, green);
    // Pixel (1, 0) begins at byte 4.
    std::ranges::copy(green, pixels.begin() + 4);
    png->Release();
    EXPECT_THAT(png->Pixels(), ElementsAreArray(pixels));
}

TEST(Texture, AnUpdateChangesOnlyWhatLiesInside) {
    const auto texture = Texture::FromPixels(3, 2, {0, 1, 2, 3, 4, 5}, Texture::Format::Coverage);
    const uint8_t nines[] = {90, 91, 92, 93, 94, 95, 96, 97, 98};
    struct Case {
        int x, y, width, height;
        std::vector<uint8_t> after;
        bool changes;
    };
    // The cases build on each other: the 90 in the last one is left from the one before. There,
    // shifting by -2 and -1 leaves only the source's third column from its second row on, so 95
    // and 98 land in the first column.
    const Case cases[] = {
        {5, 0, 3, 3, {0, 1, 2, 3, 4, 5}, false},     {-3, 0, 3, 3, {0, 1, 2, 3, 4, 5}, false},
        {0, 0, 0, 3, {0, 1, 2, 3, 4, 5}, false},     {2, 1, 3, 3, {0, 1, 2, 3, 4, 90}, true},
        {-2, -1, 3, 3, {95, 1, 2, 98, 4, 90}, true},
    };
    for (const Case& update : cases) {
        // The version may change only when pixels did; an update wholly outside or of no width
        // leaves it alone.
        const uint32_t before = texture->Version();
        texture->Update(update.x, update.y, update.width, update.height, nines);
        EXPECT_THAT(texture->Pixels(), ElementsAreArray(update.after)) << update.x;
        EXPECT_EQ(texture->Version() != before, update.changes);
    }
    // Three bytes are too few even at one byte a pixel.
    EXPECT_THROW((void)Texture::FromPixels(2, 2, {1, 2, 3}), std::invalid_argument);
}

}  // namespace
