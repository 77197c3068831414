/*
 * Keeps a list of what is switched on and, once `Begin` has bound its step to the animators'
 * phase, hands the frame's time to those still listed.
 */
#include "engine/animation/animators.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"

namespace engine {

Animators& Animators::Instance() { return Single<Animators>(); }
void Animators::Begin() { FrameSteps::Add(FramePhase::Animators, Bind<&Animators::Step>(this)); }

void Animators::Add(Animating& animating) { on_.emplace_back(animating); }
void Animators::Remove(const Animating& animating) {
    // Entries whose object is gone are swept out here as well, whoever is being removed.
    std::erase_if(on_, [&](const Ref<Animating>& on) { return !on || on == &animating; });
}

void Animators::Step() {
    // Notices may switch others on and off.
    const std::vector<Ref<Animating>> now = on_;
    for (const Ref<Animating>& animating : now)
        if (animating && std::ranges::find(on_, animating) != on_.end())
            Guarded("Animate", [&] { animating->Animate(Clock::Instance().Frame()); });
}

}  // namespace engine
