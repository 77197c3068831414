/*
 * Lets helper bones follow a share of the turn of their neighbours. `Created` looks up the pairs
 * of the table below its object and stores the base angles of both bones. `LateFrame` measures how
 * far each source has left its base and sets the target that much, weighted, from its own;
 * `Disabled` returns the targets to their base.
 */
#include "game/characters/avatar/bones/orient_like_bones.h"

#include "engine/core/log.h"

namespace game {

using engine::Object;
using engine::Vec3;

namespace {

// Source, target and the share for each axis. A negative share turns the target the other way: 30
// degrees of `LeftArm` about y give `ArmRollLeft` -9.9.
constexpr OrientLikeBones::OrientationInput kOrientationInputs[] = {
    {"UpperLidRight", "UpperLidOLRight", 0.5f},
    {"UpperLidLeft", "UpperLidOLLeft", 0.5f},
    {"LowerLidRight", "LowerLidOLRight", 0.5f},
    {"LowerLidLeft", "LowerLidOLLeft", 0.5f},
    {"RightArm", "ShoulderOrientRight", {0.75f, 0.5f, 0.75f}},
    {"LeftArm", "ShoulderOrientLeft", {0.75f, 0.5f, 0.75f}},
    {"LeftArm", "ArmRollLeft", {0, -0.33f, 0}},
    {"RightArm", "ArmRollRight", {0, -0.33f, 0}},
    {"LeftForeArm", "ElbowLeft", 0.5f},
    {"RightForeArm", "ElbowRight", 0.5f},
    {"LeftHand", "ForearmRoll1Left", {0, 0.75f, 0}},
    {"RightHand", "ForearmRoll1Right", {0, 0.75f, 0}},
    {"LeftHand", "ForearmRoll2Left", {0, 0.5f, 0}},
    {"RightHand", "ForearmRoll2Right", {0, 0.5f, 0}},
    {"LeftUpLeg", "HipLeft", {0.75f, 0.25f, 1}},
    {"RightUpLeg", "HipRight", {0.75f, 0.25f, 1}},
};

/// The short way round.
float Turned(float degrees) {
    // Angles that wrap at 360 can differ by nearly a full circle after a small turn: from 350 to
    // 10 is -340, which becomes 20 here. At a share of 0.5 the target then turns by 10 and not by
    // -170.
    if (degrees > 180) degrees -= 360;
    if (degrees < -180) degrees += 360;
    return degrees;
}

}  // namespace

Object* OrientLikeBones::FindRecursive(const Object& trans, std::string_view childname) {
    // All children are compared before any is entered; after that the first branch with a match
    // decides.
    for (Object* child : trans.Children())
        if (child->Name() == childname) return child;
    for (const Object* child : trans.Children())
        if (Object* found = FindRecursive(*child, childname)) return found;
    return nullptr;
}

void OrientLikeBones::Created() {
    for (const OrientationInput& input : kOrientationInputs) {
        Object* const source = FindRecursive(object(), input.sourceName);
        Object* const target = FindRecursive(object(), input.targetName);
        if (!source) engine::Log::Error("Could not find bone: {}", input.sourceName);
        if (!target) engine::Log::Error("Could not find bone: {}", input.targetName);
        // A pair that lacks a bone is left out after the log entry, and the others still work.
        if (source && target)
            orientations_.push_back({source, source->LocalEuler(), target, target->LocalEuler(), input.weight});
    }
}

void OrientLikeBones::LateFrame() {
    for (const Orientation& orientation : orientations_) {
        // Either bone may be gone since `Created`.
        if (!orientation.source || !orientation.target) continue;
        // Both sides count from their stored base and not from the last frame, so the turn doesn't
        // build up.
        const Vec3 turn = orientation.source->LocalEuler() - orientation.sourceBaseRotation;
        orientation.target->SetLocalEuler(orientation.targetBaseRotation +
                                          Vec3{Turned(turn.x), Turned(turn.y), Turned(turn.z)} * orientation.weight);
    }
}

void OrientLikeBones::Disabled() {
    for (const Orientation& orientation : orientations_)
        if (orientation.target) orientation.target->SetLocalEuler(orientation.targetBaseRotation);
}

}  // namespace game
