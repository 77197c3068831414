/*
 * Drives a Shell with script text and checks what its commands do, in what order, and when the end
 * is told. Small commands stand in for the ways a job can end: within Exec, later through a kept
 * callback, by the timer, or by an exception. They and the listeners write to one list, which Take
 * reads and empties. Time moves on through Step and Run, which separates what Queue does at once
 * from what waits for a frame.
 */
#include "game/core/console/shell.h"

#include "engine/text/text.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/console_service.h"
#include "game/core/console/shell_executer.h"
#include "game/core/events/event_timer_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }

class SayCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override { heard.push_back(text::Join(args, "|")); }
};

/// Waits until a test lets the latest one go.
class WaitCommand : public ShellCommand {
public:
    // Shared by the whole class, so a second wait, or a fail, overwrites it; copy it first to end
    // an earlier job.
    static inline Callback<void()> release;

private:
    void Exec(const std::vector<std::string>& args) override {
        heard.push_back(args[0]);
        Retain();
        release = BindSelf<&WaitCommand::LetGo>();
    }
    void LetGo() { Release(); }
};

class SleepCommand : public ShellCommand {
    struct MyArgs {
        float time = 0;
        // Word 0 is the command's own name, so position 1 is the first word after it: "sleep 1"
        // gives time 1.
        static constexpr auto Fields() { return ListFields(Field("time", &MyArgs::time, {.position = 1})); }
    };
    void Exec(const std::vector<std::string>& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        Retain();
        EventTimerService::RunOnce(BindRelease(), double(myArgs.time));
    }
};

// Releases itself before Exec has returned, so the job ends while it is still being started.
class ImpatientCommand : public ShellCommand {
    void Exec(const std::vector<std::string>&) override {
        Retain();
        BindRelease()();
    }
};

// Throws after Retain, so the exception must end a job that asked to stay open. The release
// callback is kept first so that a test can still call it once the job is gone. "fail x" throws
// the shell's argument exception, a plain "fail" a standard one, and the two are logged
// differently.
class FailingCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override {
        Retain();
        WaitCommand::release = BindRelease();
        if (args.size() > 1) throw ShellArgException(args[1]);
        throw std::out_of_range("no such popup");
    }
};

CommandTable TestCommands() {
    return {{"say", MakeCommand<SayCommand>},
            {"wait", MakeCommand<WaitCommand>},
            {"sleep", MakeCommand<SleepCommand>},
            {"impatient", MakeCommand<ImpatientCommand>},
            {"fail", MakeCommand<FailingCommand>}};
}

void DoNothing() {}

class ShellTest : public GameTest {
public:
    ShellTest() {
        heard.clear();
        Clock::Instance().SetWallClock(DateTime::From({.year = 2020}));
        ConsoleRegisterService::Instance().RegisterAll(TestCommands());
        ConsoleService::Instance().Register("function", Bind<&DoNothing>());
        Watch(*shell);
    }
    // The callback is static and would otherwise outlive the test whose command it is bound to.
    ~ShellTest() override { WaitCommand::release = {}; }

    static void Watch(Shell& shell) {
        shell.GoodDispatcher.AddListener(Shell::FINISHED,
                                         Globals::BlindOnChange::Of([] { heard.push_back("FINISHED"); }));
        shell.onShellComplete.Add(Callback<void()>::Of([] { heard.push_back("complete"); }));
    }
    void HearJobs() {
        shell->jobs->dispatcher.AddListener(
            ShellEvent::JOB_START, Callback<void(int)>::Of([](int job) { heard.push_back(Format("start {}", job)); }));
        for (const std::string_view event : {ShellEvent::FOREGROUND_JOB_COMPLETE, ShellEvent::BACKGROUND_JOB_COMPLETE})
            shell->jobs->dispatcher.AddListener(
                event, Callback<void(const std::shared_ptr<JobResults>&)>::Of([event](const auto& results) {
                    heard.push_back(
                        Format("{} {}{}", event.substr(0, 4), results->jobNum, results->error ? " failed" : ""));
                }));
    }

    const std::shared_ptr<Shell> shell = Shell::New();
};

TEST_F(ShellTest, QuickCommandsRunInsideQueueAndTheEndIsToldOnceInTheNextStep) {
    // Repeated spaces, the carriage return and the outer spaces vanish, so the first line arrives
    // as say, a and b. The empty second line yields the one warning.
    shell->Queue("say a  b\r\n\nsay c\n  say d ");
    EXPECT_THAT(Take(), ElementsAre("say|a|b", "say|c", "say|d"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Blank Command Line."));
    app.Step();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete"));
    EXPECT_FALSE(shell->HasWork());

    shell->Queue("");
    app.Step();
    EXPECT_THAT(Take(), IsEmpty());
    shell->Queue("say again");
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("say|again", "FINISHED", "complete"));
}

TEST_F(ShellTest, JobsAreNumberedAndEachIsAnnouncedWithItsOwnResult) {
    HearJobs();
    shell->Queue("say a\nfail\nimpatient\nwait");
    // All four jobs start inside Queue because the first three are over by the time their line
    // returns; their results wait for the next step.
    EXPECT_THAT(Take(), ElementsAre("start 1", "say|a", "start 2", "start 3", "start 4", "wait"));
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FORE 1", "FORE 2 failed", "FORE 3"));
    EXPECT_EQ(shell->jobs->fg, 4);
    WaitCommand::release();
    EXPECT_EQ(shell->jobs->fg, 0);
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FORE 4", "FINISHED", "complete"));
}

TEST_F(ShellTest, AFailingListenerKeepsNoOtherScriptWaiting) {
    const auto other = Shell::New();
    Watch(*other);
    shell->jobs->dispatcher.AddListener(ShellEvent::FOREGROUND_JOB_COMPLETE, Globals::BlindOnChange::Of([] {
                                            throw std::runtime_error("a listener failed");
                                        }));
    shell->Queue("say a");
    other->Queue("say b");
    Take();
    app.Run(0.1);
    EXPECT_THAT(Take(), testing::IsSupersetOf({"FINISHED", "complete"}));
}

TEST_F(ShellTest, AWaitingCommandHoldsTheLinesBehindItWhichThenRunOneAStep) {
    shell->Queue("say a\nwait\nsay b\nsay c");
    shell->Queue("say d");
    for (int i = 0; i < 3; ++i) app.Step();
    EXPECT_THAT(Take(), ElementsAre("say|a", "wait"));
    // Releasing runs nothing by itself. The held lines then take one step each, and the end is
    // told a step after the last.
    WaitCommand::release();
    EXPECT_THAT(Take(), IsEmpty());
    for (const char* next : {"say|b", "say|c", "say|d"}) {
        app.Step();
        EXPECT_THAT(Take(), ElementsAre(next));
    }
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete"));
}

TEST_F(ShellTest, TheNoticeOfAQuickCommandDoesNotCutTheSleepBehindItShort) {
    // The end of "say a" is announced while the sleep is already running. Taken for the end of the
    // sleep, it would let "say b" or FINISHED through within 0.9 seconds; another 0.3 makes 1.2,
    // past the full second.
    for (const char* script : {"say a\nsleep 1\nsay b", "say a\nsleep 1"}) {
        shell->Queue(script);
        app.Run(0.9);
        EXPECT_THAT(Take(), ElementsAre("say|a")) << script;
        app.Run(0.3);
        EXPECT_THAT(Take(), testing::Contains("FINISHED")) << script;
    }
}

TEST_F(ShellTest, ACommandThatFailsWhileItWaitsIsOver) {
    shell->Queue("fail\nsay a");
    EXPECT_THAT(Take(), ElementsAre("say|a"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("SHELL: Command threw exception. Command: ")));
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Command failed to execute."));
    EXPECT_THAT(TakeLog(LogLevel::Exception), ElementsAre(HasSubstr("std::out_of_range: no such popup")));

    // The job ended with the exception, so its late release finds nothing to finish and leaves
    // just a warning.
    WaitCommand::release();
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("SHELL: Trying to finish a job that we aren't tracking."));
    shell->Queue("fail wrong");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("wrong"));
    app.Run(0.1);
    // An argument exception logs its message at once and is not forwarded as an exception later.
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(ShellTest, ForwardedExceptionsComeOneAFrameAndSurviveANewScene) {
    shell->Queue("fail\nfail\nfail");
    app.Step();
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
    // One of three exceptions has been logged, so two still wait when the object is destroyed.
    // With the next failure that makes three, one for each of the following steps.
    DestroyNow(World::Instance().FindByName("ShellExceptionForwarder"));
    shell->Queue("fail");
    for (int i = 0; i < 3; ++i) {
        app.Step();
        EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
    }
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
    EXPECT_EQ(World::Instance().FindByName("ShellExceptionForwarder")->GetScene(), nullptr);
}

TEST_F(ShellTest, LinesThatStartNoJobHoldNothingUp) {
    ConsoleService::Instance().Register("event", "SHELL_TEST");
    for (const std::string idle : {" ", "unknown", "event", "function"}) {
        for (const std::string& script : {idle, idle + "\n" + idle, "say a\n" + idle, idle + "\nsay a"}) {
            shell->Queue(script);
            EXPECT_THAT(heard, testing::Not(testing::Contains("FINISHED"))) << script;
            std::erase(heard, "say|a");
            app.Step();
            app.Step();
            EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete")) << script;
        }
        // Lines without a job cost no step: after the release, one step passes both idle lines and
        // runs "say a".
        shell->Queue("wait\n" + idle + "\n" + idle + "\nsay a\n" + idle);
        WaitCommand::release();
        app.Step();
        EXPECT_THAT(Take(), ElementsAre("wait", "say|a")) << idle;
        app.Step();
        app.Step();
        EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete")) << idle;
    }
}

TEST_F(ShellTest, AFailureBehindABlankLineIsStillLogged) {
    shell->Queue(" \nfail x");
    TakeLog(LogLevel::Error);
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Command failed to execute."));
    EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete"));
}

TEST_F(ShellTest, ScriptsQueuedTogetherBeginAtOnceAndGoOnByThemselves) {
    // The empty script and the unknown command are passed over, so "say a" runs inside Queue; "say
    // b", a script of its own, comes a step later. The empty list adds neither work nor a second
    // end.
    shell->Queue({"", "unknown\nsay a", "say b"});
    EXPECT_THAT(Take(), ElementsAre("say|a"));
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("say|b"));
    shell->Queue(std::vector<std::string>{});
    EXPECT_THAT(Take(), IsEmpty());
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FINISHED", "complete"));
}

TEST_F(ShellTest, AScriptCutOrChangedAnywhereStillEnds) {
    const std::string whole = "say a b\r\nfail x\nmap:say c\n\nimpatient\nsleep 0\nfunction";
    const auto run = [&](const std::string& script) {
        shell->Queue(script);
        for (int i = 0; i < 10; ++i) app.Step();
        EXPECT_FALSE(shell->HasWork()) << script;
    };
    // The text has 53 characters, and each position gives one cut and five changes, 318 scripts in
    // all on the same shell. Ten steps must be enough for each, even with a null byte or invalid
    // UTF-8 inside.
    for (size_t i = 0; i < whole.size(); ++i) {
        run(whole.substr(0, i));
        for (const char c : {' ', ':', '\n', '\0', '\xff'}) {
            std::string changed = whole;
            changed[i] = c;
            run(changed);
        }
    }
}

TEST_F(ShellTest, ASecondForegroundJobPutsTheFirstIntoTheBackground) {
    HearJobs();
    shell->Queue("wait");
    const auto first = WaitCommand::release;
    ConsoleService::Instance().Execute("wait", {"wait"}, shell);
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("SHELL: Trying to make a job the foreground job, but there is already a foreground task."));
    first();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("start 1", "wait", "start 2", "wait", "BACK 1"));
    WaitCommand::release();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("FORE 2", "FINISHED", "complete"));
}

TEST_F(ShellTest, AShellThatNobodyHoldsEndsItsScriptAndThenGoes) {
    auto own = Shell::New();
    const std::weak_ptr<Shell> weak = own;
    Watch(*own);
    own->Queue("wait\nsay a");
    own.reset();
    // The waiting job keeps the shell alive although the test has let go of it.
    EXPECT_FALSE(weak.expired());
    // Empties the static before the call, so that no copy of the callback stays there when the
    // shell is expected to be gone.
    std::exchange(WaitCommand::release, {})();
    app.Run(0.1);
    EXPECT_THAT(Take(), ElementsAre("wait", "say|a", "FINISHED", "complete"));
    EXPECT_TRUE(weak.expired());
}

// No shell tracks these commands, yet Retain and Release must work the same and not warn about an
// unknown job.
TEST_F(ShellTest, ACommandWaitsWithoutAShellToo) {
    ShellExecuter::Instance().Execute("sleep 1");
    ShellExecuter::Instance().Execute("wait");
    app.Run(1.2);
    WaitCommand::release();
    EXPECT_THAT(Take(), ElementsAre("wait"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
}

TEST_F(ShellTest, EchoLogsEachLineBeforeItRuns) {
    shell->echo = true;
    shell->Queue("say a\nunknown");
    EXPECT_THAT(TakeLog(LogLevel::Info), ElementsAre("say a", "unknown"));
}

void Complete() { heard.push_back("complete"); }

TEST_F(ShellTest, ALineMayHaveAShellOfItsOwn) {
    ShellExecuter::Instance().ExecuteInNewShell("say a", Bind<&Complete>());
    // No callback is passed here, so the single "complete" stems from the first line's shell.
    ShellExecuter::Instance().ExecuteInNewShell("say b");
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("say|a", "say|b", "complete"));
}

}  // namespace
