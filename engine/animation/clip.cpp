#include "engine/animation/clip.h"

#include <algorithm>

#include "engine/core/math.h"

namespace engine {

void AnimationClip::Track::Sample(float time, std::span<float> into) const {
    const bool cubic = between == Between::Cubic;
    const auto value = [&](size_t key, size_t part = 1) {
        return std::span(values).subspan((cubic ? key * 3 + part : key) * width, width);
    };
    const size_t after = size_t(std::ranges::upper_bound(times, time) - times.begin());
    if (after == 0 || after == times.size() || between == Between::Step) {
        std::ranges::copy(value(after == 0 ? 0 : after - 1), into.begin());
        return;
    }
    const size_t before = after - 1;
    const float span = times[after] - times[before];
    const float t = (time - times[before]) / span;
    const auto a = value(before), b = value(after);
    if (cubic) {
        const float t2 = t * t, t3 = t2 * t;
        const auto out = value(before, 2), in = value(after, 0);
        for (size_t i = 0; i < width; ++i)
            into[i] = (2 * t3 - 3 * t2 + 1) * a[i] + (t3 - 2 * t2 + t) * span * out[i] + (3 * t2 - 2 * t3) * b[i] +
                      (t3 - t2) * span * in[i];
    } else if (channel != Channel::Rotation) {
        for (size_t i = 0; i < width; ++i) into[i] = a[i] + (b[i] - a[i]) * t;
        return;
    }
    if (channel != Channel::Rotation) return;
    const Quat turn = cubic ? Quat{into[0], into[1], into[2], into[3]}.Normalized()
                            : Slerp({a[0], a[1], a[2], a[3]}, {b[0], b[1], b[2], b[3]}, t);
    std::ranges::copy(std::array{turn.x, turn.y, turn.z, turn.w}, into.begin());
}

const AnimationClip* ClipSet::Find(std::string_view name) const {
    const auto found = std::ranges::find(clips, name, &AnimationClip::name);
    return found == clips.end() ? nullptr : &*found;
}

}  // namespace engine
