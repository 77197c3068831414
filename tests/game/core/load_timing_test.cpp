/*
 * Exercises named timers, their dump as VCD text, and the log of asset loads. Each timing test
 * moves app time forward with app.Step between starts and stops, then compares numbers, text and
 * warnings with what those steps add up to. The expected texts hold just what the test itself
 * recorded, so leftovers from another test would break them.
 */
#include "engine/core/clock.h"
#include "game/core/events/timing_service.h"
#include "game/core/modules/load_monitor.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LoadTimingTest : public GameTest {
public:
    LoadTimingTest() {
        // The dump prints a date, so the wall clock must stand at a known moment for its text to
        // be compared.
        Clock::Instance().SetWallClock(DateTime::From({.year = 2024, .month = 2, .day = 29, .hour = 9}));
    }
    // The step gives the run its length, so a length of 0 makes a run that starts and ends at the
    // same moment.
    void Time(const std::string& name, double seconds) {
        timing.Start(name);
        app.Step(seconds);
        timing.Stop(name);
    }
    TimingService& timing = TimingService::Instance();
};

TEST_F(LoadTimingTest, TheNewestRunOfATimerCounts) {
    Time("load", 0.5);
    Time("load", 0.25);
    // The lookup takes the second run, while the text keeps both in order. Names are
    // case-sensitive, and an unknown one gives -1 and a warning.
    EXPECT_DOUBLE_EQ(timing.GetElapsedTime("load"), 0.25);
    EXPECT_EQ(timing.GetElapsedTime("Load"), -1);
    EXPECT_EQ(timing.ToString(), "Timing Information (seconds):\r\nload 0.5\r\nload 0.25\r\n");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Couldn't find timer record with name: Load"));
}

TEST_F(LoadTimingTest, ATimerIsMeasuredFromItsFirstStartAndNeedsOne) {
    timing.Stop("load");
    timing.Start("load");
    app.Step(0.5);
    // Moving the wall clock back while the timer runs must not matter: the result is still 0.5 +
    // 0.25 = 0.75, because the second start is refused and the first one counts.
    Clock::Instance().SetWallClock(DateTime::From({.year = 2024, .month = 2, .day = 28}));
    Time("load", 0.25);
    EXPECT_DOUBLE_EQ(timing.GetElapsedTime("load"), 0.75);
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("Cannot stop timing event load. It has not been started.",
                            "Cannot start timing event load. It has already been started."));
}

TEST_F(LoadTimingTest, TheDumpHasASignalForEachName) {
    Time("a: b/c", 0.5);
    Time("d", 0);
    Time("a: b/c", 0.0019);
    timing.Start("e");
    // The timer e is still running and gets no signal. Four edges fall on 500 ms (first run ends,
    // d starts and ends, second run starts), and each of the four blocks repeats all four changes.
    // The last edge, at 0.5019 s, is cut to 501, not rounded to 502.
    EXPECT_EQ(
        timing.ToVCD(),
        "$date Thursday, 29 February 2024 09:00:00 $end\r\n$version Version 0 $end\r\n$comment No Comment $end\r\n"
        "$timescale 1ms $end\r\n$scope module Timer $end\r\n"
        "$var wire 1 ! abc $end\r\n$var wire 1 \" d $end\r\n"
        "$upscope $end\r\n$enddefinitions $end\r\n$dumpvars\r\nz!\r\nz\"\r\n$end\r\n"
        "#0\r\nx!\r\n"
        "#500\r\nz!\r\nx\"\r\nz\"\r\nx!\r\n"
        "#500\r\nz!\r\nx\"\r\nz\"\r\nx!\r\n"
        "#500\r\nz!\r\nx\"\r\nz\"\r\nx!\r\n"
        "#500\r\nz!\r\nx\"\r\nz\"\r\nx!\r\n"
        "#501\r\nz!\r\n#501\r\nz!\r\n");
}

TEST_F(LoadTimingTest, IdentifiersOfSignalsDifferAndArePrintable) {
    EXPECT_EQ(TimingService::GetVCDIdentifier(0), "!");
    EXPECT_EQ(TimingService::GetVCDIdentifier(93), "~");
    std::set<std::string> codes;
    // There are 94 printable characters from '!' to '~', so codes of one or two characters number
    // 94 + 8836 = 8930. Going up to 9036 forces longer codes into the check.
    for (size_t i = 0; i < 94 * 94 + 200; ++i) {
        const std::string code = TimingService::GetVCDIdentifier(i);
        EXPECT_TRUE(codes.insert(code).second) << i;
        EXPECT_TRUE(std::ranges::all_of(code, [](char c) { return c >= '!' && c <= '~'; })) << i;
    }
}

TEST_F(LoadTimingTest, TheDumpIsWrittenToTheWorkingDirectory) {
    const auto before = std::filesystem::current_path();
    // The file goes to the current directory, which belongs to the whole process, so it is put
    // back before the comparison.
    std::filesystem::current_path(Files::Instance().Persistent());
    timing.CreateVCDFile();
    std::filesystem::current_path(before);
    EXPECT_EQ(Files::Read(folder.Path() + "/loadtime.vcd"), timing.ToVCD());
}

TEST_F(LoadTimingTest, TheMonitorShowsEachAssetAsItStandsNow) {
    LoadMonitor& monitor = LoadMonitor::main();
    EXPECT_EQ(monitor.getLog(), "");
    app.Step(0.5);
    for (const char* uri : {"a", "b", "c", "a"}) monitor.StartLoad(uri);
    monitor.LogMilestone("ready");
    app.Step(0.25);
    monitor.EndLoad("a", 2048);
    monitor.EndLoad("b", 0);
    monitor.EndLoad("d", 1);
    monitor.EndLoadFail("c", "no network");
    // Each asset keeps one line at the time of its first start, filled in by later calls: a counts
    // 2 starts and took 0.75 - 0.5 = 0.25 s. A size of 0 shows as a question mark, and a failure
    // leaves the asset incomplete and adds a line of its own.
    EXPECT_EQ(monitor.getLog(),
              "[0.5] a | 2 | 0.25s | 2048b\r\n[0.5] b | 1 | 0.25s | ?\r\n[0.5] c | 1 | incomplete\r\n[0.5] ready\r\n"
              "[0.75] file Logged as complete, d but not started\r\n[0.75] c : no network\r\n");
}

}  // namespace
