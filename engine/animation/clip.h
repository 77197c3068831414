#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/fields.h"

namespace engine {

/// A movement: what some objects' placements and faces' morph weights are over time.
class AnimationClip {
public:
    enum class Channel { Position, Rotation, Scale, Weights };
    enum class Between { Step, Linear, Cubic };

    /// One channel of one object over time.
    struct Track {
        /// From the file's top: "female/Hips/Spine".
        std::string path;
        Channel channel = Channel::Position;
        Between between = Between::Linear;
        /// Rising.
        std::vector<float> times;
        /// `width` numbers a time; for cubic ones the way in, the value and the way out, so three times as many.
        std::vector<float> values;
        size_t width = 3;

        /// `into` takes `width` numbers. Before the first time it gives the first value, after the last one the last.
        void Sample(float time, std::span<float> into) const;
        /// The same for whoever mixes it with others: the length of a turn is only nearly 1.
        void SampleToMix(float time, std::span<float> into) const;
    };

    std::string name;
    /// In seconds.
    float length = 0;
    std::vector<Track> tracks;
};

/// The clips of one file.
class ClipSet {
public:
    std::vector<AnimationClip> clips;
    /// How the file itself places all that its clips move. Who isn't named by a clip rests so meanwhile.
    AnimationClip rest;

    /// None when there is none of this name.
    const AnimationClip* Find(std::string_view name) const;
};

/// A field of scene data: the name of a built-in model whose clips these are.
void ReadJson(const Json& json, std::shared_ptr<const ClipSet>& clips);

}  // namespace engine
