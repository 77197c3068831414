/*
 * Plays a star's arrival each time it is enabled. `Enabled` gathers the sound, the sprite and the
 * tweens of its own object afresh and starts `InitStar`, a routine that waits, shows the star and
 * plays the tweens. With `fxOnAnimStop` the effects are turned off first, and on again when no
 * tween is running any more.
 */
#include "game/presentation/displays/results/adventure_reward_star.h"

#include "game/core/store/globals.h"
#include "game/learning/prefs.h"

namespace game {

void AdventureRewardStar::Enabled() {
    sound_ = Get<engine::AudioSource>();
    picture_ = Get<engine::Sprite>();
    flyIn_.clear();
    for (engine::Tween* tween : object().GetAll<engine::Tween>()) flyIn_.push_back(tween);
    if (!sound_ || !picture_ || flyIn_.empty())
        engine::Log::Error("{} lacks the audio source, the tweens or the sprite of a star", Name());
    if (fxOnAnimStop) TurnFX(false);
    Run(InitStar());
}

engine::Routine AdventureRewardStar::InitStar() {
    if (sound_) sound_->Stop();
    // Hidden before the pause, or the star would stand there before it flies in.
    if (picture_) picture_->SetEnabled(false);
    if (initPause > 0) co_await engine::Seconds{initPause};
    if (sound_ && Globals::Instance().Get<bool>(Prefs::sfxEnabled)) sound_->Play();
    if (picture_) picture_->SetEnabled(true);
    for (const auto& tween : flyIn_) {
        if (!tween) continue;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
    if (!fxOnAnimStop) co_return;
    while (IsFlying()) co_await engine::NextFrame();
    TurnFX(true);
}

// A tween counts as flying while it is enabled, so one that never switches itself off would hold
// the effects back for good.
bool AdventureRewardStar::IsFlying() const {
    return std::ranges::any_of(flyIn_, [](const auto& tween) { return tween && tween->IsEnabled(); });
}

void AdventureRewardStar::TurnFX(bool on) {
    for (const auto& effect : fxSystems)
        if (effect) effect->SetActive(on);
}

}  // namespace game
