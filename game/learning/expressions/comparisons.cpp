/*
 * Breaks a text at "&&" and "||" into comparisons, and each of these into two sides and an
 * operation. The constructor finds the joints, `SidesOf` the operands, and `Add` stores the
 * outcome in the order of the text, on which `Join` relies. The operation is kept as text and
 * isn't checked here; `Compare` logs one that it doesn't know.
 */
#include "game/learning/expressions/comparisons.h"

#include <algorithm>
#include <array>

#include "engine/text/number.h"
#include "engine/text/text.h"

namespace game {

namespace {

/// The length of the operation that begins here; 0 for none.
size_t OperationAt(std::string_view text, size_t place) {
    // A longer one comes before its own beginning.
    static constexpr std::array<std::string_view, 6> kOperations{"==", ">=", "<=", "!=", ">", "<"};
    const auto* found = std::ranges::find_if(
        kOperations, [&](std::string_view operation) { return text.substr(place).starts_with(operation); });
    return found == kOperations.end() ? 0 : found->size();
}

/// What stands between operations, at most two pieces.
std::vector<std::string_view> SidesOf(std::string_view text) {
    std::vector<std::string_view> sides;
    size_t begin = 0;
    // The end of the text counts as an operation, which closes the last piece. In "a>=1" the ">="
    // at 1 closes "a" and moves `begin` to 3; the end at 4 closes "1".
    for (size_t i = 0; i <= text.size() && sides.size() < 2;) {
        const size_t length = i == text.size() ? 1 : OperationAt(text, i);
        // Nothing is pushed for an empty piece, so ">=1" has one side and `Add` rejects it.
        if (length > 0 && i > begin) sides.push_back(text.substr(begin, i - begin));
        i += std::max<size_t>(length, 1);
        if (length > 0) begin = i;
    }
    return sides;
}

}  // namespace

Comparisons::Comparisons(std::string_view text, std::string_view kind) : kind_(kind) {
    const std::string all = engine::text::Replace(text, " ", "");
    const std::string_view rest = all;
    bool isAlternative = false;
    for (size_t begin = 0; begin < rest.size();) {
        size_t end = begin;
        while (end < rest.size() && !rest.substr(end).starts_with("&&") && !rest.substr(end).starts_with("||")) ++end;
        const size_t before = comparisons_.size();
        if (end > begin) Add(rest.substr(begin, end - begin), isAlternative);
        // The joint changes after a comparison that was kept. In "a>1||b&&c<2" the "b" is left
        // out, and "c<2" is still joined by "||".
        if (comparisons_.size() > before) isAlternative = rest.substr(end).starts_with("||");
        // Steps over the two characters of the joint; after the last comparison this lands beyond
        // the end and stops the loop.
        begin = end + 2;
    }
}

void Comparisons::Add(std::string_view comparison, bool isAlternative) {
    const auto sides = SidesOf(comparison);
    if (sides.size() < 2) return engine::Log::Error("Error in parsing {} Expression: needs 2 operands", kind_);
    const std::string operation = engine::text::Replace(engine::text::Replace(comparison, sides[0], ""), sides[1], "");
    comparisons_.push_back(
        {std::string(sides[0]), operation, std::string(sides[1]), engine::text::ParseInt(sides[1]), isAlternative});
}

}  // namespace game
