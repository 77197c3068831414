#pragma once

#include "engine/core/routine.h"

namespace game {

/// Floods the log, to show that it keeps within its bounds.
class LogLeakDetector {
public:
    static inline int logsPerFrame = 100;

    /// Writes so many lines a frame, of all three levels in turn, for as long as it is let.
    static engine::Routine DetectLeaks();
};

}  // namespace game
