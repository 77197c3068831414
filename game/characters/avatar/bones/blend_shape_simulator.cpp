/*
 * Moves face bones by named shapes with weights. `Created` records the pose of the bones that the
 * mapping names, `SetBlendShape` only stores a weight, and the next `PhysicsStep` builds each pose
 * anew from the recorded one and writes it to the bone.
 */
#include "game/characters/avatar/bones/blend_shape_simulator.h"

#include "engine/text/number.h"

namespace game {

using engine::Object;
using engine::Vec3;

namespace {

constexpr const char* kNose = "female/Hips/Spine/Spine1/Spine2/Neck/Head/Face/Eyes/NoseBridge";

const Dictionary<std::string, List<BlendShapeSimulator::BoneBlendWeight>>& Mapping() {
    static const Dictionary<std::string, List<BlendShapeSimulator::BoneBlendWeight>> mapping{
        {"nose_increase", {{.name = kNose, .position = {0, 0.01f, 0.008f}}}},
        {"nose_decrease", {{.name = kNose, .position = {0, -0.005f, -0.004f}, .rotation = {-20, 0, 0}}}},
    };
    return mapping;
}

}  // namespace

// Several shapes may name one bone, as both nose shapes do; it is recorded once. A bone that isn't
// found gets no record, and the physics step passes over it.
void BlendShapeSimulator::Created() {
    for (const auto& [shape, bones] : Mapping())
        for (const BoneBlendWeight& weight : bones)
            if (const Object* bone = object().Child(weight.name); bone && !originals_.Has(weight.name))
                originals_[weight.name] = {weight.name, bone->LocalPosition(), bone->LocalEuler(), bone->LocalScale()};
}

void BlendShapeSimulator::PhysicsStep() {
    if (values_.empty()) return;
    Dictionary<std::string, BoneBlendWeight> poses;
    // `SetBlendShape` lets in only names that the mapping has, which is why the result of `Find`
    // is used here without a test.
    for (const auto& [shape, value] : values_)
        for (const BoneBlendWeight& weight : *Mapping().Find(shape)) {
            const BoneBlendWeight* original = originals_.Find(weight.name);
            if (!original) continue;
            // Starting from the recorded pose keeps steps from adding up, while shapes on one bone
            // do add up: `nose_increase` at 0.5 with `nose_decrease` at 1 moves y by 0.005 - 0.005
            // = 0 and turns x by -20 degrees.
            if (!poses.Has(weight.name)) poses[weight.name] = *original;
            BoneBlendWeight& pose = poses[weight.name];
            pose.position += weight.position * value;
            pose.rotation += weight.rotation * value;
            // Scales multiply, so each is blended from 1, the factor that changes nothing.
            pose.scale = pose.scale * engine::Lerp(Vec3::One(), weight.scale, value);
        }
    for (const auto& [bone, pose] : poses) Pose(pose);
}

void BlendShapeSimulator::Pose(const BoneBlendWeight& pose) const {
    Object* bone = object().Child(pose.name);
    if (!bone) return;
    bone->SetLocalPosition(pose.position);
    bone->SetLocalEuler(pose.rotation);
    bone->SetLocalScale(pose.scale);
}

void BlendShapeSimulator::SetBlendShape(const std::string& shape, float weight) {
    // A weight of 0 stays as an entry, so that the next step still writes the bone without this
    // shape.
    if (Mapping().Has(shape)) values_[shape] = weight;
}

void BlendShapeSimulator::ResetBlendShapes() {
    // The bones are put back here because the physics step does nothing once `values_` is empty.
    for (const auto& [bone, pose] : originals_) Pose(pose);
    values_.clear();
}

// The weight stands in the third cell, and five empty ones fill the row up to eight.
std::string BlendShapeSimulator::DumpCSV() const {
    std::string rows;
    for (const auto& [shape, value] : values_)
        if (value != 0) rows += shape + ",blend_shape," + engine::text::FromNumber(value, 7) + ",,,,,\n";
    return rows;
}

}  // namespace game
