#pragma once

#include <optional>

#include "engine/core/json.h"
#include "game/core/store/collections.h"
#include "game/speech/recognizer_result.h"

namespace game::pronunciation {

/// How well a line was said. A word here is a token of the recognizer, which may take it as several.
struct LineScore {
    /// The place of the word to practise; -1 when all are right.
    int worst = -1;
    /// A word each, true for one that failed.
    Array<bool> ratings;
    // Of the worst word.
    Array<std::string> phonemes;
    Array<float> phonemeScores;
    /// Where it lies in the recording, in seconds.
    float replayStart = 0, replayStop = 0;
    /// For the dashboard: by word, whether it passed, and its sounds.
    engine::JsonObject phraseData;

    bool IsCorrect() const { return worst < 0; }

    /// From what the recognizer says of each sound, for a recording of so many seconds. None when it doesn't cover the
    /// line. Highlighted words are in lower case, and matter more than others.
    static std::optional<LineScore> Of(const std::string& line, const Set<std::string>& highlight,
                                       const std::vector<PhonemeResult>& verdicts, float seconds);
    /// The line's word at a token's place, with its punctuation; none where there is none.
    static std::optional<std::string> WordAt(const std::string& line, int place);
};

}  // namespace game::pronunciation
