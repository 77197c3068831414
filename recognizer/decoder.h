#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

struct ps_decoder_s;

namespace recognizer {

using Sound = std::span<const int16_t>;

inline constexpr const char* kModels = "/usr/share/pocketsphinx/model/en-us/";

/// A way from one state to another, by saying something; without phonemes in silence.
struct Arc {
    int from = 0, to = 0;
    std::string phonemes;
    double probability = 1;
};

/// An arc that was heard.
struct Part {
    size_t arc = 0;
    /// Of 10 ms, both included.
    int firstFrame = 0, lastFrame = 0;
    /// How well a frame fits; 0 is the best there is.
    double score = 0;

    int Frames() const { return lastFrame - firstFrame + 1; }
    /// Short words swing more.
    double Calm() const { return score * Frames() / (Frames() + 5); }
};

/// Over all frames; very bad without any.
double Mean(const std::vector<Part>& parts);
/// The mean, or the worst word if that is much worse.
double Fit(const std::vector<Part>& parts);
/// The same as the game counts: 100 is heard, above 500 heard well, 1000 the best.
int Scale(double fit);

/// What is asked of a decoder: without scores, which mean nothing then, it takes a third of the time.
enum class Wanted { WayAndScores, Way };

/// Finds the way through a graph, from its first state to the final one, that fits a recording best. Each recognition
/// has a decoder of its own, so that none knows of another.
class Decoder {
public:
    /// `warp` moves the sounds of a voice to where those of most people lie: below 1 it is for high ones, above for
    /// deep ones.
    Decoder(const std::vector<Arc>& arcs, int states, int final, double warp, Wanted wanted = Wanted::WayAndScores);
    ~Decoder();
    Decoder(const Decoder&) = delete;

    /// The whole recording at once, 16000 samples a second: the level is then evened out over all of it. Nothing when
    /// nothing fits, or nobody spoke.
    std::vector<Part> Decode(Sound sound) const;

private:
    ps_decoder_s* decoder_;
    bool isWarped_, isReady_ = false;
};

/// Keeps the library's reports off the error output. Once, at the start.
void SilenceReports();

}  // namespace recognizer
