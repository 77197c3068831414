#include "recognizer/listen.h"

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

constexpr double kAnotherOption = 1e-3;
/// What fits worse was no word of the options.
constexpr double kWorstWord = -60;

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

}  // namespace

std::optional<Choice> ListenForOption(const Words& words, const std::vector<std::string>& options, Sound sound) {
    const Options graph(words, options, 0, 1, 1);
    const std::vector<Part> parts = Decoder(graph.arcs, graph.states, 1).Decode(sound);
    if (parts.empty()) return std::nullopt;
    return Choice{graph.optionOf[parts[0].arc], Scale(Fit(parts))};
}

std::vector<std::string> ListenForWords(const Words& words, const std::vector<std::string>& options, Sound sound) {
    const Options graph(words, options, 0, 0, kAnotherOption);
    std::vector<std::string> heard;
    for (const Part& part : Decoder(graph.arcs, graph.states, 0).Decode(sound))
        if (part.Calm() > kWorstWord) heard.push_back(graph.wordOf[part.arc]);
    return heard;
}

}  // namespace recognizer
