/*
 * Checks how a spoken line is judged from what the recognizer says about its sounds. The fixture
 * supplies a small table of symbols and a short notation for verdicts, which Heard turns into the
 * recognizer's form. LineScore::Of then sets them against the words of the line and yields a
 * score, or nothing if the two don't match. The tests look at the word chosen for practice, at
 * sounds that count as equal, and at the times for the replay.
 */
#include "game/speech/lessons/line_score.h"

#include "engine/text/text.h"
#include "tests/support/game_test.h"
#include "tests/support/shipped_sheets.h"

using namespace game;
using namespace game::pronunciation;
using testing::ElementsAre;

namespace {

class LessonScoreTest : public GameTest {
public:
    // K and C share one IPA sign, which lets one stand for the other in the test of candidates.
    LessonScoreTest() { sheets.AddText("arpabet_to_ipa", "HH h\nAH ʌ\nL l\nOW oʊ\nK k\nC k\n"); }

    // Times are in milliseconds, and each sound lasts 100.
    static PhonemeResult Sound(const std::string& token, float score = 0, int time = 0) {
        PhonemeResult sound;
        sound.token = token;
        sound.score = score;
        sound.time_start = time;
        sound.time_end = time + 100;
        return sound;
    }
    static std::vector<Candidate> Instead(const std::string& token) {
        Candidate candidate;
        candidate.token = token;
        return {candidate};
    }
    /// "HH AH|L" is two words; a "-" behind a sound says that it wasn't heard. Each sound takes 100 ms.
    static std::vector<PhonemeResult> Heard(const std::string& words) {
        std::vector<PhonemeResult> verdicts;
        int time = 0;
        for (const std::string& word : engine::text::Split(words, "|")) {
            verdicts.push_back(Sound("<s>"));
            // Empty pieces are dropped because back() on an empty token is undefined.
            for (std::string token : engine::text::Split(word, " ", engine::text::Empty::Drop)) {
                const bool isMissed = token.back() == '-';
                if (isMissed) token.pop_back();
                // "K AH-" becomes K with 800 from 0 to 100 and AH with 0 from 100 to 200. The
                // marks around a word don't move the time on.
                verdicts.push_back(Sound(token, isMissed ? 0 : 800, time));
                time += 100;
            }
            verdicts.push_back(Sound("</s>"));
        }
        return verdicts;
    }
    static std::optional<LineScore> Of(const std::string& line, const std::string& heard, const Set<std::string>& focus = {}) {
        return LineScore::Of(line, focus, Heard(heard), 2);
    }

    ShippedSheets sheets;
};

// Length is counted in sounds: "One" and "two" have three letters each, yet the two sounds of the
// second beat the three of the first. Of equals the first is taken, and -1 means that no word went
// wrong. In the last case the third word is shortest, but it isn't highlighted.
TEST_F(LessonScoreTest, TheWordToPractiseIsAHighlightedOneOrElseTheShortest) {
    struct Case {
        std::string heard;
        Set<std::string> focus;
        int worst;
    };
    const Case cases[] = {
        {"K AH L|K AH|K", {}, -1},
        {"K- AH L|K- AH|K", {}, 1},
        {"K- AH|K- AH|K", {}, 0},
        {"K- AH L|K- AH|K", {"one"}, 0},
        {"K- AH L|K- AH|K-", {"one", "two"}, 1},
    };
    for (const auto& [heard, focus, worst] : cases) {
        const auto score = Of("One two three.", heard, focus);
        ASSERT_TRUE(score) << heard;
        EXPECT_EQ(score->worst, worst) << heard;
    }
}

TEST_F(LessonScoreTest, ASoundMayBeWrittenOtherwiseAndABreathMayBeMissed) {
    EXPECT_TRUE(Of("Hello", "HH- AH")->IsCorrect());
    EXPECT_FALSE(Of("Hello", "HH- AH-")->IsCorrect());
    auto heard = Heard("K- AH");
    // Index 0 is the mark "<s>", so 1 is the first sound. "C1" matches K once its stress digit is
    // gone and both are looked up in the table.
    heard[1].candidates = Instead("C1");
    EXPECT_TRUE(LineScore::Of("Cup", {}, heard, 1)->IsCorrect());
    // Two symbols that the table hasn't are not the same sound.
    heard[1].token = "QQ";
    heard[1].candidates = Instead("XX");
    EXPECT_FALSE(LineScore::Of("Cup", {}, heard, 1)->IsCorrect());
}

// The result is empty when one word was heard for two, when the second has no sounds, and when the
// line has no words.
TEST_F(LessonScoreTest, ALineThatIsntCoveredIsNotRecognized) {
    EXPECT_FALSE(Of("One two", "K AH"));
    EXPECT_FALSE(Of("One two", "K AH|"));
    EXPECT_FALSE(Of("", "K AH"));
}

TEST_F(LessonScoreTest, AHyphenatedWordHasAVerdict) {
    const auto score = Of("Check-in here, OK?", "K AH|AH|HH- L-|OW K");
    ASSERT_TRUE(score);
    // Both sounds of the third group were missed. The hyphen splits "Check-in" in two, so index 2
    // is "here,".
    EXPECT_EQ(score->worst, 2);
    std::vector<std::string> words;
    for (const auto& [word, report] : score->phraseData) words.push_back(word);
    EXPECT_THAT(words, ElementsAre("Check", "in", "here,", "OK?"));
    EXPECT_EQ(LineScore::WordAt("Check-in here, OK?", score->worst), "here,");
    EXPECT_EQ(LineScore::WordAt("Check-in here, OK?", 9), std::nullopt);
    // Three sounds of 100 ms come before "here," and two belong to it, which gives 0.3 to 0.5
    // seconds.
    EXPECT_FLOAT_EQ(score->replayStart, 0.3f);
    EXPECT_FLOAT_EQ(score->replayStop, 0.5f);
}

}  // namespace
