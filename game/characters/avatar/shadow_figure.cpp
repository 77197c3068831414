/*
 * Builds one mesh of boxes at the start, a box for each limb whose joints are found, and marks its
 * renderer as a mere shadow. Each box is made in the space of its bone and bound wholly to it, so
 * it follows the bone without further work here. The table of limbs gives joints and sizes;
 * positions of joints are read once, at the start.
 */
#include "game/characters/avatar/shadow_figure.h"

#include "game/ui/pictures/transform_x.h"

namespace game {

using engine::Object;
using engine::Vec3;

namespace {

/// From one joint to another or, without another, along its bone; so thick, and longer than that by so much.
struct Limb {
    // `across` and `along` are half the width and half the depth of the box, while `beyond` is
    // added to its length once.
    const char *from, *to;
    float across, along, beyond = 0;
};
constexpr Limb kLimbs[] = {
    {"Hips", "Spine1", 0.13f, 0.09f},
    {"Spine1", "Neck", 0.15f, 0.09f},
    {"Head", nullptr, 0.07f, 0.07f, 0.2f},
    {"LeftArm", "LeftForeArm", 0.04f, 0.04f},
    {"LeftForeArm", "LeftHand", 0.035f, 0.035f, 0.1f},
    {"RightArm", "RightForeArm", 0.04f, 0.04f},
    {"RightForeArm", "RightHand", 0.035f, 0.035f, 0.1f},
    {"LeftUpLeg", "LeftLeg", 0.065f, 0.065f},
    {"LeftLeg", "LeftFoot", 0.045f, 0.045f},
    {"LeftFoot", "LeftToeBase", 0.035f, 0.035f, 0.06f},
    {"RightUpLeg", "RightLeg", 0.065f, 0.065f},
    {"RightLeg", "RightFoot", 0.045f, 0.045f},
    {"RightFoot", "RightToeBase", 0.035f, 0.035f, 0.06f},
};

}  // namespace

void ShadowFigure::Start() {
    auto& renderer = object().Add<engine::MeshRenderer>();
    renderer.isOnlyShadow = true;
    renderer.mesh = std::make_shared<engine::Mesh>();
    engine::Mesh& mesh = *renderer.mesh;
    const Object* body = nullptr;
    // The last active child is taken as the body. Without one, no limb is found and the mesh stays
    // empty.
    for (const Object* child : object().Children())
        if (child->IsActive()) body = child;
    for (const auto& [from, to, across, along, beyond] : kLimbs) {
        Object* const bone = body ? TransformX::FindChildRecursively(*body, from) : nullptr;
        // The second joint is sought below the first. Without a second name the bone is its own
        // end, and a missing joint gives none, which skips the limb.
        const Object* const end = bone && to ? TransformX::FindChildRecursively(*bone, to) : bone;
        if (!end) continue;
        // Zero for a limb without a second joint: the head's box is then `beyond` = 0.2 long and
        // stands along the bone's own y axis.
        const Vec3 way = bone->ToLocal(end->Position());
        const engine::Quat turn = to ? engine::Quat::FromTo(Vec3::Up(), way) : engine::Quat();
        // A box in the bone's own space.
        const auto box = engine::Mesh::Box({across * 2, way.Length() + beyond, along * 2});
        // The indices of a box count from its own first corner, so they are raised by the corners
        // that are there already.
        const auto first = uint32_t(mesh.positions.size());
        for (const Vec3 corner : box->positions)
            mesh.positions.push_back(turn * (corner + Vec3{0, (way.Length() + beyond) / 2, 0}));
        for (const uint32_t index : box->indices) mesh.indices.push_back(first + index);
        // Fills in just the corners added now. Their bone is the one appended below, so its index
        // is the size of the list before that.
        mesh.influences.resize(mesh.positions.size(), {{uint16_t(renderer.bones.size())}, {1}});
        // The corners are in the bone's space already, so the default pose serves. There must be
        // one per bone, in the same order.
        mesh.bindPoses.emplace_back();
        renderer.bones.emplace_back(bone);
    }
}

}  // namespace game
