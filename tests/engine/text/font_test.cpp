/*
 * Follows text on its way to the screen: a string is shaped into glyphs, and a glyph is turned
 * into a picture, a rectangle on a texture page that glyphs share. The tests shape through the
 * fixture's helper, then compare faces, glyph numbers and advances, or hand a glyph to
 * Font::PictureOf and look at the page. A font painted on a sheet takes the same path as the
 * default one.
 */
#include "engine/text/font.h"

#include "engine/assets/resources.h"
#include "engine/text/text.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

class FontTest : public EngineTest {
public:
    std::vector<Font::Glyph> Shape(const Font& font, std::string_view text) const {
        std::vector<Font::Glyph> glyphs;
        font.Shape(text::ToUtf32(text), glyphs);
        return glyphs;
    }
    std::shared_ptr<Font> font = Font::Default();
};

TEST_F(FontTest, BytesThatAreNoFontGiveNone) {
    EXPECT_EQ(Font::FromFile("", "empty"), nullptr);
    EXPECT_EQ(Font::FromFile("Not a font at all", "text"), nullptr);
    // The length is given because the text begins with a zero byte, where a plain C string would
    // end.
    EXPECT_EQ(Font::FromFile(std::string("\0\1\0\0\0\x10", 6) + std::string(300, '\xFF'), "broken"), nullptr);
}

TEST_F(FontTest, KernsAndKeepsLettersApart) {
    ASSERT_TRUE(font);
    const auto pair = Shape(*font, "To");
    ASSERT_EQ(pair.size(), 2u);
    EXPECT_LT(pair[0].advance, Shape(*font, "T")[0].advance);
    // Six glyphs for six letters: "ffi" is not drawn as one sign.
    EXPECT_EQ(Shape(*font, "office").size(), 6u);
}

TEST_F(FontTest, OtherFontsGiveWhatItLacks) {
    const Font::Face* own = Shape(*font, "a")[0].face;
    for (const char* letter : {"ɪ", "안", "駅", "\uFEF2"}) {
        const auto glyphs = Shape(*font, letter);
        ASSERT_EQ(glyphs.size(), 1u) << letter;
        EXPECT_NE(glyphs[0].face, own) << letter;
        // Glyph 0 is the one a font shows for a character it lacks.
        EXPECT_NE(glyphs[0].number, 0u) << letter;
        EXPECT_GT(glyphs[0].advance, 0) << letter;
    }
    // In the nearest weight.
    const auto strong = Resources::Instance().LoadFont("Fonts/BrambleSans-ExtraBold");
    ASSERT_TRUE(strong);
    EXPECT_NE(Shape(*strong, "안")[0].face, Shape(*font, "안")[0].face);
    // A mark stays with its letter.
    EXPECT_EQ(Shape(*font, "駅\u0301").back().face, Shape(*font, "駅")[0].face);
}

TEST_F(FontTest, DigitsAreOfTheFontOfTallSignsBesideThem) {
    const Font::Face* own = Shape(*font, "a")[0].face;
    const Font::Face* japanese = Shape(*font, "駅")[0].face;
    // The number in each row is the index of the glyph to look at. Digits take the face of a tall
    // sign that touches them, also through "／"; a space between keeps them in the font's own.
    for (const auto& [text, digit, face] :
         {std::tuple{"10日", 0u, japanese}, {"友だち3", 3u, japanese}, {"1／時", 0u, japanese}, {"10 a", 1u, own},
          {"駅 3", 2u, own}, {"7", 0u, own}})
        EXPECT_EQ(Shape(*font, text)[digit].face, face) << text;
}

TEST_F(FontTest, ArabicKeepsItsDisplayOrder) {
    // The text is in the order of drawing already, so glyph i must come from character i, with no
    // second turning round.
    const auto glyphs = Shape(*font, "\uFEF2\uFE91\uFEFC");
    ASSERT_EQ(glyphs.size(), 3u);
    for (uint32_t i = 0; i < 3; ++i) EXPECT_EQ(glyphs[i].character, i);
    EXPECT_EQ(glyphs[0].number, Shape(*font, "\uFEF2")[0].number);
}

TEST_F(FontTest, PicturesAreDrawnOnceASizeAndLieWhereTheLetterIs) {
    const Font::Glyph letter = Shape(*font, "H")[0];
    const Font::Picture small = Font::PictureOf(letter, 28);
    const std::shared_ptr<Texture> page = small.page;
    ASSERT_TRUE(page);
    const uint32_t version = page->Version();
    EXPECT_EQ(Font::PictureOf(letter, 28).uv, small.uv);
    EXPECT_EQ(page->Version(), version);
    EXPECT_NE(Font::PictureOf(letter, 56).uv, small.uv);
    EXPECT_NEAR(small.at.Top(), font->CapitalHeight(), 0.04);
    EXPECT_NEAR(small.at.y, 0, 0.04);
    // Its middle row is ink, its edge is free.
    const auto pixel = [&](float x, float y) {
        // uv runs upwards while rows are stored from the top, hence 1 - y; a pixel is one byte.
        return page->Pixels()[size_t((1 - y) * float(page->Height())) * size_t(page->Width()) +
                              size_t(x * float(page->Width()))];
    };
    EXPECT_GT(pixel(small.uv.Center().x, small.uv.Center().y), 200);
    EXPECT_EQ(pixel(small.uv.x + 1e-4f, small.uv.Center().y), 0);
    EXPECT_EQ(pixel(small.solid.x, small.solid.y), 255);
    EXPECT_EQ(Font::PictureOf(Shape(*font, " ")[0], 28).page, nullptr);
}

TEST_F(FontTest, PagesGrowAndStartAfreshWhileOldOnesStayWithTheirUsers) {
    const Font::Glyph first = Shape(*font, "A")[0];
    const Font::Picture kept = Font::PictureOf(first, 28);
    std::set<const Texture*> pages;
    // Keeps the pages alive: were one freed, the next could get its address, and the set of bare
    // pointers would count them as one.
    std::vector<std::shared_ptr<Texture>> held;
    // A sentence in one sign is wider than a page at this size.
    for (const Font::Glyph& glyph : Shape(*font, "\uFDFD")) EXPECT_TRUE(Font::PictureOf(glyph, 500).page);
    for (char32_t c = 0xAC00; c < 0xAC00 + 400; ++c) {
        held.push_back(Font::PictureOf(Shape(*font, text::ToUtf8(c))[0], 300).page);
        pages.insert(held.back().get());
    }
    EXPECT_GT(pages.size(), 16u);
    const Font::Picture again = Font::PictureOf(first, 28);
    EXPECT_NE(again.page, kept.page);
    EXPECT_EQ(kept.page->Width(), again.page->Width());
}

TEST_F(FontTest, NoSizeIsTooAbsurd) {
    const auto letter = Shape(*font, "A")[0];
    // NaN fails each comparison of size, so it can slip through a plain range check.
    for (const float size : {NAN, INFINITY, -INFINITY, -5.0f, 0.0f, 1e30f})
        EXPECT_TRUE(Font::PictureOf(letter, size).page) << size;
}

TEST_F(FontTest, LettersCanComeFromAPicture) {
    const auto picture = Texture::FromPixels(64, 32, std::vector<uint8_t>(64 * 32 * 4, 255));
    const auto painted = Font::FromPicture(
        "info face=\"Signs\" size=20\n"
        "common lineHeight=24 base=18 scaleW=64 scaleH=32\n"
        "char id=65   x=2     y=4     width=10    height=14    xoffset=1     yoffset=4    xadvance=12\n"
        "char id=66   x=16    y=4     width=10    height=14    xoffset=1     yoffset=4    xadvance=14\n"
        "kerning first=65  second=66  amount=-2\n",
        picture, "Signs");
    ASSERT_TRUE(painted);
    const auto glyphs = Shape(*painted, "AB");
    ASSERT_EQ(glyphs.size(), 2u);
    // An advance is in parts of the size: (12 - 2) / 20 = 0.5 with the kerning, 14 / 20 = 0.7
    // without.
    EXPECT_FLOAT_EQ(glyphs[0].advance, 0.5f);
    EXPECT_FLOAT_EQ(glyphs[1].advance, 0.7f);
    const Font::Picture& a = Font::PictureOf(glyphs[0], 28);
    EXPECT_EQ(a.page, picture);
    // The baseline is 18 below the line's top, and the letter ends at 4 + 14 = 18, so its bottom
    // lies at 0.
    EXPECT_FLOAT_EQ(a.at.y, 0);
    EXPECT_FLOAT_EQ(a.at.height, 0.7f);
    EXPECT_FLOAT_EQ(a.uv.y, 1 - 18.0f / 32);
    EXPECT_NE(Shape(*painted, "C")[0].face, glyphs[0].face);
    // Numbers at or past the ends of 32 bits, where negating a size or adding x and width would
    // overflow; a font must still come of it.
    const auto absurd = Font::FromPicture(
        "info size=-2147483648\nchar id=-7 x=2147483647 y=-2147483648 width=2147483647 height=2147483647\n"
        "char id=65 xadvance=99999999999\nkerning first=-1 second=-2 amount=5",
        picture, "x");
    ASSERT_TRUE(absurd);
    (void)Font::PictureOf(Shape(*absurd, "A")[0], 28);
    EXPECT_EQ(Font::FromPicture("no letters", picture, "x"), nullptr);
    EXPECT_EQ(Font::FromPicture("info size=20\nchar id=65 xadvance=3", nullptr, "x"), nullptr);
}

}  // namespace
