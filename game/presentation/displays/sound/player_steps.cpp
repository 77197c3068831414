#include "game/presentation/displays/sound/player_steps.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/render/mesh.h"
#include "engine/scene/world.h"
#include "game/characters/animation/actor_hash_ids.h"
#include "game/core/common_tags.h"
#include "game/ui/effect_sounds.h"

namespace game {

using engine::Vec3;

namespace {

/// Metres that a foot may be off what it stands on.
constexpr float kNear = 0.1f;
/// What is lower lies on the ground, as a path does.
constexpr float kFlat = 0.1f;
/// Metres between two steps: who turns on the spot makes less, and who is put elsewhere more.
constexpr float kShortest = 0.2f, kLongest = 3;
/// `effects/step_stone_1` and so on.
constexpr int kSounds = 4;

/// Which side of the line from `a` to `b` is it on, seen from above?
float Side(Vec3 point, Vec3 a, Vec3 b) { return (b.x - a.x) * (point.z - a.z) - (b.z - a.z) * (point.x - a.x); }

bool IsOutlined(const engine::Mesh& mesh, Vec3 point) {
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vec3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                   c = mesh.positions[mesh.indices[i + 2]];
        const float ab = Side(point, a, b), bc = Side(point, b, c), ca = Side(point, c, a);
        if ((ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0)) return true;
    }
    return false;
}

bool LiesUnder(const engine::MeshRenderer& thing, Vec3 position) {
    const Vec3 point = thing.object().ToLocal(position);
    const engine::Bounds box = thing.LocalBounds();
    if (point.x < box.min.x || point.x > box.max.x || point.z < box.min.z || point.z > box.max.z ||
        point.y < box.min.y - kNear || point.y > box.max.y + kNear)
        return false;
    return box.Size().y > kFlat || !thing.mesh || IsOutlined(*thing.mesh, point);
}

}  // namespace

const std::string& PlayerSteps::GroundAt(Vec3 position) const {
    static const std::string kStone = "stone", kWood = "wood", kGrass = "grass";
    for (const engine::MeshRenderer* thing : object().GetAllBelow<engine::MeshRenderer>())
        for (const auto& [names, kind] : {std::pair(&stone, &kStone), {&wood, &kWood}, {&grass, &kGrass}})
            if (std::ranges::count(*names, thing->Name()) > 0 && LiesUnder(*thing, position)) return *kind;
    return ground;
}

void PlayerSteps::Frame() {
    if (!figure_ || !figure_->object().IsActive()) {
        const engine::Object* player = engine::World::Instance().FindWithTag(CommonTags::Player);
        figure_ = player ? player->GetBelow<engine::Animator>() : nullptr;
        if (!figure_) return;
    }
    const engine::AnimatorStateInfo state = figure_->State();
    const int half = int(std::floor(state.normalizedTime * 2));
    if (state.fullPath != ActorHashIDs::locomotionState || half == half_) return;
    half_ = half;
    const Vec3 position = figure_->object().Position();
    const float way = Distance(std::exchange(last_, position), position);
    if (way < kShortest || way > kLongest) return;
    count_ = count_ % kSounds + 1;
    EffectSounds::Instance().PlayBeside(engine::Format("step_{}_{}", GroundAt(position), count_));
}

}  // namespace game
