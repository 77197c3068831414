/*
 * Pins down what happens within one step of the application and in which order: component calls,
 * frame steps, posted callbacks, routines, pausing, quitting and the final teardown. Components,
 * callbacks and destructors write short notes into one shared list as they run, and the tests step
 * the application by hand and compare that list with the expected sequence. Taking the list
 * empties it, so each expectation covers only what happened since the last one.
 */
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> order;
void Note(std::string what) { order.push_back(std::move(what)); }

class Stepper : public Component {
public:
    std::string id;

    // Runs up to its first co_await as soon as it is handed to Run, then goes on once after the
    // Frame calls and once after drawing.
    Routine Wait() {
        Note("routine begins");
        co_await NextFrame();
        Note("routine");
        co_await EndOfFrame();
        Note("end of frame");
    }

protected:
    void PhysicsStep() override { Note(id + "PhysicsStep"); }
    void Frame() override { Note(id + "Frame"); }
    void LateFrame() override { Note(id + "LateFrame"); }
};

class LateStepper : public Stepper {
public:
    // Moves LateFrame ahead of components without it, even those added earlier. PhysicsStep and
    // Frame still follow the order of adding, as the first test expects.
    static constexpr int kLateOrder = -1;
};

class FrameTest : public EngineTest {
public:
    // The list is global and outlives each test, so it has to start empty.
    FrameTest() { order.clear(); }
    std::vector<std::string> Take() { return std::exchange(order, {}); }
};

TEST_F(FrameTest, TheStepsOfAFrameComeInTheirOrder) {
    for (const auto& [phase, name] : {std::pair{FramePhase::Input, "input"}, {FramePhase::Physics, "simulation"},
                                      {FramePhase::Finished, "finished"}, {FramePhase::Animators, "animators"},
                                      {FramePhase::Layout, "layout"}, {FramePhase::Draw, "draw"}})
        FrameSteps::Add(phase, Callback<void()>::Of([name] { Note(name); }));
    Object& object = Object::New("object");
    Stepper& stepper = object.Add<Stepper>();
    object.Add<LateStepper>().id = "early ";
    stepper.Run(stepper.Wait());
    MainQueue::Post([] {
        Note("posted");
        // Posted while the queue is being worked off, this waits for the next step, where it comes
        // right after the input.
        MainQueue::Post([] { Note("posted again"); });
    });
    EXPECT_THAT(Take(), ElementsAre("routine begins"));

    app.Step(0.02);
    EXPECT_THAT(Take(), ElementsAre("input", "PhysicsStep", "early PhysicsStep", "simulation", "posted", "finished",
                                    "Frame", "early Frame", "routine", "animators", "early LateFrame", "LateFrame",
                                    "layout", "draw", "end of frame"));
    // Too short for a physics step to fall due, so both PhysicsStep and the simulation are absent.
    app.Step(0.001);
    EXPECT_THAT(Take(), ElementsAre("input", "posted again", "finished", "Frame", "early Frame", "animators",
                                    "early LateFrame", "LateFrame", "layout", "draw"));
}

class Starter : public Component {
public:
    Ref<Object> next;

protected:
    void Start() override {
        Note("Start " + Name());
        if (next) next->SetActive(true);
    }
    void Frame() override { Note("Frame " + Name()); }
};

TEST_F(FrameTest, NothingStepsUnstarted) {
    Object& first = Object::New("first");
    Object& second = Object::NewInactive("second");
    second.Add<Starter>();
    // Starting the first switches on the second, which must then still start before anything gets
    // its Frame. The second comes first in Frame although it starts last, as its component was
    // added first.
    first.Add<Starter>().next = second;
    app.Step(0.001);
    EXPECT_THAT(Take(), ElementsAre("Start first", "Start second", "Frame second", "Frame first"));
}

TEST_F(FrameTest, WhatTheLayoutSwitchesOnStartsBeforeItIsDrawn) {
    Object& object = Object::NewInactive("object");
    object.Add<Starter>();
    // By the layout, the Frame calls of this step are over, so the object gets only its Start, and
    // gets it before the draw step.
    FrameSteps::Add(FramePhase::Layout, Callback<void()>::Of([&] { object.SetActive(true); }));
    FrameSteps::Add(FramePhase::Draw, Callback<void()>::Of([] { Note("draw"); }));
    app.Step(0.001);
    EXPECT_THAT(Take(), ElementsAre("Start object", "draw"));
}

TEST_F(FrameTest, StartWaitsWhileItIsOffOrDoomed) {
    Object& object = Object::New("object");
    Starter& starter = object.Add<Starter>();
    // Start needs both the component and its object to be on. Each of the two steps lacks one of
    // them, and the last has both but the component is doomed.
    starter.SetEnabled(false);
    app.Step();
    object.SetActive(false);
    starter.SetEnabled(true);
    app.Step();
    EXPECT_THAT(Take(), ElementsAre());
    object.SetActive(true);
    Destroy(&starter);
    app.Step();
    EXPECT_THAT(Take(), ElementsAre());
}

TEST_F(FrameTest, GameTimeStandsStillWhilePausedAndFollowsItsScale) {
    const Clock& clock = Clock::Instance();
    Object& object = Object::New("object");
    Stepper& host = object.Add<Stepper>();
    int called = 0;
    CallLater(host, Callback<void()>::Of([&] { ++called; }), 1);
    // The delayed call does not depend on its host's object being active: it still comes below.
    object.SetActive(false);

    app.Pause(true);
    app.Run(3, 0.1);
    EXPECT_EQ(clock.GameTime(), 0);
    app.Pause(false);
    Clock::Instance().timeScale = 2;
    // Four steps of 0.1 at double speed make 0.8 of game time, short of the delay of 1. The step
    // of 0.2 adds 0.4 and passes it.
    app.Run(0.4, 0.1);
    EXPECT_NEAR(clock.GameTime(), 0.8, 1e-5);
    EXPECT_EQ(called, 0);
    app.Step(0.2);
    EXPECT_EQ(called, 1);
    // A stall counts as the longest frame only.
    Clock::Instance().timeScale = 1;
    app.Step(50);
    EXPECT_NEAR(clock.Frame(), clock.maximumFrame, 1e-5);
}

class Hearer : public Component {
protected:
    void Paused(bool paused) override {
        Note(Name() + (paused ? " paused" : " resumed"));
        // Thrown after the note, to show that one component's error does not keep the notice from
        // the next.
        throw std::runtime_error("in a notice");
    }
    void Focused(bool focused) override { Note(Name() + (focused ? " in front" : " behind")); }
    void Quit() override { Note(Name() + " quits"); }
};

TEST_F(FrameTest, NoticesReachAllThatAreOnAndQuitComesOnce) {
    Object::New("a").Add<Hearer>();
    Object::New("off").Add<Hearer>().SetEnabled(false);
    Object::New("b").Add<Hearer>();
    app.Pause(true);
    // Pausing what is already paused sends no second notice.
    app.Pause(true);
    app.Pause(false);
    app.Focus(false);
    EXPECT_THAT(Take(), ElementsAre("a paused", "b paused", "a resumed", "b resumed", "a behind", "b behind"));
    Application::Quit();
    Application::Quit();
    app.Step();
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("a quits", "b quits"));
}

// Held inside a coroutine, it notes the moment the coroutine's frame is destroyed, whether by
// finishing or by being stopped.
struct CleanUp {
    ~CleanUp() { Note("cleaned up"); }
};

class Host : public Component {
public:
    Routine Forever() {
        const CleanUp cleanUp;
        for (;;) {
            co_await NextFrame();
            Note("step");
            if (deactivate) {
                // Switching off the object ends this very routine while it is running. The current
                // step still runs on to its next co_await, and only then are its locals destroyed.
                object().SetActive(false);
                Note("the step finishes");
            }
        }
    }
    Routine Outer() {
        try {
            co_await Inner();
        } catch (const std::runtime_error& error) {
            Note(error.what());
        }
        // Outside the try block, so this second error leaves the routine and ends it.
        co_await Inner();
    }
    Routine Inner() {
        co_await NextFrame();
        throw std::runtime_error("inner");
    }
    Routine AwayAndBack() {
        co_await ToWorker();
        // Kept in a local and noted only back on the main thread, since the list of notes has no
        // lock.
        const bool away = !MainQueue::IsMainThread();
        co_await ToMain();
        Note(away && MainQueue::IsMainThread() ? "was away" : "was not");
    }
    bool deactivate = false;
};

TEST_F(FrameTest, ARoutineEndsWithItsHostsObjectAndCleansUp) {
    Host& host = Object::New("host").Add<Host>();
    const RoutineHandle routine = host.Run(host.Forever());
    app.Step();
    // Switching off only the component does not stop its routine, so the next step still notes
    // one.
    host.SetEnabled(false);
    app.Step();
    host.deactivate = true;
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("step", "step", "step", "the step finishes", "cleaned up"));
    EXPECT_TRUE(routine.IsDone());
    // The object is inactive by now, so running a routine on it is refused with one logged error.
    host.Run(host.Forever());
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u);
}

TEST_F(FrameTest, StoppingARoutineCleansUpAtOnce) {
    Host& host = Object::New("host").Add<Host>();
    const RoutineHandle routine = host.Run(host.Forever());
    routine.Stop();
    EXPECT_THAT(Take(), ElementsAre("cleaned up"));
    // Stopping a routine that has already ended does nothing.
    routine.Stop();
    host.Run(host.Forever());
    DestroyNow(&host.object());
    EXPECT_THAT(Take(), ElementsAre("cleaned up"));
}

// The number makes each instance a type of its own, so Single keeps them apart.
template <int Number>
struct Service {
    ~Service() { Note(Format("service {} goes", Number)); }
};
class Mourner : public Component {
protected:
    void Destroyed() override { Note("object goes"); }
};
// Takes the source by value, so the waiting coroutine holds its own copy of it.
Task<> WaitFor(TaskSource<> source) {
    const CleanUp cleanUp;
    co_await source.Task();
}

TEST(ApplicationTest, AtTheEndWhatWaitsGoesFirstThenScenesThenInstances) {
    order.clear();
    {
        const Application app;
        Single<Service<1>>();
        Single<Service<2>>();
        Object& object = Object::New("object");
        object.Add<Mourner>();
        Host& host = object.Add<Host>();
        host.Run(host.Forever());
        const TaskSource<> never;
        WaitFor(never).Drop();
        // Nothing may be cleaned up before the application goes at the closing brace. Then the
        // routine and the waiting task each give one note, and the services go in reverse order of
        // their making.
        EXPECT_THAT(order, ElementsAre());
    }
    EXPECT_THAT(order, ElementsAre("cleaned up", "cleaned up", "object goes", "service 2 goes", "service 1 goes"));
}

TEST_F(FrameTest, AnInnerRoutinesErrorReachesTheOneThatWaits) {
    Host& host = Object::New("host").Add<Host>();
    const RoutineHandle routine = host.Run(host.Outer());
    // The first error is caught and noted in this step, and the second Inner begins to wait at
    // once. Its error comes a step later.
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("inner"));
    app.Step();
    EXPECT_TRUE(routine.IsDone());
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
}

TEST_F(FrameTest, ARoutineMovesToAWorkerAndBack) {
    Host& host = Object::New("host").Add<Host>();
    const RoutineHandle routine = host.Run(host.AwayAndBack());
    // The way back to the main thread needs further steps, and the sleep gives the worker time.
    // The limit makes a routine that never returns fail the test, not hang it.
    for (int i = 0; i < 5000 && !routine.IsDone(); ++i) {
        app.Step(0.001);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    EXPECT_THAT(Take(), ElementsAre("was away"));
}

}  // namespace
