#pragma once

#include <atomic>
#include <future>
#include <utility>

namespace engine {

/// Asks the system for its sound devices beside the game. Until it has answered, whoever calls an open device waits, so
/// nobody does who can leave it for a later frame.
class SystemLook {
public:
    template <class Ask>
    static auto Begin(Ask ask) {
        auto answer = std::async(std::launch::async, [ask = std::move(ask)] {
            struct End {
                ~End() { --underWay_; }
            } end;
            return ask();
        });
        ++underWay_;
        return answer;
    }
    static bool IsUnderWay() { return underWay_ > 0; }

    /// A device for sound was opened. One that couldn't be before may now be: a sound server may have come.
    static void TellOpened() { ++opened_; }
    static int TimesOpened() { return opened_; }

private:
    static inline std::atomic<int> underWay_ = 0, opened_ = 0;
};

}  // namespace engine
