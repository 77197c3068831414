#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/task.h"
#include "engine/vendor/vendor.h"

namespace engine {

/// Messages that a server pushes to the device, to all devices of a topic or to one by its token.
class PushMessages : public Vendor<PushMessages, class PushMessagesStandIn> {
public:
    struct Message {
        std::string title;
        std::string body;
        std::map<std::string, std::string> data;
        std::string link;
    };
    struct Problem {
        std::string text;
        /// The name of the service's own error code; empty for any other error.
        std::string code;
    };
    struct Outcome {
        enum class Kind { Completed, Cancelled, Failed };
        Kind kind = Kind::Completed;
        std::vector<Problem> problems;
    };

    CallbackList<void(const Message&)> onMessage;
    /// Empty when the service has none to give.
    CallbackList<void(const std::string&)> onToken;

    /// Whether the service asks for a token when the application starts. It keeps this across runs.
    virtual bool IsTokenAskedAtStart() const = 0;
    virtual void SetTokenAskedAtStart(bool on) = 0;
    virtual Task<Outcome> Subscribe(const std::string& topic) = 0;
    virtual Task<Outcome> Unsubscribe(const std::string& topic) = 0;
    /// Asks the player; a token may follow.
    virtual Task<Outcome> RequestPermission() = 0;
};

class PushMessagesStandIn : public PushMessages {
public:
    std::set<std::string> topics;
    int permissionRequests = 0;
    /// What every request comes to.
    Outcome outcome;

    bool IsTokenAskedAtStart() const override;
    void SetTokenAskedAtStart(bool on) override;
    Task<Outcome> Subscribe(const std::string& topic) override;
    Task<Outcome> Unsubscribe(const std::string& topic) override;
    Task<Outcome> RequestPermission() override;

private:
    Task<Outcome> FinishLater() const;
};

}  // namespace engine
