#pragma once

#include <atomic>

#include "recognizer/decoder.h"

namespace recognizer {

/// Who speaks. The sounds of children and of many women lie higher than most, those of some men deeper; where they lie
/// is found when a line fits badly, and kept for the next one. Works on any thread.
class Voice {
public:
    struct Hearing {
        std::vector<Part> parts;
        /// For decoders that hear the same recording.
        double warp = 1;
    };
    /// The way through a graph that fits best, with whichever voice.
    Hearing Hear(const std::vector<Arc>& arcs, int states, int final, Sound sound);

    /// What the last who was understood spoke with.
    double Warp() const { return warp_; }

private:
    std::atomic<double> warp_ = 1;
};

}  // namespace recognizer
