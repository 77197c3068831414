#pragma once

#include "engine/scene/object.h"
#include "game/adventure/quest/active_quest.h"

namespace game {

/// The badges of a quest's icon: at most one shows. Any may be missing.
class QuestIcon : public engine::Component {
public:
    engine::Ref<engine::Object> statusNew, statusUpdated, statusFinishedNotRewarded;

    void SetObjectiveState(ObjectiveState state);

    static constexpr auto Fields() {
        return ListFields(engine::Field("statusNew", &QuestIcon::statusNew),
                          engine::Field("statusUpdated", &QuestIcon::statusUpdated),
                          engine::Field("statusFinishedNotRewarded", &QuestIcon::statusFinishedNotRewarded));
    }
};

}  // namespace game
