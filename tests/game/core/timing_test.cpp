/*
 * Checks when callbacks run, by stepping the clock by chosen lengths and comparing the order in
 * which short notes land in a shared list. The first tests cover the event timer, whose callbacks
 * fall due by time; the next cover the engine hub, whose handlers run every frame and whose
 * one-shots run once. The last ones follow routines across threads and objects across a scene
 * load.
 */
#include "engine/core/clock.h"
#include "engine/core/main_queue.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/events/event_timer.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/events/system_event_service.h"
#include "game/core/modules/preserve.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }
template <char Name>
void Note() {
    heard.push_back(std::string(1, Name));
}
void Fail() {
    heard.push_back("failed");
    throw std::runtime_error("failed");
}

class TimingTest : public GameTest {
public:
    TimingTest() {
        heard.clear();
        Clock::Instance().SetWallClock(DateTime::From({2024, 1, 1}));
        EventTimerService::Timer();
    }
};

TEST_F(TimingTest, ARepeatingCallbackRunsOnceAStepHoweverLateItIs) {
    EventTimerService::Add(Bind<&Note<'a'>>(), 1, 0.5);
    // The running times are 0.4, 0.6, 1.5, 1.7, 5.2, 6.1 and 6.3. First due at 0.5, it runs at
    // 0.6, and the next interval counts from there, so 1.5 is too early and 1.7 is not. The long
    // step to 5.2 spans several intervals but brings one run, with the next due at 6.2.
    for (const double step : {0.4, 0.2, 0.9, 0.2, 3.5, 0.9, 0.2}) {
        app.Step(step);
        heard.push_back("|");
    }
    EXPECT_THAT(Take(), ElementsAre("|", "a", "|", "|", "a", "|", "a", "|", "|", "a", "|"));
}

TEST_F(TimingTest, DueTimesCountFromTheLatestStep) {
    app.Step(1);
    // The clock moves 0.4 seconds on without a step, so the one-shot is due 1 second after the
    // last step, not after this moment. 0.4 and 0.5 make 0.9, too early; another 0.11 makes 1.01.
    Clock::Instance().SetWallClock(Clock::Instance().UtcNow().AddSeconds(0.4));
    EventTimerService::RunOnce(Bind<&Note<'a'>>(), 1);
    app.Step(0.5);
    EXPECT_THAT(Take(), IsEmpty());
    app.Step(0.11);
    EXPECT_THAT(Take(), ElementsAre("a"));
}

void RunOnceMore() {
    heard.push_back("more");
    EventTimerService::RunOnce(Bind<&Note<'c'>>(), 0);
    EventTimerService::Remove(Bind<&Note<'b'>>());
}

TEST_F(TimingTest, WhatACallbackAddsRunsInTheNextStepAndWhatItRemovesStillRunsInThisOne) {
    EventTimerService::RunOnce(Bind<&Note<'a'>>(), -1);
    EventTimerService::RunOnce(Bind<&Note<'a'>>(), 0);
    EventTimerService::Add(Bind<&RunOnceMore>(), 100, 0);
    EventTimerService::Add(Bind<&Note<'b'>>(), 0, 0);
    app.Step();
    // Repeating callbacks come before one-shots, and a delay of -1 counts as due. 'b' was removed
    // during the round but still has its turn, while 'c', due at once, waits for the next step.
    EXPECT_THAT(Take(), ElementsAre("more", "b", "a", "a"));
    app.Step();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("c"));
}

TEST_F(TimingTest, RemovingTakesOneThingAway) {
    EventTimerService::Add(Bind<&Note<'a'>>(), 0, 0);
    EventTimerService::RunOnce(Bind<&Note<'a'>>(), 0);
    EventTimerService::RunOnce(Bind<&Note<'a'>>(), 0);
    EventTimerService::Remove(Bind<&Note<'a'>>());
    EventTimerService::Remove(Bind<&Note<'a'>>());
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("a"));
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    // Nothing is left after the step, so the two removals took the repeating entry and one of the
    // one-shots; a repeating one would still be there.
    EventTimerService::Remove(Bind<&Note<'a'>>());
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Eventtimer does not contain callback being removed"));
}

TEST_F(TimingTest, WhatCantBeAddedIsLoggedAndChangesNothing) {
    EventTimerService::Add(Bind<&Note<'a'>>(), 1, 0.5);
    EventTimerService::Add(Bind<&Note<'a'>>(), 0, 0);
    EventTimerService::Add(Bind<&Note<'b'>>(), -1.5, 0);
    EventTimerService::Add(Bind<&Note<'b'>>(), 1, -2);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Eventtimer does not support multiple intervals for the same callback",
                            "Cannot have negative interval: -1.5", "Cannot have negative delay: -2"));
    app.Step(0.4);
    EXPECT_THAT(Take(), IsEmpty());
    EventTimerService::RunOnce(Bind<&Note<'b'>>(), 0);
    // Clear takes the repeating 'a' away but leaves the one-shot, so only 'b' is heard after 5
    // seconds.
    EventTimerService::Clear();
    app.Step(5);
    EXPECT_THAT(Take(), ElementsAre("b"));
}

TEST_F(TimingTest, RunningManuallyBeginsTheIntervalAnew) {
    EventTimerService::Add(Bind<&Note<'a'>>(), 1, 1);
    app.Step(0.9);
    // Run by hand at 0.9, it is next due at 1.9: the step to 1.8 brings nothing, the one to 2.0
    // does.
    EventTimerService::RunManually(Bind<&Note<'a'>>());
    app.Step(0.9);
    EXPECT_THAT(Take(), ElementsAre("a"));
    app.Step(0.2);
    EventTimerService::RunManually(Bind<&Note<'b'>>());
    EXPECT_THAT(Take(), ElementsAre("a", "b"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Eventtimer does not contain callback being RunManually"));
}

TEST_F(TimingTest, AfterAFailureTheRepeatingCallbacksAreServedAgain) {
    EventTimerService::Add(Bind<&Note<'a'>>(), 1, 1);
    EventTimerService::Add(Bind<&Fail>(), 1, 1);
    EventTimerService::Add(Bind<&Note<'b'>>(), 1, 1);
    EventTimerService::RunOnce(Bind<&Note<'c'>>(), 1);
    app.Step(1.1);
    // The exception ends the round, so 'b' is not reached. The one-shot 'c', due in the same step,
    // is heard neither here nor in the next.
    EXPECT_THAT(Take(), ElementsAre("a", "failed"));
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
    EventTimerService::Remove(Bind<&Fail>());
    app.Step(1.1);
    EXPECT_THAT(Take(), ElementsAre("a", "b"));
}

TEST_F(TimingTest, AClockThatIsSetBackHoldsNothingUp) {
    EventTimerService::Add(Bind<&Note<'a'>>(), 10, 10);
    // A due time tied to the wall clock would now be an hour further off, yet the callback comes
    // between 9 and 11 seconds. A jump forward does count as time passed.
    Clock::Instance().SetWallClock(Clock::Instance().UtcNow().AddSeconds(-3600));
    app.Run(9, 0.5);
    EXPECT_THAT(Take(), IsEmpty());
    app.Run(2, 0.5);
    EXPECT_THAT(Take(), ElementsAre("a"));
    Clock::Instance().SetWallClock(Clock::Instance().UtcNow().AddSeconds(3600));
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("a"));
}

void PostNote() { EngineCallbacks::Instance().OnNextUpdate(Bind<&Note<'n'>>()); }
void PostFromOneShot() {
    heard.push_back("one");
    EngineCallbacks::Instance().OnNextUpdate(Bind<&Note<'x'>>());
}

TEST_F(TimingTest, OneShotsRunAfterTheFrameHandlersAndDropWhatTheyPost) {
    EngineCallbacks& callbacks = EngineCallbacks::Instance();
    callbacks.FrameUpdate.Add(Bind<&PostNote>());
    callbacks.FrameUpdate.Add(Bind<&Note<'a'>>());
    callbacks.FrameUpdate.Add(Bind<&Note<'a'>>());
    callbacks.LateFrameUpdate.Add(Bind<&Note<'l'>>());
    callbacks.OnNextUpdate(Bind<&PostFromOneShot>());
    app.Step();
    // One-shots run in posting order, after the frame handlers and before the late ones. 'n',
    // posted by a handler of this frame, still runs in it; 'x', posted by a one-shot, is dropped.
    // A handler added twice runs twice, and one Remove takes one away.
    EXPECT_THAT(Take(), ElementsAre("a", "a", "one", "n", "l"));
    callbacks.FrameUpdate.Remove(Bind<&PostNote>());
    callbacks.FrameUpdate.Remove(Bind<&Note<'a'>>());
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("a", "l"));
}

TEST_F(TimingTest, AFailingFrameHandlerKeepsTheOneShotsForLater) {
    EngineCallbacks& callbacks = EngineCallbacks::Instance();
    callbacks.FrameUpdate.Add(Bind<&Fail>());
    callbacks.OnNextUpdate(Bind<&Note<'n'>>());
    // The failing handler stops the frame before the one-shots, which stay queued; 'n' then runs
    // once, not in both later steps.
    app.Step();
    callbacks.FrameUpdate.Remove(Bind<&Fail>());
    app.Step();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("failed", "n"));
}

TEST_F(TimingTest, AFailingOneShotIsNotRunAgain) {
    EngineCallbacks& callbacks = EngineCallbacks::Instance();
    callbacks.OnNextUpdate(Bind<&Note<'n'>>());
    callbacks.OnNextUpdate(Bind<&Fail>());
    app.Step();
    callbacks.OnNextUpdate(Bind<&Note<'m'>>());
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("n", "failed", "m"));
}

TEST_F(TimingTest, PausesAndFocusReachTheHubAndOnlyPausesBecomeEvents) {
    EngineCallbacks& callbacks = EngineCallbacks::Instance();
    callbacks.OnApplicationSuspend.Add(Bind<&Note<'s'>>());
    callbacks.OnApplicationResume.Add(Bind<&Note<'r'>>());
    callbacks.OnApplicationExit.Add(Bind<&Note<'e'>>());
    SystemEventService::Instance();
    for (const char* event : {"System.PAUSE", "OnApplicationPause", "System.RESUME", "OnApplicationResume"})
        dispatcher.AddListener(event, Globals::BlindOnChange::Of([event] { heard.push_back(event); }));
    app.Pause(true);
    app.Focus(false);
    EXPECT_THAT(Take(), ElementsAre("s", "System.PAUSE", "OnApplicationPause", "s"));
    app.Pause(false);
    app.Focus(true);
    EXPECT_THAT(Take(), ElementsAre("r", "System.RESUME", "OnApplicationResume", "r"));
    Application::Quit();
    app.Step();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("e"));
}

Routine TwoFrames() {
    heard.push_back("begins");
    co_await NextFrame();
    heard.push_back("ends");
}
Routine Away(bool* wasAway) {
    // The shared list has no lock, so it is written to on the main thread alone, between the two
    // trips to a worker.
    co_await ToWorker();
    *wasAway = !MainQueue::IsMainThread();
    co_await ToMain();
    heard.push_back(MainQueue::IsMainThread() ? "main" : "worker");
    co_await ToWorker();
    *wasAway &= !MainQueue::IsMainThread();
}

TEST_F(TimingTest, RoutinesRunOnTheHubAndMayBeginOnAWorker) {
    EngineCallbacks::Instance().StartRoutine(TwoFrames());
    EXPECT_THAT(Take(), ElementsAre("begins"));
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("ends"));

    bool wasAway = false;
    const RoutineHandle routine = EngineCallbacks::Instance().StartRoutineAsync(Away(&wasAway));
    // Steps bring the routine back to the main thread, and the short sleep gives the worker time.
    // The bound, at least half a second in all, lets a stuck routine fail the test instead of
    // hanging it.
    for (int i = 0; i < 5000 && !routine.IsDone(); ++i) {
        app.Step(0.001);
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    EXPECT_TRUE(routine.IsDone() && wasAway);
    EXPECT_THAT(Take(), ElementsAre("main"));
}

TEST_F(TimingTest, PreserveKeepsARootButNotAChild) {
    Object& kept = Object::New("kept");
    kept.Add<Preserve>();
    Object& parent = Object::New("parent");
    // Preserve on a child doesn't help: the child goes with its parent, which has none.
    Object::New("child", &parent).Add<Preserve>();
    const auto next = [](const std::string&) { return std::optional<std::string>(R"({"objects": []})"); };
    World::Instance().AddSource(World::Source::Of(next));
    const auto load = World::Instance().LoadSingle("next");
    while (!load.IsDone()) app.Step();
    EXPECT_NE(World::Instance().FindByName("kept"), nullptr);
    EXPECT_EQ(World::Instance().FindByName("parent"), nullptr);
    EXPECT_EQ(World::Instance().FindByName("child"), nullptr);
}

}  // namespace
