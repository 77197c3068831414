/*
 * Feeds phrases to the word meter and checks what it counts. The fixture gives it a small table
 * from inflected forms to their families and counts how often the dictionary of words is
 * announced. The tests then compare the counts, the list of new words, the save and the log.
 */
#include "game/menus/word_meter.h"

#include "game/core/persistence/persistence_model.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

namespace {

class WordMeterTest : public GameTest {
public:
    WordMeterTest() {
        // The keys are lower case and the values are the words as they get counted, so "london"
        // leads to "London".
        ObjectivesModel::Instance().wordMeterWords = {{"don't", "do"}, {"does", "do"}, {"stop", "stop"}, {"london", "London"}};
        globals.AddListener(Progress::Words::dict, Callback<void()>::Of([this] { ++told; }), false);
    }
    // Copied in the dictionary's own order, which the tests expect to be that of first appearance.
    auto Counts() {
        const auto counts = globals.Get<Dictionary<std::string, int>>(Progress::Words::dict);
        return std::vector<std::pair<std::string, int>>(counts->begin(), counts->end());
    }
    auto News() { return *globals.Get<List<std::string>>(Progress::Words::list); }

    WordMeter& meter = WordMeter::Instance();
    int told = 0;
};

TEST_F(WordMeterTest, InflectionsCountForTheirFamily) {
    // "Don't," loses its comma and its capital and counts for "do", as does "does.", which makes
    // 2. The empty text counts for nothing.
    meter.AddWords({"Don't,", "", "stop!", "London", "does."});
    EXPECT_THAT(Counts(), ElementsAre(Pair("do", 2), Pair("stop", 1), Pair("London", 1))) << "as the sheet writes them";
    EXPECT_THAT(News(), ElementsAre("do", "stop", "London"));
    EXPECT_EQ(told, 1) << "once a phrase";
    EXPECT_THAT(PersistenceModel::main().getString(Progress::Words::dict), HasSubstr("London"));
}

TEST_F(WordMeterTest, WhatItDoesNotKnowIsSkipped) {
    // The unknown word is logged without its mark but with its capital.
    meter.AddWords({"Zounds!", "Stop"});
    EXPECT_THAT(Counts(), ElementsAre(Pair("stop", 1)));
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Zounds not contained in the word data"));
    meter.AddWords({});
    EXPECT_EQ(told, 2) << "also for no words";
}

}  // namespace
