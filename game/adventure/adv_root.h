#pragma once

#include "game/adventure/adv_model.h"

namespace game {

/// On "Adventure_Root", the module's root: starts the adventure that was chosen, and serves the console while it runs.
/// One that can't be started is left again.
class AdvRoot : public engine::Component {
protected:
    void Created() override;
    void Destroyed() override;
    void Quit() override;

private:
    /// False for one that came while another activity ran.
    bool isRunning_ = false;
};

/// At the root of a place that is a scene of its own: starts the whole game around it.
class AdventureTestRoot : public engine::Component {
protected:
    void Created() override { AdvModel::Instance().QA_StartTestAdventure(); }
};

}  // namespace game
