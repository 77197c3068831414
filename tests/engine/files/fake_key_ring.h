/*
 * Keeps secrets in a map and can be made to fail or to hang, so that tests see how its user copes.
 * Each request passes through one gate before it touches the map.
 */
#pragma once

#include <atomic>
#include <condition_variable>
#include <map>
#include <mutex>
#include <stdexcept>

#include "engine/files/preferences.h"

/// Outlives the run, as the system's does.
struct FakeKeyRing : engine::KeyRing {
    std::map<std::string, std::string> kept;
    bool fails = false;
    std::atomic<int> calls = 0;

    std::string Find(const std::string& name) override {
        Answer();
        // Asks first, since reading with [] would add an empty entry to `kept`, which tests
        // compare.
        return kept.contains(name) ? kept[name] : "";
    }
    void Store(const std::string& name, const std::string& secret) override {
        Answer();
        kept[name] = secret;
    }
    void Erase(const std::string& name) override {
        Answer();
        kept.erase(name);
    }
    void Cancel() override { Change(isCancelled_, true); }

    /// Locked, it answers once it is open.
    void Lock(bool isLocked) { Change(isLocked_, isLocked); }

private:
    // Counts before it can throw or block, so `calls` includes requests that got no answer. A
    // locked ring waits until it is opened or cancelled; still locked after that, it throws.
    void Answer() {
        ++calls;
        if (fails) throw std::runtime_error("no bus");
        std::unique_lock lock(mutex_);
        wake_.wait(lock, [&] { return !isLocked_ || isCancelled_; });
        if (isLocked_) throw std::runtime_error("cancelled");
    }
    void Change(bool& state, bool value) {
        // Held while the state changes, so a request that is just about to sleep can't miss the
        // wake-up.
        const std::lock_guard lock(mutex_);
        state = value;
        wake_.notify_all();
    }

    std::mutex mutex_;
    std::condition_variable wake_;
    bool isLocked_ = false, isCancelled_ = false;
};
