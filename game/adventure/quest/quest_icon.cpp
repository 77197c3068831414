/*
 * Compares the state with the one each badge stands for, so a state without a badge, such as
 * Rewarded, turns all off.
 */
#include "game/adventure/quest/quest_icon.h"

namespace game {

void QuestIcon::SetObjectiveState(ObjectiveState state) {
    const auto show = [state](const engine::Ref<engine::Object>& badge, ObjectiveState shownIn) {
        if (badge) badge->SetActive(state == shownIn);
    };
    show(statusNew, ObjectiveState::New);
    show(statusUpdated, ObjectiveState::Updated);
    show(statusFinishedNotRewarded, ObjectiveState::FinishedNotRewarded);
}

}  // namespace game
