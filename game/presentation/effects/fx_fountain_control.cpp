/*
 * Switches on the children that hold a particle system, one by one in a routine, and repeats this.
 * Start gathers them and begins the first run. Frame begins another once isPlaying is off and
 * either playAt has passed or a run is asked for by hand; the routine sets all three anew at its
 * end.
 */
#include "game/presentation/effects/fx_fountain_control.h"

#include "engine/core/clock.h"
#include "engine/particles/particles.h"
#include "game/presentation/effects/chance.h"

namespace game {

using engine::Clock;

void FX_FountainControl::Start() {
    playAt = Clock::Instance().GameTime() + double(playEvery);
    fountainList.clear();
    for (engine::Object* child : object().Children())
        if (child->Get<engine::ParticleSystem>()) fountainList.emplace_back(child);
    PlayFountain();
}

void FX_FountainControl::Frame() {
    if (!isPlaying && Clock::Instance().GameTime() > playAt) PlayFountain();
    if (!isPlaying && reActivateManually) PlayFountain();
}

void FX_FountainControl::PlayFountain() {
    if (!randomizeFountain) return PlayFountain(delayInterval, skipFounts, reversePlay);
    // About 65 runs in 100 wait less than 0.1 seconds between fountains, the others 0.1 to 0.5.
    const float delay = Chance(0, 1) >= 0.35f ? Chance(0, 0.1f) : Chance(0.1f, 0.5f);
    // Four runs in five take every fountain. The others step by 2 to 4: a draw of 1.7 gives 2 + 1
    // = 3, and the limit of 4 catches a draw that comes out as 3.
    const int skip = Chance(0, 1) >= 0.2f ? 1 : std::min(4, 2 + int(Chance(0, 3)));
    PlayFountain(delay, skip, Chance(0, 1) >= 0.5f);
}

void FX_FountainControl::PlayFountain(float delay, int skip, bool reverse) { Run(RunFountain(delay, skip, reverse)); }

engine::Routine FX_FountainControl::RunFountain(float delay, int skip, bool reverse) {
    if (fountainList.empty()) co_return;
    isPlaying = true;
    // A skip of 0 or less would keep the loop below from moving on, so the step is at least 1.
    const int count = int(fountainList.size()), step = std::max(skip, 1);
    // With five fountains and a step of 2 this takes 0, 2, 4, or in reverse 4, 2, 0. A negative
    // delay starts none.
    for (int i = 0; i < count && delay >= 0; i += step) {
        // All at once have no order.
        const auto& fountain = fountainList[size_t(reverse && delay > 0 ? count - 1 - i : i)];
        if (fountain) fountain->SetActive(true);
        if (delay > 0) co_await engine::Seconds(double(delay));
    }
    isPlaying = false;
    playAt = Clock::Instance().GameTime() + double(playEvery);
    reActivateManually = false;
}

}  // namespace game
