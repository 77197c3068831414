#pragma once

#include "engine/widgets/tween.h"

namespace game {

/// Darkens the screen and clears it again, with two alpha tweens.
class Fade : public engine::Component {
public:
    engine::Ref<engine::Tween> fadeInTween;
    engine::Ref<engine::Tween> fadeOutTween;

    /// To the picture.
    void FadeIn() { Play(fadeInTween, fadeOutTween); }
    /// To the solid colour.
    void FadeOut() {
        // Its end is clear, and what it clears would never get dark.
        if (fadeInTween) fadeInTween->ResetToBeginning();
        Play(fadeOutTween, fadeInTween);
    }

    static constexpr auto Fields() {
        return ListFields(engine::Field("fadeInTween", &Fade::fadeInTween),
                          engine::Field("fadeOutTween", &Fade::fadeOutTween));
    }

private:
    static void Play(const engine::Ref<engine::Tween>& tween, const engine::Ref<engine::Tween>& other) {
        if (other) other->SetEnabled(false);
        if (!tween) return;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
};

}  // namespace game
