#pragma once

#include <future>

#include "recognizer/listen.h"

namespace recognizer {

/// Common words that somebody may say in the place of another one.
class Rivals {
public:
    /// Reads them while others go on. There are none when they can't be read.
    explicit Rivals(const Words& words);

    /// Those that sound most like what was heard, as phonemes.
    std::vector<std::string> Like(const std::vector<std::string>& heard) const;

private:
    using Known = std::vector<std::vector<std::string>>;
    static Known Read(const Words& words);

    std::shared_future<Known> known_;
};

/// A sound of speech, and when it was heard.
struct Heard {
    std::string phoneme;
    int firstFrame = 0, lastFrame = 0;
};
/// What a recording sounds like to somebody who knows no word.
std::vector<Heard> ListenForSounds(Sound sound);

}  // namespace recognizer
