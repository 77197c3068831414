#pragma once

#include "engine/scene/object.h"
#include "game/ui/tutorial/tutorial_model.h"

namespace game {

/// At the root of the scene "Tutorial": starts the module.
class TutorialRoot : public engine::Component {
protected:
    void Created() override { TutorialModel::Instance().Start(); }
    void Destroyed() override { TutorialModel::Instance().RemoveCommands(); }
};

}  // namespace game
