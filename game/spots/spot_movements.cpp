/*
 * Walks the art spots below its object once, at creation, and gives those with a goal animation
 * label an animator whose single state plays one clip. The clip is looked up by the spot's id or
 * by the name that the map puts in its place.
 */
#include "game/spots/spot_movements.h"

#include "engine/animation/animator.h"
#include "game/characters/animation/animation_properties.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

void SpotMovements::Created() {
    for (const ArtCodeContract* spot : object().GetAllBelow<ArtCodeContract>(true)) {
        const bool isTriggered = spot->label == ArtLabels::GoalTriggeredAnimation;
        if (!isTriggered && spot->label != ArtLabels::GoalAmbientAnimation) continue;
        const auto named = names.find(spot->id);
        const std::string& name = named == names.end() ? spot->id : named->second;
        const engine::AnimationClip* clip = clips ? clips->Find(name) : nullptr;
        // Having no clip set at all ends here too: the spot is warned of and left without an
        // animator, and the loop goes on.
        if (!clip) {
            engine::Log::Warning("There is no clip {} for the spot {}", name, spot->Name());
            continue;
        }
        auto controller = std::make_shared<engine::AnimatorController>();
        controller->name = name;
        engine::AnimatorController::State& state = controller->layers.emplace_back().states.emplace_back();
        state.name = state.clip = name;
        // It holds the movement, and moves nothing itself.
        auto& animator = spot->object().Add<engine::Animator>();
        animator.SetEnabled(false);
        animator.clips = clips;
        animator.SetController(std::move(controller));
        // Triggered spots also carry the clip's length; ambient ones don't.
        if (isTriggered) spot->object().Add<AnimationProperties>().animationLength = clip->length;
    }
}

}  // namespace game
