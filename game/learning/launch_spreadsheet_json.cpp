/*
 * Walks the listed tables of the sheet and turns the rows of each into records of the matching
 * type. The lists of fields in the structs drive both levels, so no table or column is named here.
 * Errors are logged and the reading goes on with what is left.
 */
#include "game/learning/launch_spreadsheet_json.h"

#include "engine/core/log.h"

namespace game {

using engine::Json;
using engine::JsonError;
using engine::Log;

namespace {

template <class Row>
void ReadTable(std::string_view table, const Json& rows, std::vector<Row>& records) {
    records.reserve(rows.Size());
    for (const Json& row : rows.Items()) {
        if (!row.IsObject()) continue;
        const auto onError = [&](const std::string& cell, const JsonError& error) {
            Log::Error("SPREADSHEET PARSE ERROR: {}, row {}, {}: {} can't be read: {}", table, row["id"].Text(), cell,
                       row[cell].Dump(), error.what());
        };
        // The record is added before its cells are read, so a bad cell costs that cell and not the
        // row.
        engine::ReadMembers(*row.IfObject(), records.emplace_back(), onError, [](const std::string&) {});
    }
}

}  // namespace

LaunchSpreadsheetJSON LaunchSpreadsheetJSON::Read(const Json& sheet) {
    LaunchSpreadsheetJSON read;
    engine::ForEachField<LaunchSpreadsheetJSON>([&](const auto& field) {
        const Json& table = sheet[field.name];
        // An empty array still gives a table, with no records. A missing or null one stays none
        // and isn't logged.
        if (table.IsArray())
            ReadTable(field.name, table, field.In(read).emplace());
        else if (!table.IsNull())
            Log::Error("SPREADSHEET PARSE ERROR: {} is no table", field.name);
    });
    return read;
}

}  // namespace game
