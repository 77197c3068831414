#pragma once

#include "engine/core/enums.h"
#include "game/learning/neighbours/i_word_meter.h"

namespace game {

/// Counts the words that the player has met, by word family, in "progress.words.dict". Families met for the first time
/// are listed in "progress.words.list" until they are shown.
class WordMeter : public IWordMeter {
public:
    enum class State { ADDING, PLAY };

    static WordMeter& Instance();

    /// Words without a family are skipped, with a warning.
    void AddWords(const List<std::string>& words) override;
    void PlayWordList() override;

    /// Without white space at the ends and punctuation, but for apostrophes.
    static std::string CleanString(const std::string& text);
    /// Empty, with a warning, when the sheet has no such word.
    static std::string GetRootWord(const std::string& word);
};

constexpr auto EnumMembers(WordMeter::State) {
    return std::array{engine::EnumMember{"ADDING", 0}, engine::EnumMember{"PLAY", 1}};
}

}  // namespace game
