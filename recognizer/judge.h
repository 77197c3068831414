#pragma once

#include <set>

#include "recognizer/listen.h"
#include "recognizer/rivals.h"

namespace recognizer {

/// How a phoneme of a line was said.
struct Verdict {
    std::string phoneme;
    /// What was said in its place; may be empty.
    std::string instead;
    /// 0 when it was said wrongly or not at all, else from 500 to 1000.
    int score = 0;
    /// Milliseconds.
    int start = 0, end = 0;
};

/// What a lesson teaches with a line: a sound, and the words in which it matters. Their slips are listened for closely.
struct Practice {
    std::string phoneme;
    std::set<std::string> words;
};

/// One list for each word of the line, the words that were left out too. Nothing when it wasn't this line.
///
/// Each word may be said rightly, with one of the slips that learners make, or be another word. Whichever fits best
/// tells what was said.
std::vector<std::vector<Verdict>> Judge(const Words& words, const Rivals& rivals, Voice& voice, const std::string& line,
                                        const Practice& practice, Sound sound);

}  // namespace recognizer
