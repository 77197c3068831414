/*
 * Changes the rate of a sound with a windowed sinc filter: each output sample is a weighted sum of
 * the input samples around its place.
 */
#include "engine/audio/resample.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace engine {

namespace {
/// Zero crossings of the filter on each side.
constexpr double kReach = 8;

double Filter(double x) {
    // Avoids 0/0 at the centre.
    if (x == 0) return 1;
    if (std::abs(x) >= kReach) return 0;
    const double angle = std::numbers::pi * x;
    return std::sin(angle) / angle * (0.5 + 0.5 * std::cos(angle / kReach));
}
}  // namespace

std::vector<float> Resampled(std::span<const float> samples, int from, int to) {
    if (from == to) return {samples.begin(), samples.end()};
    // Going down widens the filter: 48000 to 16000 gives step 3 and width 3, so 24 samples on each
    // side count, and the sum is divided by 3 to keep the loudness.
    const double step = double(from) / to, width = std::max(1.0, step);
    std::vector<float> resampled(size_t(double(samples.size()) / step));
    for (size_t i = 0; i < resampled.size(); ++i) {
        const double middle = double(i) * step;
        const auto first = std::max<int64_t>(0, int64_t(std::ceil(middle - kReach * width)));
        const auto last = std::min<int64_t>(std::ssize(samples) - 1, int64_t(middle + kReach * width));
        double sum = 0;
        for (int64_t at = first; at <= last; ++at)
            sum += double(samples[size_t(at)]) * Filter((double(at) - middle) / width);
        resampled[i] = float(sum / width);
    }
    return resampled;
}

}  // namespace engine
