#pragma once

#include <functional>
#include <future>
#include <map>
#include <memory>
#include <string>

#include "engine/core/callback.h"

namespace engine {

/// Small settings that survive restarts, in one file of the persistent folder. What a frame sets is written when it
/// ends; what is set later still, with the next one.
class Preferences {
public:
    static Preferences& Instance();
    void Begin();
    ~Preferences();

    int GetInt(const std::string& name, int otherwise = 0) const;
    void SetInt(const std::string& name, int value);
    std::string GetText(const std::string& name, const std::string& otherwise = {}) const;
    void SetText(const std::string& name, const std::string& value);
    bool Has(const std::string& name) const;
    void Remove(const std::string& name);
    /// Writes what has changed now. What can't be written is logged and tried again with the next change.
    void Save();

private:
    std::string path_;
    std::map<std::string, std::string> values_;
    bool changed_ = false;
};

/// A place where the system keeps secrets. It may take its time: it is called on a thread of its own.
class KeyRing {
public:
    virtual ~KeyRing() = default;
    /// Empty when there is none. These throw when the key ring can't be reached.
    virtual std::string Find(const std::string& name) = 0;
    virtual void Store(const std::string& name, const std::string& secret) = 0;
    virtual void Erase(const std::string& name) = 0;
    /// Ends the call under way soon; from any thread.
    virtual void Cancel() = 0;
};
/// The user's key ring, by the platform's secret service.
std::shared_ptr<KeyRing> SystemKeyRing();

/// Credentials, in the system's key ring. Where there is none a secret lives for the run only, and never in a file.
///
/// A locked key ring asks its user for a password first. Nobody waits for that, and the question stays open: what was
/// set or removed meanwhile is done once it is answered.
class Secrets {
public:
    static Secrets& Instance();
    void Begin();
    ~Secrets();

    /// The host sets it; without one nothing outlives the run, as in tests.
    void SetKeyRing(std::shared_ptr<KeyRing> keyRing);

    /// Empty when there is none, and as long as the key ring is locked.
    std::string Get(const std::string& name);
    void Set(const std::string& name, const std::string& secret);
    void Remove(const std::string& name);

    /// The name of a secret that `Get` didn't wait for and that is there now.
    CallbackList<void(const std::string&)> onLate;

    /// How long the first call waits for the key ring. One that fails is not asked again in this run.
    static constexpr double kPatienceSeconds = 0.5;

private:
    using Answer = std::shared_future<std::string>;
    Answer Ask(std::function<std::string(KeyRing&)> question);
    /// Gives the key ring up when it has failed.
    std::string Take(const Answer& answer);
    void TakeLate();

    std::map<std::string, std::string> held_;
    std::shared_ptr<KeyRing> keyRing_;
    /// To the newest question; each waits for the one before it.
    Answer last_;
    /// What `Get` didn't wait for, by name.
    std::map<std::string, Answer> late_;
};

}  // namespace engine
