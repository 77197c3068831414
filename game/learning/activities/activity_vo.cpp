/*
 * Turns the text cells of an activity into values at the moment they are asked for: star limits,
 * gates, availability and the picture's address. Practice words are kept instead, in a dictionary
 * that is rebuilt whenever their cell is handed over. Their texts come from the rows below
 * "sheet.practice_words" in the store, so those have to be there first. The gate getters share one
 * splitter, which takes the cell apart anew at each call.
 */
#include "game/learning/activities/activity_vo.h"

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/core/store/expressions.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/progress.h"

namespace game {

using engine::Log;
using engine::text::Empty;

namespace {

/// Three numbers, joined by "_".
template <auto Parse>
auto ParseMods(const std::string& activity, const std::string& cell) {
    using Number = typename decltype(Parse(""))::value_type;
    std::optional<std::array<Number, 3>> mods;
    if (cell.empty() || cell == "0") return mods;
    const std::vector<std::string> parts = engine::text::Split(cell, "_");
    // Parts after the third are ignored.
    if (parts.size() < 3) return mods;
    mods.emplace();
    for (size_t i = 0; i < 3; ++i) {
        const auto number = Parse(parts[i]);
        if (!number) {
            Log::Error("Activity {} has a mode whose limits aren't numbers: {}", activity, cell);
            // One bad part drops all three, so a caller never gets an array that is only partly
            // filled.
            return decltype(mods)();
        }
        (*mods)[i] = *number;
    }
    return mods;
}

}  // namespace

std::string WordsLearned::In(std::string_view column) const {
    return Globals::Instance().Get<std::string>(engine::Format("sheet.practice_words.{}.{}", id, column));
}

// The empty cell is tested first, so the flag is looked up only when the cell names one.
engine::Value ActivityVO::Available() const {
    return unlock.empty() || HasUnlockFlag() || Globals::Instance().Get<bool>(Progress::QA::unlock_all);
}

std::string ActivityVO::LoadingImage() const {
    std::string address = loadingImage;
    // The address starts as the raw text, so an expression that throws leaves that text as the
    // result.
    engine::Guarded(id(), [&] { address = Expressions::Instance().Evaluate(loadingImage); });
    return address;
}

void ActivityVO::OnWordsLearnedChanged(const std::string& sheet_words_learned) {
    words_learned.clear();
    Globals& globals = Globals::Instance();
    for (const std::string& piece : engine::text::Split(sheet_words_learned, "|", Empty::Drop)) {
        const size_t at = piece.find('@');
        if (at == std::string::npos) {
            // A piece that is a single space, as after the last "|" in "w1@practice_words| ", is
            // passed over without a warning.
            if (piece != " ") Log::Warning("Practice word {} is not formatted properly", piece);
            continue;
        }
        WordsLearned word;
        // Only the part before "@" counts: "w1@practice_words" gives the id "w1" and the row
        // "sheet.practice_words.w1".
        word.id = piece.substr(0, at);
        const std::string row = "sheet.practice_words." + word.id;
        word.learnedWord = globals.Get<std::string>(row + ".foreign");
        word.nativeWord = globals.Get<std::string>(row + ".native");
        word.imageURL = globals.Get<std::string>(row + ".image");
        // When two ids have the same foreign word, the later one in the cell replaces the earlier.
        words_learned.insert_or_assign(word.learnedWord, word);
    }
}

std::optional<std::array<int, 3>> ActivityVO::getSpeedMods() const {
    return ParseMods<&engine::text::ParseInt>(id(), speed_mod);
}
std::optional<std::array<float, 3>> ActivityVO::getAccuracyMods() const {
    auto mods = ParseMods<&engine::text::ParseFloat>(id(), accuracy_mod);
    // The cell holds percents: "90_80_70" becomes about 0.9, 0.8 and 0.7.
    if (mods)
        for (float& percent : *mods) percent /= 100;
    return mods;
}

std::optional<List<std::string>> ActivityVO::getModGateParts(const std::string& modType) const {
    const std::string* gate = modType == "SPEED"      ? &speed_mod_gate
                              : modType == "ACCURACY" ? &accuracy_mod_gate
                              : modType == "DUAL"     ? &dual_mod_gate
                                                      : nullptr;
    if (!gate) Log::Warning("ActivityVO::getGateForMod(): unknown modType {}", modType);
    if (!gate || gate->empty()) return std::nullopt;
    // "time(3600)" gives "time" and "3600"; the empty piece behind the closing bracket is dropped.
    return engine::text::SplitAtAny(*gate, "(,)", Empty::Drop);
}

ModGateType ActivityVO::getGateTypeForMod(const std::string& modType) const {
    const auto parts = getModGateParts(modType);
    if (!parts || parts->empty()) return ModGateType::NONE;
    // The enum's names are in capitals, so "time" has to become "TIME" to be found as number 2.
    const std::string type = engine::text::Upper(parts->front());
    if (const auto number = engine::EnumInfoOf<ModGateType>().NumberOf(type)) return ModGateType(*number);
    Log::Error("Could not parse the mod gate string {} as a ModGateType", type);
    return ModGateType::NONE;
}

std::optional<List<std::string>> ActivityVO::getGateParamsForMod(const std::string& modType) const {
    auto parts = getModGateParts(modType);
    // Without its type, "time(3600)" leaves "3600". A gate without parameters gives an empty list,
    // which differs from the none of a mode without a gate.
    if (parts && !parts->empty()) parts->erase(parts->begin());
    return parts;
}

}  // namespace game
