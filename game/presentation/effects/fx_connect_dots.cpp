/*
 * Switches the looping of its particles on, moves the object from dot to dot in a routine, and
 * switches the looping off after the last round. Disabling stops the routine, and enabling begins
 * again with the first dot.
 */
#include "game/presentation/effects/fx_connect_dots.h"

#include "engine/core/clock.h"
#include "engine/particles/particles.h"

namespace game {

void FX_ConnectDots::Enabled() {
    SetLoop(true);
    if (!dots.empty()) run_ = Run(ConnectTheDots());
}

void FX_ConnectDots::Disabled() {
    run_.Stop();
    isDone = false;
}

void FX_ConnectDots::SetLoop(bool loop) {
    if (auto* particles = Get<engine::ParticleSystem>()) particles->loop = loop;
}

engine::Routine FX_ConnectDots::ConnectTheDots() {
    for (int loop = 0; loop < numOfLoops; ++loop) {
        for (size_t dot = 0; dot < dots.size(); ++dot) {
            const engine::Vec3 start = object().Position();
            // With a speed of 2 and a distance of 4 the rate is 0.5, so this way takes two seconds
            // however far the dot really is. There must be a distance for each dot, since at()
            // throws without one.
            const float rate = speed / distance.at(dot);
            for (float part = 0; part < 1;) {
                part += engine::Clock::Instance().Frame() * rate;
                if (dots[dot]) object().SetPosition(Lerp(start, dots[dot]->Position(), part));
                co_await engine::NextFrame();
            }
        }
    }
    isDone = true;
    SetLoop(false);
}

}  // namespace game
