/*
 * Splits a text into action names and arguments when constructed, and runs them in `execute`.
 * Names are looked up during the run, so an action that was registered after the text was read is
 * still found. On the way to an action, the name in slot 0 gives way to the mode, which
 * `grant_resources` turns back into the enum. `if_resource_matches` hands its branch to the
 * engine, which may lead back into `execute`; the depth count there puts a bound on this.
 */
#include "game/learning/expressions/action_expression.h"

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/learning/expressions/resource_expression.h"
#include "game/learning/resources/resource_model.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::text::Empty;

namespace {

/// How many actions may run inside one another. Each keeps its own text, so that a long one would fill the memory.
constexpr int kDeepest = 32;

ExpressionResult Outcome(bool value) { return {.boolResult = value}; }

/// A comma between parentheses doesn't part arguments, but they aren't counted: the first ")" ends what any "(" began.
List<std::string> SplitArguments(std::string text) {
    if (!text.contains('(')) return engine::text::Split(text, ",", Empty::Drop);
    bool isInside = false;
    for (char& c : text) {
        // In "coins>=5,grant_resources(1*key,2*coins)" the first comma becomes "^" and the one
        // between the parentheses stays, so that the inner action arrives whole as the second
        // argument.
        if (c == '(' || c == ')') isInside = c == '(';
        if (c == ',' && !isInside) c = '^';
    }
    return engine::text::Split(text, "^", Empty::Drop);
}

/// The first table with the name decides, even if it has no action for it.
EEAction FindAction(const std::string& name) {
    static const EEActions kBuiltIn{{"grant_resources", Bind<&ActionExpression::grant_resources>()},
                                    {"create_resource", Bind<&ActionExpression::create_resource>()},
                                    {"set_resource", Bind<&ActionExpression::set_resource>()},
                                    {"if_resource_matches", Bind<&ActionExpression::if_resource_matches>()},
                                    {"goto_quest", Bind<&ActionExpression::goto_quest>()}};
    // A name that is listed with an empty action returns here too; `execute` then treats it as not
    // found, and later tables aren't asked.
    if (const EEAction* action = kBuiltIn.Find(name)) return *action;
    for (const auto& actions : ExpressionEngine::Instance().getActionObjs())
        if (const EEAction* action = actions->Find(name)) return *action;
    return nullptr;
}

}  // namespace

ActionExpression::ActionExpression(std::string_view expr) {
    for (const std::string& statement : engine::text::Split(expr, ";", Empty::Drop)) Parse(statement);
}

void ActionExpression::Parse(const std::string& statement) {
    const size_t open = statement.find('(');
    const size_t close = statement.rfind(')');
    if (open == std::string::npos || close == std::string::npos || close < open)
        throw ExpressionError(engine::Format("There is no action in \"{}\"", statement));
    std::string marked = statement;
    // The outermost parentheses become braces so that the split leaves inner ones alone: "f(g(x))"
    // turns into "f{g(x)}" and gives "f" and "g(x)". What follows the last ")" would be a third
    // piece, which isn't read.
    marked[open] = '{';
    marked[close] = '}';
    const auto pieces = engine::text::SplitAtAny(marked, "{}", Empty::Drop);
    // This is the case for "()": it is logged and adds no statement, while a text without
    // parentheses throws above.
    if (pieces.empty()) return Log::Error("Error parsing Action Expression: need at least function name");
    EEArguments& action = dataMap_.emplace_back();
    action[0] = engine::text::Trim(pieces[0]);
    if (pieces.size() < 2) return;
    auto arguments = SplitArguments(pieces[1]);
    // Slot 0 holds the name, which leaves four for arguments; a fifth argument and those after it
    // are dropped. Slots without an argument stay empty, and the actions test for that.
    for (size_t i = 1; i < action.size() && i <= arguments.size(); ++i) action[i] = std::move(arguments[i - 1]);
}

std::optional<ExpressionResult> ActionExpression::execute(ExpressionOptions options) const {
    // One count for all action expressions, since the nesting runs through different objects.
    static int depth = 0;
    // Thrown before `Level` exists, so the count isn't raised for a run that doesn't start.
    if (depth == kDeepest) throw ExpressionError("Actions are nested too deeply");
    struct Level {
        Level() { ++depth; }
        // The destructor lowers the count on every way out, also when an exception leaves the run.
        ~Level() { --depth; }
    } const level;

    const std::string mode(engine::EnumInfoOf<ExpressionOptions>().NameOf(int64_t(options)));
    std::optional<ExpressionResult> result = Outcome(false);
    for (const EEArguments& statement : dataMap_) {
        const std::string& name = statement[0];
        if (name.empty()) {
            Log::Error("Error executing Action Expression: function name is empty");
            continue;
        }
        // A copy, because the name in slot 0 is overwritten next and `dataMap_` must serve later
        // runs unchanged.
        EEArguments args = statement;
        args[0] = mode;
        Log::Info("Executing Action Expression: {}({})", name, engine::text::Join({args.begin(), args.end()}, ", "));
        const EEAction action = FindAction(name);
        if (!action) {
            Log::Warning(
                "Expression engine: could not find method {} for Action Expression.  Is it registered and has an "
                "EEAction attribute?",
                name);
            continue;
        }
        // The assignment happens when the action returns. One that throws leaves the result of an
        // earlier action in place: if the first of two gives true and the second throws, the
        // outcome is true.
        engine::Guarded(name, [&] { result = action(args); });
    }
    return result;
}

std::optional<ExpressionResult> ActionExpression::grant_resources(const EEArguments& args) {
    using enum ExpressionOptions;
    // Slot 0 carries the mode as its name, the way `execute` wrote it; a direct caller has to put
    // one there as well.
    const auto mode = engine::EnumInfoOf<ExpressionOptions>().NumberOf(args[0]);
    if (!mode) throw ExpressionError(engine::Format("There is no mode {}", args[0]));
    const bool isTest = ExpressionOptions(*mode) == GET_AS_REQUIREMENTS;
    ExpressionResult result = Outcome(false);
    // The list exists from the start, so that a test without arguments gives an empty list and not
    // none.
    if (isTest) result.requirementsResult.emplace();
    for (size_t i = 1; i < args.size(); ++i) {
        if (args[i].empty()) continue;
        const auto granted = ResourceExpression(args[i]).execute(isTest ? GET_AS_REQUIREMENTS : GRANT_RESOURCES);
        if (isTest)
            result.requirementsResult->insert(result.requirementsResult->end(), granted->requirementsResult->begin(),
                                              granted->requirementsResult->end());
    }
    return result;
}

std::optional<ExpressionResult> ActionExpression::create_resource(const EEArguments& args) {
    if (args[1].empty()) throw ExpressionError("create_resource needs an id");
    ResourceModel& model = ResourceModel::Instance();
    // A resource that is there keeps its count, so running the same script again doesn't reset it.
    if (model.getResourceByID(args[1])) return Outcome(false);
    const auto resource = std::make_shared<ResourceVO>(args[1]);
    resource->displayType = ResourceVO::HIDDEN;
    resource->SetCurrentCount(0);
    return Outcome(model.createResource(resource));
}

std::optional<ExpressionResult> ActionExpression::set_resource(const EEArguments& args) {
    // A missing count means 0: "set_resource(coins)" empties the resource. A text such as "abc"
    // throws, and does so before the resource is looked up.
    const auto count = args[2].empty() ? 0 : engine::text::ParseInt(args[2]);
    if (!count) throw ExpressionError(engine::Format("{} is no whole number", args[2]));
    const auto resource = ResourceModel::Instance().getResourceByID(args[1]);
    if (resource) resource->SetCurrentCount(*count);
    return Outcome(resource != nullptr);
}

std::optional<ExpressionResult> ActionExpression::if_resource_matches(const EEArguments& args) {
    ExpressionEngine& engine = ExpressionEngine::Instance();
    if (!args[1].empty()) {
        // With 3 coins, "if_resource_matches(coins>=5,grant_resources(1*key))" picks the empty
        // slot 3, and nothing is evaluated. Both the condition and the branch run as `ANY`,
        // whatever mode came in slot 0.
        const std::string& chosen = engine.evaluate(args[1], ExpressionOptions::ANY).boolResult ? args[2] : args[3];
        if (!chosen.empty()) engine.evaluate(chosen, ExpressionOptions::ANY);
    }
    return Outcome(false);
}

// Being in the built-in table, the name is found without a warning and hides a registered action
// of the same name.
std::optional<ExpressionResult> ActionExpression::goto_quest(const EEArguments&) { return Outcome(false); }

}  // namespace game
