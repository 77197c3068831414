/*
 * Finds which arcs of a graph a recording follows, by means of PocketSphinx. The constructor makes
 * a word of each arc that has phonemes and builds a grammar from them; `Decode` runs a recording
 * through it and turns the words heard back into arcs with frames and scores. `Mean`, `Fit` and
 * `Scale` then make one number of such parts.
 */
#include "recognizer/decoder.h"

extern "C" {
#include <pocketsphinx.h>
#include <sphinxbase/err.h>
#include <sphinxbase/fsg_model.h>
}

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string_view>

namespace recognizer {

namespace {
// At 16000 samples a second this is 150 ms.
constexpr size_t kShortest = 2400;
/// In digital silence the library hears words.
constexpr int kQuietest = 50;
}  // namespace

double Mean(const std::vector<Part>& parts) {
    double sum = 0, frames = 0;
    for (const Part& part : parts) {
        // Long parts count for more: -10 over 30 frames and -40 over 10 make -17.5.
        sum += part.score * part.Frames();
        frames += part.Frames();
    }
    return frames > 0 ? sum / frames : -1000;
}

double Fit(const std::vector<Part>& parts) {
    double worst = 0;
    for (const Part& part : parts) worst = std::min(worst, part.Calm());
    // With a mean of -20, a worst word of -40 pulls the result down to -32, while one of -25
    // leaves it at -20.
    return std::min(Mean(parts), worst + 8);
}

int Scale(double fit) {
    // Through 100 at -56, 500 at -47 and 1000 at -20.
    const double score = fit < -47 ? 500 + (fit + 47) * 400 / 9 : 500 + (fit + 47) * 500 / 27;
    // The slopes run on beyond those points: -65 comes to -300 and is raised to 0.
    return std::clamp(int(score), 0, 1000);
}

void SilenceReports() { err_set_logfp(nullptr); }

Decoder::Decoder(const std::vector<Arc>& arcs, int states, int final, double warp, Wanted wanted)
    : isWarped_(warp != 1) {
    const std::string model = std::string(kModels) + "en-us";
    // The library's own way to warp keeps its state for the whole process. Other rates of samples and frames come to
    // the same; twice the samples, because the rate must stay above that of the highest sounds.
    const int frames = int(std::lround(100 * warp));
    // For a warp of 0.9 these are 28800 samples and 90 frames a second. A frame stays 320 of the
    // doubled samples, 10 ms of real sound, and the window 820 of them, which fits into the 1024
    // of "-nfft".
    const std::string rate = std::to_string((isWarped_ ? 320 : 160) * frames), frameRate = std::to_string(frames),
                      window = std::to_string(0.025625 * 100 / frames);
    cmd_ln_t* const settings =
        cmd_ln_init(nullptr, ps_args(), TRUE, "-hmm", model.c_str(), "-compallsen",
                    wanted == Wanted::Way ? "no" : "yes", "-beam", "1e-60", "-pbeam", "1e-60", "-wbeam", "1e-60", "-lw",
                    "1", "-wip", "1", "-pip", "1", "-silprob", "0.005", "-fsgusealtpron", "no", "-bestpath", "no",
                    "-remove_noise", "yes", "-remove_silence", "no", "-samprate", rate.c_str(), "-frate",
                    frameRate.c_str(), "-wlen", window.c_str(), "-nfft", isWarped_ ? "1024" : "512", nullptr);
    decoder_ = ps_init(settings);
    // The decoder holds the settings itself from here on.
    cmd_ln_free_r(settings);
    if (!decoder_) throw std::runtime_error("there is no model of sounds");
    logmath_t* const logarithms = ps_get_logmath(decoder_);
    fsg_model_t* const graph = fsg_model_init("graph", logarithms, 1, states);
    graph->start_state = 0;
    graph->final_state = final;
    for (size_t i = 0; i < arcs.size(); ++i) {
        const Arc& arc = arcs[i];
        const int probability = logmath_log(logarithms, arc.probability);
        // The name carries the arc's index, by which `Decode` finds the arc again; two ways to say
        // one word stay apart.
        const std::string name = "#" + std::to_string(i);
        // An arc without phonemes is passed without using up any sound. One whose phonemes the
        // library refuses is left out of the graph.
        if (arc.phonemes.empty())
            fsg_model_null_trans_add(graph, arc.from, arc.to, probability);
        else if (ps_add_word(decoder_, name.c_str(), arc.phonemes.c_str(), FALSE) >= 0)
            fsg_model_trans_add(graph, arc.from, arc.to, probability, fsg_model_word_add(graph, name.c_str()));
    }
    glist_free(fsg_model_null_trans_closure(graph, nullptr));
    // If this fails, `Decode` returns nothing for whatever sound it gets.
    isReady_ = !arcs.empty() && ps_set_fsg(decoder_, "graph", graph) == 0 && ps_set_search(decoder_, "graph") == 0;
    fsg_model_free(graph);
}

Decoder::~Decoder() { ps_free(decoder_); }

std::vector<Part> Decoder::Decode(Sound sound) const {
    std::vector<Part> parts;
    const auto isLoud = [](int sample) { return std::abs(sample) > kQuietest; };
    if (!isReady_ || sound.size() < kShortest || std::ranges::none_of(sound, isLoud)) return parts;
    ps_start_utt(decoder_);
    std::vector<int16_t> twice;
    if (isWarped_) {
        twice.reserve(2 * sound.size());
        for (size_t i = 0; i < sound.size(); ++i) {
            twice.push_back(sound[i]);
            // The mean of two neighbours goes between them, and the last sample is repeated: 100,
            // 200 becomes 100, 150, 200, 200.
            twice.push_back(int16_t((sound[i] + sound[std::min(i + 1, sound.size() - 1)]) / 2));
        }
        // `sound` now looks into `twice`, which therefore has to live until the processing is
        // over.
        sound = twice;
    }
    ps_process_raw(decoder_, sound.data(), sound.size(), FALSE, TRUE);
    ps_end_utt(decoder_);
    int32 total = 0;
    if (!ps_get_hyp(decoder_, &total)) return parts;
    for (ps_seg_t* at = ps_seg_iter(decoder_); at; at = ps_seg_next(at)) {
        // The others are silence and noise.
        const std::string_view name = ps_seg_word(at);
        if (!name.starts_with('#')) continue;
        Part part;
        std::from_chars(name.data() + 1, name.data() + name.size(), part.arc);
        int32 score = 0, language = 0, back = 0;
        ps_seg_frames(at, &part.firstFrame, &part.lastFrame);
        ps_seg_prob(at, &score, &language, &back);
        // The library gives a sum over the part: -600 over 20 frames becomes -30, which can be
        // compared between short and long words.
        part.score = double(score) / part.Frames();
        parts.push_back(part);
    }
    return parts;
}

}  // namespace recognizer
