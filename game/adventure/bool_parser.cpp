/*
 * Trims and lowers the text, then looks it up in a fixed list, so empty text is no.
 */
#include "game/adventure/bool_parser.h"

#include <algorithm>
#include <array>

#include "engine/text/text.h"

namespace game {

bool BoolParser::IsTrue(std::string_view text) {
    static constexpr std::array<std::string_view, 5> kYes{"true", "t", "1", "yes", "y"};
    return std::ranges::find(kYes, engine::text::Lower(engine::text::Trim(text))) != kYes.end();
}

}  // namespace game
