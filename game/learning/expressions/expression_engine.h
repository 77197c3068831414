#pragma once

#include <array>

#include "engine/core/callback.h"
#include "game/core/store/key_table.h"
#include "game/learning/expressions/expression.h"
#include "game/learning/i_base_model.h"

namespace game {

/// The name of an evaluation mode, then four arguments; those that weren't given are empty.
using EEArguments = std::array<std::string, 5>;
/// An operation that expressions may call. What it throws is logged, and the next action runs.
using EEAction = engine::Callback<std::optional<ExpressionResult>(const EEArguments&)>;
/// Actions by name. A name without an action is taken all the same: it hides those of later tables.
using EEActions = Dictionary<std::string, EEAction>;

/// The small language of cells and scripts. The characters of a text decide what it is:
///
///     coins>=5 && keys>=1              resources compared
///     5*coins;1*key                    resources changed, or tested, as the mode says
///     [score]>=3 || [mode]==easy       script variables compared
///     [score]                          the variable's value
///     Well done, [PLAYER_NAME]!        a text with it
///     intro@strings                    a text of the sheet, or the record of another table
///     grant_resources(5*coins);f(x)    actions, one after another
///
/// A text with none of these characters is no expression. Whatever a text holds, the worst it does is to throw
/// `ExpressionError`.
class ExpressionEngine {
public:
    static ExpressionEngine& Instance();

    /// False for a text that none of the kinds above fits, such as a plain word.
    static bool IsExpression(std::string_view text);
    /// The same object each time, but for an empty text. None for what is no expression. Throws `ExpressionError`.
    std::shared_ptr<const BaseExpression> parse(std::string_view expr);
    /// Throws `ExpressionError`, also for a text that is no expression. Without a result it gives a new one.
    ExpressionResult evaluate(std::string_view expr, ExpressionOptions options);
    /// For cells of a sheet: what can't be evaluated is logged, and gives none.
    std::optional<ExpressionResult> tryEvaluate(std::string_view expr, ExpressionOptions options);

    /// Where links are looked up: the objectives, the resources, then the models of the domains.
    List<IBaseModel*> getModels() const;
    List<std::shared_ptr<const EEActions>> getActionObjs() const;
    /// A text of the sheet by its id.
    std::string getStringValue(const std::string& lookup) const;

    /// Until the domain goes. An adventure registers what it has under its module's name.
    void RegisterModel(const std::string& externalDomain, IBaseModel& model);
    void RegisterExternalActions(const std::string& externalDomain, std::shared_ptr<const EEActions> actions);
    void UnregisterDomain(const std::string& externalDomain);

private:
    struct CachedExpression {
        std::string key;
        std::shared_ptr<const BaseExpression> expression;
    };

    /// None for what is no expression. It stays until the application ends.
    const CachedExpression* Cached(std::string_view expr);

    KeyTable<CachedExpression> expressionCache_;
    Dictionary<std::string, List<IBaseModel*>> externalModels_;
    Dictionary<std::string, List<std::shared_ptr<const EEActions>>> externalActionObjs_;
};

}  // namespace game
