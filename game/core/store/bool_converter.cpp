/*
 * Reads a JSON value as text and compares that with the accepted words.
 */
#include "game/core/store/bool_converter.h"

#include "engine/core/fields.h"
#include "engine/text/text.h"

namespace game {

void BoolConverter::ReadJson(const engine::Json& json, bool& value) {
    if (json.IsNull()) throw engine::JsonError("a truth value is expected");
    std::string word;
    engine::ReadJson(json, word);
    // Lowering first lets one spelling of each word do: "YES" matches "yes".
    word = engine::text::Lower(word);
    value = word == "1" || word == "t" || word == "true" || word == "y" || word == "yes";
}

}  // namespace game
