#pragma once

#include "game/core/store/i_global_string_data_provider.h"

namespace game {

/// Fills in text templates: each part between "#[" and "]#" is replaced by its value, the innermost first.
///
///     #[runtime.name]#                          the key's value as text
///     #[runtime.mode==easy]#                    "True" or "False"
///     #[#[runtime.mode==easy]#$?$Go!$:$Wait]#   one of two texts
///     #[line one\nline two]#                    \n and \t become a line feed and a tab
///
/// What is put in is text like the rest: a part round it sees the value in its own text, and markers in a value are
/// evaluated too. After 1000 replacements the text is left as it is.
class Expressions {
public:
    static Expressions& Instance();

    /// Keys are read through the provider, or from the store when there is none. Throws `std::invalid_argument` for a
    /// marker without its counterpart and for a choice by anything but "True" or "False".
    std::string Evaluate(std::string_view expression, const IGlobalStringDataProvider* provider = nullptr);
    /// Evaluates it and gives the keys that were read, as they are written, in the order of reading.
    List<std::string> Keys(std::string_view expression, const IGlobalStringDataProvider* provider = nullptr);

private:
    std::string EvaluatePart(const std::string& part, const IGlobalStringDataProvider* provider);

    List<std::string> currentKeys_;
};

}  // namespace game
