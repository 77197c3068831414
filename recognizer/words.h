#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct lexicon_struct;

namespace recognizer {

std::vector<std::string> Split(std::string_view text);
std::string Join(const std::vector<std::string>& parts);
bool IsVowel(std::string_view phoneme);

/// How words are said: as phonemes with blanks between them, as "K AE T". Works on any thread.
class Words {
public:
    /// Throws when the dictionary isn't there.
    Words();

    /// All ways to say a word in upper case, the usual one first; none for figures and signs.
    std::vector<std::string> Said(const std::string& word) const;

private:
    std::vector<std::string> Known(const std::string& word) const;
    std::vector<std::string> Possessive(const std::string& word) const;
    std::vector<std::string> Compound(const std::string& word) const;
    std::vector<std::string> Guessed(const std::string& word) const;

    std::unordered_map<std::string, std::vector<std::string>> known_;
    mutable std::mutex mutex_;
    lexicon_struct* lexicon_;
};

}  // namespace recognizer
