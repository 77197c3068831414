#pragma once

#include "game/core/i_game_config_model.h"
#include "game/learning/activities/skill_level_vo.h"
#include "game/learning/prefs.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct GameConfigEvent {
    static constexpr std::string_view SKILL_CHANGED = "SKILL_CHANGED";
    static constexpr std::string_view NATIVE_LANGUAGE_CHANGED = "NATIVE_LANGUAGE_CHANGED";
    static constexpr std::string_view PRACTICE_ENABLED_CHANGED = "PRACTICE_ENABLED_CHANGED";
    static constexpr std::string_view MUSIC_VOLUME_CHANGED = "MUSIC_VOLUME_CHANGED";
};
struct BramblewickEvent {
    /// The player has done nothing for a while.
    static constexpr std::string_view UI_IDLE = "Bramblewick.UI_IDLE";
    /// The save is being reset: all modules quit.
    static constexpr std::string_view RESTART = "Bramblewick.RESTART";
};

/// The player's settings, kept below "prefs."; see `Prefs`.
class GameConfigModel : public IGameConfigModel {
public:
    static GameConfigModel& Instance();

    /// Those that can be chosen.
    List<std::shared_ptr<SkillLevelVO>> skillLevels;
    /// For developers: right answers are marked. Not saved.
    bool cheat = false;

    /// None until one of `skillLevels` is set.
    std::shared_ptr<SkillLevelVO> skillLevel() const;
    /// None changes nothing.
    void SetSkillLevel(const std::shared_ptr<SkillLevelVO>& level);
    bool isMale() const;
    void SetIsMale(bool isMale);
    std::string nativeLanguage() const override;
    void SetNativeLanguage(const std::string& id) override;
    /// Are gender, language and skill level chosen?
    bool hasValues() const;

    bool practiceReminderEnabled() const;
    void SetPracticeReminderEnabled(bool enabled);
    int practiceReminderTime() const;
    void SetPracticeReminderTime(int minutesAfterMidnight);

    /// From 0 to 1; 1 at each start.
    float musicVolume() const { return musicVolume_; }
    void SetMusicVolume(float volume);
    void StopMusic() { SetMusicVolume(0); }

    /// The id of the activity behind this one in its objective, within the current skill level; behind the level's root
    /// adventure, the very first one. None behind the last of an objective. Throws `std::runtime_error` without a skill
    /// level, and for one that names an unknown objective.
    std::optional<std::string> NextAdventure(const std::string& adventure) const;

private:
    float musicVolume_ = 1;
};

}  // namespace game
