#pragma once

#include "engine/scene/component.h"

namespace game {

/// Fills the quest window with four made-up quests, of which the player gets three. For the scene "DemoQuests".
class QuestSceneTestSuiteRoot : public engine::Component {
protected:
    void Created() override;
    void Start() override;
};

}  // namespace game
