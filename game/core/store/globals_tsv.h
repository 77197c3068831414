#pragma once

#include "game/core/store/globals.h"

namespace game {

/// Loads sheets of tab-separated text into the store. The first line names the columns, the second their kinds, every
/// other one is a row; empty lines don't count:
///
///     id     en      tags     hint      tint
///     text   text    [text]   @hints    color
///     hello  Hello   a, b     greet.en  FF8000
///
/// Under the prefix "sheet.words" this sets "sheet.words.hello.en" and so on, and "sheet.words" to the list of ids.
///
/// - "[…]" is a list of texts, parted by ","; "[[…]]" a list of lists, parted by "," and "|".
/// - "@hints" is a pointer: the cell's key mirrors "sheet.hints.greet.en", below the sheet beside this one.
/// - "color" is RRGGBB or RRGGBBAA. Anything else is text, with "#$newline$#" and "#$tab$#" for what a cell can't hold.
/// - A column named "value" sets the row's own key. Without a column "id" the rows are numbered.
class GlobalsTSV {
public:
    /// Throws `std::out_of_range` for a text without its two first lines, a row with more cells than columns and one
    /// that doesn't reach its id. What was read before that stays, but for the list of ids.
    static void LoadTSV(std::string_view prefix, std::string_view tsv);

    /// Where the pointers of a kind like "@hints" lead, seen from the prefix: "sheet.hints.".
    static std::string GetPointerRoot(std::string_view root, std::string_view sheet);
    /// Magenta for what is no colour.
    static engine::Color HexToColor(std::string_view hex);
};

}  // namespace game
