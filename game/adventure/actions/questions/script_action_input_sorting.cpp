/*
 * Asks the player to sort words into categories, and writes the outcome down as text. The
 * constructor pairs titles with word groups by place and keeps the distractors under a reserved
 * title in the same dictionary. Execute hands these to the page, and after a wrong answer Respond
 * reads back from the store which words the page found misplaced. No recording is played for
 * either outcome, as Respond gives an empty address.
 */
#include "game/adventure/actions/questions/script_action_input_sorting.h"

#include "engine/core/log.h"
#include "engine/text/text.h"

namespace game {

using engine::Log;
using engine::text::Join;

ScriptActionInputSorting::ScriptActionInputSorting(const ScriptActionArguments& arguments)
    : ScriptActionInputBase(arguments) {
    const Lines& categories = arguments.params[1].ScriptContents;
    const List<Lines>& groups = arguments.params[2].categories;
    if (categories.size() != groups.size())
        Log::Warning("Sorting categories ({}) does not match word groups ({})", categories.size(), groups.size());
    // Unequal lists are cut to the shorter one: three titles with two groups make two categories.
    for (size_t i = 0; i < std::min(categories.size(), groups.size()); ++i) {
        const std::string title = categories[i]->textInstructed(true, true);
        // Titles are keys, so the first of two equal ones wins, and the reserved distractor title
        // can't be a category. The skipped group's words stay out of `words` too, which keeps both
        // collections in step.
        if (sortedWords.Has(title) || title == DISTRACTOR) {
            Log::Warning("Two sorting categories are the same");
            continue;
        }
        sortedWords[title] = groups[i];
        titles[title] = categories[i];
        words.insert(words.end(), groups[i].begin(), groups[i].end());
    }
    // This entry exists even when there are no distractors, and Execute relies on that when it
    // dereferences the result of Find.
    sortedWords[DISTRACTOR] = arguments.params[3].ScriptContents;
}

bool ScriptActionInputSorting::Execute() {
    ScriptActionInputBase::Execute();
    ConversationUIParams params = NewParams(ConversationUIMode::SORTING);
    params.sortingAnswers = sortedWords;
    params.sortingTitles = titles;
    params.correctAnswers = words;
    params.incorrectAnswers = *sortedWords.Find(DISTRACTOR);
    params.shuffle = true;

    const std::string text = Question().textInstructed(ActorIsMale(), params.playerIsMale);
    Show(std::move(params), text);
    SayQuestion(text);
    return true;
}

std::string ScriptActionInputSorting::Respond() {
    if (isCorrectAnswer()) {
        List<std::string> known;
        // The distractors are in this dictionary as well, so a right answer teaches their words
        // too.
        for (const auto& [title, group] : sortedWords)
            for (const auto& word : group) known.push_back(word->textInstructed(PlayerIsMale(), ActorIsMale()));
        LearnWords(Join(known, " "));
        return {};
    }
    List<std::string> wrong;
    const auto sorted = Globals::Instance().Get<Dictionary<std::string, List<std::string>>>(SORTING_INCORRECT_WORDS);
    // The mistakes become one string, such as "Animals:red,blue;Colours:cat", where the words
    // after a title are those wrongly put there.
    for (const auto& [title, misplaced] : *sorted) wrong.push_back(title + ":" + Join(misplaced, ","));
    AddIncorrectAnswer(Question().textInstructed(ActorIsMale(), PlayerIsMale()), Join(wrong, ";"));
    return {};
}

std::string ScriptActionInputSorting::AnswerText() const {
    List<std::string> categories;
    for (const auto& [title, group] : sortedWords) {
        List<std::string> texts;
        // The distractors' title stays in the text but without words, as "distractors:", because
        // they belong to no category.
        if (title != DISTRACTOR)
            for (const auto& word : group) texts.push_back(word->textInstructed(PlayerIsMale(), ActorIsMale()));
        categories.push_back(title + ":" + Join(texts, ","));
    }
    return Join(categories, ";");
}

}  // namespace game
