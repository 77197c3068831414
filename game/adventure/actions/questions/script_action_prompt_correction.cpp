/*
 * Shows a correcting line after a question, or a fixed message when the spoken answer couldn't be
 * used. DueIndex settles which one is due from this action's own number and the answer kept in the
 * element before it. Execute and TextsOfLine both ask it, the first for the content and the second
 * for the text shown. In an assessment the right answer is read from the cells of the preceding
 * element and added to the line. The preceding element must therefore be the question itself.
 */
#include "game/adventure/actions/questions/script_action_prompt_correction.h"

#include "engine/text/text.h"
#include "game/adventure/actions/questions/script_action_input_sorting.h"
#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/text_ids.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/game_config_model.h"

namespace game {

using engine::text::Empty;
using engine::text::Split;

ScriptActionPromptCorrection::ScriptActionPromptCorrection(const ScriptActionArguments& arguments)
    : ScriptActionPrompt(arguments), displayIndex(arguments.params[0].Integer) {
    // Cells without a line are passed over, so the number counts the lines present and not the
    // cells.
    for (size_t i = 1; i < arguments.params.size(); ++i)
        if (const auto line = arguments.params[i].ScriptContent()) promptContent.push_back(line);
}

bool ScriptActionPromptCorrection::ValidateParams() {
    return displayIndex == GENERIC || displayIndex == RECORD_INSTRUCTIONS ||
           (displayIndex >= 0 && size_t(displayIndex) < promptContent.size());
}

// DoExecute calls this before it validates a repeated run, so a number that has changed since is
// checked before Execute uses it as an index.
void ScriptActionPromptCorrection::Reset() {
    ScriptActionPrompt::Reset();
    if (const auto element = scriptElement.lock())
        displayIndex = ScriptActionFactory::ReadParam(*element, 0, element->actionParam1Str, ScriptActionParamType::Int)
                           .Integer;
}

// An unheard answer overrides the number: with 1 in the cell and 999 as the answer, 999 is due.
// With 2 as the answer, or none, it stays 1.
int ScriptActionPromptCorrection::DueIndex() const {
    const auto asked = getNextElement(-1);
    const int answer = asked && asked->actionIsInput() ? asked->actionData.value_or(displayIndex) : displayIndex;
    return ScriptActionInputBase::IsUnheard(answer) ? answer : displayIndex;
}

bool ScriptActionPromptCorrection::Execute() {
    const int index = DueIndex();
    const bool isFixed = ScriptActionInputBase::IsUnheard(index);
    // The fixed messages have no content, so an empty one stands in for the code that reads
    // `content`; TextsOfLine replaces its text. Otherwise the index is within the list, as
    // ValidateParams has passed.
    content = isFixed ? std::make_shared<ScriptContentVO>() : promptContent[size_t(index)];
    if (targetActor) speakerMale = targetActor->isMale();
    // A line addressed to nobody in particular is taken as spoken to the player.
    targetMale = content->targetActor ? content->targetActor->isMale() : GameConfigModel::Instance().isMale();
    Show();
    return true;
}

ScriptActionPrompt::Texts ScriptActionPromptCorrection::TextsOfLine() const {
    const int index = DueIndex();
    std::string text = content->textByKind(speakerMale, targetMale);
    if (ScriptActionInputBase::IsUnheard(index))
        text = ExpressionEngine::Instance().getStringValue(index == GENERIC ? TextIds::unrecognizedVoiceChoice
                                                                            : TextIds::voiceHoldMicButton);
    else if (AdvModel::Instance().IsAssessment())
        text += RightAnswer();
    return {text, text};
}

std::string ScriptActionPromptCorrection::RightAnswer() const {
    const auto asked = getNextElement(-1);
    if (!asked) return {};
    // Choice and word scramble questions keep their right answer in the second cell; sorting has
    // categories there and needs its own reading.
    return asked->actionStr == ScriptActionInputSorting::ActionKey ? SortedAnswer(*asked)
                                                                   : TextOf(asked->actionParam2Str);
}

std::string ScriptActionPromptCorrection::SortedAnswer(const ScriptElementVO& sorting) const {
    const auto categories = Split(sorting.actionParam2Str, "|", Empty::Drop);
    // A double bar parts the groups and a single one the words within a group: "a|b||c" is the
    // group of a and b, then the group of c. Groups belong to the categories by place.
    const auto groups = Split(sorting.actionParam3Str, "||", Empty::Drop);
    List<std::string> lines;
    for (size_t i = 0; i < std::min(categories.size(), groups.size()); ++i) {
        List<std::string> words;
        for (const std::string& link : Split(groups[i], "|", Empty::Drop)) words.push_back(TextOf(link));
        lines.push_back(TextOf(categories[i]) + ": " + engine::text::Join(words, ", "));
    }
    return engine::text::Trim(engine::text::Join(lines, "\n"));
}

std::string ScriptActionPromptCorrection::TextOf(std::string_view link) const {
    // The id ends at the first '@'; without one, find gives npos and substr keeps the whole link.
    const std::string_view id = link.substr(0, link.find('@'));
    return id.empty() ? "" : AdvModel::Instance().getScriptContentByID(id)->textByKind(speakerMale, targetMale);
}

void ScriptActionPromptCorrection::Clear() {
    AdvModel::Instance().ClearSubtitle();
    Dispatcher::Instance().Dispatch(AdvEvent::PROMPT_COMPLETE);
}

void ScriptActionPromptCorrection::Abort() {
    // Copied first, so that the second Close doesn't depend on what the base's Abort leaves in
    // `thePopup`.
    const auto popup = thePopup;
    ScriptActionPrompt::Abort();
    // The second time it doesn't wait for the popup's way out.
    if (popup) popup->Close();
}

}  // namespace game
