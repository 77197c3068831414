/*
 * Evaluates a text through the expression engine for its string result; an empty text gives none,
 * a plain word throws `ExpressionError`.
 */
#include "game/learning/base_vo.h"

#include "game/learning/expressions/expression_engine.h"

namespace game::Common {

std::optional<std::string> BaseVO::getParsedLinkExprString(const std::string& text) const {
    if (text.empty()) return std::nullopt;
    return ExpressionEngine::Instance().evaluate(text, ExpressionOptions::ANY).stringResult;
}

}  // namespace game::Common
