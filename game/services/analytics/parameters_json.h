/*
 * Turns report parameters into JSON: a map becomes an object with its entries as members, a list
 * an array of such objects in the same order.
 */
#pragma once

#include "engine/core/json.h"
#include "game/core/i_analytics_service.h"

namespace game {

inline engine::Json ToJson(const ReportParameters& parameters) {
    engine::JsonObject members;
    for (const auto& [name, value] : parameters) members.At(name) = value;
    return members;
}
inline engine::Json ToJson(const List<ReportParameters>& maps) {
    engine::Json::Array elements;
    for (const ReportParameters& map : maps) elements.push_back(ToJson(map));
    return elements;
}

}  // namespace game
