/*
 * Checks the marks that hang over the places where goals begin: when they are seen, which of
 * several takes a tap, how they make way for other things on the screen, and what a tap on a
 * person below them does. Mark() builds a mark and its anchor in the scene; it stays hidden until
 * the quest page has been opened and closed, which is why that pair of SetQuestStatusVisible calls
 * recurs. The outcome is read from a mark's alpha, from Seen(), from the stored hint or from the
 * reports that a tap leaves. Moved anchors and changed colliders take effect in a frame, so
 * app.Step() or app.Run() stands between such a change and its check.
 */
#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/characters/actor_view.h"
#include "game/core/store/vars.h"
#include "game/presentation/cameras/cam_view.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/presentation/displays/words/vocab_label_model.h"
#include "game/presentation/displays/words/vocab_manager_view.h"
#include "tests/game/adventure/place_support.h"

using namespace engine;
using namespace game;
using testing::Contains;

namespace {

class GoalIndicatorTest : public PlaceTest {
public:
    // The camera must exist and carry its tag before a mark is made, since Mark() runs a frame at
    // once. Both rows are delays of 1, so a goal that is begun goes on waiting and nothing else
    // happens while a test looks at the marks.
    GoalIndicatorTest() {
        Object& eye = Object::New("Camera");
        eye.SetTag("MainCamera");
        eye.Add<Camera>();
        // The eye is as high as the anchors that Mark() makes, 2 units up. A mark straight ahead
        // thus starts from the middle of the screen at any distance, and the taps at {0, 30} and
        // {0, 80} are measured from there.
        eye.SetPosition({0, 2, 0});
        const Row waits{{"action_name", "delay"}, {"param1", "1"}};
        LoadGoals({waits, waits});
        model.currentGoal = model.getGoalByID("talk");
        model.SetShowGoalIndicators(true);
    }
    // Puts an anchor straight ahead at the given distance and a mark from the template under the
    // root. Goal and anchor are set before the frame runs, so the view has both when it first
    // places itself. Marks made with the same distance lie exactly on each other until a test
    // moves their anchors.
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
    // The values met here are 0 for hidden, 1 for shown and 0.1 for a mark behind a wall.
    static float AlphaOf(const GoalIndicatorView& mark) { return mark.Get<Widget>()->Alpha(); }
    // The capsule's centre is at half its height, 0.925 of 1.85, so the feet stand on the given
    // place. No actorID is set, which makes this a passer-by and not a member of the cast.
    static Object& Stand(const char* name, Vec3 place) {
        Object& body = Object::New(name);
        body.SetPosition(place);
        body.Add<ActorView>();
        auto& shape = body.Add<CapsuleCollider>();
        shape.radius = 0.25f;
        shape.height = 1.85f;
        shape.center = {0, 0.925f, 0};
        return body;
    }
    // Asks for the past look first, then for the present one; "future" is what is left, also if
    // none of the three were active.
    static std::string Look(const GoalIndicatorView& mark) {
        return mark.past->IsActive() ? "past" : mark.present->IsActive() ? "present" : "future";
    }
};

// Opening the page isn't enough: the marks come when it closes. Once it has been seen, switching
// the indicators off and on again needs no second visit, but the memory belongs to the active mod,
// so SPEED starts without it.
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

// One visit to the page is enough for the marks of all goals, whether they are the one to do now
// or not.
TEST_F(GoalIndicatorTest, AllMarksComeTogether) {
    const std::vector marks{&Mark("talk", 5), &Mark("search", 5), &Mark("last", 5)};
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    for (const auto* mark : marks) EXPECT_EQ(AlphaOf(*mark), 1) << mark->goalID;
}

// Each round piles up three marks in the same order and changes only the current goal. The tap
// must therefore find that goal's mark wherever it lies in the pile: with "talk" current, the
// report is GOAL/CLICK_IN/talk_adv/2 GOAL_ID=talk, though two marks were made after it.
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
        // The tap has begun a goal. It is left and the three marks are destroyed before the next
        // round, or older marks would lie in the pile too.
        model.DisengageGoal();
        for (Object* mark : marks) DestroyNow(mark);
    }
}

TEST_F(GoalIndicatorTest, OfMarksThatLieOnEachOtherOneIsSeen) {
    std::vector<GoalIndicatorView*> marks;
    for (const char* goal : {"talk", "search", "last"}) marks.push_back(&Mark(goal, 5));
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    // Names the marks that are seen, in the order in which they were made and each with a space
    // behind it, so "talk search " means those two and not the last one. Each mark has to
    // determine its state anew because the current goal was just changed, and the short run lets
    // them settle which one gives way.
    const auto seen = [&](const char* now) {
        model.currentGoal = model.getGoalByID(now);
        std::string names;
        for (GoalIndicatorView* mark : marks) mark->DetermineState();
        app.Run(0.2, 0.05);
        for (const GoalIndicatorView* mark : marks) names += mark->Seen() ? mark->goalID + " " : "";
        return names;
    };
    EXPECT_EQ(seen("talk"), "talk ");
    EXPECT_EQ(seen("search"), "search ");
    marks[1]->anchor->SetPosition({0, 2.3f, 5});
    EXPECT_EQ(seen("search"), "search ") << "nor does the tip of another one look out below it";
    // Now 0.4 to the side, this one no longer overlaps the other two. Those still share one place,
    // where "talk" as the current goal hides "last".
    marks[1]->anchor->SetPosition({0.4f, 2, 5});
    EXPECT_EQ(seen("talk"), "talk search ") << "beside each other both are read";
    marks[0]->anchor->SetPosition({-0.4f, 2, 5});
    EXPECT_EQ(seen("talk"), "talk search last ");
    marks[0]->anchor->SetPosition({0, 2, 5});
    // "talk" is back on top of "last" while "search" stays beside them. A goal that is done can be
    // begun again by a tap, one still to come can't, so "last" is the one that gives way.
    model.getGoalByID("talk")->SetIsComplete(true);
    EXPECT_EQ(seen("search"), "talk search ") << "what only shows hides nothing that can be tapped";
}

// The three marks stand side by side, at x = -1, 0 and 1, so that none hides another and each can
// be tapped by itself. The one that is done must start its goal, the one still to come must only
// bring the hint who_talks.
TEST_F(GoalIndicatorTest, WhatIsDoneBeginsAgainAtItsMarkAndWhatIsStillToComeWaits) {
    model.currentGoal = model.getGoalByID("talk");
    model.getGoalByID("last")->SetIsComplete(true);
    const auto &now = Mark("talk", 5), &later = Mark("search", 5), &done = Mark("last", 5);
    later.anchor->SetPosition({1, 2, 5});
    done.anchor->SetPosition({-1, 2, 5});
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    // Corner 0 is the lower left one and corner 2 the upper right one, so the difference of their
    // y is the height on the screen.
    const auto height = [](const GoalIndicatorView& mark) {
        const auto corners = mark.Seen()->Corners();
        return corners[2].y - corners[0].y;
    };
    TouchEvents::Instance().fallback = Object::New("rig").Add<CamView>().object();
    for (const auto* mark : {&later, &done}) {
        // Empties the hint first, or the second round could read the one that the first round
        // left.
        HintView::Show("");
        app.Step();
        ASSERT_TRUE(mark->Seen()) << mark->goalID;
        EXPECT_LT(height(*mark), height(now)) << mark->goalID << ": the way on is louder";
        const auto corners = mark->Seen()->Corners();
        // The corners are in world space while Tap() takes the root's own units, so the middle of
        // the mark is converted before it is tapped.
        Tap(root.ToLocal((corners[0] + corners[2]) * 0.5f).XY());
        // The number of reports is compared with a bool: exactly one for the goal that is done,
        // none for the one still to come.
        EXPECT_EQ(Reported("GOAL/CLICK_IN/" + mark->goalID), mark == &done) << mark->goalID;
        EXPECT_EQ(globals.Get<std::string>(HintView::HINT), mark == &done ? "" : "who_talks");
        model.DisengageGoal();
    }
    EXPECT_EQ(now.TalkPlace(), Vec3()) << "the player's spot, not the one below the mark, which may be behind a counter";
}

TEST_F(GoalIndicatorTest, ASearchHasNoMarkWhileItGoesOn) {
    const auto &search = Mark("search", 5), &talk = Mark("talk", 5);
    // Moved aside, because marks at one place hide each other and the search's alpha of 0 would
    // then prove nothing.
    talk.anchor->SetPosition({1, 2, 5});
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

// Two things count as speaking: a number of open prompts and a flag for a conversation, which is
// why the values are 1 and 0 in one round and true and false in the other. While either is on, the
// mark is neither seen nor tapped.
TEST_F(GoalIndicatorTest, NoMarkLeadsAwayFromWhoSpeaks) {
    const auto& mark = Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    for (const auto& [key, talks, ends] : {std::tuple<std::string_view, Value, Value>{ExploringView::PROMPTS, 1, 0},
                                           {ExploringView::CONVERSATION, true, false}}) {
        globals.Set(key, talks);
        app.Step();
        EXPECT_EQ(AlphaOf(mark), 0) << key;
        Tap({0, 80});
        EXPECT_EQ(Reported("GOAL/CLICK_IN"), 0) << key;
        globals.Set(key, ends);
        // A frame of 0.02 after the end the mark must still be away, and 0.3 later it must be
        // back. The pause lies between those, so that marks don't flicker between two lines.
        app.Step(0.02);
        EXPECT_EQ(AlphaOf(mark), 0) << key << ": the next line may follow";
        app.Run(0.3, 0.02);
        EXPECT_EQ(AlphaOf(mark), 1) << key;
    }
}

// The button carries a HudPart and covers the mark. The same tap at {0, 80} starts nothing while
// it is there and one goal after it is switched off, so the mark gives up its taps along with its
// looks.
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

// The mark of the current goal moves down before it gives up. As long as there is room it stays
// fully visible with its top at the card's lower edge; when the card reaches too far down, it is
// hidden.
TEST_F(GoalIndicatorTest, TheWayOnSinksBelowWhatCoversIt) {
    model.currentGoal = model.getGoalByID("talk");
    const auto& now = Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    const Widget& look = *now.present->Get<Widget>();
    // A copy of where the mark rests before anything covers it. The look itself moves during the
    // test, so both the card's places and the final check are reckoned from here.
    const auto corners = look.Corners();
    auto& card = Make("card");
    card.SetSize(600, 100);
    // Sets the card's lower edge the given part of the mark's height below the mark's resting top.
    // If the mark reached from y = 0 to 100, then 0.3 would put the edge at 70, 1.0 at 0, 1.7 at
    // -70 and -1 at 200, clear of the mark. Half the card's height is added because its position
    // is its centre.
    const auto cover = [&](float part) {
        const float height = corners[2].y - corners[0].y;
        const Vec3 top{(corners[0].x + corners[2].x) / 2, corners[2].y - part * height, 0};
        card.object().SetPosition({top.x, top.y + (card.Corners()[2].y - card.Corners()[0].y) / 2, 0});
        app.Step();
    };
    card.object().Add<HudPart>();
    for (const float part : {0.3f, 1.0f}) {
        cover(part);
        EXPECT_EQ(AlphaOf(now), 1);
        EXPECT_LE(look.Corners()[2].y, card.Corners()[0].y + 0.001f) << part;
    }
    // This one lies in the lower half of the screen.
    cover(1.7f);
    EXPECT_EQ(AlphaOf(now), 0);
    cover(-1);
    EXPECT_EQ(look.Corners()[2].y, corners[2].y) << "it comes up again";
}

// Both goals have the same cast, so the only difference is that the search's mark goes along with
// TOM while the talk's stays at x = 0, z = 5. He moves twice because a mark that took over his
// place just once would be left at 4 and 6 instead of -3 and 9.
TEST_F(GoalIndicatorTest, AMarkWithoutAPlaceGoesWithWhoCalls) {
    const auto &search = Mark("search", 5), &talk = Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    Object& tom = *model.getActorByID("TOM")->sceneObject;
    model.getGoalByID("search")->cast = model.getGoalByID("talk")->cast;
    for (const auto* mark : {&search, &talk}) {
        model.currentGoal = model.getGoalByID(mark->goalID);
        tom.SetPosition({4, 0, 6});
        app.Step();
        tom.SetPosition({-3, 0, 9});
        app.Step();
        const Vec3 place = mark->anchor->Position();
        EXPECT_EQ(place.x, mark == &search ? -3 : 0) << mark->goalID;
        EXPECT_EQ(place.z, mark == &search ? 9 : 5) << mark->goalID;
    }
}

TEST_F(GoalIndicatorTest, ATapOnSomebodyElseTellsWhoTalks) {
    model.currentGoal = model.getGoalByID("talk");
    // These are the anchors and not the marks, so moving them moves the marks in the next frame.
    Object &mark = *Mark("talk", 5).anchor, &later = *Mark("last", 5).anchor;
    mark.SetPosition({2, 2, 5});
    later.SetPosition({-2, 2, 5});
    // A touch that no widget takes goes to this object. Without it a tap on a person in the scene
    // would have no receiver.
    TouchEvents::Instance().fallback = Object::New("rig").Add<CamView>().object();
    Stand("person", {0, 0, 5});
    // Taps the person, who stands straight ahead below the middle of the screen, and returns the
    // hint this brings.
    const auto hint = [&] {
        app.Step();
        Tap({0, -120});
        return globals.Get<std::string>(HintView::HINT);
    };
    EXPECT_EQ(hint(), "flag_tells");
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    EXPECT_EQ(hint(), "who_talks");
    // Behind the camera, so there is no current mark in sight to point to. The one for "last" is
    // still in the picture, but it isn't enough for who_talks.
    mark.SetPosition({0, 2, -5});
    EXPECT_EQ(hint(), "flag_tells") << "the red mark isn't in the picture";
    // Now a mark hangs right over the person, which would otherwise make the tap one on that mark.
    // The active search comes first and answers with a hint.
    later.SetPosition({0, 2, 5});
    const auto search = std::make_shared<ScriptElementVO>();
    search->actionStr = "item_pickup_trigger";
    model.SetActiveGoal(model.getGoalByID("search"));
    model.SetActiveScriptElement(search);
    EXPECT_EQ(hint(), "nobody_knows");
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 0) << "who asks around doesn't leave the search";
}

// The search waits for 1 and then asks for the wallet. Before that step a tap on the person does
// nothing, during it the tap brings nobody_knows, and after the search is left the person can be
// talked to again.
TEST_F(GoalIndicatorTest, ASearchKeepsPeopleFromOtherTalksUntilItIsLeft) {
    LoadGoals({Row{{"action_name", "delay"}, {"param1", "1"}},
               Row{{"action_name", "item_pickup_trigger"}, {"param1", "wallet"}}});
    Object& wallet = Object::New("wallet");
    // Behind the camera, so that the wallet itself can't get in the way of the tap.
    wallet.SetPosition({0, 0, -20});
    wallet.Add<ScriptItemView>();
    model.getScriptItemByID("wallet")->sceneObject = &wallet;
    // LoadGoals has replaced the goals of the constructor, so the indicators and the current goal
    // are set once more.
    model.SetShowGoalIndicators(true);
    model.currentGoal = model.getGoalByID("talk");
    Object& mark = *Mark("talk", 5).anchor;
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    TouchEvents::Instance().fallback = Object::New("rig").Add<CamView>().object();
    Stand("person", {0, 0, 5});
    // Gives the number of goals begun and the hint in one string: "0 who_talks" is a hint without
    // a goal, "1 " a goal without a hint. Both are emptied first so that each call tells only
    // about its own tap.
    const auto tap = [&] {
        reports->all.clear();
        HintView::Show("");
        // A short frame, since the first tap has to fall within the search's delay of 1.
        app.Step(0.02);
        Tap({0, -120});
        return Format("{} {}", Reported("GOAL/CLICK_IN"), globals.Get<std::string>(HintView::HINT));
    };
    model.StartGoal("search");
    EXPECT_EQ(tap(), "0 ") << "the thing isn't sought yet";
    app.Run(1.5);
    EXPECT_EQ(tap(), "0 nobody_knows");
    model.DisengageGoal();
    mark.SetPosition({2, 2, 5});
    EXPECT_EQ(tap(), "0 who_talks");
    mark.SetPosition({0, 2, 5});
    EXPECT_EQ(tap(), "1 ");
}

// A tap on a person counts as one on the mark above them if that mark hangs over them or their
// talk is the one to do now. The steps change one condition at a time and put it back before the
// next.
TEST_F(GoalIndicatorTest, ATapOnThePersonBelowItIsOneOnTheMark) {
    model.currentGoal = model.getGoalByID("talk");
    Mark("last", 5);
    Mark("talk", 5);
    TouchEvents::Instance().fallback = Object::New("rig").Add<CamView>().object();
    Object& person = Stand("person", {0, 0, 5});
    // Counts only the goals begun by this one tap, by the difference to the number before, and
    // leaves the goal again so that the next tap starts from the same state.
    const auto clicks = [&](int seen) {
        const auto before = Reported("GOAL/CLICK_IN");
        app.Step();
        Tap({0, -120});
        EXPECT_EQ(Reported("GOAL/CLICK_IN") - before, seen);
        model.DisengageGoal();
    };
    model.SetShowGoalIndicators(false);
    clicks(0);
    model.SetShowGoalIndicators(true);
    clicks(1);
    EXPECT_THAT(reports->all, Contains("GOAL/CLICK_IN/talk_adv/2 GOAL_ID=talk")) << "before any mark was seen";
    reports->all.clear();
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    clicks(1);
    EXPECT_THAT(reports->all, Contains("GOAL/CLICK_IN/talk_adv/2 GOAL_ID=talk")) << "the one to do now";
    Object& thing = Object::New("thing");
    // At z = 3 the box stands in front of the person at z = 5 and takes the tap. Later it is 8
    // high, from y = -2.6 to 5.4, but at z = 10 it is behind the person and no longer counts.
    thing.SetPosition({0, 1.4f, 3});
    thing.Add<ScriptItemView>();
    thing.Add<MeshRenderer>().mesh = Mesh::Box({0.2f, 0.2f, 0.2f});
    clicks(0);
    thing.SetPosition({0, 1.4f, 10});
    thing.Get<MeshRenderer>()->mesh = Mesh::Box({0.2f, 8, 0.2f});
    clicks(1);
    // With a radius of 0.25 the body still reaches across x = 0, so the tap meets it, but the mark
    // is now too far to the side to be theirs.
    person.SetPosition({0.2f, 0, 5});
    clicks(0);
    person.SetPosition({0, 0, 5});
    DestroyNow(&thing);
    globals.Set("runtime.touchtag.enabled", true);
    clicks(0);
    globals.Set("runtime.touchtag.enabled", false);
    // One unit nearer than the mark, a stranger isn't the one it calls. As TOM, whose talk is to
    // be done now, the same person at the same place is.
    person.SetPosition({0, 0, 4});
    clicks(0);
    person.Get<ActorView>()->actorID = "TOM";
    clicks(1);
    EXPECT_THAT(reports->all, Contains("GOAL/CLICK_IN/talk_adv/2 GOAL_ID=talk")) << "the talk to do now is with them";
    person.Get<ActorView>()->actorID = "";
    person.SetPosition({0, 0, 5});
    // Without a current goal both marks stand for something still to come, which no tap begins.
    // Once both goals are done, the tap begins the upper one again, the mark made last.
    model.currentGoal = nullptr;
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    clicks(0);
    for (const char* done : {"talk", "last"}) model.getGoalByID(done)->SetIsComplete(true);
    model.SetShowGoalIndicators(true);
    clicks(1);
    EXPECT_THAT(reports->all, testing::Not(Contains(testing::HasSubstr("GOAL_ID=last"))))
        << "it lies below the other mark";
}

// Unlike a tap on the person below, a tap on the mark itself needs the mark to be seen.
TEST_F(GoalIndicatorTest, AHiddenMarkTakesNoTap) {
    const auto& mark = Mark("talk", 5);
    Tap({0, 30});
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 0);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    app.Step();
    Tap({0, 30});
    EXPECT_THAT(reports->all, Contains("GOAL/CLICK_IN/talk_adv/2 GOAL_ID=talk"));
    // The tap has begun a goal, so whether the indicators are still on is asked of the model and
    // the mark must agree with it.
    EXPECT_EQ(AlphaOf(mark), model.showGoalIndicators() ? 1 : 0);
}

// The mark takes the press but must pass a drag on to the orbit. The finger is let go exactly
// where it was put down, so the distance between the two points alone would make it a tap; that it
// moved in between is what counts.
TEST_F(GoalIndicatorTest, ADragThatBeginsOnAMarkTurnsTheView) {
    Object& rig = Object::New("rig");
    Object::New("eye", &rig).Add<Camera>();
    const auto& orbit = rig.Add<OrbitalCam>();
    rig.Add<CamView>();
    Mark("talk", 5);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    app.Step();
    Press({0, 30});
    Move({128, 30});
    const float turned = orbit.yPos;
    EXPECT_GT(turned, 10);
    Move({256, 30});
    EXPECT_GT(orbit.yPos, turned);
    Move({0, 30});
    Release({0, 30});
    EXPECT_FALSE(orbit.userInputActive);
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 0);
    Tap({0, 30});
    EXPECT_EQ(Reported("GOAL/CLICK_IN"), 1);
}

// Calls onClick directly, so the marks needn't be seen. A goal that is done goes back to step 0
// and is open again; the second click finds it open at step 1 and leaves it there.
TEST_F(GoalIndicatorTest, AGoalThatIsDoneBeginsAnew) {
    const auto goal = model.getGoalByID("talk");
    goal->SetIsComplete(true);
    goal->SetCurrentScriptElementIndex(1);
    Mark("talk", 5).onClick();
    EXPECT_EQ(goal->currentScriptElementIndex(), 0);
    EXPECT_FALSE(goal->isComplete());
    goal->SetCurrentScriptElementIndex(1);
    Mark("talk", 5).onClick();
    EXPECT_EQ(goal->currentScriptElementIndex(), 1) << "one that was left goes on";
}

// Being current goes before being done: "last" is complete in both of the first two rounds, but
// looks past in one and present in the other. No frame runs between a change and its check, so the
// looks must follow at once.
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

    // The quests are gathered while "last" is still complete, and only then is the goal reset. Its
    // look must come from what was once achieved and not from the goal's own state.
    QuestModel::Instance().PopulateQuests();
    model.getGoalByID("last")->reset(false);
    model.currentGoal = model.getGoalByID("talk");
    model.SetShowGoalIndicators(true);
    EXPECT_EQ(Look(last), "past") << "also when it was played once more and left";
}

// The bench stands right behind the mark, so its word and the mark want the same place on the
// screen. The word's lower edge is below the mark's top while the mark is hidden, and above it
// once the mark is seen.
TEST_F(GoalIndicatorTest, TheWordsOfThingsMakeRoom) {
    globals.Set("sheet.config.show_tag_system.value", true);
    globals.Set("sheet.vocab.bench.foreign", std::string("bench"));
    Object& bench = Object::New("bench");
    bench.SetPosition({0, 2, 6});
    bench.Add<VocabLabelView>().id = "bench";
    Object& words = Resources::Instance().LoadTemplate("adventure/WordLabels")->Instantiate(&root);
    const auto& mark = Mark("talk", 5);
    VocabLabelModel::Instance().TurnOnAll();
    app.Run(1);
    const auto* tag = words.GetBelow<VocabLabelTag>();
    ASSERT_TRUE(tag);
    // Kept as a number, because the tag itself moves up later on.
    const float low = tag->tag->Corners()[0].y;
    EXPECT_FALSE(mark.Seen());
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    app.Run(1);
    ASSERT_TRUE(mark.Seen());
    EXPECT_GT(tag->tag->Corners()[0].y, mark.Seen()->Corners()[2].y);
    EXPECT_LT(low, mark.Seen()->Corners()[2].y);
}

TEST_F(GoalIndicatorTest, TheWordOfAThingAtTheWindowsEdgeIsReadWhole) {
    globals.Set("sheet.config.show_tag_system.value", true);
    globals.Set("sheet.vocab.machine.foreign", std::string("ticket machine"));
    Object& machine = Object::New("machine");
    machine.Add<VocabLabelView>().id = "machine";
    Object& words = Resources::Instance().LoadTemplate("adventure/WordLabels")->Instantiate(&root);
    app.Step();
    VocabLabelModel::Instance().TurnOnAll();
    // How far the word's right edge lies beyond the window's right edge, in the root's units; a
    // negative number is inside. For a thing at x = 5.8 the word is held back 6 units inside, and
    // at 6.12 it is let go and leaves the window with its thing.
    const auto beyond = [&](float x) {
        machine.SetPosition({x, 2, 6});
        app.Run(1);
        const Vec3 corner = words.GetBelow<VocabLabelTag>()->tag->Corners()[3];
        return root.ToLocal(corner).x - root.Get<UiRoot>()->LocalRect().Right();
    };
    EXPECT_LT(beyond(0), -100);
    EXPECT_NEAR(beyond(5.8f), -6, 1);
    EXPECT_LT(beyond(0), -100) << "back over its thing";
    EXPECT_GT(beyond(6.12f), 0) << "it goes with its thing";
}

// From 5 to 20 units away the distance grows fourfold but the width only halves, from 84 to 42.
// The second half puts one object between the eye at z = 0 and the mark at z = 5 and changes its
// kind step by step, so each check has a single cause.
TEST_F(GoalIndicatorTest, FarAwayItIsSmallAndBehindAWallPale) {
    auto& mark = Mark("talk", 20);
    QuestModel::Instance().SetQuestStatusVisible(true);
    QuestModel::Instance().SetQuestStatusVisible(false);
    // The width of whichever look is active, or 0 if there is none.
    const auto width = [&] {
        for (const auto& look : {mark.past, mark.present, mark.future})
            if (look->IsActive()) return look->Get<Widget>()->Width();
        return 0;
    };
    app.Step();
    EXPECT_EQ(width(), 42);
    // The indicators are already on; repeating the call must not scale the mark from its last size
    // again.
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
    wall.object().SetLocalScale({0.2f, 1, 1});
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1) << "a post is narrower than the mark";
    // Back to full width, or the pane would be let through for being narrow and not for its layer.
    wall.object().SetLocalScale({1, 1, 1});
    wall.object().SetLayer(Layers::kTransparentFX);
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1) << "a pane hides nothing";
    wall.object().SetLayer(Layers::kDefault);
    auto& thing = wall.object().Add<SeeThrough>();
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1) << "a crown or an awning hangs over whom it calls";
    thing.isHouse = true;
    app.Step();
    EXPECT_FLOAT_EQ(AlphaOf(mark), 0.1f);
    thing.Hide(true);
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1) << "nor does a thing that isn't drawn";
    thing.Hide(false);
    wall.isTrigger = true;
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 1) << "nobody sees an area";
    // The wall is only an area by now and hides nothing, so the nearness to the camera is all that
    // can take the mark away.
    mark.anchor->SetPosition({0, 2, 1.5f});
    app.Step();
    EXPECT_EQ(AlphaOf(mark), 0) << "right beside the camera it isn't over anybody";
}

}  // namespace
