/*
 * Pins down when coroutines go on, on which occasion their errors are logged, and what stays alive
 * while they wait. Small coroutines wait on a TaskSource, a worker or a delay, and note the order
 * or value they went on with. Where progress depends on the app, the tests step it by hand;
 * elsewhere they finish the source themselves or yield until the workers are done.
 */
#include "engine/core/task.h"

#include <future>
#include <thread>

#include "engine/core/clock.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using TaskTest = EngineTest;

Task<int> Ready(int value) { co_return value; }
// Each level adds 1, so Sum(100) nests a hundred further calls and waits twice in each of them
// without a wait being real.
Task<int> Sum(int depth) {
    if (depth == 0) co_return 0;
    co_return co_await Sum(depth - 1) + co_await Ready(1);
}
// Notes its id once `other` is done and hands on the value plus 1, so a result shows how many of
// these it passed through.
Task<int> After(Task<int> other, std::vector<int>* order, int id) {
    const int value = co_await other;
    order->push_back(id);
    co_return value + 1;
}
// The source is taken by value, so the suspended coroutine holds its own copy.
Task<> Failing(TaskSource<> source) {
    co_await source.Task();
    throw std::runtime_error("failed late");
}

TEST_F(TaskTest, AChainWithoutARealWaitIsDoneWhenTheCallReturns) {
    // No step is made here. A single wait that put off its continuation although the result was
    // there would leave the sum undone.
    const Task<int> sum = Sum(100);
    ASSERT_TRUE(sum.IsDone());
    EXPECT_EQ(sum.Get(), 100);
}

TEST_F(TaskTest, ContinuationsGoOnFirstInFirstOut) {
    const TaskSource<int> source;
    std::vector<int> order;
    const Task<int> first = After(source.Task(), &order, 1);
    const Task<int> second = After(source.Task(), &order, 2);
    const Task<int> third = After(first, &order, 3);
    // Asking for a result too early throws, it doesn't block.
    EXPECT_THROW(third.Get(), std::logic_error);
    source.Finish(5);
    // The second Finish has no effect: 5 becomes 6 in `first` and 7 in `third`. The order is 1, 2,
    // 3 because `third` lines up only when `first` is done, behind `second`.
    source.Finish(6);
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
    EXPECT_EQ(third.Get(), 7);
}

TEST_F(TaskTest, AResultFromAWorkerArrivesOnTheMainThread) {
    std::vector<int> order;
    const Task<int> task = After(RunOnWorker([] { return 41; }), &order, 1);
    // Bounded, so that a lost result fails the test after about a second of sleeping instead of
    // hanging it.
    for (int i = 0; i < 5000 && !task.IsDone(); ++i) {
        app.Step(0.001);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    EXPECT_EQ(task.Get(), 42);
}

TEST_F(TaskTest, AWorkerThatWaitsHoldsUpNoOther) {
    // A thread that is free already takes the first of the two.
    RunOnWorker([] {}).Drop();
    while (Workers::IsBusy()) std::this_thread::yield();
    // Shared by both jobs, so the promise lives until the later one is through with it.
    const auto second = std::make_shared<std::promise<void>>();
    // Comes out true only if the other job runs during the wait. Queued behind this one on the
    // same thread, it would be too late after five seconds.
    const Task<bool> first = RunOnWorker(
        [second] { return second->get_future().wait_for(std::chrono::seconds(5)) == std::future_status::ready; });
    RunOnWorker([second] { second->set_value(); }).Drop();
    while (!first.IsDone()) std::this_thread::yield();
    EXPECT_TRUE(first.Get());
}

TEST_F(TaskTest, AnErrorThatNobodyLooksAtIsLogged) {
    const TaskSource<> source;
    Failing(source).Drop();
    {
        // Both tasks fail with the same Finish, but Get looks at this one's error. The block ends
        // its life before the log is counted, so only the dropped task's error may be there.
        const Task<> seen = Failing(source);
        source.Finish();
        EXPECT_THROW(seen.Get(), std::runtime_error);
    }
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
}

TEST_F(TaskTest, ADelayEndsAlsoWhenTheWallClockIsSetBack) {
    Clock::Instance().SetWallClock(DateTime::From({2026, 12, 22}));
    const Task<> delay = Delay(500);
    Clock::Instance().SetWallClock(DateTime::From({2026, 12, 21}));
    // With game time stopped too, the delay of 500 ms can only follow the steps' own time: 0.4 s
    // is too short, 0.6 s is enough.
    Clock::Instance().timeScale = 0;
    app.Step(0.4);
    EXPECT_FALSE(delay.IsDone());
    app.Step(0.2);
    EXPECT_TRUE(delay.IsDone());
}

class Speaker : public Component {
public:
    explicit Speaker(std::vector<std::string>* heard = nullptr) : heard(heard) {}
    // The coroutine keeps just the pointer `this`, so after the wait it reads `text` and `heard`
    // from a component that may have been destroyed.
    Task<> Speak(TaskSource<> when) {
        co_await when.Task();
        heard->push_back(text + (IsAlive() ? "" : ", dead"));
    }
    std::vector<std::string>* heard;
    std::string text = "a text that is too long to live inside of the component itself";
};

TEST_F(TaskTest, AComponentsMemoryOutlivesItsTasks) {
    const TaskSource<> when;
    std::vector<std::string> heard;
    Speaker& speaker = Object::New("speaker").Add<Speaker>();
    speaker.heard = &heard;
    speaker.Speak(when).Drop();
    Destroy(&speaker.object());
    // Two steps give the destruction time to be carried out before the task goes on.
    app.Step();
    app.Step();
    when.Finish();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_TRUE(heard[0].ends_with("itself, dead"));
}

}  // namespace
