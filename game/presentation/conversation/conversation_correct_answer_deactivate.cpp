/*
 * Runs one effect from switching on to its end: hides the listed objects, waits until no particle
 * system is alive, brings the objects back, switches itself off and calls `effectComplete`.
 * `isRunning_` tells Disabled whether the end came from outside, in which case it does the rest of
 * that work itself.
 */
#include "game/presentation/conversation/conversation_correct_answer_deactivate.h"

#include "engine/core/log.h"

namespace game {

using engine::NextFrame;

void ConversationCorrectAnswerDeactivate::Enabled() {
    if (fx.empty()) return engine::Log::Error("CorrectAnswer Parent missing ParticleSystem assignment");
    isRunning_ = true;
    Run(WaitForFXToDie());
}

void ConversationCorrectAnswerDeactivate::Disabled() {
    if (!std::exchange(isRunning_, false)) return;
    ToggleObjectsOn();
    // Else it would play again as soon as its page shows the next time.
    object().SetActive(false);
    std::exchange(effectComplete, nullptr)();
}

engine::Routine ConversationCorrectAnswerDeactivate::WaitForFXToDie() {
    ToggleObjectsOff();
    co_await NextFrame();
    bool dead = false;
    while (!dead) {
        // A reference that is empty counts as finished.
        dead = std::ranges::none_of(fx, [](const auto& effect) { return effect && effect->Alive(); });
        co_await NextFrame();
    }
    ToggleObjectsOn();
    co_await NextFrame();
    // Must come before the object is switched off, or Disabled would take this for an interruption
    // and call back too.
    isRunning_ = false;
    object().SetActive(false);
    // It may start the next run.
    std::exchange(effectComplete, nullptr)();
}

void ConversationCorrectAnswerDeactivate::ToggleObjectsOff() {
    objToRestore_.clear();
    for (const auto& hidden : objToHideTemporarily) {
        // What was off already isn't noted, so it stays off afterwards.
        if (!hidden || !hidden->IsActiveSelf()) continue;
        hidden->SetActive(false);
        objToRestore_.push_back(hidden);
    }
}

void ConversationCorrectAnswerDeactivate::ToggleObjectsOn() {
    // Empties the list first, so a second call in the same run does nothing.
    for (const auto& hidden : std::exchange(objToRestore_, {}))
        if (hidden) hidden->SetActive(true);
}

}  // namespace game
