#include "recognizer/voice.h"

#include <future>

namespace recognizer {

namespace {

constexpr double kWarps[] = {1.2, 1.1, 1, 0.9, 0.8, 0.7};
/// Of the mean: better than this nobody looks for another voice, and worse nobody was understood.
constexpr double kFitsWell = -34, kUnderstood = -45;
/// Another voice fits a little better by chance.
constexpr double kClearlyBetter = 1.5;

}  // namespace

Voice::Hearing Voice::Hear(const std::vector<Arc>& arcs, int states, int final, Sound sound) {
    const auto decode = [&](double warp) { return Hearing{Decoder(arcs, states, final, warp).Decode(sound), warp}; };
    Hearing best = decode(warp_);
    double mean = Mean(best.parts);
    if (mean >= kFitsWell) return best;
    std::vector<std::future<Hearing>> others;
    for (const double warp : kWarps)
        if (warp != best.warp) others.push_back(std::async(std::launch::async, decode, warp));
    mean += kClearlyBetter;
    for (auto& other : others) {
        Hearing hearing = other.get();
        if (Mean(hearing.parts) <= mean) continue;
        mean = Mean(hearing.parts);
        best = std::move(hearing);
    }
    if (mean > kUnderstood) warp_ = best.warp;
    return best;
}

}  // namespace recognizer
