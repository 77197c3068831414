#pragma once

#include "game/learning/quest/quest_model.h"

namespace game {

/// On "Quest_Root", with the quest's views.
class QuestRoot : public engine::Component {
protected:
    void Created() override { QuestModel::Instance().Start(object()); }
};

}  // namespace game
