/*
 * Draws the particles of its own system onto a target, in a routine that Start begins. After an
 * optional pause it moves them in each frame, until the time is up or the system or the target is
 * gone.
 */
#include "game/presentation/effects/fx_particles_lerp_to_point.h"

#include "engine/core/clock.h"

namespace game {

using engine::Clock;

void FX_Particles_LerpToPoint::Start() {
    particleSystem = Get<engine::ParticleSystem>();
    if (!lerpTarget) {
        engine::Log::Error("FX has no set LerpTarget!");
        lerpTarget = object();
    }
    Run(LerpParticlesToPoint());
}

engine::Routine FX_Particles_LerpToPoint::LerpParticlesToPoint() {
    if (pauseB4Lerp > 0) co_await engine::Seconds(double(pauseB4Lerp));
    const double begin = Clock::Instance().GameTime();
    for (bool isOver = false; !isOver && particleSystem && lerpTarget;) {
        const float since = float(Clock::Instance().GameTime() - begin);
        // Set before the particles are moved, so the last round still runs and uses the full share
        // of 1.
        isOver = since > lerpTime;
        std::vector<engine::Vec3> positions = particleSystem->Positions();
        // The share applies to what is left of the way, not to the whole: 0.25 and then 0.5 leave
        // 0.75 * 0.5 = 0.375 of it.
        for (engine::Vec3& position : positions)
            position = Lerp(position, lerpTarget->Position(), since < lerpTime ? since / lerpTime : 1);
        particleSystem->SetPositions(positions);
        co_await engine::NextFrame();
    }
}

}  // namespace game
