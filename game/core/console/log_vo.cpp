/*
 * Writes a record as one flat JSON object.
 */
#include "game/core/console/log_vo.h"

#include "engine/core/json.h"

namespace game {

std::string LogVO::ToJSONString() const {
    engine::Json json{engine::JsonObject()};
    // The data goes in first, so an entry called "message", "level" or "generic" gives way to the
    // record's own field.
    for (const auto& [key, value] : data) json.At(key) = value;
    json.At("generic") = genericMessage ? engine::Json(*genericMessage) : engine::Json();
    json.At("message") = message;
    json.At("level") = engine::EnumInfoOf<ErrorLevel>().NameOf(int64_t(errorLevel));
    return json.Dump();
}

}  // namespace game
