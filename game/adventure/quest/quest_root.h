#pragma once

#include "game/adventure/quest/quest_model.h"

namespace game {

/// On "Quest_Root", with the quest's views.
class QuestRoot : public engine::Component {
protected:
    void Created() override { QuestModel::Instance().Start(object()); }
};

}  // namespace game
