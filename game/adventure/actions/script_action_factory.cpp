/*
 * Turns the action name and the five text cells of a script element into an action object. A
 * constant table gives each name the types of its cells, a maker and some flags. `Create` looks
 * the name up, has each filled cell read by a `CellReader` as its type, and hands the results to
 * the action's constructor. Expressions in cells are therefore evaluated when the action is made,
 * not when it runs. A cell that can't be read is logged and leaves a fallback value, which the
 * action's own `ValidateParams` may refuse later.
 */
#include "game/adventure/actions/script_action_factory.h"

#include <cfloat>
#include <climits>

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/adventure/actions/questions/script_action_feedback.h"
#include "game/adventure/actions/questions/script_action_input_choice.h"
#include "game/adventure/actions/questions/script_action_input_sorting.h"
#include "game/adventure/actions/questions/script_action_input_word_scramble.h"
#include "game/adventure/actions/questions/script_action_prompt_correction.h"
#include "game/adventure/actions/script_action_delay.h"
#include "game/adventure/actions/script_action_dummy.h"
#include "game/adventure/actions/script_action_focus.h"
#include "game/adventure/actions/script_action_follow.h"
#include "game/adventure/actions/script_action_highlight.h"
#include "game/adventure/actions/script_action_inventory.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/actions/script_action_look_at.h"
#include "game/adventure/actions/script_action_menu.h"
#include "game/adventure/actions/script_action_navigate.h"
#include "game/adventure/actions/script_action_play_animation.h"
#include "game/adventure/actions/script_action_prompt.h"
#include "game/adventure/actions/script_action_spawn_item.h"
#include "game/adventure/actions/script_action_system_message.h"
#include "game/adventure/actions/script_action_unfollow.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/conversion.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/resources/resource_model.h"

namespace game {

using engine::text::Empty;
using Type = ScriptActionParamType;

namespace {

// The rows below set these by name, and what a row leaves out stays false.
struct Shows {
    bool ui = false;
    bool question = false;
};

/// An action's cells, each by a word that says what it holds. "!" marks one that the action can't go without.
/// The course's build and its checks read the words in the table below too.
constexpr std::array<Type, 5> Cells(std::string_view words) {
    // Several words stand for `Type::Text` and are read alike; the difference between them matters
    // only to whoever reads the table's words.
    constexpr std::pair<std::string_view, Type> kWords[] = {
        {"-", Type::None},         {"actor", Type::Actor}, {"item", Type::Item},         {"resource", Type::Resource},
        {"line", Type::Line},      {"lines", Type::Lines}, {"groups", Type::LineGroups}, {"seconds", Type::Float},
        {"int", Type::Int},        {"bool", Type::Bool},   {"text", Type::Text},         {"spot", Type::Text},
        {"animation", Type::Text}, {"menu", Type::Text},   {"widget", Type::Text},       {"highlight", Type::Text},
    };
    // Places behind the last word keep the enum's zero value.
    std::array<Type, 5> types{};
    for (Type& type : types) {
        // For the last word `find` gives npos, and `substr` then takes all that is left. With
        // "item! bool int", "item!" has 5 letters, so 6 go and "bool int" is left. At the end
        // "int" would want 4 removed where 3 are left, hence the `min`.
        std::string_view word = words.substr(0, words.find(' '));
        words.remove_prefix(std::min(word.size() + 1, words.size()));
        // The mark isn't kept in the type, so at run time only the action's `ValidateParams` can
        // refuse an empty cell that it needs.
        if (word.ends_with('!')) word.remove_suffix(1);
        // A word that isn't listed would read through the end pointer. That is no constant
        // expression, so a misspelt word in the constexpr table stops the build.
        if (!word.empty()) type = std::ranges::find(kWords, word, &std::pair<std::string_view, Type>::first)->second;
    }
    return types;
}

// Makes the table row of an action class, which needs an `ActionKey` and a constructor from the
// arguments. Whether it is an input follows from its base class; the other two flags are given by
// hand. The lambda must capture nothing, or it would not convert to the plain function pointer
// `make`.
template <class Action>
constexpr ScriptActionType Row(std::string_view cells, Shows shows = {}) {
    return {.name = Action::ActionKey,
            .params = Cells(cells),
            .make = [](const ScriptActionArguments& arguments) -> std::shared_ptr<ScriptActionBase> {
                return std::make_shared<Action>(arguments);
            },
            .usesUI = shows.ui,
            .isInput = std::is_base_of_v<ScriptActionInputBase, Action>,
            .isQuestionStep = shows.question};
}

// The place of a word is the index under which the constructor reads the cell, so the two must
// change together: the last word of "widget highlight! text text line" is `params[4]` in
// `ScriptActionHighlight`. A "-" holds a place that the action doesn't use. Names must differ,
// since the lookup takes the first match.
constexpr ScriptActionType kTypes[] = {
    Row<ScriptActionDelay>("seconds!"),
    Row<ScriptActionDummy>(""),
    Row<ScriptActionFeedback>("line! - - - line", {.ui = true}),
    Row<ScriptActionFocus>("actor item int"),
    Row<ScriptActionFollow>("actor"),
    Row<ScriptActionUnfollow>(""),
    Row<ScriptActionLookAt>("actor!"),
    Row<ScriptActionMenu>("menu! bool bool", {.ui = true}),
    Row<ScriptActionNavigate>("spot! int int bool"),
    Row<ScriptActionPlayAnimation>("animation! actor! bool"),
    Row<ScriptActionHighlight>("widget highlight! text text line"),
    Row<ScriptActionSpawnItem>("item! bool int"),
    Row<ScriptActionItemPickupTrigger>("item! bool bool"),
    Row<ScriptActionSystemMessage>("text! line bool", {.ui = true}),
    Row<ScriptActionPrompt>("line! line", {.ui = true}),
    Row<ScriptActionPromptCorrection>("int! line! line line line", {.ui = true}),
    Row<ScriptActionInputChoice>("line! line! lines! bool line", {.ui = true, .question = true}),
    Row<ScriptActionInputSorting>("line! lines! groups! lines line", {.ui = true, .question = true}),
    Row<ScriptActionInputWordScramble>("line! line! lines! lines line", {.ui = true, .question = true}),
    Row<ScriptActionInventory>("line! line! resource! int!", {.question = true}),
};

// Reads one filled cell into the field of the parameter that belongs to its type, and leaves the
// other fields alone. It holds references to the element and the cell, so it must not outlive
// them; `ReadParam` uses it within a single statement.
class CellReader {
public:
    // An "@" anywhere makes the cell a link, which is an expression too; a "[" alone makes it an
    // expression but no link. A text that contains either is evaluated instead of being taken as
    // it stands.
    CellReader(const ScriptElementVO& element, size_t place, const std::string& cell)
        : element_(element), place_(place), cell_(cell), isLink_(cell.contains('@')),
          isExpression_(isLink_ || cell.contains('[')) {}

    void Read(Type type, ScriptActionParam& param) const {
        switch (type) {
            case Type::None: return;
            case Type::Actor: return ReadActor(param);
            case Type::Text: return ReadText(param);
            case Type::Float: return ReadNumber(param.Float, &ExpressionResult::floatResult, ParseFloat, "float");
            case Type::Int: return ReadNumber(param.Integer, &ExpressionResult::intResult, ParseInt, "integer");
            case Type::Bool: return ReadBool(param);
            case Type::Line: {
                if (const auto line = Line(cell_))
                    param.ScriptContents = {line};
                else
                    IsMissing("ScriptContent", cell_);
                return;
            }
            // No group name is given, so a missing line is reported by its own piece of the cell.
            case Type::Lines: param.ScriptContents = Lines(cell_, {}); return;
            case Type::LineGroups:
                // Groups are split at "||" first and their lines at "|" after that, so "a|b||c"
                // gives the groups a, b and c alone. A group whose lines are all missing still
                // gets its empty list, which keeps the later groups in their places. The group
                // also serves as its own name in warnings.
                for (const std::string& group : engine::text::Split(cell_, "||", Empty::Drop))
                    param.categories.push_back(Lines(group, group));
                return;
            case Type::Item:
                param.ScriptItem =
                    isLink_ ? Record<ScriptItemVO>(cell_) : AdvModel::Instance().getScriptItemByID(cell_);
                if (!param.ScriptItem) IsMissing("ScriptItem", cell_);
                return;
            case Type::Resource:
                // A resource is looked up by the cell's text as it stands, even if that looks like
                // a link.
                param.resource = ResourceModel::Instance().getResourceByID(cell_);
                if (!param.resource) IsMissing("ResourceVO", cell_);
                return;
        }
    }

private:
    // These two give `ReadNumber` parsers of one plain signature, since it takes them by function
    // pointer.
    static std::optional<float> ParseFloat(std::string_view text) { return engine::text::ParseFloat(text); }
    static std::optional<int> ParseInt(std::string_view text) { return engine::text::ParseInt(text); }

    // Places count from 0 in the code and from 1 in messages, so place 0 is "param1".
    std::string Place() const { return element_.PlaceOf(engine::Format("param{}", place_ + 1)); }
    void IsMissing(std::string_view what, std::string_view cell) const {
        engine::Log::Warning("ScriptActionFactory: CONTENT WARNING: {} can not be found from param: {} ({})", what,
                             cell, Place());
    }

    /// None when what it reads isn't there, or when it is none.
    std::optional<ExpressionResult> Evaluate(const std::string& text) const {
        // An expression error ends here, so that one bad cell doesn't keep the action from being
        // made. The readers then use their fallback; apart from `ReadText`, they also log what is
        // missing.
        try {
            const auto expression = ExpressionEngine::Instance().parse(text);
            return expression ? expression->execute(ExpressionOptions::ANY) : std::nullopt;
        } catch (const ExpressionError& error) {
            engine::Log::Warning("ScriptActionFactory: CONTENT WARNING: {} ({})", error.what(), Place());
            return std::nullopt;
        }
    }
    // A result of another record type counts as none, because of the dynamic cast: a link to an
    // item in an actor's cell is reported as missing.
    template <class T>
    std::shared_ptr<T> Record(const std::string& link) const {
        const auto result = Evaluate(link);
        return result ? std::dynamic_pointer_cast<T>(result->voResult) : nullptr;
    }

    void ReadActor(ScriptActionParam& param) const {
        // If no actor has the id "player", the parameter stays empty without a warning;
        // `ScriptActionFollow`, for one, then follows the player.
        param.Actor = isLink_ ? Record<ActorVO>(cell_) : AdvModel::Instance().getActorByID(cell_);
        // Who takes an actor may take the player for none.
        if (!param.Actor && engine::text::Lower(cell_) != "player") IsMissing("Actor", cell_);
    }

    void ReadText(ScriptActionParam& param) const {
        // Starts as the raw cell, and stays so when an expression can't be evaluated. It can be
        // none only where an expression gave a result without a string, and that alone is reported
        // here.
        std::optional<std::string> text = cell_;
        if (isExpression_)
            if (const auto result = Evaluate(cell_)) text = result->stringResult;
        param.String = text.value_or("");
        if (!text) IsMissing("string", cell_);
    }

    /// An expression without a number gives the lowest one there is, so that no action takes it for meant.
    template <class Number>
    void ReadNumber(Number& number, Number ExpressionResult::* field, std::optional<Number> (*parse)(std::string_view),
                    std::string_view name) const {
        // For a float, `min()` would be the smallest positive number, which a check such as
        // `delayTime >= 0` would let through; `lowest()` is negative for both number types.
        constexpr Number kLowest = std::numeric_limits<Number>::lowest();
        if (isExpression_) {
            const auto result = Evaluate(cell_);
            // The member pointer picks the float or the int of the result. A field that already
            // holds the lowest value is reported just like a missing result.
            number = result ? (*result).*field : kLowest;
            if (number == kLowest) IsMissing(name, cell_);
        } else {
            const auto read = parse(cell_);
            // Unreadable plain text becomes 0, unlike a failed expression. A delay of "abc" is
            // thus logged, passes `ValidateParams` and ends at once.
            number = read.value_or(0);
            if (!read || number == kLowest) IsMissing(name, cell_);
        }
    }

    void ReadBool(ScriptActionParam& param) const {
        // None means unreadable, as opposed to a real false. Both give false to the action, but
        // only the first is logged.
        std::optional<bool> flag;
        if (!isExpression_)
            flag = ParseBool(cell_);
        else if (const auto result = Evaluate(cell_))
            flag = result->boolResult;
        param.Boolean = flag.value_or(false);
        if (!flag) IsMissing("boolean", cell_);
    }

    /// An id that no line has gives an empty one; a link gives none.
    std::shared_ptr<ScriptContentVO> Line(const std::string& piece) const {
        // The whole cell decides whether its pieces are ids or links, so the pieces of one cell
        // have to be of one kind.
        return isLink_ ? Record<ScriptContentVO>(piece) : AdvModel::Instance().getScriptContentByID(piece);
    }
    // Empty pieces and lines that aren't found are left out, and later ones move up: if the link b
    // in a list of links a, b, c gives none, c ends at index 1.
    ScriptActionParam::Lines Lines(const std::string& cell, std::string_view group) const {
        ScriptActionParam::Lines lines;
        for (const std::string& piece : engine::text::Split(cell, "|", Empty::Drop)) {
            if (auto line = Line(piece))
                lines.push_back(std::move(line));
            else
                IsMissing("ScriptContent", group.empty() ? piece : group);
        }
        return lines;
    }

    const ScriptElementVO& element_;
    const size_t place_;
    const std::string& cell_;
    // Must stay declared before `isExpression_`, which is initialised from it; members are set in
    // the order of their declaration.
    const bool isLink_;
    const bool isExpression_;
};

}  // namespace

// The result points into the constant table, so it stays valid for as long as the program runs.
const ScriptActionType* ScriptActionFactory::GetTypeFromActionName(std::string_view actionName) {
    const auto found = std::ranges::find(kTypes, actionName, &ScriptActionType::name);
    return found == std::end(kTypes) ? nullptr : &*found;
}

std::shared_ptr<ScriptActionBase> ScriptActionFactory::Create(const std::shared_ptr<ScriptElementVO>& element,
                                                              std::string_view actionName,
                                                              const std::array<std::string, 5>& paramStrings) {
    std::shared_ptr<ScriptActionBase> action;
    if (const ScriptActionType* type = GetTypeFromActionName(actionName)) {
        // The cells are read before the action exists, since its constructor takes its values from
        // these arguments. The actor comes from the element itself, which must not be null.
        ScriptActionArguments arguments{.actor = element->actor, .params = {}};
        for (size_t i = 0; i < paramStrings.size(); ++i)
            arguments.params[i] = ReadParam(*element, i, paramStrings[i], type->params[i]);
        action = type->make(arguments);
    } else {
        engine::Log::Warning("CONTENT WARNING: There is no action \"{}\" ({})", actionName,
                             element->PlaceOf("action_name"));
        action = std::make_shared<ScriptActionBase>();
    }
    // Set only after construction, so constructors can't use it. It is a weak pointer, so the
    // action doesn't keep its element alive.
    action->scriptElement = element;
    return action;
}

ScriptActionParam ScriptActionFactory::ReadParam(const ScriptElementVO& element, size_t place, const std::string& cell,
                                                 ScriptActionParamType type) {
    ScriptActionParam param;
    // An empty cell leaves the defaults without any warning, also where the table marks it as
    // needed.
    if (!cell.empty()) CellReader(element, place, cell).Read(type, param);
    return param;
}

int ScriptActionFactory::GetQuestionCount(const List<std::shared_ptr<ScriptElementVO>>& elements) {
    return int(std::ranges::count_if(elements, [](const auto& element) {
        // A name that isn't in the table gives null here and counts as no question.
        const ScriptActionType* type = GetTypeFromActionName(element->actionStr);
        return type && type->isQuestionStep;
    }));
}

}  // namespace game
