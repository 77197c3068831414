/*
 * Names the keys under which the player's settings are stored, and lists them together with the
 * values that some of them start from. The constants are for code that reads or writes one
 * setting, `Fields` is for code that goes through them as a whole.
 */
#pragma once

#include "engine/core/fields.h"
#include "game/core/persistence/persisted_fields.h"

namespace game {

/// Keys of the player's settings, which are saved.
struct Prefs {
    /// "male" or "female".
    static constexpr std::string_view gender = "prefs.gender";
    /// The id of a `SkillLevelVO`.
    static constexpr std::string_view skillLevel = "prefs.skillLevel";
    static constexpr std::string_view nativeLanguage = "prefs.nativeLanguage";
    /// A number of `engine::TextAlignment`.
    static constexpr std::string_view nativeTextAlignment = "prefs.nativeTextAlignment";
    static constexpr std::string_view practiceReminders = "prefs.practiceReminders";
    /// In minutes after midnight.
    static constexpr std::string_view practiceReminderTime = "prefs.practiceReminderTime";
    static constexpr std::string_view voiceEnabled = "prefs.voiceEnabled";
    static constexpr std::string_view sfxEnabled = "prefs.sfxEnabled";
    static constexpr std::string_view notificationsEnabled = "prefs.notificationsEnabled";
    static constexpr std::string_view introWatched = "prefs.introWatched";

    // Pairs each key with its name. A new key has to be added here as well, or code that walks the
    // list won't meet it. Keys without a mark declare no default. The reminder time starts at 900
    // minutes, which is 15 * 60 and so 3 in the afternoon.
    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(
            Field("gender", &gender), Field("skillLevel", &skillLevel), Field("nativeLanguage", &nativeLanguage),
            Field("nativeTextAlignment", &nativeTextAlignment), Field("practiceReminders", &practiceReminders),
            MarkedField{Field("practiceReminderTime", &practiceReminderTime), DefaultPersistedValueAttribute{900}},
            MarkedField{Field("voiceEnabled", &voiceEnabled), DefaultPersistedValueAttribute{true}},
            MarkedField{Field("sfxEnabled", &sfxEnabled), DefaultPersistedValueAttribute{true}},
            MarkedField{Field("notificationsEnabled", &notificationsEnabled), DefaultPersistedValueAttribute{true}},
            Field("introWatched", &introWatched));
    }
};

}  // namespace game
