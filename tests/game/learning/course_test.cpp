/*
 * Loads the course's objectives, plain and with two patches, and expects a quiet log. It then
 * follows the references from levels to activities and objectives, and runs the unlock and offer
 * requirements once so that faulty texts show up in the log.
 */
#include "game/content/variations/patches_service.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/resources/resource_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::IsEmpty;

namespace {

TEST_F(GameTest, TheCourseLoadsWithoutAComplaint) {
    const std::string folder = SOURCE_DIR "/assets/course/config/";
    const auto sheet = Files::Read(folder + "objectives.json");
    ASSERT_TRUE(sheet);
    ObjectivesModel& model = ObjectivesModel::Instance();
    for (const char* patch : {"", "es_objectives", "en_objectives"}) {
        std::optional<std::string> merged = sheet;
        // The patch is merged onto the original sheet, not onto the previous result.
        if (*patch) merged = PatchesService::Instance().Patch({sheet, Files::Read(folder + patch + ".json")});
        ASSERT_TRUE(merged) << patch;
        model.OverrideJSON(*merged);
        EXPECT_TRUE(model.ready());
        for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
            EXPECT_THAT(TakeLog(level), IsEmpty()) << patch;
    }

    // From here on the checks see the model as the last pass left it.
    for (const auto& [id, objective] : model.objectives) EXPECT_GT(objective->Count(), 0) << id;
    for (const auto& level : model.skillLevels) {
        EXPECT_TRUE(level->rootAdventure.empty() || model.activities.Has(level->rootAdventure)) << level->id;
        for (const std::string& id : level->objectives) EXPECT_TRUE(model.objectives.Has(id)) << level->id;
    }
    for (const auto& [id, activity] : model.activities) {
        EXPECT_FALSE(activity->module.empty()) << id;
        EXPECT_TRUE(activity->getAccuracyMods() || !activity->AllowMods()) << id;
        // The answer is unimportant: asking evaluates the unlock text, and a complaint is caught
        // by the log check at the end.
        activity->IsOwned();
    }
    for (const auto& [id, offer] : ResourceModel::Instance().purchasables) {
        // An offer needs a price: a soft resource or a hard cost above zero.
        EXPECT_TRUE(offer->softResource || offer->hardCost > 0) << id;
        offer->requirementMet();
    }
    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception}) EXPECT_THAT(TakeLog(level), IsEmpty());
}

}  // namespace
