#pragma once

#include "engine/core/log.h"
#include "game/adventure/records/record_fields.h"

namespace game {

/// The records of a page of an adventure's sheet. A cell that can't be read is logged with its place and stays empty; a
/// row that is none is left out. The page's name is a literal.
template <class Record>
List<std::shared_ptr<Record>> ReadPage(const engine::Json& page, std::string_view name) {
    List<std::shared_ptr<Record>> records;
    records.reserve(page.Size());
    int row = 0;
    for (const engine::Json& cells : page.Items()) {
        ++row;
        if (!cells.IsObject()) {
            engine::Log::Warning("CONTENT WARNING: Row {} of {} is no row", row, name);
            continue;
        }
        const auto& record = records.emplace_back(std::make_shared<Record>());
        record->row = row;
        record->page = name;
        engine::ReadMembers(
            cells.Members(), *record,
            [&](const std::string& column, const engine::JsonError& error) {
                engine::Log::Warning("CONTENT WARNING: {} ({})", error.what(), record->PlaceOf(column));
            },
            [](const std::string&) {});
    }
    return records;
}

}  // namespace game
