/*
 * Tries the helpers that downloads are built on: handing work from other threads to the frame
 * loop, running tasks side by side up to a limit, telling the progress of a request, and limiting
 * a rate. The tests step the app by hand, so they can tell what happens at once from what waits
 * for a frame. The semaphore is measured by the real clock instead.
 */
#include <atomic>
#include <thread>

#include "game/content/downloads/progress_updater.h"
#include "game/content/downloads/task_dispatcher.h"
#include "game/content/downloads/task_extensions.h"
#include "game/content/downloads/time_span_semaphore.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class TaskHelpersTest : public GameTest {};

// Leaves one note when it starts and one a frame later. The list is held by pointer, so it must
// outlive the routine.
Routine Note(std::vector<std::string>* notes) {
    notes->push_back("routine");
    co_await NextFrame{};
    notes->push_back("later");
}

TEST_F(TaskHelpersTest, WorkOfOtherThreadsRunsInTheNextFrameInItsOrder) {
    auto& dispatcher = Object::New("Dispatcher").Add<TaskDispatcher>();
    app.Step();
    std::vector<std::string> notes;
    // The join makes sure that everything is queued before the check, and the empty list shows
    // that nothing ran on the calling thread.
    std::thread([&] {
        dispatcher.InvokeRoutine(Note(&notes));
        dispatcher.Invoke([&] {
            notes.push_back("first");
            dispatcher.Invoke([&] { notes.push_back("next frame"); });
            // A failure ends just this action; "second" still runs in the same frame.
            throw std::runtime_error("a failure");
        });
        dispatcher.Invoke([&] { notes.push_back("second"); });
    }).join();
    EXPECT_THAT(notes, IsEmpty());
    app.Step();
    // The routine was handed over first but starts after the plain actions, which keep their own
    // order.
    EXPECT_THAT(notes, ElementsAre("first", "second", "routine"));
    app.Step();
    // The new notes are "later" and "next frame". Which of them comes first is left open.
    EXPECT_THAT(notes, SizeIs(5));
    EXPECT_THAT(notes, testing::Contains("next frame"));
}

TEST_F(TaskHelpersTest, ASecondDispatcherGoes) {
    auto& first = Object::New("First").Add<TaskDispatcher>();
    Object::New("Second").Add<TaskDispatcher>();
    app.Step();
    // The dispatcher that was there first stays the instance, and the object of the second is
    // removed with it.
    EXPECT_EQ(TaskDispatcher::Instance(), &first);
    EXPECT_EQ(World::Instance().FindByName("Second"), nullptr);
}

TEST_F(TaskHelpersTest, OnlySoManyItemsAreWorkedOnAtOnce) {
    for (const int most : {1, 2}) {
        std::vector<TaskSource<>> running;
        std::vector<int> begun;
        const std::function<Task<>(const int&)> body = [&](const int& item) {
            begun.push_back(item);
            return running.emplace_back().Task();
        };
        const Task<> all = TaskExtensions::ParallelForEachAsync<int>({1, 2, 3}, body, most);
        for (int done = 0; done < 3; ++done) {
            // With a limit of 2, two items have begun at first and three once one is done, where
            // the count stays. With a limit of 1 it goes 1, 2, 3.
            EXPECT_THAT(begun, SizeIs(std::min(done + most, 3)));
            EXPECT_FALSE(all.IsDone());
            // Works on a copy of the source, since finishing it begins the next item, whose
            // emplace_back may move the elements of the list.
            TaskSource<>(running[size_t(done)]).Finish();
        }
        EXPECT_TRUE(all.IsDone());
        EXPECT_THAT(begun, ElementsAre(1, 2, 3));
    }
}

TEST_F(TaskHelpersTest, EachFailureIsReported) {
    std::vector<int> done;
    const std::function<Task<>(const int&)> body = [&](const int& item) -> Task<> {
        // Items 1 and 2 fail before they give a task. The others are worked on all the same, and
        // the messages come together, one a line.
        if (item < 3) throw std::runtime_error("item " + std::to_string(item));
        done.push_back(item);
        return Delay(0);
    };
    const Task<> all = TaskExtensions::ParallelForEachAsync<int>({1, 2, 3, 4}, body, 3);
    app.Run(0.1);
    try {
        all.Get();
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "item 1\nitem 2");
    }
    EXPECT_THAT(done, ElementsAre(3, 4));
    EXPECT_THROW(TaskExtensions::ParallelForEachAsync<int>({5}, body, 0).Get(), std::invalid_argument);
}

TEST_F(TaskHelpersTest, ARequestTellsHowFarItHasCome) {
    HttpServer server;
    server.On("/file", {.body = std::string(100'000, 'x'), .delay = 0.05});
    std::vector<float> parts;
    int calls = 0;
    // Fails at its second call. The count of 2 at the end shows that it isn't called again and
    // that the request goes on without it.
    const auto fail = [&](float) {
        if (++calls > 1) throw std::runtime_error("a failure");
    };
    AwaitExtensions::ConfigureAwait(Web::Instance().Get(server.Address("/file")), fail).Drop();
    const WebRequest request = AwaitExtensions::ConfigureAwait(Web::Instance().Get(server.Address("/file")),
                                                               [&](float part) { parts.push_back(part); });
    // The 0 is told at once, before a frame has passed.
    EXPECT_THAT(parts, ElementsAre(0));
    EXPECT_EQ(Await(app, request).body.size(), 100'000);
    // The final 1 may be told a frame after the answer is there. After that nothing more is told.
    app.Step();
    EXPECT_EQ(parts.back(), 1);
    EXPECT_TRUE(std::ranges::is_sorted(parts));
    const size_t told = parts.size();
    app.Step();
    EXPECT_EQ(parts.size(), told);
    EXPECT_EQ(calls, 2) << "one that fails hears no more";
}

TEST_F(TaskHelpersTest, TheSemaphoreKeepsToItsRate) {
    // Two don't wait.
    TimeSpanSemaphore ofTheDay(2, 86'400);
    for (int i = 0; i < 2; ++i) ofTheDay.Run([] {});

    using Clock = std::chrono::steady_clock;
    TimeSpanSemaphore semaphore(2, 0.2);
    const auto start = Clock::now();
    const auto since = [&] { return std::chrono::duration<double>(Clock::now() - start).count(); };
    for (int i = 0; i < 2; ++i) semaphore.Run([] {});
    // The third run has to wait until 0.2 seconds have passed. It fails, but gives its place back.
    EXPECT_THROW(semaphore.Run([] { throw std::runtime_error("a failure"); }), std::runtime_error);
    EXPECT_GE(since(), 0.2);
    semaphore.Wait();

    std::stop_source cancel;
    cancel.request_stop();
    // A stop asked for beforehand ends the wait with an exception.
    EXPECT_THROW(semaphore.Wait(cancel.get_token()), std::system_error);
    // Gives back the place of the Wait above. Both waits below need a place, and the second period
    // has to pass for them.
    semaphore.Release();
    semaphore.Wait();
    semaphore.Wait();
    EXPECT_GE(since(), 0.4);
}

}  // namespace
