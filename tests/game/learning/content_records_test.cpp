/*
 * Checks the lookup of settings by id, their reading as numbers or flags with the errors this
 * logs, and the name of a word's pack. TakeLog hands over a level's messages and empties it, so
 * the checks depend on when it is called.
 */
#include "game/learning/activities/vocab_vo.h"
#include "game/learning/config_data_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ConfigDataServiceTest : public GameTest {
public:
    ConfigDataService& config = ConfigDataService::Instance();
};

TEST_F(ConfigDataServiceTest, SettingsAreFoundByTheirId) {
    EXPECT_EQ(config.Get("pause"), std::nullopt);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    config.Add("pause", "1");
    config.Add("pause", "2.5");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Overwriting existing entry: pause"));
    EXPECT_EQ(config.GetFloat("pause"), 2.5f);
    // An empty key is refused on adding and again on reading, hence two equal errors before the
    // one for the unknown id.
    config.Add("", "x");
    EXPECT_EQ(config.Get(""), std::nullopt);
    EXPECT_FALSE(config.GetBool("other"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Key cannot be null or empty, sorry.",
                                                      "Key cannot be null or empty, sorry.", "String does not exist: other"));
}

TEST_F(ConfigDataServiceTest, WhatCantBeReadIsLoggedAndReadsAsNothing) {
    const struct {
        const char* value;
        float number;
        bool flag;
        // Counts both reads together: "1" fails as a flag, "soon" fails as number and as flag, and
        // an empty value as neither.
        size_t errors;
    } cases[] = {{"", 0, false, 0}, {"true", 0, true, 1}, {"False", 0, false, 1}, {"1", 1, false, 1}, {"soon", 0, false, 2}};
    for (const auto& [value, number, flag, errors] : cases) {
        config.Add("it", value);
        EXPECT_EQ(config.GetFloat("it"), number) << value;
        EXPECT_EQ(config.GetBool("it"), flag) << value;
        EXPECT_EQ(TakeLog(LogLevel::Error).size(), errors) << value;
    }
}

TEST(VocabVO, ThePackIsKnownByItsFileName) {
    VocabVO word;
    // The folder and the extension are dropped; a bare name and an empty address pass unchanged.
    for (const auto& [address, name] : {std::pair("http://a.b/packs/animals.bundle", "animals"), {"animals", "animals"}, {"", ""}}) {
        word.packURL = address;
        EXPECT_EQ(word.packFileName(), name);
    }
}

}  // namespace
