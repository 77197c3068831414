/*
 * Turns the teleport events into fades and reports their ends: a request starts a tween of the
 * Fade beside it, and the tween's end dispatches the matching complete event. The picture first
 * fades to transparent when the view starts.
 */
#include "game/presentation/displays/fade_view.h"

#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"

namespace game {

using engine::Bind;

void FadeView::Start() {
    fade_ = Get<Fade>();
    if (!fade_ || !fade_->fadeInTween || !fade_->fadeOutTween)
        return engine::Log::Error("{} has no Fade with its two tweens", Name());
    // The ends are hooked up before the first fade begins, so that this one is reported too.
    fade_->fadeOutTween->onFinished.Add(Bind<&FadeView::OnSolid>(this));
    fade_->fadeInTween->onFinished.Add(Bind<&FadeView::OnTransparent>(this));
    FadeToTransparent();
    Dispatcher::Instance().AddListener(AdvEvent::TELEPORT_FADE_OUT, Bind<&FadeView::FadeToSolid>(this));
    Dispatcher::Instance().AddListener(AdvEvent::TELEPORT_FADE_IN, Bind<&FadeView::FadeToTransparent>(this));
}

void FadeView::FadeToSolid() { fade_->FadeOut(); }
void FadeView::FadeToTransparent() { fade_->FadeIn(); }
void FadeView::OnSolid() { Dispatcher::Instance().Dispatch(AdvEvent::TELEPORT_FADE_OUT_COMPLETE); }
void FadeView::OnTransparent() { Dispatcher::Instance().Dispatch(AdvEvent::TELEPORT_FADE_IN_COMPLETE); }

}  // namespace game
