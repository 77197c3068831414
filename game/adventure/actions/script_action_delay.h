/*
 * Keeps the waiting time from the first cell for the run to use.
 */
#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "delay": waits so many seconds by the clock.
class ScriptActionDelay : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "delay";

    explicit ScriptActionDelay(const ScriptActionArguments& arguments) : delayTime(arguments.params[0].Float) {}

    // Zero is allowed; an expression without a number reads as the lowest float and is refused
    // here.
    bool ValidateParams() override { return delayTime >= 0; }
    bool Execute() override;

private:
    float delayTime;
};

}  // namespace game
