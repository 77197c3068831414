/*
 * Merges JSON sheets into one text, the first being the base and the others patches in order.
 * GenerateSheetFromBlobsAsync fetches the texts for Patch, which parses them and passes each patch
 * down through MergeSheet, MergePage and MergeRow. The index in pages lives for one Patch call and
 * grows with the result, so known rows aren't looked at again for each patch. A text that can't be
 * read ends the merge without a result, while a badly shaped page only cuts short its own patch.
 */
#include "game/content/variations/patches_service.h"

#include <unordered_set>

#include "engine/core/fields.h"
#include "engine/core/instances.h"
#include "game/content/data_loader.h"
#include "game/core/console/qrt_log.h"

namespace game {

using engine::Json;
using engine::JsonError;
using engine::Log;

namespace {

constexpr std::string_view kId = "id";

bool HasContent(const Json& page) { return page.Size() > 0; }

std::string IdOf(const Json& row, const std::string& page) {
    if (!row.IsObject()) throw JsonError("the page " + page + " holds something that is no row");
    return engine::FromJson<std::string>(row[kId]);
}

void LogRedefinition(const std::string& id, const std::string& page) {
    Log::Error("JSON PATCH ERROR -- Redefinition of within single patch/sheet id: {} on sheet: {}", id, page);
}

Json::Array& RowsOf(Json& page, const std::string& name) {
    Json::Array* rows = page.If<Json::Array>();
    if (!rows) throw JsonError("the page " + name + " is no list of rows");
    return *rows;
}

}  // namespace

PatchesService& PatchesService::Instance() { return engine::Single<PatchesService>(); }

engine::Task<PatchesService::Text> PatchesService::GenerateSheetFromBlobsAsync(List<std::string> names) {
    List<Text> texts;
    for (const std::string& name : names) texts.push_back(co_await DataLoader::Instance().GetRawFileAsync(name));
    co_return Patch(texts, names);
}

PatchesService::Text PatchesService::Patch(const List<Text>& texts, const List<std::string>& names) {
    if (texts.empty()) {
        Log::Error("Must pass a non-zero non-null array of json blobs.");
        return std::nullopt;
    }
    // Returned unparsed, so a lone text that is missing or no JSON is passed on too.
    if (texts.size() == 1) return texts.front();

    Json result;
    Pages pages;
    for (size_t i = 0; i < texts.size(); ++i) {
        std::optional<Json> sheet = GetJObject(texts[i], i < names.size() ? names[i] : std::string());
        if (!sheet) {
            Log::Error("A single invalid patch is a fatal error.");
            return std::nullopt;
        }
        if (i == 0) {
            result = std::move(*sheet);
            continue;
        }
        try {
            // What was merged before an error stays in the result, and the loop goes on with the
            // next patch.
            MergeSheet(result, std::move(*sheet), pages);
        } catch (const JsonError& error) {
            Log::Error("The patch can't be merged: {}", error.what());
            QRTLog::ShowFatalMessageToUser("We got bad data in a patch. Here is is:\n" + *texts[i]);
        }
    }
    return result.Dump();
}

std::optional<Json> PatchesService::GetJObject(const Text& text, const std::string& name) {
    if (!text) return std::nullopt;
    try {
        Json json = Json::Parse(*text);
        if (json.IsObject()) return json;
    } catch (const JsonError& error) {
        if (name.empty()) {
            Log::Exception(std::current_exception());
            Log::Error("Error loading spreadsheet");
        } else {
            Log::Write(engine::LogLevel::Exception,
                       engine::Format("Couldn't convert {} to JSON: {}", name, error.what()));
            Log::Error("Error loading spreadsheet: {}", name);
        }
    }
    return std::nullopt;
}

void PatchesService::MergeSheet(Json& result, Json patch, Pages& pages) {
    for (auto& [name, page] : *patch.IfObject()) {
        // A page that is new or replaces an empty one is taken whole, without an index; the next
        // patch with rows for it starts the index at its first row. An empty page in a patch never
        // clears a filled one.
        Json* const old = result.IfObject()->Find(name);
        if (!old || !HasContent(*old))
            result.At(name) = std::move(page);
        else if (HasContent(page))
            MergePage(*old, std::move(page), name, pages[name]);
    }
}

void PatchesService::MergePage(Json& result, Json patch, const std::string& page, Places& places) {
    Json::Array& rows = RowsOf(result, page);
    for (const std::string& id : places.redefined) LogRedefinition(id, page);
    places.ofId.reserve(rows.size());
    // Goes on where the last patch stopped: after 3 base rows and 2 added ones, count runs from 3
    // to 5. ofId holds positions, not pointers, since push_back may move the rows. Of two rows
    // with one id the first keeps its place.
    for (; places.count < rows.size(); ++places.count) {
        std::string id = IdOf(rows[places.count], page);
        if (id.empty() || places.ofId.try_emplace(id, places.count).second) continue;
        LogRedefinition(id, page);
        places.redefined.push_back(std::move(id));
    }

    std::unordered_set<std::string> patched;
    for (Json& row : RowsOf(patch, page)) {
        const std::string id = IdOf(row, page);
        // Without an id a row can only be added, and only to a page where no indexed row has one.
        if (id.empty()) {
            if (places.ofId.empty())
                rows.push_back(std::move(row));
            else
                Log::Error(
                    "Trying to patch in row with no id column. This makes no sense, where would the data go? on sheet: "
                    "{}",
                    page);
            continue;
        }
        if (!patched.insert(id).second) LogRedefinition(id, page);
        // Ids that this patch adds aren't in ofId yet, so a new id that comes twice gives two
        // rows, not a merged one.
        if (const auto place = places.ofId.find(id); place != places.ofId.end())
            MergeRow(rows[place->second], std::move(row));
        else
            rows.push_back(std::move(row));
    }
}

// MergePage has passed both rows through IdOf, so both are objects. Cells x = 1 and y = 2 patched
// with y = 3 become x = 1 and y = 3.
void PatchesService::MergeRow(Json& result, Json patch) {
    for (auto& [name, cell] : *patch.IfObject()) result.At(name) = std::move(cell);
}

}  // namespace game
