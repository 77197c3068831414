#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "dummy": ends at once, for an element of which only the condition and the completion matter.
class ScriptActionDummy : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "dummy";

    explicit ScriptActionDummy(const ScriptActionArguments&) {}

    bool ValidateParams() override { return true; }
    bool Execute() override {
        Finish();
        return true;
    }
};

}  // namespace game
