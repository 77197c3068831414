/*
 * Checks who stops being drawn or tapped when they stand too near the camera or in its way, and
 * that this is undone afterwards. Each test enters with the game's own rig, moves a body or adds a
 * wall, lets some time run and then reads the renderer's state or the body's layer.
 */
#include "game/presentation/cameras/clear_view.h"

#include "game/adventure/quest/quest_model.h"
#include "game/core/common_layers.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

class ClearViewTest : public RigTest {};

TEST_F(ClearViewTest, ThePlayersHeadDoesntFillThePictureBeforeAWall) {
    Enter(nullptr);
    auto& drawn = Body("PLAYER").Add<MeshRenderer>();
    app.Run(1, 0.02);
    EXPECT_TRUE(drawn.IsEnabled());
    // The wall reaches to z 9.4, only 0.6 metres behind the player, so the camera has to come
    // close to the head. Later the player moves to z 14 and the wall stays.
    Wall({0, 1, 9}, {8, 4, 0.8f});
    app.Run(1, 0.02);
    EXPECT_FALSE(drawn.IsEnabled());
    Body("PLAYER").SetPosition({0, 0, 14});
    app.Run(1, 0.02);
    EXPECT_TRUE(drawn.IsEnabled());
}

TEST_F(ClearViewTest, WhoWasInTheWayTakesTapsAgainAfterATalk) {
    Enter(nullptr);
    MarkFace("TOM");
    Object& body = Body("TOM");
    // As people have it for their shadow.
    body.Add<MeshRenderer>();
    const Vec3 aside = body.Position();
    // Dropping the height puts TOM's feet on the ground right below the camera.
    body.SetPosition(camera->object().Position() * Vec3{1, 0, 1});
    app.Run(1, 0.02);
    // Without this the end of the test would prove nothing, as the layer might never have changed.
    ASSERT_EQ(body.Layer(), engine::Layers::kIgnoreRaycast);
    view->SetInfo(model.getActorByID("TOM"), nullptr, CamType::FACE);
    app.Run(2, 0.02);
    body.SetPosition(aside);
    view->SetInfo(model.getActorByID("PLAYER"), nullptr, CamType::DEFAULT);
    app.Run(3, 0.02);
    EXPECT_EQ(body.Layer(), game::Layers::Instance().Actor_int);
}

TEST_F(ClearViewTest, WhoCallsThePlayerStaysBelowTheirMark) {
    Enter(nullptr);
    auto& drawn = Body("TOM").Add<MeshRenderer>();
    app.Run(1, 0.02);
    // Between the camera and the player, where only the top of a head shows.
    const Vec3 eye = camera->object().Position();
    // Half a metre aside and 2.6 metres further along z than the camera, which looks that way at
    // the player.
    const Vec3 place{eye.x + 0.5f, 0, eye.z + 2.6f};
    Body("TOM").SetPosition(place);
    app.Run(0.5, 0.02);
    EXPECT_FALSE(drawn.IsEnabled());

    Object& anchor = Object::New("anchor");
    anchor.SetPosition(place + Vec3{0, 2.15f, 0});
    Object& mark = Resources::Instance().LoadTemplate("adventure/GoalIndicator")->Instantiate(&root);
    // Hides the fixture's member of the same name until the end of the test.
    auto& view = *mark.Get<GoalIndicatorView>();
    view.goalID = "g";
    model.getGoalByID("g")->cast = {{model.getActorByID("PLAYER"), ""}, {model.getActorByID("TOM"), ""}};
    view.anchor = &anchor;
    mark.Get<Widget>()->FollowInScene(&anchor);
    app.Step(0.02);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    // TOM stays on the same spot in both rounds, so only the current goal decides: while it is "g"
    // he is drawn under his mark, without it both vanish.
    for (const bool isCalling : {true, false}) {
        model.currentGoal = isCalling ? model.getGoalByID("g") : nullptr;
        model.SetShowGoalIndicators(true);
        app.Run(0.5, 0.02);
        EXPECT_EQ(drawn.IsEnabled(), isCalling);
        EXPECT_EQ(view.Seen() != nullptr, isCalling) << "no mark hangs over nobody";
    }
}

}  // namespace
