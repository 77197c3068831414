#pragma once

#include "game/adventure/actions/questions/script_action_input_base.h"

namespace game {

/// "input_wordscramble": a sentence in the wrong order, maybe with words too many.
class ScriptActionInputWordScramble : public ScriptActionInputBase {
public:
    static constexpr std::string_view ActionKey = "input_wordscramble";

    explicit ScriptActionInputWordScramble(const ScriptActionArguments& arguments);

    /// Not with tiles that can't make the sentence: nobody would get past it.
    bool ValidateParams() override;
    bool Execute() override;

private:
    std::string Respond() override;
    void OnRecorded() override;
    std::string AnswerText() const override;
    std::string AnswerId() const override { return correctAnswer->id(); }

    std::shared_ptr<ScriptContentVO> correctAnswer;
    Lines words;
    Lines distractors;
};

}  // namespace game
