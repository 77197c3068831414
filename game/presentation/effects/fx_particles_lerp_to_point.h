/*
 * A component that finds its particle system by itself, while its target and its two times can be
 * set through the field list.
 */
#pragma once

#include "engine/core/routine.h"
#include "engine/particles/particles.h"

namespace game {

/// Gathers its particles at a point.
class FX_Particles_LerpToPoint : public engine::Component {
public:
    // Start puts the component's own object here if none is set.
    engine::Ref<engine::Object> lerpTarget;
    // In seconds.
    float pauseB4Lerp = 0;
    // At 0 the particles are put on the target in the first step.
    float lerpTime = 1;
    // Start overwrites whatever was set here before.
    engine::Ref<engine::ParticleSystem> particleSystem;

    engine::Routine LerpParticlesToPoint();

    static constexpr auto Fields() {
        using engine::Field;
        using Fx = FX_Particles_LerpToPoint;
        return ListFields(Field("lerpTarget", &Fx::lerpTarget), Field("pauseB4Lerp", &Fx::pauseB4Lerp),
                          Field("lerpTime", &Fx::lerpTime));
    }

protected:
    void Start() override;
};

}  // namespace game
