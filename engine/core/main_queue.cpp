/*
 * Carries closures between threads: a locked list gathers work for the main thread, and a pool of
 * up to eight threads runs work beside it. Run swaps the whole list out under the lock and calls
 * the closures outside it, so they may post more without a deadlock. Pool threads start on demand
 * and stay until Finish joins them, after which new work starts new ones.
 */
#include "engine/core/main_queue.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/log.h"

namespace engine {

namespace {

struct Queue {
    std::mutex mutex;
    std::vector<std::function<void()>> waiting;
    // The thread that first reaches TheQueue counts as the main one until Adopt names another.
    std::thread::id mainThread = std::this_thread::get_id();
};
Queue& TheQueue() {
    static Queue queue;
    return queue;
}

class Pool {
public:
    void Run(std::function<void()> work) {
        const std::lock_guard lock(mutex_);
        if (ending_) return;
        work_.push_back(std::move(work));
        // Idle threads still count until they hold the lock again, so work already queued for them
        // is weighed too: 1 idle and 2 waiting starts a thread.
        if (work_.size() > idle_ && threads_.size() < kMost) threads_.emplace_back([this] { Loop(); });
        wake_.notify_one();
    }
    bool IsBusy() {
        const std::lock_guard lock(mutex_);
        return !work_.empty() || underWay_ > 0;
    }
    void Finish() {
        std::vector<std::thread> threads;
        // What goes with the work may ask for more: not under the lock.
        std::deque<std::function<void()>> dropped;
        {
            const std::lock_guard lock(mutex_);
            ending_ = true;
            dropped.swap(work_);
            threads.swap(threads_);
            wake_.notify_all();
        }
        // Joined without the lock, since each thread needs it to leave Loop.
        for (std::thread& thread : threads) thread.join();
        // Still ending here, so Run refuses whatever these closures ask for as they are destroyed.
        dropped.clear();
        const std::lock_guard lock(mutex_);
        ending_ = false;
    }
    ~Pool() { Finish(); }

private:
    static constexpr size_t kMost = 8;

    void Loop() {
        std::unique_lock lock(mutex_);
        for (;;) {
            ++idle_;
            wake_.wait(lock, [&] { return ending_ || !work_.empty(); });
            --idle_;
            if (ending_) return;
            std::function<void()> work = std::move(work_.front());
            work_.pop_front();
            ++underWay_;
            lock.unlock();
            Guarded("worker", work);
            // Frees what the closure holds while it still counts as under way and the lock is
            // open, as a destructor may call Run.
            work = nullptr;
            lock.lock();
            --underWay_;
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> work_;
    std::vector<std::thread> threads_;
    size_t idle_ = 0;
    size_t underWay_ = 0;
    bool ending_ = false;
};
Pool& ThePool() {
    static Pool pool;
    return pool;
}

}  // namespace

void MainQueue::Post(std::function<void()> work) {
    Queue& queue = TheQueue();
    const std::lock_guard lock(queue.mutex);
    queue.waiting.push_back(std::move(work));
}

bool MainQueue::IsMainThread() { return TheQueue().mainThread == std::this_thread::get_id(); }

void MainQueue::Run() {
    std::vector<std::function<void()>> ready;
    {
        const std::lock_guard lock(TheQueue().mutex);
        ready.swap(TheQueue().waiting);
    }
    for (const auto& work : ready) Guarded("posted work", work);
}

void MainQueue::Clear() {
    // What goes may hold things that post while they go.
    for (;;) {
        std::vector<std::function<void()>> dropped;
        {
            const std::lock_guard lock(TheQueue().mutex);
            dropped.swap(TheQueue().waiting);
        }
        if (dropped.empty()) return;
    }
}

void MainQueue::Adopt() { TheQueue().mainThread = std::this_thread::get_id(); }

void Workers::Run(std::function<void()> work) { ThePool().Run(std::move(work)); }
bool Workers::IsBusy() { return ThePool().IsBusy(); }
void Workers::Finish() { ThePool().Finish(); }

}  // namespace engine
