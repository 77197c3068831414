/*
 * Connects the end of the fade at creation, so that FadeOut just has to switch the tween on.
 */
#include "game/ui/loading_screen.h"

namespace game {

void LoadingScreen::Created() {
    if (auto* fade = Get<engine::TweenAlpha>()) fade->onFinished.Add(engine::Bind<&LoadingScreen::OnFinished>(this));
}

void LoadingScreen::FadeOut() {
    if (auto* fade = Get<engine::TweenAlpha>()) fade->SetEnabled(true);
}

}  // namespace game
