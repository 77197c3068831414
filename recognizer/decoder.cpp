#include "recognizer/decoder.h"

extern "C" {
#include <pocketsphinx.h>
#include <sphinxbase/err.h>
#include <sphinxbase/fsg_model.h>
}

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <string_view>

namespace recognizer {

namespace {
constexpr size_t kShortest = 2400;
/// In digital silence the library hears words.
constexpr int kQuietest = 50;
}  // namespace

double Fit(const std::vector<Part>& parts) {
    double sum = 0, frames = 0, worst = 0;
    for (const Part& part : parts) {
        sum += part.score * part.Frames();
        frames += part.Frames();
        worst = std::min(worst, part.Calm());
    }
    return frames > 0 ? std::min(sum / frames, worst + 8) : -1000;
}

int Scale(double fit) {
    // Through 100 at -56, 500 at -47 and 1000 at -20.
    const double score = fit < -47 ? 500 + (fit + 47) * 400 / 9 : 500 + (fit + 47) * 500 / 27;
    return std::clamp(int(score), 0, 1000);
}

void SilenceReports() { err_set_logfp(nullptr); }

Decoder::Decoder(const std::vector<Arc>& arcs, int states, int final, Wanted wanted) {
    const std::string model = std::string(kModels) + "en-us";
    cmd_ln_t* const settings = cmd_ln_init(
        nullptr, ps_args(), TRUE, "-hmm", model.c_str(), "-compallsen", wanted == Wanted::Way ? "no" : "yes",
        "-beam", "1e-60", "-pbeam", "1e-60", "-wbeam", "1e-60", "-lw", "1", "-wip", "1", "-pip", "1", "-silprob",
        "0.005", "-fsgusealtpron", "no", "-bestpath", "no", "-remove_noise", "yes", "-remove_silence", "no", nullptr);
    decoder_ = ps_init(settings);
    cmd_ln_free_r(settings);
    if (!decoder_) throw std::runtime_error("there is no model of sounds");
    logmath_t* const logarithms = ps_get_logmath(decoder_);
    fsg_model_t* const graph = fsg_model_init("graph", logarithms, 1, states);
    graph->start_state = 0;
    graph->final_state = final;
    for (size_t i = 0; i < arcs.size(); ++i) {
        const Arc& arc = arcs[i];
        const int probability = logmath_log(logarithms, arc.probability);
        const std::string name = "#" + std::to_string(i);
        if (arc.phonemes.empty())
            fsg_model_null_trans_add(graph, arc.from, arc.to, probability);
        else if (ps_add_word(decoder_, name.c_str(), arc.phonemes.c_str(), FALSE) >= 0)
            fsg_model_trans_add(graph, arc.from, arc.to, probability, fsg_model_word_add(graph, name.c_str()));
    }
    glist_free(fsg_model_null_trans_closure(graph, nullptr));
    isReady_ = !arcs.empty() && ps_set_fsg(decoder_, "graph", graph) == 0 && ps_set_search(decoder_, "graph") == 0;
    fsg_model_free(graph);
}

Decoder::~Decoder() { ps_free(decoder_); }

std::vector<Part> Decoder::Decode(std::span<const int16_t> sound) const {
    std::vector<Part> parts;
    const auto isLoud = [](int sample) { return std::abs(sample) > kQuietest; };
    if (!isReady_ || sound.size() < kShortest || std::ranges::none_of(sound, isLoud)) return parts;
    ps_start_utt(decoder_);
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
        part.score = double(score) / part.Frames();
        parts.push_back(part);
    }
    return parts;
}

}  // namespace recognizer
