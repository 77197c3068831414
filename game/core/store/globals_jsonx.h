#pragma once

#include "engine/core/json.h"
#include "game/core/store/globals.h"

namespace game {

/// Loads JSON documents into the store, flattened: {"menu": {"title": "Hi"}} under "sheet" sets "sheet.menu.title".
///
/// - An array of objects becomes a table: each element lies below its "id", or its number when it has none, and the key
///   of the array holds the `Set<std::string>` of ids. Loading more rows under the same key adds to that set.
/// - "title@strings": 12 makes "title" mirror "sheet.strings.12.text", the text in the player's language.
/// - "@activities" is a list of texts, parted by ",".
/// - Whole numbers are stored as int, others as double; null and an empty array as `Json`.
class GlobalsJSONX {
public:
    /// Throws `JsonError` when the text is no JSON object or an array holds anything but objects, and
    /// `std::overflow_error` for a whole number beyond 32 bits. What was stored before that stays.
    static void LoadJSON(std::string_view prefix, std::string_view json);
    static void LoadJSONDataWithIDs(const engine::Json& root, std::string_view prefix);
    /// Takes the texts out of the document. Each value that can't be stored goes to `onError`; the rest is loaded.
    using OnError = engine::Callback<void(const std::exception& error)>;
    static void LoadJSONDataWithIDs(engine::Json&& root, std::string_view prefix, const OnError& onError);
    /// Without tables, mirrors and conversions: whatever is no object is stored as `Json`.
    static void LoadJSONData(const engine::Json& root, std::string_view prefix);
};

}  // namespace game
