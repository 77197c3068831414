#pragma once

#include "engine/core/json.h"

namespace game {

/// Reads a record's truth value from more spellings than JSON has: "1", "t", "true", "y" and "yes" in any case are
/// true, every other text or number is false.
///
///     engine::Field("available", &Row::available, {}, &BoolConverter::ReadJson)
struct BoolConverter {
    /// Throws `JsonError` for null, an array or an object.
    static void ReadJson(const engine::Json& json, bool& value);
    static engine::Json WriteJson(bool value) { return value; }
};

}  // namespace game
