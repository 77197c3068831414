#pragma once

#include <array>

#include "engine/animation/clip.h"
#include "game/adventure/records/ambient_animation_vo.h"
#include "game/characters/animation/animation_properties.h"

namespace game {

enum class ActorAnimateType { AMBIENT, TRIGGERED };
constexpr auto EnumMembers(ActorAnimateType) {
    return std::array{engine::EnumMember{"AMBIENT", 0}, engine::EnumMember{"TRIGGERED", 1}};
}

/// A movement for an actor: one to repeat while standing at its spot, or to play once.
struct ActorAnimateParams {
    ActorAnimateType type = ActorAnimateType::AMBIENT;
    std::shared_ptr<ActorVO> actor;
    std::shared_ptr<const engine::AnimationClip> clip;
    /// None for `TRIGGERED`.
    std::shared_ptr<AmbientAnimationVO> ambientAnimVO;
    /// Of the spot that holds the movement, or none.
    engine::Ref<AnimationProperties> properties;
};

struct ActorAudioParams {
    std::string audioURL;
    std::shared_ptr<ActorVO> actor;
};

}  // namespace game
