#pragma once

#include "game/adventure/actions/questions/script_action_input_base.h"

namespace game {

/// "feedback": how the player likes something, from 1 to 5, or 0 for no answer. It goes into the reports and scores
/// nothing, and the script goes on after a pause.
class ScriptActionFeedback : public ScriptActionInputBase {
public:
    static constexpr std::string_view ActionKey = "feedback";

    explicit ScriptActionFeedback(const ScriptActionArguments& arguments) : ScriptActionInputBase(arguments) {}

    bool ValidateParams() override { return true; }
    bool Execute() override;

private:
    void onAnswered(int rating) override;
    void onTimerComplete() { CleanUp(true); }

    bool timerStarted = false;
};

}  // namespace game
