#include "recognizer/listen.h"

#include <algorithm>
#include <cmath>

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

constexpr double kAnotherOption = 1e-3, kAnotherSound = 0.03;
/// What fits worse was no word of the options.
constexpr double kWorstWord = -60;
constexpr double kMayBeUnheard = 0.1, kUnheardMatters = 60;

constexpr const char* kSounds[] = {"AA", "AE", "AH", "AO", "AW", "AY", "B",  "CH", "D", "DH", "EH", "ER", "EY",
                                   "F",  "G",  "HH", "IH", "IY", "JH", "K",  "L",  "M", "N",  "NG", "OW", "OY",
                                   "P",  "R",  "S",  "SH", "T",  "TH", "UH", "UW", "V", "W",  "Y",  "Z",  "ZH"};

/// The options side by side between two states.
struct Options {
    Options(const Words& words, const std::vector<std::string>& options, int from, int to, double probability)
        : states(std::max(from, to) + 1) {
        for (size_t option = 0; option < options.size(); ++option) {
            const std::vector<std::string> said = Split(options[option]);
            int at = from;
            for (size_t i = 0; i < said.size(); ++i) {
                const int next = i + 1 == said.size() ? to : states++;
                for (const std::string& phonemes : words.Said(said[i])) {
                    arcs.push_back({at, next, phonemes, i == 0 ? probability : 1});
                    optionOf.push_back(option);
                    wordOf.push_back(said[i]);
                }
                at = next;
            }
        }
    }

    int states;
    std::vector<Arc> arcs;
    // Of each arc.
    std::vector<size_t> optionOf;
    std::vector<std::string> wordOf;
};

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

std::optional<Choice> ListenForOption(const Words& words, Voice& voice, const std::vector<std::string>& options,
                                      Sound sound) {
    const Options graph(words, options, 0, 1, 1);
    const std::vector<Part> parts = voice.Hear(graph.arcs, graph.states, 1, sound).parts;
    if (parts.empty()) return std::nullopt;
    const double unheard = std::max(0.0, Unheard(parts, sound) - kMayBeUnheard);
    return Choice{graph.optionOf[parts[0].arc], Scale(Fit(parts) - kUnheardMatters * unheard)};
}

std::vector<std::string> ListenForWords(const Words& words, Voice& voice, const std::vector<std::string>& options,
                                        Sound sound) {
    const Options graph(words, options, 0, 0, kAnotherOption);
    std::vector<std::string> heard;
    for (const Part& part : voice.Hear(graph.arcs, graph.states, 0, sound).parts)
        if (part.Calm() > kWorstWord) heard.push_back(graph.wordOf[part.arc]);
    return heard;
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
