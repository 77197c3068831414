/*
 * Mixes the tracks of clips as plain numbers and puts the result on the objects below a root.
 * Binding turns tracks into slots, and clips that move the same channel of the same object share
 * one, which is where they meet. Blending adds weighted samples to the current layer's sums,
 * closing a layer folds these into the values, and writing closes the last layer, sets the objects
 * and begins a new round.
 */
#include "engine/animation/pose.h"

namespace engine {

namespace {

using Channel = AnimationClip::Channel;

// Goes depth first: a child's whole subtree is searched before its next sibling, which decides
// between equal names. The root itself is not compared.
Object* FindNamed(const Object& root, std::string_view name) {
    for (Object* child : root.Children()) {
        if (child->Name() == name) return child;
        if (Object* found = FindNamed(*child, name)) return found;
    }
    return nullptr;
}

float Product(const float* a, const float* b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2] + a[3] * b[3]; }

/// The same turn can be written with either sign; only those of one sign can be added up.
void AddTurn(float* sum, const float* turn, float part) {
    // A negative product means that the two are written with opposite signs; added as they are,
    // they would cancel out instead of meeting halfway.
    if (Product(sum, turn) < 0) part = -part;
    for (int i = 0; i < 4; ++i) sum[i] += turn[i] * part;
}

}  // namespace

Object* Pose::FindTarget(const std::string& path) const {
    if (Object* found = root_->Child(path)) return found;
    const std::string& top = root_->Name();
    if (path.starts_with(top)) {
        if (path.size() == top.size()) return root_.Get();
        // With a root named "Body", "Body/Hips" is looked up as "Hips", while "Bodyguard/Hips" is
        // not cut, as no slash follows the name.
        if (path[top.size()] == '/')
            if (Object* found = root_->Child(std::string_view(path).substr(top.size() + 1))) return found;
    }
    // Without a slash, rfind gives npos, which plus one is 0, so the whole path is the name.
    return FindNamed(*root_, std::string_view(path).substr(path.rfind('/') + 1));
}

int Pose::SlotOf(const AnimationClip::Track& track, std::span<const std::string> bones) {
    Object* target = root_ ? FindTarget(track.path) : nullptr;
    if (!target) return -1;
    if (!bones.empty()) {
        const Object* above = target;
        while (above && above != root_ && std::ranges::find(bones, above->Name()) == bones.end())
            above = above->Parent();
        // The climb ended without meeting one of the bones. The root doesn't count, even when its
        // name is among them.
        if (!above || above == root_) return -1;
    }
    MeshRenderer* face = nullptr;
    if (track.channel == Channel::Weights && !(face = target->Get<MeshRenderer>())) return -1;
    for (size_t i = 0; i < slots_.size(); ++i)
        if (slots_[i].target == target && slots_[i].channel == track.channel && slots_[i].width == track.width)
            return int(i);
    // The new slot's numbers begin where the lists end now, so this comes before they grow.
    slots_.push_back({target, face, track.channel, values_.size(), track.width});
    const size_t size = values_.size() + track.width;
    for (auto* numbers : {&values_, &sums_, &before_}) numbers->resize(size);
    sample_.resize(std::max(sample_.size(), track.width));
    return int(slots_.size()) - 1;
}

void Pose::Rest(const AnimationClip& clip) {
    for (const AnimationClip::Track& track : clip.tracks) {
        const int place = SlotOf(track, {});
        if (place < 0) continue;
        // Taken after SlotOf, which may grow the list and move the slots.
        Slot& slot = slots_[size_t(place)];
        slot.rests = true;
        // Blend doesn't read the object of a resting slot, so this moment of the clip stays its
        // ground.
        track.Sample(0, std::span(before_).subspan(slot.first, slot.width));
        std::copy_n(&before_[slot.first], slot.width, &values_[slot.first]);
    }
}

size_t Pose::Bind(std::shared_ptr<const AnimationClip> clip, std::span<const std::string> bones) {
    const auto known = std::ranges::find_if(
        bound_, [&](const Bound& bound) { return bound.clip == clip && std::ranges::equal(bound.bones, bones); });
    const size_t place = size_t(known - bound_.begin());
    if (known == bound_.end()) bound_.push_back({std::move(clip), {bones.begin(), bones.end()}, {}});
    Bound& bound = bound_[place];
    // A clip bound again with the same bones keeps its number, but its objects may have changed.
    bound.slots.clear();
    // Tracks without an object get their -1 too, since Blend walks slots and tracks by the same
    // index.
    for (const AnimationClip::Track& track : bound.clip->tracks) bound.slots.push_back(SlotOf(track, bones));
    return place;
}

bool Pose::Read(Slot& slot) {
    if (!slot.target || (slot.channel == Channel::Weights && !slot.face)) return false;
    const auto set = [&](std::initializer_list<float> numbers) {
        std::ranges::copy(numbers, before_.begin() + ptrdiff_t(slot.first));
    };
    switch (slot.channel) {
        case Channel::Position: {
            const Vec3 p = slot.target->LocalPosition();
            set({p.x, p.y, p.z});
            break;
        }
        case Channel::Rotation: {
            const Quat r = slot.target->LocalRotation();
            set({r.x, r.y, r.z, r.w});
            break;
        }
        case Channel::Scale: {
            const Vec3 s = slot.target->LocalScale();
            set({s.x, s.y, s.z});
            break;
        }
        case Channel::Weights:
            for (size_t i = 0; i < slot.width; ++i)
                before_[slot.first + i] = i < slot.face->morphWeights.size() ? slot.face->morphWeights[i] : 0;
    }
    return true;
}

void Pose::Blend(size_t place, float time, float part) {
    if (part <= 0) return;
    isLayerEmpty_ = false;
    const Bound& bound = bound_[place];
    for (size_t i = 0; i < bound.slots.size(); ++i) {
        if (bound.slots[i] < 0) continue;
        Slot& slot = slots_[size_t(bound.slots[i])];
        if (slot.round != round_) {
            // After a round that blended this slot the object shows our own mix, so the older
            // reading is kept. In round 5 a slot last used in 4 isn't read again; one last used in
            // 3 is.
            if (!slot.rests && slot.round + 1 != round_ && !Read(slot)) continue;
            std::copy_n(&before_[slot.first], slot.width, &values_[slot.first]);
            slot.round = round_;
        }
        bound.clip->tracks[i].SampleToMix(time, std::span(sample_).first(slot.width));
        float* sum = &sums_[slot.first];
        // The first sample in a layer replaces what an earlier layer left in the sum, so sums are
        // not cleared anywhere.
        if (slot.part == 0)
            for (size_t k = 0; k < slot.width; ++k) sum[k] = sample_[k] * part;
        else if (slot.channel == Channel::Rotation)
            AddTurn(sum, sample_.data(), part);
        else
            for (size_t k = 0; k < slot.width; ++k) sum[k] += sample_[k] * part;
        slot.part += part;
    }
}

void Pose::NextLayer() {
    if (std::exchange(isLayerEmpty_, true)) return;
    for (Slot& slot : slots_) {
        if (slot.part == 0) continue;
        float* value = &values_[slot.first];
        float* sum = &sums_[slot.first];
        // What the parts lack of 1 comes from below: a value of 2 and a sample of 10 with part 0.3
        // give 3 + 2 * 0.7 = 4.4.
        const float below = 1 - std::exchange(slot.part, 0.0f);
        if (slot.channel == Channel::Rotation) {
            if (below > 1e-4f) AddTurn(sum, value, below);
            const float length = std::sqrt(Product(sum, sum));
            // Added turns lose their unit length and get it back here; if they cancel out to 0,
            // the value from below stays.
            for (int i = 0; i < 4; ++i) value[i] = length > 0 ? sum[i] / length : value[i];
        } else {
            for (size_t k = 0; k < slot.width; ++k) value[k] = sum[k] + value[k] * below;
        }
    }
}

void Pose::Write() {
    NextLayer();
    for (Slot& slot : slots_) {
        const float* value = &values_[slot.first];
        // Nothing was blended to it in this round: a resting slot goes back to its rest, another
        // is left as it stands.
        if (slot.round != round_) {
            if (!slot.rests) continue;
            value = &before_[slot.first];
        }
        if (!slot.target) continue;
        switch (slot.channel) {
            case Channel::Position:
                slot.target->SetLocalPosition({value[0], value[1], value[2]});
                break;
            case Channel::Rotation:
                slot.target->SetLocalRotation({value[0], value[1], value[2], value[3]});
                break;
            case Channel::Scale:
                slot.target->SetLocalScale({value[0], value[1], value[2]});
                break;
            case Channel::Weights:
                if (!slot.face) break;
                if (slot.face->morphWeights.size() < slot.width) slot.face->morphWeights.resize(slot.width);
                std::copy_n(value, slot.width, slot.face->morphWeights.begin());
        }
    }
    // Comes last: from now on the slots just written count as those of the round before.
    ++round_;
}

}  // namespace engine
