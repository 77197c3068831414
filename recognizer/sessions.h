#pragma once

#include <chrono>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "recognizer/judge.h"

namespace recognizer {

using Json = nlohmann::ordered_json;

/// Asked for something that isn't there, or for too much.
struct Refusal : std::runtime_error {
    Refusal(int status, const std::string& why) : std::runtime_error(why), status(status) {}
    int status;
};

/// The recognitions under way: each is created, hears samples, is ended and asked for its result. Works on any thread.
class Sessions {
public:
    explicit Sessions(const Words& words) : words_(words), rivals_(words) {}

    /// Gives its id.
    std::string Create(const Json& request);
    /// 16-bit samples, low byte first, 16000 a second.
    void Hear(const std::string& id, std::string_view bytes);
    /// Begins to think about what was said.
    void End(const std::string& id);
    /// Waits for it.
    Json Result(const std::string& id);
    void Delete(const std::string& id);

private:
    using Clock = std::chrono::steady_clock;

    struct Session {
        std::string type;
        std::vector<std::string> transcripts;
        /// That the words make, if one was named.
        std::string sentence;
        Practice practice;
        std::vector<int16_t> sound;
        std::shared_future<Json> result;
        Clock::time_point used;
    };

    /// Locked.
    Session& Find(const std::string& id);
    void DropForgotten();
    Json Recognize(const std::string& type, const std::vector<std::string>& transcripts, const std::string& sentence,
                   const Practice& practice, const std::vector<int16_t>& sound);

    const Words& words_;
    const Rivals rivals_;
    Voice voice_;
    std::mutex mutex_;
    std::map<std::string, Session> sessions_;
};

}  // namespace recognizer
