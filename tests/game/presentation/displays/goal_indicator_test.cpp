#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "game/core/store/vars.h"
#include "game/presentation/displays/goal_indicator_view.h"
#include "game/presentation/displays/hud_part.h"
#include "tests/game/adventure/place_support.h"

using namespace engine;
using namespace game;
using testing::Contains;

namespace {

class GoalIndicatorTest : public PlaceTest {
public:
    GoalIndicatorTest() {
        Object& eye = Object::New("Camera");
        eye.SetTag("MainCamera");
        eye.Add<Camera>();
        eye.SetPosition({0, 2, 0});
        LoadGoals({Row{{"action_name", "delay"}, {"param1", "1"}}});
        model.SetShowGoalIndicators(true);
    }
    GoalIndicatorView& Mark(const std::string& goal, float distance) {
        Object& anchor = Object::New("anchor");
        anchor.SetPosition({0, 2, distance});
        Object& mark = Resources::Instance().LoadTemplate("adventure/GoalIndicator")->Instantiate(&root);
        auto& view = *mark.Get<GoalIndicatorView>();
        view.goalID = goal;
        view.anchor = &anchor;
        mark.Get<Widget>()->FollowInScene(&anchor);
        app.Step();
        return view;
    }
    static float AlphaOf(const GoalIndicatorView& mark) { return mark.Get<Widget>()->Alpha(); }
    static std::string Look(const GoalIndicatorView& mark) {
        return mark.past->IsActive() ? "past" : mark.present->IsActive() ? "present" : "future";
    }
};

TEST_F(GoalIndicatorTest, MarksComeWhenTheQuestsPageHasBeenSeen) {
    const auto& mark = Mark("talk", 5);
    EXPECT_EQ(AlphaOf(mark), 0);
    model.SetShowGoalIndicators(true);
    EXPECT_EQ(AlphaOf(mark), 0);
    QuestModel::Instance().SetQuestStatusVisible(true);
    EXPECT_EQ(AlphaOf(mark), 0);
    QuestModel::Instance().SetQuestStatusVisible(false);
    EXPECT_EQ(AlphaOf(mark), 1);
    model.SetShowGoalIndicators(false);
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 0);
    EXPECT_EQ(AlphaOf(Mark("search", 5)), 0);
    model.SetShowGoalIndicators(true);
    EXPECT_EQ(AlphaOf(mark), 1) << "it is saved that they were seen";

    model.activityState->SetActiveMod("SPEED");
    EXPECT_FALSE(mark.SeenQuestUI()) << "each play mode has its own";
}

TEST_F(GoalIndicatorTest, AllMarksComeTogether) {
    const std::vector marks{&Mark("talk", 5), &Mark("search", 5), &Mark("last", 5)};
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    for (const auto* mark : marks) EXPECT_EQ(AlphaOf(*mark), 1) << mark->goalID;
}

TEST_F(GoalIndicatorTest, OfSeveralAtOnePlaceTheOneToDoNowTakesTheTap) {
    for (const char* now : {"talk", "search", "last"}) {
        model.currentGoal = model.getGoalByID(now);
        std::vector<Object*> marks;
        for (const char* goal : {"talk", "search", "last"}) marks.push_back(&Mark(goal, 5).object());
        QuestModel::Instance().SetQuestStatusVisible(true);
        QuestModel::Instance().SetQuestStatusVisible(false);
        app.Step();
        reports->all.clear();
        Tap({0, 30});
        EXPECT_THAT(reports->all, Contains(Format("GOAL/CLICK_IN/{0}_adv/2 GOAL_ID={0}", now)));
        model.DisengageGoal();
        for (Object* mark : marks) DestroyNow(mark);
    }
}

TEST_F(GoalIndicatorTest, ASearchHasNoMarkWhileItGoesOn) {
    const auto &search = Mark("search", 5), &talk = Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    model.StartGoal("search");
    app.Step();
    EXPECT_EQ(AlphaOf(search), 0);
    EXPECT_EQ(AlphaOf(talk), 1);
    model.DisengageGoal();
    app.Step();
    EXPECT_EQ(AlphaOf(search), 1);
}

TEST_F(GoalIndicatorTest, AMarkBehindAButtonGoesUntilItIsFree) {
    const auto& mark = Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    auto& button = Make("button");
    button.object().Add<HudPart>();
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 0);
    Tap({0, 80});
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 0);
    button.object().SetActive(false);
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1);
    Tap({0, 80});
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 1);
}

TEST_F(GoalIndicatorTest, TheWayOnIsSeenUpToItsMiddle) {
    model.currentGoal = model.getGoalByID("talk");
    const auto& now = Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    const Widget& look = *now.present->Get<Widget>();
    const auto corners = look.Corners();
    auto& card = Make("card");
    card.SetSize(600, 100);
    const auto cover = [&](float part) {
        const float height = corners[2].y - corners[0].y;
        const Vec3 top{(corners[0].x + corners[2].x) / 2, corners[2].y - part * height, 0};
        card.object().SetPosition({top.x, top.y + (card.Corners()[2].y - card.Corners()[0].y) / 2, 0});
        app.Step();
    };
    card.object().Add<HudPart>();
    cover(0.3f);
    EXPECT_EQ(AlphaOf(now), 1);
    cover(0.7f);
    EXPECT_EQ(AlphaOf(now), 0);
}

TEST_F(GoalIndicatorTest, AHiddenMarkTakesNoTap) {
    const auto& mark = Mark("talk", 5);
    Tap({0, 30});
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 0);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    app.Step();
    Tap({0, 30});
    EXPECT_THAT(reports->all, Contains("GOAL/CLICK_IN/talk_adv/2 GOAL_ID=talk"));
    EXPECT_EQ(AlphaOf(mark), model.showGoalIndicators() ? 1 : 0);
}

TEST_F(GoalIndicatorTest, ItShowsWhereTheGoalStands) {
    auto& talk = Mark("talk", 5);
    auto& last = Mark("last", 5);
    model.currentGoal = model.getGoalByID("talk");
    model.getGoalByID("last")->SetIsComplete(true);
    model.SetShowGoalIndicators(true);
    EXPECT_EQ(Look(talk), "present");
    EXPECT_EQ(Look(last), "past");
    model.currentGoal = model.getGoalByID("last");
    model.SetShowGoalIndicators(true);
    EXPECT_EQ(Look(talk), "future");
    EXPECT_EQ(Look(last), "present") << "also when it is complete";

    QuestModel::Instance().PopulateQuests();
    model.getGoalByID("last")->reset(false);
    model.currentGoal = model.getGoalByID("talk");
    model.SetShowGoalIndicators(true);
    EXPECT_EQ(Look(last), "past") << "also when it was played once more and left";
}

TEST_F(GoalIndicatorTest, FarAwayItIsSmallAndBehindAWallPale) {
    auto& mark = Mark("talk", 20);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    const auto width = [&] {
        for (const auto& look : {mark.past, mark.present, mark.future})
            if (look->IsActive()) return look->Get<Widget>()->Width();
        return 0;
    };
    app.Step();
    EXPECT_EQ(width(), 42);
    for (int i = 0; i < 5; ++i) model.SetShowGoalIndicators(true);
    app.Step();
    EXPECT_EQ(width(), 42) << "it doesn't get smaller and smaller";
    mark.anchor->SetPosition({0, 2, 5});
    app.Step();
    EXPECT_EQ(width(), 84);

    auto& wall = Object::New("wall").Add<BoxCollider>();
    wall.object().SetPosition({0, 2, 3});
    app.Step();
    EXPECT_FLOAT_EQ(AlphaOf(mark), 0.1f);
    wall.isTrigger = true;
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1) << "nobody sees an area";
    mark.anchor->SetPosition({0, 2, 1.5f});
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 0) << "right beside the camera it isn't over anybody";
}

}  // namespace
