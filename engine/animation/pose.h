#pragma once

#include <unordered_map>

#include "engine/animation/clip.h"
#include "engine/render/mesh.h"

namespace engine {

/// Mixes clips and writes the mix to the objects below a root. Only the channels that the clips have are written, so
/// whatever else a body's objects are given stays.
///
///     pose.Blend(walk, time, 1);
///     pose.Blend(wave, waveTime, 0.3f);  // a third of the way from walking to waving
///     pose.Write();
class Pose {
public:
    explicit Pose(Object& root) : root_(root) {}

    /// Looks the clip's objects up afresh: by their paths below the root or from it on, else by their names.
    void Bind(const AnimationClip& clip);
    /// Lays a moment of the clip over what was blended since the last `Write`. A channel that nothing was blended to
    /// starts from what it was before the clips took hold of it.
    void Blend(const AnimationClip& clip, float time, float weight = 1);
    void Write();

private:
    struct Slot {
        Ref<Object> target;
        Ref<MeshRenderer> face;
        AnimationClip::Channel channel;
        /// Its numbers' place in `values_` and `before_`.
        size_t first = 0, width = 0;
        /// The last round in which something was blended to it.
        uint64_t round = 0;
    };

    int SlotOf(const AnimationClip::Track& track);
    void Read(Slot& slot);

    Ref<Object> root_;
    std::vector<Slot> slots_;
    std::vector<float> values_, before_, sample_;
    /// For each track its slot, -1 for one without an object.
    std::unordered_map<const AnimationClip*, std::vector<int>> bound_;
    uint64_t round_ = 2;
};

}  // namespace engine
