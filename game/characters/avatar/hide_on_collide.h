#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/contact_target.h"

namespace game {

/// A trigger that hides whoever has a `HideSkinnedMeshes` while they are inside.
class HideOnCollide : public engine::Component, public engine::ContactTarget {
public:
    void OnEnter(engine::Collider& other) override;
    void OnInside(engine::Collider& other) override;
    void OnLeave(engine::Collider& other) override;

protected:
    void PhysicsStep() override;
    void Disabled() override;

private:
    /// Of physics steps without a word of the collider.
    static constexpr int kThreshold = 1;
    struct Inside {
        engine::Ref<engine::Collider> collider;
        int silentSteps = 0;
    };
    void Release(const engine::Ref<engine::Collider>& collider);

    std::vector<Inside> currentObjects_;
};

}  // namespace game
