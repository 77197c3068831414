/*
 * Tests how named texts become typed members of the configuration, and which error comes back when
 * they can't. Add() hands over a single setting, while ParseArgs() takes a whole list and also
 * reports what is missing or repeated. The last test covers the texts that count as yes or no.
 */
#include "game/adventure/arg_manager.h"

#include "game/adventure/bool_parser.h"
#include "game/adventure/configs_fields.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class ArgManagerTest : public GameTest {
public:
    /// The error of one setting, or "".
    std::string Add(const std::string& name, const std::optional<std::string>& value) {
        // AddArg() returns no error on success, which becomes "" here. The value lands in configs,
        // which carries over from one call to the next within a test.
        return args.AddArg(configs, name, value).value_or("");
    }
    const ArgManager& args = ArgManager::Instance();
    Configs configs;
};

TEST_F(ArgManagerTest, TextsBecomeWhatTheirMembersAre) {
    EXPECT_EQ(Add("hint_count", " -3 "), "");
    EXPECT_EQ(configs.hint_count, -3);
    EXPECT_EQ(Add("hint_count", "+4"), "");
    EXPECT_EQ(configs.hint_count, 4);
    EXPECT_EQ(Add("save_enabled", " TRUE "), "");
    EXPECT_TRUE(configs.save_enabled);
    // Commas may group digits and an exponent counts: 1000.5 times 0.1 is 100.05.
    EXPECT_EQ(Add("avatar_run_speed", "1,000.5e-1"), "");
    EXPECT_FLOAT_EQ(configs.avatar_run_speed, 100.05f);
    // Numbers and booleans lose the blanks around them, but a text keeps its own.
    EXPECT_EQ(Add("first_goal", " as it is "), "");
    EXPECT_EQ(configs.first_goal, " as it is ");
    // A missing value empties a text; for a number it is an error, as the next test shows.
    EXPECT_EQ(Add("first_goal", std::nullopt), "");
    EXPECT_EQ(configs.first_goal, "");
}

TEST_F(ArgManagerTest, WhatCantBeReadIsToldAndChangesNothing) {
    // A value that no case below contains, so any write by a failed conversion would show at the
    // end.
    configs.hint_count = 7;
    constexpr std::string_view kWhole = " Try: a whole number, such as 0, -236, 128, 5000, etc...";
    // Two kinds of failure: text that can't be read gets examples of what would do, while a number
    // beyond the type's range, such as 99999999999 against 2147483647, is only told not to fit.
    const std::vector<std::tuple<std::string, std::optional<std::string>, std::string>> cases{
        {"hint_count", "three", Format("hint_count error: Cannot convert three to Int32{}", kWhole)},
        {"hint_count", "", Format("hint_count error: Cannot convert  to Int32{}", kWhole)},
        {"hint_count", "+-3", Format("hint_count error: Cannot convert +-3 to Int32{}", kWhole)},
        {"hint_count", "3.5", Format("hint_count error: Cannot convert 3.5 to Int32{}", kWhole)},
        {"hint_count", "99999999999", "hint_count error. 99999999999 cannot fit into Int32"},
        {"hint_count", std::nullopt, "hint_count error. Must specify a value"},
        {"save_enabled", "yes", "save_enabled error: Cannot convert yes to Boolean Try: TRUE or FALSE"},
        {"avatar_run_speed", "1e99", "avatar_run_speed error. 1e99 cannot fit into Single"},
        {"avatar_run_speed", "fast",
         "avatar_run_speed error: Cannot convert fast to Single Try: real numbers, such as 0, 2.5, -4.7, 1000.0, etc..."},
    };
    for (const auto& [name, value, error] : cases) EXPECT_EQ(Add(name, value), error);
    EXPECT_EQ(configs.hint_count, 7);
    // Nothing here has set it, so 5 is what a fresh Configs holds.
    EXPECT_EQ(configs.avatar_run_speed, 5);
    EXPECT_EQ(ArgManager::GetExamples(typeid(uint8_t)), "a positive whole number, such as 0, 128, 5000, etc...");
    EXPECT_EQ(ArgManager::GetExamples(typeid(std::string)), "No Examples Found");
}

TEST_F(ArgManagerTest, EverySettingThatMustBeThereIsMissed) {
    const auto errors = args.ParseArgs(configs, {});
    ASSERT_THAT(errors, SizeIs(18));
    EXPECT_EQ(errors.front(), "first_goal must be defined, but isn't");
    EXPECT_EQ(errors.back(), "system_name must be defined, but isn't");
}

TEST_F(ArgManagerTest, OfTwoValuesTheLastStaysAndBothAreTold) {
    // Names are matched with their case. Hint_Count is therefore unknown and gets a warning in the
    // log instead of an error, and its 5 is never stored.
    const auto errors = args.ParseArgs(configs, {{"hint_count", "3"}, {"hint_count", "4"}, {"Hint_Count", "5"}});
    EXPECT_EQ(configs.hint_count, 4);
    EXPECT_EQ(errors.front(), "hint_count is defined more than once!!!");
    // One error for the repetition, and 17 for the required settings still missing: hint_count is
    // one of the 18.
    EXPECT_THAT(errors, SizeIs(1 + 17));
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Hint_Count is not a valid config name. Skipped"));
    EXPECT_THAT(ArgManager::GetArgNames<Configs>(), SizeIs(47));
}

TEST_F(ArgManagerTest, YesHasManyNames) {
    // Neither case nor white space at the ends matters, a line break included.
    for (const char* yes : {"true", "T", "1", " Yes ", "y\n"}) EXPECT_TRUE(BoolParser::IsTrue(yes)) << yes;
    // What isn't a known yes is a no, even "on", "2" and a byte that is no ASCII character.
    for (const char* no : {"", "on", "2", "true false", "no", "\xFF"}) EXPECT_TRUE(BoolParser::IsFalse(no)) << no;
}

}  // namespace
