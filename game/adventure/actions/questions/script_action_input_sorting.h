#pragma once

#include "game/adventure/actions/questions/script_action_input_base.h"

namespace game {

/// "input_sorting": words for categories, and some that belong to none.
class ScriptActionInputSorting : public ScriptActionInputBase {
public:
    static constexpr std::string_view ActionKey = "input_sorting";

    static constexpr std::string_view DISTRACTOR = "distractors";
    // Where the page puts its verdict: from a word to its category, and from a category to the words that are wrong
    // there.
    static constexpr std::string_view SORTING_CORRECT_WORDS = "adventure.correctlySortedWords";
    static constexpr std::string_view SORTING_INCORRECT_WORDS = "adventure.incorrectlySortedWords";

    explicit ScriptActionInputSorting(const ScriptActionArguments& arguments);

    bool ValidateParams() override { return question && !words.empty(); }
    bool Execute() override;

private:
    std::string Respond() override;
    std::string AnswerText() const override;

    /// By the category's title, then the distractors.
    Dictionary<std::string, Lines> sortedWords;
    Dictionary<std::string, std::shared_ptr<ScriptContentVO>> titles;
    /// Of all categories.
    Lines words;
};

}  // namespace game
