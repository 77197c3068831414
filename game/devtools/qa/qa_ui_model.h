#pragma once

#include <string>

#include "engine/scene/component.h"

namespace game {

/// The module "QA_UI", which lies over the game for the whole run. It has no commands.
class QAUIModel {
public:
    static QAUIModel& Instance();

    const std::string moduleName = "QAUI";

    /// Lets the loading screen go, which was shown for this module.
    void Start();
};

/// At the root of its scene: starts it.
class QAUIRoot : public engine::Component {
protected:
    void Created() override { QAUIModel::Instance().Start(); }
};

}  // namespace game
