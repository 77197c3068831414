#include "game/presentation/cameras/clear_view.h"

#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

class ClearViewTest : public RigTest {};

TEST_F(ClearViewTest, ThePlayersHeadDoesntFillThePictureBeforeAWall) {
    Enter();
    rig->Add<ClearView>();
    auto& drawn = Body("PLAYER").Add<MeshRenderer>();
    app.Run(1, 0.02);
    EXPECT_TRUE(drawn.IsEnabled());
    Wall({0, 1, 9}, {8, 4, 0.8f});
    app.Run(1, 0.02);
    EXPECT_FALSE(drawn.IsEnabled());
    Body("PLAYER").SetPosition({0, 0, 14});
    app.Run(1, 0.02);
    EXPECT_TRUE(drawn.IsEnabled());
}

}  // namespace
