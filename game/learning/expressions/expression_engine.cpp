/*
 * Chooses the kind of an expression by its characters, reads it once and keeps it for later calls.
 * `parse` and `evaluate` share the cache through `Cached`; `tryEvaluate` wraps `evaluate` for
 * callers that want a log entry instead of an exception. The engine also holds the models and
 * actions that domains register, which expressions ask for while they run.
 */
#include "game/learning/expressions/expression_engine.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/core/store/globals.h"
#include "game/core/store/string_table.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/expressions/action_expression.h"
#include "game/learning/expressions/global_bool_expression.h"
#include "game/learning/expressions/global_expression.h"
#include "game/learning/expressions/link_expression.h"
#include "game/learning/expressions/resource_bool_expression.h"
#include "game/learning/expressions/resource_expression.h"

namespace game {

namespace {

bool HasAny(std::string_view text, std::string_view characters) {
    return text.find_first_of(characters) != std::string_view::npos;
}

bool HasComparison(std::string_view text) {
    // The characters "<" and ">" cover "<=" and ">=" as well. A single "=" is no comparison.
    return HasAny(text, "<>") || text.contains("==") || text.contains("!=") || text.contains("&&") ||
           text.contains("||");
}

// The order of the tests decides, since a text may fit several: "grant_resources(5*coins)" also
// has a "*", but its parentheses make it an action. Likewise "[score]>=3" is caught by its
// brackets before resources are compared.
std::shared_ptr<const BaseExpression> Read(std::string_view text) {
    if (HasAny(text, "()")) return std::make_shared<ActionExpression>(text);
    if (HasAny(text, "[]")) {
        if (HasComparison(text)) return std::make_shared<GlobalBoolExpression>(text);
        return std::make_shared<GlobalExpression>(text);
    }
    if (HasAny(text, "+-*/")) return std::make_shared<ResourceExpression>(text);
    if (HasComparison(text)) return std::make_shared<ResourceBoolExpression>(text);
    if (HasAny(text, "@")) return std::make_shared<LinkExpression>(text);
    return nullptr;
}

}  // namespace

std::string ExpressionResult::ToString() const {
    // Names are each followed by a comma, the last too: "MISSING : coins, key, ". A requirement
    // without a record leaves its name empty.
    std::string text = "MISSING : ";
    for (const auto& requirement : requirementsResult.value_or(List<ResourceRequirement>()))
        text += (requirement.vo ? requirement.vo->id() : "") + ", ";
    return text;
}

ExpressionEngine& ExpressionEngine::Instance() { return engine::Single<ExpressionEngine>(); }

// These are the characters that `Read` tests for. A new kind of expression has to be added in both
// places, or the two disagree on what is an expression.
bool ExpressionEngine::IsExpression(std::string_view text) { return HasAny(text, "()[]+-*/@") || HasComparison(text); }

const ExpressionEngine::CachedExpression* ExpressionEngine::Cached(std::string_view expr) {
    if (const CachedExpression* cached = expressionCache_.Find(expr)) return cached;
    // Reading comes before the entry is added because it can add entries itself: "[score]>=3" has
    // its left side "[score]" parsed through this same cache. If it throws or finds no expression,
    // nothing is kept, and the next call reads the text again.
    const auto expression = Read(expr);
    if (!expression) return nullptr;
    return &expressionCache_.FindOrAdd(
        expr, [&] { return std::make_unique<CachedExpression>(std::string(expr), expression); });
}

std::shared_ptr<const BaseExpression> ExpressionEngine::parse(std::string_view expr) {
    if (expr.empty()) return std::make_shared<NullExpression>();
    const CachedExpression* cached = Cached(expr);
    return cached ? cached->expression : nullptr;
}

ExpressionResult ExpressionEngine::evaluate(std::string_view expr, ExpressionOptions options) {
    if (expr.empty()) return {};
    const CachedExpression* cached = Cached(expr);
    if (!cached) throw ExpressionError(engine::Format("\"{}\" is no expression", expr));
    // An expression without a result counts as false, 0 and no text, so callers can't tell it from
    // one that gave just that.
    return cached->expression->execute(options).value_or(ExpressionResult());
}

std::optional<ExpressionResult> ExpressionEngine::tryEvaluate(std::string_view expr, ExpressionOptions options) {
    try {
        // The catch below takes in any standard exception, not just `ExpressionError`.
        return evaluate(expr, options);
    } catch (const std::exception& error) {
        engine::Log::Error("\"{}\" can't be evaluated: {}", expr, error.what());
        return std::nullopt;
    }
}

List<IBaseModel*> ExpressionEngine::getModels() const {
    List<IBaseModel*> models{&ObjectivesModel::Instance(), &ResourceModel::Instance()};
    for (const auto& [domain, added] : externalModels_) models.insert(models.end(), added.begin(), added.end());
    return models;
}

List<std::shared_ptr<const EEActions>> ExpressionEngine::getActionObjs() const {
    List<std::shared_ptr<const EEActions>> actions;
    // The list shares ownership of the tables, so they stay alive for the caller even if their
    // domain is unregistered meanwhile.
    for (const auto& [domain, added] : externalActionObjs_) actions.insert(actions.end(), added.begin(), added.end());
    return actions;
}

std::string ExpressionEngine::getStringValue(const std::string& lookup) const {
    return StringTable::TextOf(lookup);
}

void ExpressionEngine::RegisterModel(const std::string& externalDomain, IBaseModel& model) {
    // Just the address is kept: the model must outlive its registration, so the domain has to be
    // unregistered before the model is destroyed.
    externalModels_[externalDomain].push_back(&model);
}
void ExpressionEngine::RegisterExternalActions(const std::string& externalDomain,
                                               std::shared_ptr<const EEActions> actions) {
    externalActionObjs_[externalDomain].push_back(std::move(actions));
}
void ExpressionEngine::UnregisterDomain(const std::string& externalDomain) {
    // Both removals take everything under the domain's name; a single model or table can't be
    // withdrawn.
    externalModels_.Remove(externalDomain);
    externalActionObjs_.Remove(externalDomain);
}

}  // namespace game
