/*
 * Checks the text functions on UTF-8 strings, then the reading and writing of numbers and web
 * queries. Many tests run through pairs of input and expected result. Writers are held against
 * their readers: what FromNumber or ToQuery writes must come back unchanged through the matching
 * parser. Where bytes are broken, U+FFFD stands in their place rather than an error.
 */
#include "engine/text/text.h"

#include <gmock/gmock.h>

#include <bit>
#include <cmath>

#include "engine/text/number.h"
#include "engine/text/query.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

TEST(Text, CaseChangesLetterByLetterWhateverTheLanguage) {
    // One letter gives one letter: "ß" does not become "SS", and below, the sigma at the end of a
    // word gets no form of its own.
    EXPECT_EQ(text::Upper("straße é i"), "STRAßE É I");
    EXPECT_EQ(text::Lower("ÀÉ ΑΣ I"), "àé ασ i");
    EXPECT_TRUE(text::EqualsIgnoringCase("ÉTÉ", "été"));
    EXPECT_FALSE(text::EqualsIgnoringCase("ete", "été"));
}

TEST(Text, MarksComeApartAndTogether) {
    EXPECT_EQ(text::Decompose("é"), "e\u0301");
    EXPECT_EQ(text::Compose("e\u0301"), "é");
    EXPECT_EQ(text::ToUtf32(text::Decompose("한")).size(), 3u);

    std::u32string bare = text::ToUtf32(text::Decompose("Crème brûlée"));
    std::erase_if(bare, text::IsMark);
    EXPECT_EQ(text::ToUtf8(bare), "Creme brulee");
}

TEST(Text, CharactersHaveTheirCategory) {
    struct Case {
        char32_t c;
        bool letter, digit, punctuation, whiteSpace;
    };
    // The dollar sign is a symbol, not punctuation; the no-break space is white, the zero-width
    // one is not.
    for (const Case& c : {Case{U'é', true, false, false, false}, Case{U'語', true, false, false, false},
                          Case{U'٣', false, true, false, false}, Case{U'¿', false, false, true, false},
                          Case{U'$', false, false, false, false}, Case{U'\u00A0', false, false, false, true},
                          Case{U'\n', false, false, false, true}, Case{U'\u200B', false, false, false, false}}) {
        EXPECT_EQ(text::IsLetter(c.c), c.letter) << uint32_t(c.c);
        EXPECT_EQ(text::IsDigit(c.c), c.digit) << uint32_t(c.c);
        EXPECT_EQ(text::IsPunctuation(c.c), c.punctuation) << uint32_t(c.c);
        EXPECT_EQ(text::IsWhiteSpace(c.c), c.whiteSpace) << uint32_t(c.c);
    }
}

TEST(Text, WordsSortAsReadersExpect) {
    // By bytes, capitals would come first and "é" after "f".
    EXPECT_LT(text::Compare("apple", "Banana"), 0);
    EXPECT_LT(text::Compare("éclair", "fudge"), 0);
    EXPECT_EQ(text::Compare("same", "same"), 0);
    // In Swedish "ö" is a letter of its own, after "z".
    EXPECT_LT(text::Compare("öl", "zebra", "de"), 0);
    EXPECT_GT(text::Compare("öl", "zebra", "sv"), 0);
}

TEST(Text, PlacesCountInUtf16Units) {
    const std::string text = "a😀é";
    EXPECT_EQ(text::Utf16Length(text), 4u);
    EXPECT_EQ(text::Utf16Part(text, 1, 2), "😀");
    EXPECT_EQ(text::Utf16Part(text, 3), "é");
    // Starts in the middle of the emoji's two units; half a pair cannot be written as UTF-8.
    EXPECT_EQ(text::Utf16Part(text, 2, 1), "\uFFFD");
    EXPECT_EQ(text::Utf16Part(text, 9, 9), "");
    EXPECT_EQ(text::ToUtf8(text::ToUtf16(text)), text);
}

TEST(Text, BrokenBytesNeverDoHarm) {
    for (const std::string broken : {"\xFF", "a\xC3", "\xE2\x82", "\xED\xA0\x80", "\xF0\x9F\x98", "\xC0\xAF"}) {
        const std::u16string units = text::ToUtf16(broken);
        EXPECT_NE(units.find(u'\uFFFD'), std::u16string::npos);
        // Counting must see as many replacements in the same bytes as converting makes, or places
        // would drift apart.
        EXPECT_EQ(text::Utf16Length(broken), units.size());
        EXPECT_NE(text::Upper(broken), broken);
        text::Trim(broken);
        text::Compose(broken);
        text::Compare(broken, "a");
        text::ToDisplayOrder("ا" + broken);
    }
    EXPECT_EQ(text::ToUtf8(char32_t(0xD800)), "\uFFFD");
    EXPECT_EQ(text::ToUtf8(char32_t(0x110000)), "\uFFFD");
}

TEST(Text, SplitsTrimsJoinsAndReplaces) {
    EXPECT_EQ(text::Trim("\t\u00A0 a b \r\n"), "a b");
    EXPECT_EQ(text::Trim(" \n"), "");
    EXPECT_THAT(text::Split("a,,b,", ","), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(text::Split("a,,b,", ",", text::Empty::Drop), ElementsAre("a", "b"));
    EXPECT_THAT(text::Split("a||b|c", "||"), ElementsAre("a", "b|c"));
    EXPECT_THAT(text::Split("", ","), ElementsAre(""));
    EXPECT_THAT(text::Split("", ",", text::Empty::Drop), IsEmpty());
    EXPECT_THAT(text::Split("ab", ""), ElementsAre("ab"));
    EXPECT_THAT(text::SplitAtAny("a\r\nb\nc", "\r\n", text::Empty::Drop), ElementsAre("a", "b", "c"));
    EXPECT_EQ(text::Join({"a", "", "b"}, ", "), "a, , b");
    // Found from the left without overlap: the first two letters become "b", the third is left
    // over.
    EXPECT_EQ(text::Replace("aaa", "aa", "b"), "ba");
    EXPECT_EQ(text::Replace("abc", "", "x"), "abc");
}

TEST(Text, ArabicIsShapedAndDrawnFromRightToLeft) {
    // Each line as it is stored, and the characters that are drawn from the left.
    const std::pair<const char*, std::u32string> cases[] = {
        {"Learn (English) 123!", U"Learn (English) 123!"},
        {"بيت", U"\uFE96\uFEF4\uFE91"},
        // Lam and alef become one character.
        {"سلام", U"\uFEE1\uFEFC\uFEB3"},
        // A letter that joins on one side only, then an isolated one.
        {"دار", U"\uFEAD\uFE8D\uFEA9"},
        // Vowel marks go, the hamza of an alef stays.
        {"بَ\u0627\u0654", U"\uFE84\uFE91"},
        {"بيت 123 (Go on) بيت", U"\uFE96\uFEF4\uFE91 (Go on) 123 \uFE96\uFEF4\uFE91"},
        {"(بيت)", U"(\uFE96\uFEF4\uFE91)"},
        // Persian and Urdu letters join too.
        {"پا", U"\uFE8E\uFB58"},
    };
    // Drawn from the left, an Arabic word shows its last letter first, while "123" and "(Go on)"
    // keep their own direction and only change places.
    for (const auto& [line, drawn] : cases) EXPECT_EQ(text::ToDisplayOrder(line), text::ToUtf8(drawn)) << line;
}

TEST(Number, IsWrittenInTheGeneralForm) {
    // The plain form reaches down to 0.0001 and up to 1e14 here; 0.00001 and 1e15 take an exponent
    // of at least two digits.
    const std::pair<double, const char*> doubles[] = {
        {0, "0"}, {-0.0, "0"}, {0.1, "0.1"}, {-60, "-60"}, {1.0 / 3, "0.3333333333333333"}, {1e14, "100000000000000"},
        {1e15, "1E+15"}, {1.5e20, "1.5E+20"}, {0.0001, "0.0001"}, {0.00001, "1E-05"}, {1e-100, "1E-100"},
        {123456789.5, "123456789.5"}, {NAN, "NaN"}, {-INFINITY, "-Infinity"}};
    for (const auto& [value, written] : doubles) EXPECT_EQ(text::FromNumber(value), written);

    // 1e7f has eight places but one significant digit and gets an exponent; 16777216 needs each of
    // its eight digits and stays plain.
    const std::pair<float, const char*> floats[] = {
        {0.1f, "0.1"}, {16777216.0f, "16777216"}, {1e7f, "1E+07"}, {1234567.0f, "1234567"},
        {3.4028235e38f, "3.4028235E+38"}};
    for (const auto& [value, written] : floats) EXPECT_EQ(text::FromNumber(value), written);

    // The second argument limits the significant digits: 12345678 is rounded to 1.234568, and the
    // exponent then says 7.
    EXPECT_EQ(text::FromNumber(1.0f / 3, 7), "0.3333333");
    EXPECT_EQ(text::FromNumber(0.99999999, 7), "1");
    EXPECT_EQ(text::FromNumber(12345678.0, 7), "1.234568E+07");
    EXPECT_EQ(text::FromNumber(65.5, 15), "65.5");
    EXPECT_EQ(text::FromNumber(int64_t(-5)), "-5");
}

TEST(Number, WhatIsWrittenReadsBackTheSame) {
    // A fixed start gives the same sequence in each run. It must not be zero, since shifts and
    // xors would keep it there. Random bits reach very large and very small numbers, which random
    // values in a range would hardly do.
    uint64_t bits = 0x9E3779B97F4A7C15;
    for (int i = 0; i < 20000; ++i) {
        bits ^= bits << 13, bits ^= bits >> 7, bits ^= bits << 17;
        const double value = std::bit_cast<double>(bits);
        const float small = std::bit_cast<float>(uint32_t(bits));
        if (std::isfinite(value)) ASSERT_EQ(text::ParseDouble(text::FromNumber(value)), value);
        if (std::isfinite(small)) ASSERT_EQ(text::ParseFloat(text::FromNumber(small)), small);
    }
}

TEST(Number, IsReadOnlyWhereAllOfItIsOne) {
    const std::pair<const char*, std::optional<int32_t>> whole[] = {
        {" +7\n", 7}, {"-2147483648", INT32_MIN}, {"2147483648", {}}, {"1.0", {}}, {"+-1", {}}, {"+", {}}, {"", {}},
        {"0x1", {}}, {"1 2", {}}};
    for (const auto& [text, value] : whole) EXPECT_EQ(text::ParseInt(text), value) << text;
    EXPECT_EQ(text::ParseLong("9223372036854775807"), INT64_MAX);

    // A comma may part thousands before the point, so " -1,234.5e-1 " is -1234.5 / 10 = -123.45;
    // it may not lead or follow the point. Too large is no number, too small is 0.
    const std::pair<const char*, std::optional<double>> real[] = {
        {" -1,234.5e-1 ", -123.45}, {".5", 0.5}, {"5.", 5.0}, {"+2E3", 2000.0}, {"1e400", {}}, {"1e-400", 0.0},
        {"1e", {}}, {"1.2.3", {}}, {"1.5,0", {}}, {",5", {}}, {"inf", {}}, {"0x10", {}}, {".", {}}, {"", {}},
        {"1a", {}}, {"--1", {}}};
    for (const auto& [text, value] : real) EXPECT_EQ(text::ParseDouble(text), value) << text;
}

TEST(Query, KeepsEveryNameAndValue) {
    // One name comes twice; both pairs and their order must survive, which a map would not grant.
    const text::QueryPairs pairs{{"a b", "1&2=3"}, {"é", "+%"}, {"a b", ""}};
    const std::string query = text::ToQuery(pairs);
    EXPECT_EQ(query, "a%20b=1%262%3D3&%C3%A9=%2B%25&a%20b=");
    EXPECT_EQ(text::ParseQuery(query), pairs);
    // An empty part is skipped, only the first "=" parts name and value, and escapes that are
    // incomplete or no hex digits stay as they are.
    EXPECT_THAT(text::ParseQuery("?x=a+b&&y&z=1=2&w=%zz%4"),
                ElementsAre(Pair("x", "a b"), Pair("y", ""), Pair("z", "1=2"), Pair("w", "%zz%4")));
}

TEST(Query, OnlyAbsoluteWebAddressesAreOnes) {
    for (const char* address : {"http://a", "HTTPS://example.org/x?y#z", "https://me@example.org:8080/"})
        EXPECT_TRUE(text::IsWebAddress(address)) << address;
    // The scheme must stand at the very start and a host must follow; a user name alone is none,
    // and white space refuses the whole.
    for (const char* address :
         {"", "example.org", "/x", "ftp://a", "file:///etc/passwd", "http://", "https:///x", "http://me@/",
          "javascript:alert(1)//http://a", "http://a b", "http://a\n", " http://a", "http:a"})
        EXPECT_FALSE(text::IsWebAddress(address)) << address;
}
