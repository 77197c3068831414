#include "game/menus/ftm_model.h"

#include "game/learning/config_data_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST_F(GameTest, ABadActionInTheContentDoesNotKeepTheMenusFromLoading) {
    ConfigDataService::Instance().Add("newGameInitAction", "hello");
    FTMModel::Instance().Quit();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("\"hello\" can't be evaluated"), HasSubstr("Manager"),
                                                      HasSubstr("Map"), HasSubstr("FirstTimeMenu")));
}

}  // namespace
