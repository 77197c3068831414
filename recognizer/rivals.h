#pragma once

#include <future>

#include "recognizer/words.h"

namespace recognizer {

/// Common words that somebody may say in the place of another one.
class Rivals {
public:
    /// Reads them while others go on. There are none when they can't be read.
    explicit Rivals(const Words& words);

    /// Those that sound most like what was heard, as phonemes.
    std::vector<std::string> Like(const std::vector<std::string>& heard) const;

private:
    struct Word {
        std::string phonemes;
        std::u16string sounds;
    };
    using Known = std::vector<Word>;
    static Known Read(const Words& words);

    std::shared_future<Known> known_;
};

}  // namespace recognizer
