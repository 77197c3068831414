/*
 * Finds the phonemes of written words: in a dictionary file, else by taking off a possessive
 * ending, else by cutting the word in two known ones, else by asking flite. The first way that
 * gives anything wins. The dictionary is filled by the constructor and only read afterwards, so
 * the mutex guards nothing but flite's lexicon.
 */
#include "recognizer/words.h"

extern "C" {
#include <flite/flite.h>
cst_lexicon* cmu_lex_init(void);
}

#include <algorithm>
#include <cctype>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

// toupper is undefined for negative values, which a plain char may have.
char Upper(char c) { return char(std::toupper(uint8_t(c))); }

/// The ending of "Kit's", "Rose's" and "Ann's".
const char* PossessiveEnd(std::string_view last) {
    // The endings begin with a blank because they are appended to the phonemes as they are.
    for (const char* hissing : {"S", "Z", "SH", "ZH", "CH", "JH"})
        if (last == hissing) return " IH Z";
    for (const char* voiceless : {"P", "T", "K", "F", "TH"})
        if (last == voiceless) return " S";
    return " Z";
}

}  // namespace

// Cuts at any run of whitespace, so there are no empty pieces.
std::vector<std::string> Split(std::string_view text) {
    std::istringstream in{std::string(text)};
    return {std::istream_iterator<std::string>(in), {}};
}

std::string Join(const std::vector<std::string>& parts) {
    std::string joined;
    for (const std::string& part : parts)
        if (!part.empty()) joined += (joined.empty() ? "" : " ") + part;
    return joined;
}

bool IsVowel(std::string_view phoneme) {
    return !phoneme.empty() && std::string_view("AEIOU").find(phoneme[0]) != std::string_view::npos;
}

Words::Words() : lexicon_(cmu_lex_init()) {
    std::ifstream in(std::string(kModels) + "cmudict-en-us.dict");
    for (std::string line; std::getline(in, line);) {
        const size_t blank = line.find(' ');
        if (blank == std::string::npos) continue;
        std::string word = line.substr(0, blank);
        // "read(2)" is another way to say "read".
        if (const size_t number = word.find('('); number != std::string::npos && number > 0) word.resize(number);
        std::ranges::transform(word, word.begin(), Upper);
        // Keeps the order of the file, which makes the first way listed the usual one.
        known_[word].push_back(line.substr(blank + 1));
    }
    // A file that can't be opened yields no lines and ends up here too.
    if (known_.empty()) throw std::runtime_error("there is no dictionary");
}

std::vector<std::string> Words::Said(const std::string& word) const {
    for (const auto way : {&Words::Known, &Words::Possessive, &Words::Compound, &Words::Guessed})
        if (auto said = (this->*way)(word); !said.empty()) return said;
    return {};
}

std::vector<std::string> Words::Known(const std::string& word) const {
    const auto place = known_.find(word);
    return place == known_.end() ? std::vector<std::string>() : place->second;
}

std::vector<std::string> Words::Possessive(const std::string& word) const {
    if (!word.ends_with("'S") || word.size() < 4) return {};
    // Back through Said, so the stem may itself be a compound or a guess. It is two characters
    // shorter each time, which ends the recursion.
    std::vector<std::string> said = Said(word.substr(0, word.size() - 2));
    for (std::string& phonemes : said) phonemes += PossessiveEnd(Split(phonemes).back());
    return said;
}

std::vector<std::string> Words::Compound(const std::string& word) const {
    // Shorter parts are found in nearly every name.
    constexpr size_t kShortestPart = 4;
    // The longest first part wins. For eight letters the cuts tried are 5+3 and 4+4; under seven
    // letters there are none.
    for (size_t first = word.size(); first-- > kShortestPart;) {
        if (word.size() - first < 3) continue;
        const auto before = Known(word.substr(0, first)), after = Known(word.substr(first));
        if (!before.empty() && !after.empty()) return {before.front() + " " + after.front()};
    }
    return {};
}

std::vector<std::string> Words::Guessed(const std::string& word) const {
    std::string letters, said;
    for (const char c : word)
        if (std::isalpha(uint8_t(c)) || c == '\'') letters += char(std::tolower(uint8_t(c)));
    // Figures and signs have been dropped by now: "R2D2" is looked up as "rd", while "22" has
    // nothing left.
    if (std::ranges::none_of(letters, [](char c) { return c != '\''; })) return {};
    const std::lock_guard lock(mutex_);
    cst_val* const list = lex_lookup(lexicon_, letters.c_str(), nullptr, nullptr);
    for (const cst_val* at = list; at; at = val_cdr(at)) {
        std::string phoneme;
        // Drops the stress figure, so "ae1" becomes "AE".
        for (const char* c = val_string(val_car(at)); *c; ++c)
            if (!std::isdigit(uint8_t(*c))) phoneme += Upper(*c);
        said += (said.empty() ? "" : " ") + (phoneme == "AX" ? "AH" : phoneme);
    }
    // The list belongs to the caller; its phonemes have been copied by now.
    delete_val(list);
    return said.empty() ? std::vector<std::string>() : std::vector{said};
}

}  // namespace recognizer
