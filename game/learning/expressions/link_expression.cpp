/*
 * Splits a link at "@" into an id and a table once, and resolves it anew at each execution. A
 * table whose name contains "string" is answered by the engine's texts. For other names the
 * engine's models are asked in turn, and the first record found wins.
 */
#include "game/learning/expressions/link_expression.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/learning/expressions/expression_engine.h"

namespace game {

using engine::text::Empty;

LinkExpression::LinkExpression(std::string_view expr) {
    const auto sides = engine::text::Split(engine::text::Replace(expr, " ", ""), "@", Empty::Drop);
    // The object exists even after this error, with both names empty; executing it then asks the
    // models for those.
    if (sides.size() < 2) {
        engine::Log::Error("Error in parsing Link Expression: needs 2 operands");
    } else {
        linkID_ = sides[0];
        tableName_ = sides[1];
    }
}

std::optional<ExpressionResult> LinkExpression::execute(ExpressionOptions) const {
    const ExpressionEngine& engine = ExpressionEngine::Instance();
    ExpressionResult result;
    if (tableName_.contains("string")) {
        result.stringResult = engine.getStringValue(linkID_);
        return result;
    }
    for (IBaseModel* model : engine.getModels())
        if ((result.voResult = model->getVOByID(linkID_, tableName_))) return result;
    return std::nullopt;
}

}  // namespace game
