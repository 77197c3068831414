#pragma once

#include "game/adventure/records/goal_vo.h"

namespace game {

struct ITestAmbientAnimationVO;

/// A movement that somebody, or a thing of the scene, repeats for as long as its condition holds.
class AmbientAnimationVO : public Adv::BaseVO {
public:
    std::string goalStr;
    /// The spot that holds the movement.
    std::string animation;
    std::string actorStr;
    std::string conditional;
    std::string onLoopActionExpr;
    /// The spot where the actor must stand for it; empty for anywhere.
    std::string actorLocation;
    std::string nextAnimStr;

    std::weak_ptr<GoalVO> goal;
    std::shared_ptr<ActorVO> actor;
    std::weak_ptr<AmbientAnimationVO> nextAnim;
    engine::Ref<engine::Object> animationSpotObject;

    /// See `test_builders.h`.
    static ITestAmbientAnimationVO ID(std::string id);

    bool isValid() const;
    void performOnLoopActions();

    void ResolveData() override;
    std::string ToString() const override;

    static constexpr auto Fields();
};

}  // namespace game
