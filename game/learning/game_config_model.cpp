/*
 * Reads the player's settings from the shared store at each call and writes them back to it,
 * raising an event for those changes that others listen to. The music volume is different: it
 * lives in a member and isn't written to the store. The chosen skill level is stored as an id and
 * looked up in the list of levels, and it is the starting point for finding the next adventure.
 */
#include "game/learning/game_config_model.h"

#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/provided.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/neighbours/i_messaging_service.h"

namespace game {

namespace {

template <class T>
T Get(std::string_view key) {
    return Globals::Instance().Get<T>(key);
}
void Raise(std::string_view event) { Dispatcher::Instance().Dispatch(event); }

}  // namespace

GameConfigModel& GameConfigModel::Instance() { return engine::Single<GameConfigModel>(); }

std::shared_ptr<SkillLevelVO> GameConfigModel::skillLevel() const {
    const auto id = Get<std::string>(Prefs::skillLevel);
    const auto level = std::ranges::find_if(skillLevels, [&](const auto& each) { return each->id == id; });
    // An empty id means that nothing is chosen, whatever the list holds. An id that the list lacks
    // gives null too, so callers have to test for it even after a level was set.
    return id.empty() || level == skillLevels.end() ? nullptr : *level;
}
void GameConfigModel::SetSkillLevel(const std::shared_ptr<SkillLevelVO>& level) {
    if (!level) return;
    // Stored before the event is raised, so that a listener that asks for the level gets the new
    // one.
    Globals::Instance().Set(Prefs::skillLevel, level->id);
    Raise(GameConfigEvent::SKILL_CHANGED);
}

// Anything but "male" reads as false, even an empty setting; `hasValues` tells whether a choice
// was made at all.
bool GameConfigModel::isMale() const { return Get<std::string>(Prefs::gender) == "male"; }
void GameConfigModel::SetIsMale(bool isMale) { Globals::Instance().Set(Prefs::gender, isMale ? "male" : "female"); }

std::string GameConfigModel::nativeLanguage() const { return Get<std::string>(Prefs::nativeLanguage); }
void GameConfigModel::SetNativeLanguage(const std::string& id) {
    Globals::Instance().Set(Prefs::nativeLanguage, id);
    // Content knows "Arabic", the table of languages "arabic".
    Globals::Instance().Set(Prefs::nativeTextAlignment,
                            LanguageService::Instance().GetAlignment(engine::text::Lower(id)));
    // Language and alignment are both stored by now, so neither the subscription nor the listeners
    // of the event meet the old ones.
    Provided<IMessagingService>::Instance().SubscribeToLanguage();
    Raise(GameConfigEvent::NATIVE_LANGUAGE_CHANGED);
}

bool GameConfigModel::hasValues() const {
    const auto isSet = [](std::string_view key) { return !Get<std::string>(key).empty(); };
    return isSet(Prefs::gender) && isSet(Prefs::nativeLanguage) && isSet(Prefs::skillLevel);
}

bool GameConfigModel::practiceReminderEnabled() const { return Get<bool>(Prefs::practiceReminders); }
void GameConfigModel::SetPracticeReminderEnabled(bool enabled) {
    Globals::Instance().Set(Prefs::practiceReminders, enabled);
    Raise(GameConfigEvent::PRACTICE_ENABLED_CHANGED);
}
int GameConfigModel::practiceReminderTime() const { return Get<int>(Prefs::practiceReminderTime); }
void GameConfigModel::SetPracticeReminderTime(int minutesAfterMidnight) {
    Globals::Instance().Set(Prefs::practiceReminderTime, minutesAfterMidnight);
}

void GameConfigModel::SetMusicVolume(float volume) {
    // Taken as it is, without a clamp, so callers have to keep to the range. The event is raised
    // even when the volume stays the same.
    musicVolume_ = volume;
    Raise(GameConfigEvent::MUSIC_VOLUME_CHANGED);
}

std::optional<std::string> GameConfigModel::NextAdventure(const std::string& adventure) const {
    const auto level = skillLevel();
    if (!level) throw std::runtime_error("there is no skill level to find the next adventure in");
    const auto objectiveOf = [](const std::string& id) -> const ObjectiveVO& {
        const auto* objective = ObjectivesModel::Instance().objectives.Find(id);
        if (!objective) throw std::runtime_error("there is no objective " + id);
        // `Find` points at the entry of the table, which itself points at the record, hence two
        // stars.
        return **objective;
    };
    // The root adventure is handled apart from the search below: what follows it is the start of
    // the first objective, not its neighbour in a list.
    if (adventure == level->rootAdventure) {
        if (level->objectives.empty()) return std::nullopt;
        const ObjectiveVO& first = objectiveOf(level->objectives.front());
        return first.Count() ? std::optional(first.activities.front()->id()) : std::nullopt;
    }
    for (const std::string& id : level->objectives) {
        const auto& activities = objectiveOf(id).activities;
        // Written as `i + 1 < size` because `size() - 1` would wrap round for an empty list. With
        // activities a, b and c, i takes 0 and 1: b gives c, while c matches nothing here and the
        // search goes on in the next objective.
        for (size_t i = 0; i + 1 < activities.size(); ++i)
            if (activities[i]->id() == adventure) return activities[i + 1]->id();
    }
    // Reached for the last activity of an objective and for an id that no objective holds; the two
    // look the same to the caller.
    return std::nullopt;
}

}  // namespace game
