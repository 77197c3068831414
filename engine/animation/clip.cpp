/*
 * Works out what a track is at a given time from the two keys around it, and finds clips by name.
 * Both ways of sampling share one template, which differs only in whether a turn between linear
 * keys is brought back to length 1. Times have to rise, since the keys are found by binary search.
 */
#include "engine/animation/clip.h"

#include <algorithm>

#include "engine/core/math.h"

namespace engine {

namespace {

using Track = AnimationClip::Track;

/// As `Slerp`, but quick where the turns are near each other, as keys are.
template <bool kToMix>
Quat Turned(const float* a, const float* b, float t) {
    const float d = a[0] * b[0] + a[1] * b[1] + a[2] * b[2] + a[3] * b[3];
    // A quaternion and its negative are the same turn, so a negative product means that one end is
    // flipped to go the shorter way.
    const float sign = d < 0 ? -1.0f : 1.0f;
    // The product is the cosine of half the angle between the turns: 0.97 is about 28 degrees,
    // below which a straight mix is close enough.
    if (d * sign < 0.97f) return Slerp({a[0], a[1], a[2], a[3]}, {b[0], b[1], b[2], b[3]}, t);
    const float from = 1 - t, to = t * sign;
    const Quat mix{a[0] * from + b[0] * to, a[1] * from + b[1] * to, a[2] * from + b[2] * to, a[3] * from + b[3] * to};
    if (kToMix) return mix;
    const float scale = 1 / std::sqrt(mix.x * mix.x + mix.y * mix.y + mix.z * mix.z + mix.w * mix.w);
    return {mix.x * scale, mix.y * scale, mix.z * scale, mix.w * scale};
}

template <bool kToMix>
void SampleTrack(const Track& track, float time, std::span<float> into) {
    const std::vector<float>& times = track.times;
    const size_t width = track.width;
    const bool cubic = track.between == AnimationClip::Between::Cubic;
    const auto value = [&](size_t key, size_t part = 1) {
        // With cubic keys of width 3, the value of key 2 begins at (2 * 3 + 1) * 3 = 21.
        return std::span(track.values).subspan((cubic ? key * 3 + part : key) * width, width);
    };
    // The first key later than `time`. So `span` below is above 0 even where two keys share a
    // time.
    const size_t after = size_t(std::ranges::upper_bound(times, time) - times.begin());
    if (after == 0 || after == times.size() || track.between == AnimationClip::Between::Step) {
        std::ranges::copy(value(after == 0 ? 0 : after - 1), into.begin());
        return;
    }
    const size_t before = after - 1;
    const float span = times[after] - times[before];
    const float t = (time - times[before]) / span;
    const auto a = value(before), b = value(after);
    if (cubic) {
        const float t2 = t * t, t3 = t2 * t;
        // Slopes are per second, hence their scaling by `span` in the sum.
        const auto out = value(before, 2), in = value(after, 0);
        for (size_t i = 0; i < width; ++i)
            into[i] = (2 * t3 - 3 * t2 + 1) * a[i] + (t3 - 2 * t2 + t) * span * out[i] + (3 * t2 - 2 * t3) * b[i] +
                      (t3 - t2) * span * in[i];
    } else if (track.channel != AnimationClip::Channel::Rotation) {
        for (size_t i = 0; i < width; ++i) into[i] = a[i] + (b[i] - a[i]) * t;
        return;
    }
    if (track.channel != AnimationClip::Channel::Rotation) return;
    const Quat turn = cubic ? Quat{into[0], into[1], into[2], into[3]}.Normalized()
                            : Turned<kToMix>(a.data(), b.data(), t);
    std::ranges::copy(std::array{turn.x, turn.y, turn.z, turn.w}, into.begin());
}

}  // namespace

void Track::Sample(float time, std::span<float> into) const { SampleTrack<false>(*this, time, into); }
void Track::SampleToMix(float time, std::span<float> into) const { SampleTrack<true>(*this, time, into); }

const AnimationClip* ClipSet::Find(std::string_view name) const {
    const auto found = std::ranges::find(clips, name, &AnimationClip::name);
    return found == clips.end() ? nullptr : &*found;
}

}  // namespace engine
