/*
 * Gives the adventure records their common help: where a record stands in the sheet, and what the
 * expressions in its cells give. Evaluate names the place through PlaceOf, so a bad cell can be
 * traced to its column.
 */
#include "game/adventure/records/adv_base_vo.h"

#include "engine/core/log.h"
#include "engine/core/log_place.h"
#include "engine/text/text.h"
#include "game/adventure/adv_model.h"
#include "game/learning/expressions/expression_engine.h"

namespace game::Adv {

// Unlike Evaluate it catches nothing, so an ExpressionError reaches the caller.
std::optional<std::string> BaseVO::getParsedLinkExprString(const std::string& text) const {
    if (text.empty()) return std::nullopt;
    return ExpressionEngine::Instance().evaluate(text, ExpressionOptions::ANY).stringResult;
}

std::string BaseVO::PlaceOf(std::string_view column) const {
    // Without a row the id stands in, as in "anna, column gender".
    std::string place = row == 0 ? id() : engine::Format("{}, {}, row {}", AdvModel::Instance().sheet, page, row);
    if (!column.empty()) place.append(", column ").append(column);
    return place;
}

// "a||b" gives "a" and "b", so a piece's index isn't its place in the cell.
List<std::string> BaseVO::parsePipes(std::string_view text) {
    return engine::text::Split(text, "|", engine::text::Empty::Drop);
}

// Only an ExpressionError becomes an empty result; other exceptions pass through.
std::optional<ExpressionResult> BaseVO::Evaluate(std::string_view column, const std::string& cell) const {
    const engine::LogPlace place(PlaceOf(column));
    try {
        return ExpressionEngine::Instance().evaluate(cell, ExpressionOptions::ANY);
    } catch (const ExpressionError& error) {
        engine::Log::Warning("CONTENT WARNING: {} ({})", error.what(), PlaceOf(column));
        return std::nullopt;
    }
}

}  // namespace game::Adv
