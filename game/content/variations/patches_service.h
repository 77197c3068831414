#pragma once

#include <optional>
#include <unordered_map>

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "game/core/store/collections.h"

namespace game {

/// Merges JSON sheets. A sheet is an object of pages, a page an array of rows, and a row an object of cells that is
/// known by its "id". A patch adds pages and rows, and replaces single cells of the rows that are there; the last patch
/// wins.
class PatchesService {
public:
    using Text = std::optional<std::string>;

    static PatchesService& Instance();

    /// Reads the sheets by name, the base first, and merges them. Done when the call returns, as long as the bundle of
    /// sheets is open. It throws when that can't be had.
    engine::Task<Text> GenerateSheetFromBlobsAsync(List<std::string> names);
    /// A single text comes back as it is. None when any text is missing or no JSON object, which is logged; `names`
    /// says which. A patch with rows that are no objects is merged up to there, and the player is told.
    Text Patch(const List<Text>& texts, const List<std::string>& names = {});

    static std::optional<engine::Json> GetJObject(const Text& text, const std::string& name = {});
    /// Where the rows of a page lie, as far as they were looked at. It serves one patch after the other.
    struct Places {
        std::unordered_map<std::string, size_t> ofId;
        size_t count = 0;
        List<std::string> redefined;
    };
    /// By name.
    using Pages = std::unordered_map<std::string, Places>;
    // Each takes what it needs out of the patch. They throw `engine::JsonError` for a page that holds anything but
    // rows.
    static void MergeSheet(engine::Json& result, engine::Json patch, Pages& pages);
    static void MergePage(engine::Json& result, engine::Json patch, const std::string& page, Places& places);
    static void MergeRow(engine::Json& result, engine::Json patch);
};

}  // namespace game
