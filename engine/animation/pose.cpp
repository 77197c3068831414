#include "engine/animation/pose.h"

namespace engine {

namespace {

Object* Find(Object& root, std::string_view path) {
    if (Object* found = root.Child(path)) return found;
    if (!path.starts_with(root.Name())) return nullptr;
    path.remove_prefix(root.Name().size());
    return path.empty() ? &root : path.starts_with('/') ? root.Child(path.substr(1)) : nullptr;
}

Object* FindNamed(const Object& root, std::string_view name) {
    for (Object* child : root.Children()) {
        if (child->Name() == name) return child;
        if (Object* found = FindNamed(*child, name)) return found;
    }
    return nullptr;
}

}  // namespace

void Pose::Bind(const AnimationClip& clip) {
    std::vector<int>& slots = bound_[&clip];
    slots.clear();
    for (const AnimationClip::Track& track : clip.tracks) slots.push_back(SlotOf(track));
}

int Pose::SlotOf(const AnimationClip::Track& track) {
    if (!root_) return -1;
    Object* target = Find(*root_, track.path);
    if (!target) target = FindNamed(*root_, std::string_view(track.path).substr(track.path.rfind('/') + 1));
    if (!target) return -1;
    MeshRenderer* face = nullptr;
    if (track.channel == AnimationClip::Channel::Weights && !(face = target->Get<MeshRenderer>())) return -1;
    for (size_t i = 0; i < slots_.size(); ++i)
        if (slots_[i].target == target && slots_[i].channel == track.channel && slots_[i].width == track.width)
            return int(i);
    slots_.push_back({target, face, track.channel, values_.size(), track.width});
    values_.resize(values_.size() + track.width);
    before_.resize(values_.size());
    return int(slots_.size()) - 1;
}

void Pose::Read(Slot& slot) {
    const auto set = [&](std::initializer_list<float> numbers) {
        std::ranges::copy(numbers, before_.begin() + ptrdiff_t(slot.first));
    };
    switch (slot.channel) {
        case AnimationClip::Channel::Position: {
            const Vec3 p = slot.target->LocalPosition();
            return set({p.x, p.y, p.z});
        }
        case AnimationClip::Channel::Rotation: {
            const Quat r = slot.target->LocalRotation();
            return set({r.x, r.y, r.z, r.w});
        }
        case AnimationClip::Channel::Scale: {
            const Vec3 s = slot.target->LocalScale();
            return set({s.x, s.y, s.z});
        }
        case AnimationClip::Channel::Weights:
            for (size_t i = 0; i < slot.width; ++i)
                before_[slot.first + i] = i < slot.face->morphWeights.size() ? slot.face->morphWeights[i] : 0;
    }
}

void Pose::Blend(const AnimationClip& clip, float time, float weight) {
    const auto bound = bound_.find(&clip);
    if (bound == bound_.end()) {
        Bind(clip);
        return Blend(clip, time, weight);
    }
    for (size_t i = 0; i < clip.tracks.size(); ++i) {
        if (bound->second[i] < 0) continue;
        Slot& slot = slots_[size_t(bound->second[i])];
        if (!slot.target || (slot.face.IsSet() && !slot.face)) continue;
        float* value = &values_[slot.first];
        if (slot.round != round_) {
            if (slot.round + 1 != round_) Read(slot);
            std::copy_n(&before_[slot.first], slot.width, value);
            slot.round = round_;
        }
        sample_.resize(slot.width);
        clip.tracks[i].Sample(time, sample_);
        if (weight >= 1) {
            std::ranges::copy(sample_, value);
        } else if (slot.channel == AnimationClip::Channel::Rotation) {
            const Quat turn = Slerp({value[0], value[1], value[2], value[3]},
                                    {sample_[0], sample_[1], sample_[2], sample_[3]}, weight);
            std::ranges::copy(std::array{turn.x, turn.y, turn.z, turn.w}, value);
        } else {
            for (size_t k = 0; k < slot.width; ++k) value[k] += (sample_[k] - value[k]) * weight;
        }
    }
}

void Pose::Write() {
    for (const Slot& slot : slots_) {
        if (slot.round != round_) continue;
        const float* value = &values_[slot.first];
        switch (slot.channel) {
            case AnimationClip::Channel::Position:
                slot.target->SetLocalPosition({value[0], value[1], value[2]});
                break;
            case AnimationClip::Channel::Rotation:
                slot.target->SetLocalRotation({value[0], value[1], value[2], value[3]});
                break;
            case AnimationClip::Channel::Scale:
                slot.target->SetLocalScale({value[0], value[1], value[2]});
                break;
            case AnimationClip::Channel::Weights:
                if (slot.face->morphWeights.size() < slot.width) slot.face->morphWeights.resize(slot.width);
                std::copy_n(value, slot.width, slot.face->morphWeights.begin());
        }
    }
    ++round_;
}

}  // namespace engine
