#pragma once

#include <array>

#include "engine/core/math.h"
#include "game/learning/resources/bram_item_base_vo.h"

namespace game {

/// A practice word of an activity.
struct WordsLearned {
    std::string id;
    /// In the language of the course.
    std::string learnedWord;
    std::string nativeWord;
    std::string imageURL;

    /// "foreign" or "native", as the sheet has it now: the player's language may have come later than the activity.
    std::string In(std::string_view column) const;
};

/// What stands before a play mode.
enum class ModGateType { NONE, FBINVITE, TIME, MONEY };
constexpr auto EnumMembers(ModGateType) {
    return std::array{engine::EnumMember{"NONE", 0}, engine::EnumMember{"FBINVITE", 1}, engine::EnumMember{"TIME", 2},
                      engine::EnumMember{"MONEY", 3}};
}

/// One activity of the map: an adventure or a pronunciation lesson. `name`, `description`, `loadingHint` and
/// `grammarConcept` are ids of texts. What the player did in it is in `ActivityState`.
class ActivityVO : public BramItemBaseVO {
public:
    using BramItemBaseVO::BramItemBaseVO;

    engine::Color backgroundColor{0, 0, 0, 1};
    /// An expression, as players may see themselves in the picture: "scenes/home_#[prefs.gender]#".
    std::string loadingImage;
    std::string loadingHint;
    std::string grammarConcept;
    /// Command lines.
    std::string first_time_reward;
    std::string subsequent_reward;
    bool showCompletionPopup = false;
    /// By the word in the language of the course.
    Dictionary<std::string, WordsLearned> words_learned;
    int unique_word_count = 0;
    int totalQuests = 0;
    int completedQuests = 0;
    bool attempted = false;
    std::string speed_mod;
    bool reset_on_start = false;
    std::string accuracy_mod;
    std::string speed_mod_gate;
    std::string accuracy_mod_gate;
    std::string dual_mod_gate;
    bool is_assesment = false;

    /// A truth value: its unlock cell is empty, or names a flag below "progress.resources." that is above 0, or a
    /// tester has opened everything.
    engine::Value Available() const;
    /// The picture's address for this player.
    std::string LoadingImage() const;

    /// Takes the cell "words_learned", as in "w1@practice_words|w2@practice_words".
    void OnWordsLearnedChanged(const std::string& sheet_words_learned);

    /// For three, two and one stars: limits in minutes, and parts of the questions (0.9 for 90 percent). None when the
    /// cell is empty, "0", has fewer than three numbers, or what isn't a number, which is logged.
    std::optional<std::array<int, 3>> getSpeedMods() const;
    std::optional<std::array<float, 3>> getAccuracyMods() const;
    /// False when both cells are "0".
    bool AllowMods() const { return speed_mod != "0" || accuracy_mod != "0"; }

    /// A gate is written as "time(3600)". The mode is "SPEED", "ACCURACY" or "DUAL". None without a gate.
    std::optional<List<std::string>> getModGateParts(const std::string& modType) const;
    ModGateType getGateTypeForMod(const std::string& modType) const;
    std::optional<List<std::string>> getGateParamsForMod(const std::string& modType) const;
};

}  // namespace game
