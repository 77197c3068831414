#pragma once

#include <functional>

namespace engine {

/// Hands work over to the main thread. What is posted runs in the next step of a frame that is for it, first in first
/// out, never in one under way: work that posts itself again runs once a frame.
class MainQueue {
public:
    /// From any thread.
    static void Post(std::function<void()> work);
    static bool IsMainThread();

    /// For the frame loop: runs what was there when the call began.
    static void Run();
    /// For the application's end: drops what waits.
    static void Clear();
    /// The calling thread becomes the main one.
    static void Adopt();
};

/// Threads for work that must not hold up a frame.
class Workers {
public:
    static void Run(std::function<void()> work);
    /// Is anything under way or waiting?
    static bool IsBusy();
    /// Waits for what is under way and drops the rest.
    static void Finish();
};

}  // namespace engine
