#pragma once

#include <optional>
#include <string>
#include <vector>

#include "recognizer/voice.h"
#include "recognizer/words.h"

namespace recognizer {

/// In decibels; all 0 for a recording shorter than 10 ms.
struct Loudness {
    explicit Loudness(Sound sound);

    /// Of 10 ms.
    std::vector<double> frames;
    /// Of its quietest tenth, and its loudest.
    double quiet = 0, loud = 0;

    /// By how much a voice stands out less from what is heard besides than it should; 0 for a clean recording.
    double Noise() const;
};

struct Choice {
    size_t option = 0;
    /// 0 to 1000.
    int score = 0;
};
/// Which of the options was said.
std::optional<Choice> ListenForOption(const Words& words, Voice& voice, const std::vector<std::string>& options,
                                      Sound sound);

/// The words of a sentence as they were said, maybe with others of the options among them, in another order, or with one
/// left out. None when something else was said, or nobody could tell.
std::vector<std::string> ListenForSentence(const Words& words, Voice& voice, const std::string& sentence,
                                           const std::vector<std::string>& options, Sound sound);

/// A sound of speech, and the frames of 10 ms in which it was heard.
struct Heard {
    std::string phoneme;
    int firstFrame = 0, lastFrame = 0;
};
/// What a recording sounds like to somebody who knows no word.
std::vector<Heard> ListenForSounds(Sound sound, double warp);

}  // namespace recognizer
