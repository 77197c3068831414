#pragma once

#include "game/adventure/actions/questions/script_action_input_base.h"

namespace game {

/// "input_choice": one right answer among wrong ones. After a wrong one its number is in the script variable
/// "LAST_INCORRECT_ANSWER_INDEX", for the correction that may follow.
class ScriptActionInputChoice : public ScriptActionInputBase {
public:
    static constexpr std::string_view ActionKey = "input_choice";

    explicit ScriptActionInputChoice(const ScriptActionArguments& arguments);

    bool ValidateParams() override { return correctAnswer && !incorrectAnswers.empty(); }
    bool Execute() override;

private:
    std::string Respond() override;
    void OnRecorded() override;
    std::string AnswerText() const override;
    std::string AnswerId() const override;
    /// None for an answer that wasn't understood.
    const ScriptContentVO* ChosenAnswer() const;

    std::shared_ptr<ScriptContentVO> correctAnswer;
    /// Their places are the codes of their answers.
    Lines incorrectAnswers;
    bool doShuffle;
    /// Outside of the play modes the question always looks the same.
    const int seed_;
};

}  // namespace game
