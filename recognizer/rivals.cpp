/*
 * Finds the common words that sound most like a given run of phonemes. A background task reads the
 * language model once, keeps its most frequent words and stores each of their pronunciations in a
 * packed form. A lookup waits for that task, measures an edit distance to every stored
 * pronunciation and returns the nearest ones. After loading, the list is only read.
 */
#include "recognizer/rivals.h"

extern "C" {
#include <pocketsphinx.h>
#include <sphinxbase/ngram_model.h>
}

#include <algorithm>
#include <cctype>
#include <utility>

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

constexpr size_t kCommon = 12'000, kLike = 60;
/// A sound that one has and the other hasn't, and one that is mistaken for its like.
constexpr float kMissing = 0.7f, kMistaken = 0.5f;

/// Each phoneme as one character, which is quick to compare.
std::u16string Packed(const std::vector<std::string>& phonemes) {
    std::u16string packed;
    // The first letter goes in the high byte, the second in the low: "AA" is 0x4141, "B" is
    // 0x4200. Phonemes must not be empty, and a third character would be lost.
    for (const std::string& each : phonemes) packed += char16_t(each[0] << 8 | (each.size() > 1 ? each[1] : 0));
    return packed;
}

// Works on the high byte alone, as only vowels among the phonemes begin with these letters.
bool IsVowelSound(char16_t sound) {
    const int first = sound >> 8;
    return first == 'A' || first == 'E' || first == 'I' || first == 'O' || first == 'U';
}

// Edit distance in a single row, where row[j] is the cost of turning the sounds heard so far into
// the first j of the word. "K AE T" is 0.5 from "K AH T" and 0.7 from "AE T". The caller lends the
// row so that it isn't allocated for each word.
float Distance(const std::u16string& heard, const std::u16string& word, std::vector<float>& row) {
    row.resize(word.size() + 1);
    for (size_t j = 0; j <= word.size(); ++j) row[j] = kMissing * float(j);
    for (size_t i = 0; i < heard.size(); ++i) {
        // Keeps the diagonal cell, which the row is about to overwrite.
        float before = std::exchange(row[0], kMissing * float(i + 1));
        for (size_t j = 0; j < word.size(); ++j) {
            const bool isAlike = IsVowelSound(heard[i]) == IsVowelSound(word[j]);
            const float other = heard[i] == word[j] ? 0 : isAlike ? kMistaken : 1;
            const float best = std::min({row[j + 1] + kMissing, row[j] + kMissing, before + other});
            before = std::exchange(row[j + 1], best);
        }
    }
    return row.back();
}

}  // namespace

// Returns at once while the model loads. The task holds a reference to the words, so they must
// live until it is done.
Rivals::Rivals(const Words& words) : known_(std::async(std::launch::async, &Rivals::Read, std::cref(words))) {}

Rivals::Known Rivals::Read(const Words& words) {
    logmath_t* const logarithms = logmath_init(1.0001, 0, 0);
    const std::string file = std::string(kModels) + "en-us.lm.bin";
    ngram_model_t* const model = ngram_model_read(nullptr, file.c_str(), NGRAM_AUTO, logarithms);
    // Without a model the list stays empty, and Like finds nothing.
    if (!model) return {};
    std::vector<std::pair<int, std::string>> common;
    for (int i = 0; i < int(*ngram_model_get_counts(model)); ++i) {
        int used = 0;
        std::string word = ngram_word(model, i);
        std::ranges::transform(word, word.begin(), [](char c) { return char(std::toupper(uint8_t(c))); });
        // Negated, so that the likeliest sort first. The check on the first letter drops markers
        // such as "<s>".
        if (std::isalpha(uint8_t(word[0]))) common.emplace_back(-ngram_ng_score(model, i, nullptr, 0, &used), word);
    }
    ngram_model_free(model);
    logmath_free(logarithms);
    const auto end = common.begin() + std::ptrdiff_t(std::min(kCommon, common.size()));
    std::ranges::partial_sort(common, end);
    Known known;
    for (auto at = common.begin(); at != end; ++at)
        for (const std::string& phonemes : words.Said(at->second)) known.push_back({phonemes, Packed(Split(phonemes))});
    return known;
}

// Nearest first, at most 60. Words that sound the same may give the same phonemes twice.
std::vector<std::string> Rivals::Like(const std::vector<std::string>& heard) const {
    const std::u16string sounds = Packed(heard);
    std::vector<std::pair<float, const Word*>> all;
    std::vector<float> row;
    for (const Word& word : known_.get()) all.emplace_back(Distance(sounds, word.sounds, row), &word);
    const auto end = all.begin() + std::ptrdiff_t(std::min(kLike, all.size()));
    std::ranges::partial_sort(all, end);
    std::vector<std::string> like;
    for (auto at = all.begin(); at != end; ++at) like.push_back(at->second->phonemes);
    return like;
}

}  // namespace recognizer
