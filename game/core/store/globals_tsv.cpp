/*
 * Turns a sheet's text into store entries. LoadTSV first reads the line of kinds into columns,
 * then walks the rows and either passes a cell through ValueOf or, for a pointer, makes a Redirect
 * in its place. Keys are set while the rows are read, and the list of ids follows at the end.
 * Nothing is kept here between two calls: the store holds all results.
 */
#include "game/core/store/globals_tsv.h"

#include <charconv>

#include "engine/core/format.h"
#include "engine/text/text.h"
#include "game/core/store/redirect.h"

namespace game {

namespace text = engine::text;
using engine::Value;

namespace {

enum class Kind { Text, List, ListOfLists, Pointer, Colour };

struct Column {
    Kind kind = Kind::Text;
    std::string pointerRoot;
};

// Double brackets are tested before single ones, as "[[text]]" contains both and would otherwise
// count as a plain list. "color" must match exactly, so "Color" gives text like an unknown kind.
Column ReadColumn(std::string_view prefix, const std::string& kind) {
    if (kind.contains("[[") && kind.contains("]]")) return {Kind::ListOfLists, {}};
    if (kind.contains('[') && kind.contains(']')) return {Kind::List, {}};
    if (kind.starts_with('@')) return {Kind::Pointer, GlobalsTSV::GetPointerRoot(prefix, kind)};
    return {kind == "color" ? Kind::Colour : Kind::Text, {}};
}

Value ValueOf(const std::string& cell, Kind kind) {
    switch (kind) {
        case Kind::List: {
            // Empty pieces are dropped before the trimming, so "a, ,b" still yields an empty text
            // in the middle.
            List<std::string> list = text::Split(cell, ",", text::Empty::Drop);
            for (std::string& item : list) item = text::Trim(item);
            return Share(std::move(list));
        }
        case Kind::ListOfLists: {
            List<List<std::string>> lists;
            for (const std::string& piece : text::Split(cell, ",", text::Empty::Drop))
                lists.push_back(text::Split(piece, "|", text::Empty::Drop));
            return Share(std::move(lists));
        }
        case Kind::Colour:
            return GlobalsTSV::HexToColor(cell);
        // Reached only for a pointer kind in the "value" column, which keeps the cell as text;
        // LoadTSV makes redirects of the others.
        case Kind::Pointer:
            return cell;
        default:
            return text::Replace(text::Replace(cell, "#$newline$#", "\n"), "#$tab$#", "\t");
    }
}

}  // namespace

void GlobalsTSV::LoadTSV(std::string_view prefix, std::string_view tsv) {
    // Some editors put this mark before a text.
    if (constexpr std::string_view kMark = "\uFEFF"; tsv.starts_with(kMark)) tsv.remove_prefix(kMark.size());
    // "\r\n" leaves an empty piece between its two characters, which is dropped just like a blank
    // line.
    const std::vector<std::string> lines = text::SplitAtAny(tsv, "\r\n", text::Empty::Drop);
    if (lines.size() < 2) throw std::out_of_range("a sheet begins with a line of names and one of kinds");
    const std::vector<std::string> names = text::Split(lines[0], "\t");
    std::vector<Column> columns;
    for (const std::string& kind : text::Split(lines[1], "\t")) columns.push_back(ReadColumn(prefix, kind));

    constexpr size_t kNone = std::string::npos;
    size_t idColumn = kNone, valueColumn = kNone;
    for (size_t i = 0; i < names.size(); ++i) {
        if (names[i] == "id") idColumn = i;
        if (names[i] == "value") valueColumn = i;
    }

    Globals& globals = Globals::Instance();
    List<std::string> ids;
    // Rows start at index 2, behind the two head lines. Errors call that one row 1, and without
    // ids it gets 2 - 3 = -1, reckoned as int64_t because size_t would wrap around.
    for (size_t row = 2; row < lines.size(); ++row) {
        const std::vector<std::string> cells = text::Split(lines[row], "\t");
        if (idColumn != kNone && idColumn >= cells.size())
            throw std::out_of_range(engine::Format("row {} of {} has no id", row - 1, prefix));
        // Numbering begins at -1, and saved progress may name rows by it.
        ids.push_back(idColumn == kNone ? std::to_string(int64_t(row) - 3) : cells[idColumn]);
        const std::string rowKey = engine::Format("{}.{}", prefix, ids.back());
        // Runs over the cells, not the columns: a short row leaves the keys of its missing cells
        // untouched.
        for (size_t i = 0; i < cells.size(); ++i) {
            if (i >= columns.size() || i >= names.size())
                throw std::out_of_range(
                    engine::Format("row {} of {} has more cells than there are columns", row - 1, prefix));
            const Column& column = columns[i];
            if (i == valueColumn)
                globals.Set(rowKey, ValueOf(cells[i], column.kind));
            else if (column.kind == Kind::Pointer)
                Redirect::Create(column.pointerRoot + cells[i], rowKey + "." + names[i]);
            else
                globals.Set(rowKey + "." + names[i], ValueOf(cells[i], column.kind));
        }
    }
    // Set last, so that whoever takes an id from the new list finds its row in the store.
    globals.Set(prefix, Share(std::move(ids)));
}

// Without a dot rfind gives npos, and npos + 1 is 0: the root "words" adds nothing, and "@hints"
// becomes "hints.". The min is for an empty sheet, where substr(1) would throw.
std::string GlobalsTSV::GetPointerRoot(std::string_view root, std::string_view sheet) {
    return engine::Format("{}{}.", root.substr(0, root.rfind('.') + 1),
                          sheet.substr(std::min<size_t>(1, sheet.size())));
}

engine::Color GlobalsTSV::HexToColor(std::string_view hex) {
    uint32_t bits = 0;
    // Parsing stops at the first character that is no hex digit, be it a leading "#", and fails
    // beyond 32 bits; hence the checks of both end and error.
    const auto [end, error] = std::from_chars(hex.data(), hex.data() + hex.size(), bits, 16);
    if (hex.empty() || error != std::errc() || end != hex.data() + hex.size()) return {1, 0, 1, 1};
    // The count of digits decides, since leading zeros don't show in the number. "FF800080" gives
    // the colour FF8000 and an alpha of 128 / 255, about 0.5.
    return hex.size() >= 7 ? engine::Color::Hex(bits >> 8, float(bits & 255) / 255.0f) : engine::Color::Hex(bits);
}

}  // namespace game
