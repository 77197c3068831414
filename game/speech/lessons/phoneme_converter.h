#pragma once

#include <optional>

#include "game/core/store/collections.h"

namespace game::pronunciation {

/// Sounds of speech are ARPAbet symbols in a lesson's data, some with a digit for the stress, and IPA on the screen.
class PhonemeConverter {
public:
    /// None for a symbol that the table "arpabet_to_ipa" hasn't; empty for an empty one.
    static std::optional<std::string> Arp2Ipa(const std::string& arpabet);
    static List<std::optional<std::string>> Arp2Ipa(const List<std::string>& arpabet);
};

}  // namespace game::pronunciation
