/*
 * Checks what a log line carries to hooks and to the error output: its level, text, trace and
 * place. The fixture hooks itself into Log for the length of a test and collects lines along with
 * the threads they came on. The tests then log, throw or fail on a worker, and look at what was
 * collected.
 */
#include "engine/core/log.h"

#include <thread>

#include "engine/core/log_place.h"
#include "engine/core/task.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Not inlined, so that each function has a frame of its own for the trace to name. Outside the
// unnamed namespace, its name has no prefix, which the StartsWith check below relies on.
[[gnu::noinline]] void ThrowFromTheKitchen() { throw std::runtime_error("burnt"); }
[[gnu::noinline]] void ThrowFromTheGarden() { throw std::runtime_error("frozen"); }
// The log call comes last, so it could become a plain jump that drops this function's frame from
// the trace. The attribute keeps it a real call.
[[gnu::noinline, clang::disable_tail_calls]] void ComplainInTheKitchen() { Log::Error("no salt"); }

namespace {

class LogTest : public EngineTest {
public:
    LogTest() { Log::AddHook(Bind<&LogTest::Hear>(this)); }
    // The hook points at this object, so it has to go before the object does.
    ~LogTest() override { Log::RemoveHook(Bind<&LogTest::Hear>(this)); }
    // The line is stored before anything else, so it counts even if the hook throws. The Info call
    // would lead back here without end if hooks heard their own output.
    void Hear(const LogLine& line) {
        lines.push_back(line);
        threads.push_back(std::this_thread::get_id());
        Log::Info("heard {}", line.text);
        if (line.text == "fail") throw std::runtime_error("a bad hook");
    }
    std::vector<LogLine> lines;
    std::vector<std::thread::id> threads;
};

TEST_F(LogTest, HooksRunOnTheThreadThatLogsAndNeverForTheirOwnOutput) {
    Log::Error("fail");
    std::thread::id worker;
    // Joined before `lines` is read, as the vectors have no lock.
    std::thread([&] {
        worker = std::this_thread::get_id();
        Log::Warning("from a worker");
    }).join();
    // Two lines only: neither the "heard" lines nor the exception out of the hook came back to it.
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].level, LogLevel::Error);
    EXPECT_EQ(lines[1].text, "from a worker");
    EXPECT_THAT(threads, ElementsAre(std::this_thread::get_id(), worker));
}

TEST_F(LogTest, AnExceptionComesWithTheTraceOfItsOwnThrow) {
    // The second takes the memory of the first.
    EXPECT_FALSE(Guarded("the kitchen", &ThrowFromTheKitchen));
    EXPECT_FALSE(Guarded("the garden", &ThrowFromTheGarden));
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0].text, HasSubstr("burnt (in the kitchen)"));
    EXPECT_THAT(lines[0].trace, HasSubstr("ThrowFromTheKitchen"));
    EXPECT_THAT(lines[1].trace, HasSubstr("ThrowFromTheGarden"));
    EXPECT_THAT(lines[1].trace, Not(HasSubstr("ThrowFromTheKitchen")));
    // A library's throw isn't seen, and must not be taken for an earlier one.
    EXPECT_FALSE(Guarded("the cellar", [] { std::string().at(1); }));
    EXPECT_THAT(lines.at(2).text, HasSubstr("std::out_of_range"));
    EXPECT_THAT(lines.at(2).trace, Not(HasSubstr("ThrowFromTheGarden")));
}

TEST_F(LogTest, AnErrorComesWithTheCallsThatLedToIt) {
    ComplainInTheKitchen();
    Log::Info("fine");
    EXPECT_THAT(lines.at(0).trace, testing::StartsWith("ComplainInTheKitchen"));
    EXPECT_THAT(lines.at(0).trace, HasSubstr("testing::Test::Run"));
    // A line of level Info has no trace.
    EXPECT_EQ(lines.at(1).trace, "");
}

TEST_F(LogTest, AWarningIsWrittenWithTheRowThatItIsAbout) {
    Log::SetOutputLevel(LogLevel::Warning);
    testing::internal::CaptureStderr();
    {
        const LogPlace sheet("menu, row 3");
        Log::Warning("no such soup");
        // The text already names the row, so the place isn't added a second time.
        Log::Warning("no spoon (menu, row 3, column 2)");
        {
            // The inner place stands in for the outer one until its block ends. The output has row
            // 4 alone.
            const LogPlace row("menu, row 4");
            Log::Warning("no salt");
        }
    }
    Log::Warning("rain");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "[warning] no such soup (menu, row 3)\n[warning] no spoon (menu, row 3, column 2)\n"
              "[warning] no salt (menu, row 4)\n[warning] rain\n");
    // Hooks get the text without the place, which is added for the output.
    EXPECT_EQ(lines.at(0).text, "no such soup");
    Log::SetOutputLevel(LogLevel::Assert);
}

TEST_F(LogTest, AnErrorKeepsItsTraceOnTheWayFromAWorker) {
    // Nobody waits for the dropped task, so its error goes to the log. The trace must stem from
    // the throw, as the worker's own stack has unwound by then.
    RunOnWorker(&ThrowFromTheKitchen).Drop();
    while (Workers::IsBusy()) std::this_thread::yield();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_THAT(lines[0].trace, HasSubstr("ThrowFromTheKitchen"));
}

}  // namespace
