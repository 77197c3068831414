#include "recognizer/listen.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

constexpr double kAnotherSound = 0.03;
/// A sentence holds all that is said; to choose, a part may do.
constexpr double kMayBeUnheard = 0.1, kUnheardMatters = 60, kUnheardMattersInSentence = 100;
/// A word in place of another, and one that stands elsewhere or is left out. Each decibel of noise makes them ten times
/// less likely: what it hides was right.
constexpr double kWrongWord = 0.05, kOtherOrder = 1e-5;
/// What fits worse was no sentence. One with mistakes must fit better, or a learner is blamed for a cough.
constexpr double kSaid = -56, kSaidWrongly = -53;
/// With more noise nobody can tell a mistake from a right word: it was the sentence, or nothing.
constexpr double kMistakesAreHeard = 10;

constexpr const char* kSounds[] = {"AA", "AE", "AH", "AO", "AW", "AY", "B",  "CH", "D", "DH", "EH", "ER", "EY",
                                   "F",  "G",  "HH", "IH", "IY", "JH", "K",  "L",  "M", "N",  "NG", "OW", "OY",
                                   "P",  "R",  "S",  "SH", "T",  "TH", "UH", "UW", "V", "W",  "Y",  "Z",  "ZH"};

/// The share of what was said that lies outside an option. In noise another line may hold one by chance, but not all of
/// it.
double Unheard(const std::vector<Part>& parts, Sound sound) {
    /// Below the loudest tenth.
    constexpr double kSpoken = 9;
    const Loudness loudness(sound);
    int spoken = 0, unheard = 0;
    for (int frame = 0; frame < int(loudness.frames.size()); ++frame) {
        if (loudness.frames[size_t(frame)] < loudness.loud - kSpoken) continue;
        ++spoken;
        unheard += std::ranges::none_of(
            parts, [frame](const Part& part) { return frame >= part.firstFrame - 1 && frame <= part.lastFrame + 1; });
    }
    return double(unheard) / spoken;
}

/// How well the parts fit all that was said.
double FitOfAll(const std::vector<Part>& parts, Sound sound, double unheardMatters) {
    if (parts.empty()) return -1000;
    return Fit(parts) - unheardMatters * std::max(0.0, Unheard(parts, sound) - kMayBeUnheard);
}

}  // namespace

Loudness::Loudness(Sound sound) {
    constexpr size_t kFrame = 160;
    for (size_t at = 0; at + kFrame <= sound.size(); at += kFrame) {
        double power = 1;
        for (const int16_t sample : sound.subspan(at, kFrame)) power += double(sample) * sample / kFrame;
        frames.push_back(10 * std::log10(power));
    }
    if (frames.empty()) return;
    std::vector<double> sorted = frames;
    std::ranges::sort(sorted);
    quiet = sorted[sorted.size() / 10];
    loud = sorted[sorted.size() * 9 / 10];
}

double Loudness::Noise() const {
    constexpr double kStandsOut = 30;
    return std::max(0.0, kStandsOut - (loud - quiet));
}

std::optional<Choice> ListenForOption(const Words& words, Voice& voice, const std::vector<std::string>& options,
                                      Sound sound) {
    // The options side by side between two states.
    int states = 2;
    std::vector<Arc> arcs;
    std::vector<size_t> optionOf;
    for (size_t option = 0; option < options.size(); ++option) {
        const std::vector<std::string> said = Split(options[option]);
        int at = 0;
        for (size_t i = 0; i < said.size(); ++i) {
            const int next = i + 1 == said.size() ? 1 : states++;
            for (const std::string& phonemes : words.Said(said[i])) {
                arcs.push_back({at, next, phonemes});
                optionOf.push_back(option);
            }
            at = next;
        }
    }
    const std::vector<Part> parts = voice.Hear(arcs, states, 1, sound).parts;
    if (parts.empty()) return std::nullopt;
    return Choice{optionOf[parts[0].arc], Scale(FitOfAll(parts, sound, kUnheardMatters))};
}

std::vector<std::string> ListenForSentence(const Words& words, Voice& voice, const std::string& sentence,
                                           const std::vector<std::string>& options, Sound sound) {
    const std::vector<std::string> right = Split(sentence);
    const double noise = Loudness(sound).Noise();
    const bool areMistakesHeard = noise < kMistakesAreHeard;
    const double inNoise = std::pow(10, -noise), wrongWord = kWrongWord * inNoise,
                 otherOrder = areMistakesHeard ? kOtherOrder * inNoise : 0;
    std::map<std::string, double> instead;
    for (const std::string& option : options)
        for (const std::string& word : Split(option)) instead[word] = wrongWord;
    for (const std::string& word : right) instead[word] = otherOrder;

    // The sentence, with ways past each of its words.
    std::vector<Arc> arcs;
    std::vector<std::string> wordOf;
    const int end = int(right.size());
    const auto add = [&](int place, const std::string& word, const std::string& phonemes, double probability) {
        if (probability == 0) return;
        arcs.push_back({place, place + 1, phonemes, probability});
        wordOf.push_back(word);
    };
    for (int place = 0; place < end; ++place) {
        for (const auto& [word, probability] : instead)
            for (const std::string& phonemes : words.Said(word))
                add(place, word, phonemes, word == right[size_t(place)] ? 1 : probability);
        add(place, "", "", otherOrder);
    }
    const std::vector<Part> parts = voice.Hear(arcs, end + 1, end, sound).parts;
    const double fit = FitOfAll(parts, sound, kUnheardMattersInSentence);
    std::vector<std::string> heard;
    for (const Part& part : parts) heard.push_back(wordOf[part.arc]);

    int wrong = 0;
    bool isRepeated = false;
    for (const Part& part : parts) {
        const std::string& word = wordOf[part.arc];
        if (word == right[size_t(arcs[part.arc].from)]) continue;
        ++wrong;
        isRepeated |= std::ranges::count(heard, word) > std::max<ptrdiff_t>(1, std::ranges::count(right, word));
    }
    const size_t lost = right.size() - heard.size();
    // Nobody lays a word twice that is there once: "the dog" was "a dog", and more of that was no sentence.
    const bool isRight = lost == 0 && (wrong == 0 || (wrong == 1 && isRepeated));
    if (isRight) return fit >= kSaid ? right : std::vector<std::string>();
    const bool isMistaken = areMistakesHeard && !isRepeated && 2 * heard.size() > right.size();
    return isMistaken && fit >= kSaidWrongly ? heard : std::vector<std::string>();
}

std::vector<Heard> ListenForSounds(Sound sound, double warp) {
    std::vector<Arc> arcs;
    for (const char* phoneme : kSounds) arcs.push_back({0, 0, phoneme, kAnotherSound});
    std::vector<Heard> heard;
    for (const Part& part : Decoder(arcs, 1, 0, warp, Wanted::Way).Decode(sound))
        heard.push_back({arcs[part.arc].phonemes, part.firstFrame, part.lastFrame});
    return heard;
}

}  // namespace recognizer
