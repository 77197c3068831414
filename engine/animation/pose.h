#pragma once

#include "engine/animation/clip.h"
#include "engine/render/mesh.h"

namespace engine {

/// Mixes clips and writes the mix to the objects below a root. Only the channels that the clips have are written, so
/// whatever else a body's objects are given stays.
///
///     pose.Blend(walk, time, 0.7f);      // seven parts walking, three parts waving
///     pose.Blend(wave, waveTime, 0.3f);
///     pose.Write();
class Pose {
public:
    explicit Pose(Object& root) : root_(root) {}

    /// What a channel is while nothing is blended to it, which is written too from now on. Without it, that is what it
    /// was before the clips took hold of it.
    void Rest(const AnimationClip& clip);
    /// Looks the clip's objects up afresh, by their paths below the root or from it on, else by their names, and gives
    /// the number by which to blend it. With `bones` it moves only these and what is below them.
    size_t Bind(std::shared_ptr<const AnimationClip> clip, std::span<const std::string> bones = {});
    /// Adds a moment of the clip. The parts of a layer make 1 together; what they lack is left to the layer below.
    void Blend(size_t bound, float time, float part = 1);
    /// What comes now lies over what was blended so far.
    void NextLayer();
    void Write();

private:
    struct Slot {
        Ref<Object> target;
        Ref<MeshRenderer> face;
        AnimationClip::Channel channel;
        /// Its numbers' place in the lists below.
        size_t first = 0, width = 0;
        bool rests = false;
        /// How much the current layer has of it.
        float part = 0;
        /// The last round in which something was blended to it.
        uint64_t round = 0;
    };
    struct Bound {
        std::shared_ptr<const AnimationClip> clip;
        std::vector<std::string> bones;
        /// For each track its slot, -1 for one without an object.
        std::vector<int> slots;
    };

    Object* FindTarget(const std::string& path) const;
    int SlotOf(const AnimationClip::Track& track, std::span<const std::string> bones);
    /// False when what it was of is gone.
    bool Read(Slot& slot);

    Ref<Object> root_;
    std::vector<Slot> slots_;
    std::vector<Bound> bound_;
    /// The mix up to the last layer, the current layer's sum, and what was before.
    std::vector<float> values_, sums_, before_;
    std::vector<float> sample_;
    uint64_t round_ = 2;
    bool isLayerEmpty_ = true;
};

}  // namespace engine
