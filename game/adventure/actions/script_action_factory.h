#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// An action that a sheet can name.
struct ScriptActionType {
    std::string_view name;
    std::array<ScriptActionParamType, 5> params;
    std::shared_ptr<ScriptActionBase> (*make)(const ScriptActionArguments&) = nullptr;
    /// It shows something on the conversation's page, or a popup.
    bool usesUI = false;
    /// It takes an answer on the conversation's page: a question, or a rating.
    bool isInput = false;
    /// It counts as one of the activity's questions.
    bool isQuestionStep = false;
};

/// Turns the name and the cells of a script element into its action. Asking for a type makes no action, and so reads no
/// cell.
class ScriptActionFactory {
public:
    /// None for a name that no action has. Letter case counts.
    static const ScriptActionType* GetTypeFromActionName(std::string_view actionName);
    /// A cell that can't be read is logged with its place, and the action is made all the same. Never none: for a name
    /// that no action has it is one whose parameters are invalid.
    static std::shared_ptr<ScriptActionBase> Create(const std::shared_ptr<ScriptElementVO>& element,
                                                    std::string_view actionName,
                                                    const std::array<std::string, 5>& paramStrings);
    /// One cell of an element, from place 0. What can't be found or read in it is logged with its place.
    static ScriptActionParam ReadParam(const ScriptElementVO& element, size_t place, const std::string& cell,
                                       ScriptActionParamType type);
    /// How many of them are questions; a rating isn't.
    static int GetQuestionCount(const List<std::shared_ptr<ScriptElementVO>>& elements);
};

}  // namespace game
