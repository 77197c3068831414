/*
 * Turns ARPAbet symbols into IPA through a lookup table that is read from a text resource and
 * shared by all calls. The list version calls the single one for each symbol.
 */
#include "game/speech/lessons/phoneme_converter.h"

#include <map>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"

namespace game::pronunciation {

namespace {

/// An ARPAbet symbol a line, with its IPA symbol behind it. Of lines with the same symbol the first counts.
struct Table {
    std::map<std::string, std::string> ipaOf;

    // Reading stops at the first line with fewer than two fields; what was stored before it stays
    // usable.
    void Begin() {
        const auto lines = engine::Resources::Instance().LoadText("arpabet_to_ipa");
        if (!lines) return engine::Log::Error("There is no table arpabet_to_ipa");
        for (const std::string& line : engine::text::SplitAtAny(*lines, "\r\n", engine::text::Empty::Drop)) {
            const auto fields = engine::text::SplitAtAny(line, " \t", engine::text::Empty::Drop);
            if (fields.size() < 2) return engine::Log::Error("arpabet_to_ipa has a line without two symbols: {}", line);
            ipaOf.emplace(fields[0], fields[1]);
        }
    }
};

}  // namespace

std::optional<std::string> PhonemeConverter::Arp2Ipa(const std::string& arpabet) {
    if (arpabet.empty()) return "";
    const bool hasStress = arpabet.back() >= '0' && arpabet.back() <= '9';
    const auto& ipaOf = engine::Single<Table>().ipaOf;
    // The stress digit is cut off first, so "AH0" is looked up as "AH", and the table must list
    // its symbols without a digit.
    const auto found = ipaOf.find(arpabet.substr(0, arpabet.size() - (hasStress ? 1 : 0)));
    return found == ipaOf.end() ? std::nullopt : std::optional(found->second);
}

// Unknown symbols stay in the list as none, so each result keeps the index of its symbol.
List<std::optional<std::string>> PhonemeConverter::Arp2Ipa(const List<std::string>& arpabet) {
    List<std::optional<std::string>> ipa;
    for (const std::string& phoneme : arpabet) ipa.push_back(Arp2Ipa(phoneme));
    return ipa;
}

}  // namespace game::pronunciation
