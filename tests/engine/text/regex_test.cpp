/*
 * Checks patterns in matching, finding, replacing and escaping, and the errors they throw. Texts
 * are UTF-8, but the places in a match count UTF-16 units; group 0 is the whole match, and a group
 * that took no part is empty.
 */
#include "engine/text/regex.h"

#include <gmock/gmock.h>

using engine::Regex;
using engine::RegexError;
using engine::RegexMatch;
using testing::ElementsAre;

TEST(Regex, FindsTheLeftmostMatchWithItsGroups) {
    const Regex parameter(R"((\?.*?&|\?)exec=(.*?)(&|$))");
    EXPECT_EQ(parameter.Match("Button?a=1&exec=go&b=2")->groups[2], "go");
    EXPECT_EQ(parameter.Match("Obj?exec=")->groups[2], "");
    EXPECT_FALSE(parameter.Match("Button?exech=go"));

    const auto match = Regex("(b)|(é)").Match("😀é");
    ASSERT_TRUE(match);
    EXPECT_THAT(match->groups, ElementsAre("é", "", "é"));
    // The emoji before it takes two units.
    EXPECT_EQ(match->start, 2u);
    EXPECT_EQ(match->length, 1u);
}

TEST(Regex, FindsAndReplacesEveryMatch) {
    std::vector<std::string> words;
    for (const RegexMatch& match : Regex("\\w+").FindAll("one, zwei, três")) words.push_back(match[0]);
    EXPECT_THAT(words, ElementsAre("one", "zwei", "três"));

    // $$ gives one dollar sign, and $9 stays as written because there is no ninth group.
    EXPECT_EQ(Regex("(\\w)(\\d)").Replace("a1 b2", "$2$1$$$9"), "1a$$9 2b$$9");
    EXPECT_EQ(Regex("[aeiou]").Replace("Tea 😀 time", [](const RegexMatch& match) { return "<" + match[0] + ">"; }),
              "T<e><a> 😀 t<i>m<e>");
    EXPECT_EQ(Regex("x*").Replace("ab", "-"), "-a-b-");
}

TEST(Regex, BreaksLinesAtWhiteSpace) {
    const Regex line(".{0,7}(\\s+|$)", Regex::Multiline);
    // The match at the very end is empty, hence the second line break.
    EXPECT_EQ(line.Replace("one two three", "$0\n"), "one two \nthree\n\n");
}

TEST(Regex, OptionsChangeWhatMatches) {
    EXPECT_FALSE(Regex("^b").Matches("a\nB"));
    EXPECT_TRUE(Regex("^b", Regex::Multiline | Regex::IgnoreCase).Matches("a\nB"));
    EXPECT_FALSE(Regex("a.b").Matches("a\nb"));
    EXPECT_TRUE(Regex("a.b", Regex::DotAll).Matches("a\nb"));
    EXPECT_TRUE(Regex("a.b").Matches("a\rb"));
}

TEST(Regex, ABadPatternAndARunawaySearchThrow) {
    EXPECT_THROW(Regex("(a"), RegexError);
    // The ways to share out the letters double with each one, so the search has to give up rather
    // than try them all.
    EXPECT_THROW(Regex("(a+)+$").Matches(std::string(60, 'a') + "b"), RegexError);
}

TEST(Regex, AnEscapedTextMatchesItself) {
    const std::string text = "a.b*c(d)[e]{1}\\ ^$|?+ #é-&~\n";
    EXPECT_EQ(Regex(Regex::Escape(text)).Match("x" + text)->groups[0], text);
    EXPECT_FALSE(Regex(Regex::Escape("a.b")).Matches("axb"));
}
