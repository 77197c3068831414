/*
 * Plays the object's sound and fills the star bar from empty over a tenth of a second, one step a
 * frame.
 */
#include "game/services/engagement/review_feedback_5_star_fx.h"

#include "engine/audio/audio_source.h"
#include "engine/core/clock.h"

namespace game {

void ReviewFeedback5StarFX::GiveFeedback() {
    if (auto* sound = Get<engine::AudioSource>()) sound->Play();
    if (!fiveStarSlider) return;
    fiveStarSlider->object().SetActive(true);
    Run(Fill());
}

engine::Routine ReviewFeedback5StarFX::Fill() {
    constexpr float kSeconds = 0.1f;
    for (float value = 0; value <= 1; value += engine::Clock::Instance().Frame() / kSeconds) {
        // Checked again after each wait, since the bar may have gone in the meantime.
        if (!fiveStarSlider) co_return;
        fiveStarSlider->SetValue(value);
        co_await engine::NextFrame();
    }
}

}  // namespace game
