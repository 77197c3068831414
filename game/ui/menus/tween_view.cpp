/*
 * Plays a tween on an object each time an event is raised, then works through the list of actions
 * in order. `Start` hides the object only after a tween was found; without one it logs an error
 * and leaves the object as it is.
 */
#include "game/ui/menus/tween_view.h"

#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"

namespace game {

void TweenView::Start() {
    if (!tween) tween = Get<engine::Tween>();
    if (!tween) return engine::Log::Error("{} has no tween", Name());
    tween->onFinished.Add(engine::Bind<&TweenView::OnFinished>(this));
    Dispatcher::Instance().AddListener(eventName, engine::Bind<&TweenView::Listener>(this));
    engine::widgets::SetActive(object(), false);
}

void TweenView::Listener() {
    if (!tween) return;
    // Rewound before the object is shown, so that the end of an earlier run isn't seen.
    tween->ResetToBeginning();
    engine::widgets::SetActive(object(), true);
    tween->PlayForward();
}

void TweenView::OnFinished() {
    // A copy, because a dispatched event may run code that changes the list during the loop.
    const std::vector<AfterTweenActions> actions = onTweenFinish;
    for (const auto& [action, data] : actions) {
        switch (action) {
            case AfterTweenOptions::CHANGE_VISIBILITY:
                engine::widgets::SetActive(object(), false);
                break;
            case AfterTweenOptions::FIRE_EVENT:
                if (data.empty())
                    engine::Log::Warning("No event to fire");
                else
                    Dispatcher::Instance().Dispatch(data);
                break;
            default:
                engine::Log::Warning("Invalid option for tween finished: {}", int(action));
        }
    }
}

}  // namespace game
