/*
 * Passes the tutorial service's blocking state on to the blocker object, once at the start and
 * again at each change event.
 */
#include "game/ui/popups/block_clicks_view.h"

#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "game/ui/tutorial/tutorial_service_event.h"

namespace game {

void BlockClicksView::Start() {
    Dispatcher::Instance().AddListener(TutorialServiceEvent::BLOCK_CLICKS_CHANGED,
                                       engine::Bind<&BlockClicksView::OnBlockClicksChanged>(this));
    // The event tells only of changes, so a state that was set before this view started has to be
    // read here.
    OnBlockClicksChanged();
}

void BlockClicksView::OnBlockClicksChanged() { SetBlocking(TutorialService::Instance().blockClicks()); }

void BlockClicksView::SetBlocking(bool block) {
    if (blocker) engine::widgets::SetActive(*blocker, block);
}

}  // namespace game
