/*
 * Writes random numbers to the log in an endless routine that gives way once a frame.
 */
#include "game/devtools/leaks/log_leak_detector.h"

#include <random>

#include "engine/core/log.h"

namespace game {

engine::Routine LogLeakDetector::DetectLeaks() {
    constexpr engine::LogLevel kLevels[] = {engine::LogLevel::Info, engine::LogLevel::Warning, engine::LogLevel::Error};
    // Unseeded, so each run writes the same numbers.
    std::minstd_rand random;
    std::uniform_real_distribution<float> number;
    while (true) {
        // A hundred lines make 34 infos, 33 warnings and 33 errors.
        for (int i = 0; i < logsPerFrame; ++i) engine::Log::Write(kLevels[i % 3], engine::Format("{}", number(random)));
        co_await engine::NextFrame();
    }
}

}  // namespace game
