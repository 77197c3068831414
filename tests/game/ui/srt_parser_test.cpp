/*
 * Checks how subtitle text becomes timed blocks, first from string literals and then from a file
 * fetched over HTTP into a global variable. The string tests look at the list that ParseString
 * returns and at the error a rejected block leaves in the log. The last test runs a local server
 * and steps the app until the result shows, because the load goes on after the call returns.
 */
#include "game/ui/video/srt_parser.h"

#include "game/core/events/engine_callbacks.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace game;
using testing::ElementsAre;

namespace {
using Block = SRTParser::SubtitleBlock;
}  // namespace

TEST_F(GameTest, SubtitlesAreReadInFileOrderWithTheirTimesAndLines) {
    const List<Block> blocks = SRTParser::ParseString(
        "7\r\n00:00:01,500 --> 00:00:04.000\r\nGood\r\nmorning\r\n\r\n 2 \r\n-1.02:03:04.5 -->  01:00 \r\n\r\rx\n3\n2 "
        "--> "
        "00:00:00.0000005\nend\n");
    ASSERT_EQ(blocks.size(), 2u);
    EXPECT_EQ(blocks[0].Index, 7);
    EXPECT_EQ(blocks[0].From, 1.5);
    EXPECT_EQ(blocks[0].To, 4);
    EXPECT_EQ(blocks[0].Length, 2.5);
    EXPECT_EQ(blocks[0].Text, "Good\r\nmorning");
    // The sign covers the whole time, and the day counts as 24 hours: 1 day 2 h is 26 h, so the
    // value is -(93780 + 4.5) = -93784.5 seconds.
    EXPECT_EQ(blocks[1].From, -((26 * 60 + 3) * 60 + 4.5));
    EXPECT_EQ(blocks[1].To, 3600) << "hours and minutes";
    EXPECT_EQ(blocks[1].Text, "") << "a line may be empty";
}

TEST_F(GameTest, SubtitlesMayCountInArabicDigits) {
    // Two digit sets are mixed here: the index and start use one, the end the other. The start is
    // 60 + 2.5 seconds. Digits in the text itself must stay as written.
    const auto blocks = SRTParser::ParseString("٣\n٠٠:٠١:٠٢,٥٠٠ --> ۰۰:۰۱:۰۹\nصيف ١٢");
    ASSERT_EQ(blocks.size(), 1u);
    EXPECT_EQ(blocks[0].Index, 3);
    EXPECT_EQ(blocks[0].From, 62.5);
    EXPECT_EQ(blocks[0].To, 69);
    EXPECT_EQ(blocks[0].Text, "صيف ١٢");
}

TEST_F(GameTest, ABadSubtitleIsLoggedAndTheOthersStay) {
    struct Case {
        const char* block;
        const char* logged;
    };
    // Each block stands between two good ones, so a count of 2 shows that parsing went on after
    // the bad one. The time errors quote 00:00:01.5 for an input of 00:00:01,5, as the comma has
    // become a point by then; the stamp errors still quote the comma.
    for (const Case& c : {
             Case{"", "Invalid block: "},
             Case{"1\n00:00:01 --> 00:00:02", "Invalid block: 1\n00:00:01 --> 00:00:02"},
             Case{"\n1\n00:00:01 --> 00:00:02\nx", "Could not parse int from "},
             Case{"one\n00:00:01 --> 00:00:02\nx", "Could not parse int from one"},
             Case{"99999999999\n00:00:01 --> 00:00:02\nx", "Could not parse int from 99999999999"},
             Case{"1\n00:00:01,5 -> 00:00:02\nx", "Invalid time stamps: 00:00:01,5 -> 00:00:02"},
             Case{"1\n1 --> 2 --> 3\nx", "Invalid time stamps: 1 --> 2 --> 3"},
             Case{"1\n00:00:01,5 --> 00:00:02,5 X1:40\nx", "Could not parse time from 00:00:01.5 or 00:00:02.5 X1:40"},
             Case{"1\n24:00:00 --> 00:00:02\nx", "Could not parse time from 24:00:00 or 00:00:02"},
             Case{"1\n00:60 --> 00:00:60\nx", "Could not parse time from 00:60 or 00:00:60"},
             Case{"1\n00:00:00.12345678 --> 1\nx", "Could not parse time from 00:00:00.12345678 or 1"},
         }) {
        const std::string good = "5\n00:00:01 --> 00:00:02\ngood";
        EXPECT_EQ(SRTParser::ParseString(good + "\n\n" + c.block + "\n\n" + good).size(), 2u) << c.block;
        EXPECT_THAT(TakeLog(engine::LogLevel::Error), ElementsAre(c.logged));
    }
}

TEST_F(GameTest, SubtitlesComeIntoTheStoreOnceTheirFileIsThere) {
    HttpServer server;
    // The literal is split after the byte order mark because a hex escape takes in every hex digit
    // that follows, so "\xBF1" would be read as one escape.
    server.On("/es.srt", {.body = "\xEF\xBB\xBF"
                                  "1\n00:00:01 --> 00:00:02\nhola"});
    // The body would parse well, so it is the 404 status that has to keep it out.
    server.On("/gone.srt", {.status = 404, .body = "1\n00:00:01 --> 00:00:02\nno such page"});
    SRTParser::ParseFileToVariable(server.Address("/es.srt"), "intro.subtitles");
    const auto read = [&] { return globals.Get<List<Block>>("intro.subtitles"); };
    StepUntil(app, [&] { return !read()->empty(); });
    EXPECT_EQ(read()->front().Text, "hola");

    const std::string gone = server.Address("/gone.srt");
    SRTParser::ParseFileToVariable(gone, "intro.subtitles");
    std::vector<std::string> warnings;
    StepUntil(app, [&] { return !(warnings = TakeLog(engine::LogLevel::Warning)).empty(); });
    EXPECT_THAT(warnings, ElementsAre("Could not get file at " + gone));
    EXPECT_EQ(read()->front().Text, "hola") << "the last ones stay";
}
