/*
 * Checks that the player's settings are kept as keys in the globals store, with GameConfigModel
 * reading and writing them and announcing changes through the dispatcher. The fixture records four
 * kinds of event by name, so a test can compare both which were raised and in what order. The
 * skill level is stored as an id and looked up in skillLevels, which a test fills by hand or from
 * an ObjectivesModel sheet before choosing one.
 */
#include "game/learning/game_config_model.h"

#include "game/content/language_service.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/learning/activities/objectives_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class GameConfigModelTest : public GameTest {
public:
    GameConfigModelTest() {
        for (const auto event : {GameConfigEvent::SKILL_CHANGED, GameConfigEvent::NATIVE_LANGUAGE_CHANGED,
                                 GameConfigEvent::PRACTICE_ENABLED_CHANGED, GameConfigEvent::MUSIC_VOLUME_CHANGED})
            dispatcher.AddListener(event, Callback<void()>::Of([this, event] { events.emplace_back(event); }));
    }
    std::string Text(std::string_view key) { return globals.Get<std::string>(key); }

    GameConfigModel& config = GameConfigModel::Instance();
    std::vector<std::string> events;
};

TEST_F(GameConfigModelTest, AFreshPlayerHasChosenNothing) {
    EXPECT_FALSE(config.hasValues());
    EXPECT_FALSE(config.isMale());
    EXPECT_EQ(config.skillLevel(), nullptr);
    EXPECT_EQ(config.practiceReminderTime(), 0);
    PersistenceShim::Instance().PersistAll(Prefs());
    // The default arrives with PersistAll: 0 before it, 900 minutes after it, which is 15:00
    // counted from midnight.
    EXPECT_EQ(config.practiceReminderTime(), 900);
    EXPECT_TRUE(globals.Get<bool>(Prefs::sfxEnabled));
}

TEST_F(GameConfigModelTest, SettingsAreKeysAndTellWhoFollowsThem) {
    for (const char* id : {"s1", "s2"}) {
        config.skillLevels.push_back(Share(SkillLevelVO()));
        config.skillLevels.back()->id = id;
    }
    // Choosing no level when none was chosen is no change, and neither the gender nor the reminder
    // time raises a recorded event, so the list must still be empty below.
    config.SetSkillLevel(nullptr);
    config.SetIsMale(false);
    EXPECT_EQ(Text("prefs.gender"), "female");
    config.SetPracticeReminderTime(30);
    EXPECT_THAT(events, IsEmpty());
    config.SetSkillLevel(config.skillLevels[1]);
    EXPECT_EQ(config.skillLevel()->id, "s2");
    config.SetPracticeReminderEnabled(true);
    config.SetMusicVolume(1);
    config.StopMusic();
    EXPECT_EQ(config.musicVolume(), 0);
    EXPECT_THAT(events,
                ElementsAre("SKILL_CHANGED", "PRACTICE_ENABLED_CHANGED", "MUSIC_VOLUME_CHANGED", "MUSIC_VOLUME_CHANGED"));
    // The id matches no level, so the getter gives null instead of the level chosen earlier.
    globals.Set("prefs.skillLevel", "gone");
    EXPECT_EQ(config.skillLevel(), nullptr);
}

TEST_F(GameConfigModelTest, TheAlignmentIsThereWhenTheLanguageChangeIsTold) {
    LanguageService::Instance().Init();
    int alignment = 0;
    // Reading the key inside the listener fails if the event goes out before the alignment is
    // stored.
    dispatcher.AddListener(GameConfigEvent::NATIVE_LANGUAGE_CHANGED,
                           Callback<void()>::Of([&] { alignment = globals.Get<int>("prefs.nativeTextAlignment"); }));
    config.SetNativeLanguage("arabic");
    EXPECT_EQ(alignment, 3);
    config.SetNativeLanguage("spanish");
    EXPECT_EQ(alignment, 1);
    EXPECT_EQ(config.nativeLanguage(), "spanish");
}

TEST_F(GameConfigModelTest, TheNextAdventureFollowsInItsObjective) {
    EXPECT_THROW(config.NextAdventure("a1"), std::runtime_error);
    ObjectivesModel::Instance().OverrideJSON(R"({
        "activities": [{"id": "root"}, {"id": "a1"}, {"id": "a2"}, {"id": "b1"}],
        "objectives": [{"id": "A", "@activities": "a1,a2"}, {"id": "B", "@activities": "b1"}],
        "skill_level": [{"id": "s", "objectives": "A,B", "root_adventure": "root"}, {"id": "t", "objectives": "A,C"}]})");
    config.skillLevels = ObjectivesModel::Instance().skillLevels;
    config.SetSkillLevel(config.skillLevels[0]);
    // a1 leads to a2 inside objective A, but a2 ends A and does not run on into b1 of B.
    const std::pair<const char*, std::optional<std::string>> cases[] = {
        {"root", "a1"}, {"a1", "a2"}, {"a2", {}}, {"b1", {}}, {"x", {}}};
    for (const auto& [adventure, next] : cases) EXPECT_EQ(config.NextAdventure(adventure), next) << adventure;
    // Level t names objective C, which the sheet lacks. a1 still finds its successor in A, while
    // a2, the last there, throws instead of giving nothing.
    config.SetSkillLevel(config.skillLevels[1]);
    EXPECT_EQ(config.NextAdventure("a1"), "a2");
    EXPECT_THROW(config.NextAdventure("a2"), std::runtime_error);
}

}  // namespace
