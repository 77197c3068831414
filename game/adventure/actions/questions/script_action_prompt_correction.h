#pragma once

#include "game/adventure/actions/script_action_prompt.h"

namespace game {

/// "prompt_correction": one of up to four lines, by a number that may be the code of the last wrong answer. Two codes
/// have a message of their own, which also comes when the question before it has such an answer: what nobody heard
/// can't be corrected. In an assessment the right answer follows.
class ScriptActionPromptCorrection : public ScriptActionPrompt {
public:
    static constexpr std::string_view ActionKey = "prompt_correction";

    /// The spoken answer wasn't recognised.
    static constexpr int GENERIC = 999;
    /// The button wasn't held long enough.
    static constexpr int RECORD_INSTRUCTIONS = 1000;

    explicit ScriptActionPromptCorrection(const ScriptActionArguments& arguments);

    bool ValidateParams() override;
    bool Execute() override;
    void Abort() override;
    /// Reads the number's cell again.
    void Reset() override;

protected:
    Texts TextsOfLine() const override;
    void Clear() override;

private:
    /// The number of the line that is due.
    int DueIndex() const;
    /// Of the element before this one: what should have been answered. Empty when there is none.
    std::string RightAnswer() const;
    std::string SortedAnswer(const ScriptElementVO& sorting) const;
    /// Of a line that a cell names.
    std::string TextOf(std::string_view link) const;

    int displayIndex;
    List<std::shared_ptr<ScriptContentVO>> promptContent;
};

}  // namespace game
