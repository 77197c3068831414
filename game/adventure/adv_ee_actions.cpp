/*
 * Carries out the actions that an adventure's sheet can call in its expressions. Table pairs their
 * names with static handlers, whose own arguments start at index 1 and which answer with a truth
 * value. popup and the two conditional actions call the expression engine again, so one evaluation
 * can run inside another. rewind and ffwd meet in setExprPtr, which moves the active goal's script
 * and runs the element there before it returns.
 */
#include "game/adventure/adv_ee_actions.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/bool_parser.h"
#include "game/core/store/text_ids.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/game_config_model.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::Log;
using enum ExpressionOptions;

namespace {

using Result = std::optional<ExpressionResult>;

ExpressionResult Outcome(bool value) { return {.boolResult = value}; }

// Empty text counts as 0, which setExprPtr then refuses with a warning, while text that is no
// number throws. The test asks whether there is a number at all, so 0 gets through.
int Steps(const std::string& text) {
    const auto steps = text.empty() ? 0 : engine::text::ParseInt(text);
    if (!steps) throw ExpressionError(engine::Format("{} is no whole number", text));
    return *steps;
}

}  // namespace

std::shared_ptr<const EEActions> AdvEEActions::Table() {
    // Built at the first call and shared from then on. It is const, so no holder can change it for
    // the others.
    static const auto kTable = Share(EEActions{{"popup", Bind<&AdvEEActions::popup>()},
                                               {"set_global", Bind<&AdvEEActions::set_global>()},
                                               {"show_next_goal", Bind<&AdvEEActions::show_next_goal>()},
                                               {"rewind", Bind<&AdvEEActions::rewind>()},
                                               {"ffwd", Bind<&AdvEEActions::ffwd>()},
                                               {"if_input_correct", Bind<&AdvEEActions::if_input_correct>()},
                                               {"if_global_matches", Bind<&AdvEEActions::if_global_matches>()}});
    return kTable;
}

Result AdvEEActions::popup(const EEArguments& args) {
    std::string message = args[1];
    // The sign anywhere in the text makes it an expression. Plain text with an @ in it that leads
    // to no record gives an error and no popup.
    if (message.contains('@')) {
        const auto result = ExpressionEngine::Instance().tryEvaluate(message, ANY);
        const auto record = result ? result->voResult : nullptr;
        if (!record) {
            Log::Error("Could not parse popup content from Expression Engine, original expression: {}", message);
            return Outcome(false);
        }
        if (const auto line = std::dynamic_pointer_cast<ScriptContentVO>(record)) {
            // The wording depends on the player's setting in the game's configuration. If there is
            // none, the action fails rather than show an empty window.
            message = line->textInstructed(true, GameConfigModel::Instance().isMale());
            if (message.empty()) {
                Log::Error("Could not identify proper text for ScriptContent with ID: {}", line->id());
                return Outcome(false);
            }
        }
    }
    ConfirmCancelParameters parameters;
    parameters.message = message;
    parameters.buttonLabel = ExpressionEngine::Instance().getStringValue(TextIds::okButton);
    PopupFactoryService::Instance().createAndAddPopup("AdvConfirmWindow", Share(std::move(parameters)), true);
    return Outcome(true);
}

Result AdvEEActions::set_global(const EEArguments& args) {
    const std::string& name = args[1];
    const std::string& value = args[2];
    // An empty value is refused, so this action can't clear a variable.
    if (name.empty() || value.empty()) return Outcome(false);
    GlobalVarService& variables = GlobalVarService::Instance();
    // The order decides the type: "1" becomes true before the number test sees it, "0" becomes the
    // number 0, and "no" is neither and stays text.
    if (BoolParser::IsTrue(value))
        variables.Set(name, true);
    else if (const auto number = engine::text::ParseInt(value))
        variables.Set(name, *number);
    else
        variables.Set(name, value);
    return Outcome(true);
}

Result AdvEEActions::show_next_goal(const EEArguments&) {
    Log::Warning("show_next_goal() is not implemented yet.");
    return Outcome(false);
}

// Widened before the sign changes, because the smallest int has no positive counterpart in an int.
// A rewind of 2 arrives as -2.
Result AdvEEActions::rewind(const EEArguments& args) { return Outcome(setExprPtr(-int64_t(Steps(args[1])))); }
Result AdvEEActions::ffwd(const EEArguments& args) { return Outcome(setExprPtr(Steps(args[1]))); }

// Moves the active goal's script by delta and runs the element it arrives at. False means that
// nothing was moved: delta was 0, there is no active goal, or the script already stands at the end
// it should move towards.
bool AdvEEActions::setExprPtr(int64_t delta) {
    const auto refuse = [](std::string_view why) {
        Log::Warning("Adventure: rewind/ffwd Action Expression: {}", why);
        return false;
    };
    if (delta == 0) return refuse("ignoring attempt to not move script element pointer.");
    AdvModel& model = AdvModel::Instance();
    const auto goal = model.activeGoal();
    if (!goal) {
        Log::Error("Could not figure out active goal in rewind/ffwd Action Expression");
        return false;
    }
    const int index = goal->currentScriptElementIndex();
    const int count = int(goal->scriptElements.size());
    // With 5 elements, index 4 is the last, and 4 + 1 >= 5 refuses a step forward. An empty list
    // is refused as well, since 0 + 1 >= 0.
    if (delta > 0 && index + 1 >= count)
        return refuse("attempt to go past the end of the list of script items, ignoring.");
    if (delta < 0 && index == 0)
        return refuse("attempt to go before the beginning of the list of script items, ignoring.");

    // Limited to the length of the list before it is narrowed to an int. With 5 elements, a delta
    // of 2147483648, one more than an int can hold, becomes 5.
    model.ChangeScriptElement({.val = int(std::clamp<int64_t>(delta, -count, count))});
    // The script goes on from there, whatever becomes of the element.
    engine::Guarded("a moved script", [&] { model.RunScriptElement(); });
    // Set only after a move; the refusals above leave the variable as it was.
    GlobalVarService::Instance().Set(AdvGlobals::ScriptElementIndexChanged, true);
    return true;
}

Result AdvEEActions::if_input_correct(const EEArguments& args) {
    ExpressionEngine& engine = ExpressionEngine::Instance();
    const std::string condition = engine::Format("[{}]==true", AdvGlobals::LastCorrectAnswer);
    // After a wrong answer the expression isn't evaluated at all, so nothing it would do happens.
    // Otherwise the result is the expression's own.
    if (args[1].empty() || !engine.evaluate(condition, ANY).boolResult) return Outcome(false);
    return Outcome(engine.evaluate(args[1], ANY).boolResult);
}

Result AdvEEActions::if_global_matches(const EEArguments& args) {
    if (args[1].empty()) return Outcome(false);
    ExpressionEngine& engine = ExpressionEngine::Instance();
    // Picks the text first and evaluates just that one, so the other branch has no effect. Either
    // branch may be empty, which means there is nothing to do.
    const std::string& chosen = engine.evaluate(args[1], ANY).boolResult ? args[2] : args[3];
    if (!chosen.empty()) engine.evaluate(chosen, ANY);
    return Outcome(false);
}

}  // namespace game
