#include "game/menus/ftm_model.h"

#include "game/core/loading_service.h"
#include "game/learning/config_data_service.h"
#include "tests/support/game_test.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST_F(GameTest, ABadActionInTheContentDoesNotKeepTheMenusFromLoading) {
    ConfigDataService::Instance().Add("newGameInitAction", "hello");
    FTMModel::Instance().Quit();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("\"hello\" can't be evaluated"), HasSubstr("Manager"),
                                                      HasSubstr("Map"), HasSubstr("FirstTimeMenu")));
}

TEST_F(GameTest, WithoutAnObjectivesSheetThePlayerIsToldInsteadOfWaiting) {
    ShippedSheets shipped;
    shipped.AddText("env", "");
    shipped.AddText("build_settings", "{}");
    shipped.AddText("language_data", "[]");
    shipped.AddText("variations", R"({"mainPatches": ["objectives"]})");
    LoadingService::Instance().Show();
    LoadingService::Instance().Show();
    FTMModel::Instance().Start(Object::New("FirstTimeMenu_Root"));
    EXPECT_FALSE(LoadingService::Instance().visible());
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("Fatal message!")));
}

}  // namespace
