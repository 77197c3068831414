#pragma once

#include <string_view>
#include <utility>
#include <vector>

/// What is written one way and said another.
namespace game::cobalt_tables {

using Map = std::vector<std::pair<std::string_view, std::string_view>>;
/// One after the other, each on what the one before left.
using Steps = std::vector<std::pair<std::string_view, std::string_view>>;

/// Whole words, as they stand in the text.
extern const Map preReplacements;
/// Words in upper case.
extern const Map replacements;
extern const Steps tokenRemove;
/// For the recognizer's form only.
extern const Steps tokenReplacement;
/// Words that sound alike.
extern const std::vector<std::vector<std::string_view>> homophones;

}  // namespace game::cobalt_tables
