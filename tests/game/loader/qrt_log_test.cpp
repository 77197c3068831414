/*
 * Checks the log that the game keeps for itself: which records it holds, how it tells its
 * listeners, and what a fatal message shows and reports. The fixture listens to each change and
 * misbehaves on purpose at the first two, once by logging and once by throwing, so logging has to
 * survive both. Tests that want a quiet listener set the counter beyond that. Finder plays the
 * code that meets a fatal problem and notes the line of its call, which the report must name.
 */
#include "game/core/console/qrt_log.h"

#include <source_location>
#include <thread>

#include "engine/core/clock.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/adv_model.h"
#include "game/core/console/log_utils.h"
#include "tests/game/loader/loader_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

/// Meets what leaves the game unable to go on.
struct Finder {
    // One method is static and takes a parameter, the other is const. The report must give the
    // bare method name for both.
    static void Look(int) {
        // The call must stay on the very next line. Anything put between the two, even a comment,
        // makes the noted line wrong and ExpectCaller fail.
        line = std::source_location::current().line() + 1;
        QRTLog::ShowFatalMessageToUser("no sheet", "main\n", {{"stack_trace", "mine"}, {"adventure", "a1"}});
    }
    void FindGoal() const {
        line = std::source_location::current().line() + 1;
        AdvModel::Instance().LogFatalIssue("no goal");
    }
    static inline uint32_t line = 0;
};

class QRTLogTest : public LoaderTest {
public:
    QRTLogTest() { dispatcher.AddListener(QRTLogEvents::MODEL_LOG_CHANGED, Bind<&QRTLogTest::OnChanged>(this)); }
    void OnChanged() {
        ++changes;
        // Neither harms who logs.
        if (changes == 1) log.Error("from a listener");
        if (changes == 2) throw std::runtime_error("a listener that fails");
    }
    std::vector<std::string> Messages() const {
        std::vector<std::string> messages;
        for (const LogVO& record : log.getLogs()) messages.push_back(record.message);
        return messages;
    }
    void ExpectCaller(const std::string& method) {
        EXPECT_EQ(reports->latest["caller_class"], "Finder");
        EXPECT_EQ(reports->latest["caller_method"], method);
        // Just the end is compared, as the folder before it depends on the build.
        EXPECT_THAT(reports->latest["caller_filename"], testing::EndsWith("qrt_log_test.cpp"));
        EXPECT_EQ(reports->latest["caller_line_number"], std::to_string(Finder::line));
    }

    QRTLog& log = QRTLog::Instance();
    // Counts the calls. The listener logs at 1 and throws at 2, so a test that sets this to 5 gets
    // one that merely counts.
    int changes = 0;
};

TEST_F(QRTLogTest, KeepsTheLinesOfTheEnginesLog) {
    Clock::Instance().SetWallClock(DateTime::From({.year = 2024, .month = 2, .day = 9, .hour = 7, .minute = 5}));
    Log::Info("one");
    Log::Warning("two");
    Guarded("here", [] { throw std::runtime_error("three"); });
    const auto logs = log.getLogs();
    // Three messages give four records: the one logged by the listener stands right behind "one",
    // which caused it. Neither it nor the listener's failure loses a later record.
    ASSERT_EQ(logs.size(), 4u);
    EXPECT_EQ(logs[1].message, "from a listener");
    EXPECT_EQ(logs[0].ToJSONString(),
              R"({"timestamp":"2024-02-09 07:05:00","generic":null,"message":"one","level":"INFO"})");
    EXPECT_EQ(logs[2].errorLevel, LogVO::ErrorLevel::WARNING);
    EXPECT_EQ(logs[3].errorLevel, LogVO::ErrorLevel::ERROR);
    // A caught exception brings its stack trace along, while a plain line has none.
    EXPECT_NE(logs[3].data.Find("stacktrace"), nullptr);
    EXPECT_EQ(logs[0].data.Find("stacktrace"), nullptr);
}

TEST_F(QRTLogTest, AListenerThatAlwaysLogsComesToAnEnd) {
    changes = 5;
    int calls = 0;
    dispatcher.AddListener(QRTLogEvents::MODEL_LOG_CHANGED, Globals::BlindOnChange::Of([&] {
                               // Were it to go on, the test would end here and not the program.
                               if (++calls < 100) log.Info("heard");
                           }));
    log.Info("one");
    // A listener that logs from within its own call is told once more at most, which ends the
    // circle.
    EXPECT_LE(calls, 2);
    calls = 0;
    log.Info("two");
    // The block must be lifted afterwards, or the listener would hear nothing of later messages.
    EXPECT_GT(calls, 0);
}

TEST_F(QRTLogTest, AnErrorOfItsOwnIsThereTwice) {
    log.Error("bad spot");
    // Set after the error, so the listener's own message and its exception fall in between and
    // must not cost either copy.
    changes = 5;
    EXPECT_THAT(Messages(), testing::Contains("bad spot").Times(2));
}

TEST_F(QRTLogTest, TheOldestGoFirst) {
    changes = 5;
    // From 0 to 500 are 501 messages, one more than is kept, so "0" is dropped and "1" comes
    // first.
    for (int i = 0; i <= 500; ++i) Log::Info("{}", i);
    EXPECT_EQ(Messages().size(), 500u);
    EXPECT_EQ(Messages().front(), "1");
    // There is a limit on the text as a whole, too. 60,000 and 50,000 characters together exceed
    // 100,000, so all before the last message goes. One of 100,001 is too long by itself and isn't
    // kept either.
    Log::Info("{}", std::string(60'000, 'a'));
    Log::Info("{}", std::string(50'000, 'b'));
    EXPECT_THAT(Messages(), ElementsAre(StartsWith("b")));
    Log::Info("{}", std::string(100'001, 'c'));
    EXPECT_THAT(Messages(), ElementsAre());
    // Characters, not bytes.
    std::string umlauts;
    // Each ü takes two bytes in UTF-8. The 200,000 bytes are still 100,000 characters, which just
    // fits.
    for (int i = 0; i < 100'000; ++i) umlauts += "ü";
    Log::Info("{}", umlauts);
    EXPECT_EQ(Messages().size(), 1u);
}

TEST_F(QRTLogTest, OtherThreadsLogTooAndTheMainOneIsTold) {
    changes = 5;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([] {
            for (int line = 0; line < 100; ++line) Log::Info("line");
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(Messages().size(), 400u);
    // The records are there at once, but the listener isn't called from the other threads. The
    // next frame tells it of all 400, so 5 becomes 405.
    EXPECT_EQ(changes, 5);
    app.Step();
    EXPECT_EQ(changes, 405);
}

TEST_F(QRTLogTest, AFatalMessageIsShownAndReported) {
    changes = 5;
    // The popup needs a UI root to appear in.
    UiRoot::New("UI");
    globals.Set("sheet.strings.fatal_error_default_msg.text", "Sorry");
    Finder::Look(1);
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Fatal message! - no sheet"));
    const Object* popup = Find("AdvConfirmWindow");
    ASSERT_NE(popup, nullptr);
    EXPECT_THAT(TakeReports(), ElementsAre("popup_AdvConfirmWindow", "no sheet"));
    EXPECT_TRUE(reports->fatal);
    // The trace given as an argument wins over the entry "mine" under the same key, while the
    // other entry is passed on.
    EXPECT_EQ(reports->latest["stack_trace"], "main\n");
    EXPECT_EQ(reports->latest["adventure"], "a1");
    ExpectCaller("Look");
}

TEST_F(QRTLogTest, AReportNamesTheCallerAlsoWhenTheAdventurePassesItOn) {
    // The call goes through AdvModel, which adds the mode of the adventure. The caller named must
    // still be Finder and not the model.
    Finder().FindGoal();
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Contains("Fatal message! - no goal"));
    EXPECT_EQ(reports->latest["adv_mod_type"], "NORMAL");
    ExpectCaller("FindGoal");
}

TEST_F(QRTLogTest, TextsForJSONAndTextsOnce) {
    EXPECT_EQ(LogUtils::cleanForJSON("a\"b/c\\d\n\x01é"), "a\\\"b\\/c\\\\d\\n\\u0001é");
    // Compared with the text just before and not with all earlier ones: the second "walk" is
    // dropped, the one after "run" is logged.
    for (const char* text : {"walk", "walk", "run", "walk"}) LogExtensions::LogOnce(text);
    EXPECT_THAT(TakeLog(LogLevel::Info), ElementsAre("walk", "run", "walk"));
}

}  // namespace
