/*
 * Plays through the whole map scene: the paper page with its paths, the standing map in three
 * dimensions, and the popups that open from both. Most tests open the scene, change the progress
 * or the skill level, let the app run until the views have followed, and read the result from the
 * objects. Pages are built anew when the level or the map changes, so the helpers look the page up
 * at each call. The later tests draw into a window off the screen and compare real pictures, or
 * put a texture pool in place that hands out its pictures late.
 */
#include "engine/app/script.h"
#include "engine/app/window.h"
#include "engine/device/input.h"
#include "engine/files/files.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/widgets/button.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/i_texture_pool.h"
#include "game/map/landscape/map_landscape_view.h"
#include "game/map/map_dex_view.h"
#include "game/map/map_page_views.h"
#include "game/map/map_panel_view.h"
#include "game/map/places/adventure_button_view.h"
#include "game/map/places/map_adventures_data.h"
#include "game/map/places/map_spots.h"
#include "game/ui/input/command_view.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/widget_service.h"
#include "tests/game/map/map_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class MapViewsTest : public MapTest {
public:
    // Don't keep the result across a change of level or map: the page it belongs to may be gone by
    // then. There has to be a page, since the pointers are followed unchecked.
    MapPanelView& Page() { return *Find("Pages")->GetBelow<MapPanelView>(); }
    /// Empty for a place that is hidden.
    std::vector<std::string> Places() {
        std::vector<std::string> places;
        for (auto* place : Page().object().GetAllBelow<AdventureButtonView>()) places.push_back(place->adventure());
        return places;
    }
    // Reads the highlight that a player would see, not the model's idea of what comes next.
    std::vector<std::string> Called() {
        std::vector<std::string> called;
        for (const auto& [id, place] : Page().buttonMap())
            if (place->elements->highlight->IsEnabled()) called.push_back(id);
        return called;
    }
    AdventureButtonView& Place(const std::string& id) { return **Page().buttonMap().Find(id); }
    // Measured from the middle of the screen in halves of its height, so 0 is the centre, and in a
    // window of 1280 x 720 the edges lie at about 1.78 on both sides.
    float OnScreen(const std::string& id) { return Place(id).object().Position().x; }
    ScrollView& Paper() { return *Page().object().GetBelow<ScrollView>(); }
};

TEST_F(MapViewsTest, ThePathsCarryTheSkillLevelsActivitiesAndCallTheNext) {
    Open();
    EXPECT_THAT(Places(), ElementsAre("", "new_user_adv", "adv_breakfast", "adv_room", "", "", "", ""));
    EXPECT_THAT(Called(), ElementsAre("new_user_adv"));
    Complete("new_user_adv");
    EXPECT_THAT(Called(), ElementsAre("adv_breakfast"));

    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[1]);
    // Time for the old page to go and the new one to be built.
    app.Run(0.5);
    // adv_picnic and adv_pond stand on the first path. adv_job, which belongs to the level's
    // second page, is already shown on the second path, as both pages share this map.
    EXPECT_THAT(Places(), ElementsAre("", "adv_picnic", "adv_pond", "", "", "adv_job", "", ""));
    EXPECT_THAT(Called(), ElementsAre("adv_picnic", "adv_job")) << "one on each path";
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(MapViewsTest, TheStandingMapCallsToNoPlaceThatIsDone) {
    Open();
    auto& stand = *World::Instance().FindAll<MapLandscapeView>().front();
    // Each round expects the activity that the round before has opened. The empty text at the end
    // stands for a course that is done, where nothing is highlighted.
    for (const std::string next : {"new_user_adv", "adv_breakfast", "adv_room", ""}) {
        // The highlight is worked out before the map is shown, so that it counts what was
        // completed in the round before.
        map.UpdateHighlight();
        stand.Show(true);
        app.Run(0.1);
        std::string called;
        // The ids are joined, so a second place that calls by mistake would spoil the comparison
        // too.
        for (auto* place : stand.object().GetAllBelow<AdventureButtonView>())
            if (place->elements->highlight->IsEnabled()) called += place->adventure();
        EXPECT_EQ(called, next);
        stand.Show(false);
        if (!next.empty()) Complete(next);
    }
}

TEST_F(MapViewsTest, TheStandingMapOpensAtAPlaceOfThePartThatIsLookedAt) {
    Open();
    map.UpdateHighlight();
    auto& stand = *World::Instance().FindAll<MapLandscapeView>().front();
    // The second pair goes back to the first level, so the camera has to leave the position it
    // took for the other one.
    for (const auto& [level, first] : {std::pair(1, "adv_picnic"), {0, "new_user_adv"}}) {
        GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[size_t(level)]);
        app.Run(0.5);
        stand.Show(true);
        app.Run(0.1);
        const auto places = stand.object().GetAllBelow<AdventureButtonView>();
        const auto place = std::ranges::find(places, first, &AdventureButtonView::adventure);
        ASSERT_NE(place, places.end());
        EXPECT_TRUE((*place)->elements->highlight->IsEnabled()) << first;
        const Camera& camera = *stand.object().GetBelow<Camera>();
        const Vec3 seen = camera.WorldToScreen((*place)->object().Position());
        // In front of the camera, and between a tenth and nine tenths of the window's height.
        EXPECT_GT(seen.z, 0) << first;
        EXPECT_NEAR(seen.y / float(Screen::Instance().Height()), 0.5, 0.4) << first;
        stand.Show(false);
        app.Run(0.1);
    }
}

TEST_F(MapViewsTest, APlaceStandsWhereTheMapShowsItOnEachLevel) {
    Open();
    // Used for the paper and for the standing map alike. It has to return void, because
    // ASSERT_TRUE leaves the function with a plain return; that ends this check, not the whole
    // test.
    const auto check = [](const Object& map) {
        int count = 0;
        for (const auto* place : map.GetAllBelow<AdventureButtonView>()) {
            if (place->adventure().empty()) continue;
            const Object* spot = place->object().GetAbove<MapSpots>()->Of(place->adventure());
            ASSERT_TRUE(spot) << place->adventure();
            EXPECT_LT(Distance(place->object().Position(), spot->Position()), 0.001f) << place->adventure();
            ++count;
        }
        // Both levels have three activities. The count also keeps the loop from passing when it
        // has found no place at all.
        EXPECT_EQ(count, 3);
    };
    auto& stand = *World::Instance().FindAll<MapLandscapeView>().front();
    // Level 0 comes twice, so places that were moved for level 1 have to return to their first
    // spots.
    for (const int level : {0, 1, 0}) {
        GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[size_t(level)]);
        app.Run(0.5);
        check(Page().object());
        stand.Show(true);
        app.Run(0.1);
        check(stand.object());
        stand.Show(false);
        app.Run(0.1);
    }
}

TEST_F(MapViewsTest, WhatDoesNotFitOnThePageIsLogged) {
    Open();
    // Five activities for a path of four, and one activity twice on the other path. The last
    // argument goes to the place beside the paths, which comes first in Places.
    Page().SetData({{"a", "b", "c", "d", "e"}, {"adv_room", "adv_room"}}, "adv_breakfast");
    const auto errors = TakeLog(LogLevel::Error);
    EXPECT_THAT(errors, Contains(HasSubstr("Adventures: 5 Map: town_map Path: Town Capacity: 4")));
    EXPECT_THAT(errors, Contains("Adventure specified twice on the map: adv_room"));
    EXPECT_EQ(Places().front(), "adv_breakfast") << "beside the paths";
}

TEST_F(MapViewsTest, ThePaperMovesToAPlaceAndStopsAtItsEnds) {
    Open();
    // 5 on the paper, where its middle begins.
    Paper().ResetPosition();
    // Put near the middle of the paper by hand, where the paper can bring it to the centre without
    // running into an end.
    Place("adv_breakfast").object().SetPosition({0.2f, 0, 0});
    map.FocusAdventure("adv_breakfast", false);
    EXPECT_NEAR(OnScreen("adv_breakfast"), 0, 0.01);
    // Pushes the place 0.2 off the centre again, so the slow movement has a way to go: about 0.1
    // is left after half a second, and nothing after 1.1.
    Paper().MoveByInWorld({0.2f, 0, 0});
    const float start = OnScreen("adv_breakfast");
    map.FocusAdventure("adv_breakfast", true);
    app.Run(0.5);
    EXPECT_NEAR(OnScreen("adv_breakfast"), start / 2, 0.04);
    app.Run(0.6);
    EXPECT_NEAR(OnScreen("adv_breakfast"), 0, 0.01);

    // This place lies so near the left end that the paper stops before the place has reached the
    // centre.
    map.FocusAdventure("new_user_adv", false);
    app.Step();
    EXPECT_LT(OnScreen("new_user_adv"), -0.5) << "there is no paper further left";
    const float there = OnScreen("new_user_adv");
    map.FocusAdventure("adv_picnic", false);
    EXPECT_EQ(OnScreen("new_user_adv"), there) << "that is on another page";

    Object& page = Page().object();
    const Object& place = Place("adv_breakfast").object();
    const float behind = place.Position().x;
    // A hidden page can't be measured, so the wish is kept and carried out in the first step after
    // the page is shown again.
    page.SetActive(false);
    map.FocusAdventure("adv_breakfast", false);
    EXPECT_EQ(place.Position().x, behind) << "out of sight it has no place on the screen";
    page.SetActive(true);
    app.Step();
    EXPECT_NEAR(OnScreen("adv_breakfast"), 0, 0.01);
}

TEST_F(MapViewsTest, AFingerOnThePaperEndsItsOwnMovement) {
    Open();
    map.FocusAdventure("adv_room", true);
    // The finger stays down until the end. Half a second would be enough for the movement to go on
    // visibly if the touch hadn't ended it.
    Press({300, 150});
    Move({200, 150});
    Move({150, 150});
    const float there = OnScreen("adv_room");
    app.Run(0.5);
    EXPECT_EQ(OnScreen("adv_room"), there);
    Release({150, 150});
}

TEST_F(MapViewsTest, ATapGoesToThePlaceAndADragDoesNot) {
    Open();
    // Turns the place's position into the units of a touch, which count from the middle of the
    // window: 360 is half of 720. It is asked anew at each use, because the paper may have moved.
    const auto at = [&] {
        const Vec3 place = Place("new_user_adv").object().Position();
        return Vec2{place.x, place.y} * 360;
    };
    Press(at());
    // Two moves, so that the touch is taken for a drag before it is released. The popup must not
    // open although the finger began on the place.
    Move(at() + Vec2{60, 0});
    Move(at() + Vec2{90, 0});
    Release(at() + Vec2{90, 0});
    app.Run(0.5);
    EXPECT_FALSE(Find("AdventureConfirmationPopup"));
    Tap(at());
    app.Run(0.2);
    EXPECT_TRUE(Find("AdventureConfirmationPopup"));
}

TEST_F(MapViewsTest, ThePaperCoversEveryWindowAndItsPlacesKeepTheirSize) {
    Open();
    // Taken once for all sizes: a new window size lays the page out again but keeps its objects.
    const Widget& picture = *Page().object().Child("Paper/Picture")->Get<Widget>();
    const UiRoot& screen = *Page().object().GetAbove<UiRoot>();
    for (const auto& [width, height] : {std::pair{1600, 500}, {420, 860}, {640, 1100}, {1280, 720}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.2);
        // Half the height counts as 1, so half the width is the ratio of the two: 1600 x 500
        // reaches from -3.2 to 3.2.
        const float side = float(width) / float(height);
        // Corner 0 is the lower left one and corner 2 the upper right one. The 0.01 allows for
        // rounding.
        const auto corners = picture.Corners();
        EXPECT_LT(corners[0].x, 0.01f - side) << width << " x " << height;
        EXPECT_GT(corners[2].x, side - 0.01f) << width << " x " << height;
        EXPECT_LT(corners[0].y, -0.99f) << width << " x " << height;
        EXPECT_GT(corners[2].y, 0.99f) << width << " x " << height;
        EXPECT_TRUE(Page().IsInSight("new_user_adv")) << width << " x " << height;
        // The paper may be stretched to cover the window, but a place has to have the scale of the
        // screen's root, or it would grow along with the picture.
        EXPECT_NEAR(Place("new_user_adv").object().Scale().x, screen.object().Scale().x, 1e-5f);
    }
}

TEST_F(MapViewsTest, TheArrowsTurnThePagesOfOneSkillLevel) {
    Open();
    // Gives the arrows as text, "<" for back and ">" for on, after a pause in which the title can
    // follow.
    const auto arrows = [&] {
        app.Run(0.3);
        std::string all;
        if (Page().object().Child("Title/Previous/Turn")->IsActive()) all += "<";
        if (Page().object().Child("Title/Next/Turn")->IsActive()) all += ">";
        return all;
    };
    // The starter level has a single page, so there is nowhere to turn to. The next level has two.
    EXPECT_EQ(arrows(), "");
    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[1]);
    EXPECT_EQ(arrows(), ">");
    Page().object().Child("Title/Next/Turn")->Get<Button>()->Click();
    EXPECT_EQ(arrows(), "<");
    EXPECT_EQ(map.index(), 1);
    EXPECT_LT(std::abs(OnScreen("adv_job")), 0.8) << "the paper has moved there";
    // The page that was turned away stays a while for the movement, so the count is taken after a
    // pause.
    app.Run(0.5);
    EXPECT_EQ(Find("Pages")->ChildCount(), 1u) << "pages that were turned have gone";
}

TEST_F(MapViewsTest, BehindThePagesLastPlaceTheNextPageCalls) {
    Open();
    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[1]);
    app.Run(0.5);
    // Asked for at each use, since a click on the call can exchange the page.
    const auto call = [&] { return Page().object().Child("Paper/Onward/Call"); };
    Complete("adv_picnic");
    EXPECT_FALSE(call()->IsActive());
    Complete("adv_pond");
    app.Run(0.1);
    EXPECT_FALSE(call()->IsActive()) << "its open place calls beside it";
    // The window shrinks from 1.78 to 1.33 on both sides of the middle. That leaves adv_job, the
    // next page's open place, outside it.
    Screen::Instance().Resize(960, 720);
    app.Run(0.5);
    ASSERT_TRUE(call()->IsActive()) << "a narrow screen doesn't show that place";
    const auto nextPage = GameConfigModel::Instance().skillLevel()->objectives[1];
    EXPECT_EQ(call()->Child("Label/Name")->Get<Label>()->Text(),
              globals.Get<std::string>("sheet.objectives." + nextPage + ".name"));
    call()->Child("Disc")->Get<Button>()->Click();
    app.Run(0.5);
    EXPECT_THAT(map.adventures(), ElementsAre("adv_job"));
    EXPECT_FALSE(call()->IsActive());
    // The longer pause lets the paper come to rest, because whether the call shows depends on what
    // is in sight.
    map.PreviousObjective();
    app.Run(1.5);
    EXPECT_TRUE(call()->IsActive());
    // This changes the page without building the map anew, so the call has to vanish at once, with
    // no step between.
    map.FocusAdventure("adv_job", false);
    EXPECT_FALSE(call()->IsActive()) << "both pages are on one map, which stays";
}

TEST_F(MapViewsTest, ANarrowMapGoesOnToTheCallThatNobodyWouldSee) {
    Open();
    for (const char* id : {"new_user_adv", "adv_breakfast", "adv_room"}) Complete(id);
    map.UpdateHighlight();
    auto& stand = *World::Instance().FindAll<MapLandscapeView>().front();
    // Active isn't enough here: the call may stand on a part of the paper that the narrow window
    // doesn't show.
    const auto isCallInSight = [&] {
        const Object& call = *Page().object().Child("Paper/Onward/Call");
        return call.IsActive() && MapPanelView::IsInSight(*call.Child("Disc")->Get<Widget>());
    };
    // Imitates the return from an activity. The focus is set while the page is hidden, so the page
    // takes it up when it is shown again.
    const auto comeBack = [&] {
        Object& page = Page().object();
        page.SetActive(false);
        map.FocusAdventure("adv_room", false);
        page.SetActive(true);
    };
    // Four ways to arrive at the page, each of which has to end with the call in sight. The name
    // is there for the message of a failure.
    const struct {
        const char* name;
        std::function<void()> happens;
    } ways[] = {
        {"back from the last place", comeBack},
        {"a new start", [&] { map.map("town_map"); }},
        {"back from the standing map", [&] {
             stand.Show(true);
             app.Run(0.5);
             stand.Show(false);
         }},
        {"turned while it moves", [&] {
             comeBack();
             // Time enough for the map to have set out for the call. The window is then turned to
             // its side for a moment and back, which lays out the page twice on the way.
             app.Run(1.4);
             Screen::Instance().Resize(860, 420);
             app.Run(0.1);
             Screen::Instance().Resize(420, 860);
         }},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.name);
        // Every way begins alike: upright window, paper at the first place, the call out of sight.
        // Otherwise one way could profit from where the last one ended.
        Screen::Instance().Resize(420, 860);
        app.Run(0.5);
        map.FocusAdventure("new_user_adv", true);
        app.Run(1.2);
        EXPECT_FALSE(isCallInSight());
        way.happens();
        // Longer than the 1.4 seconds that are needed to catch the map on its way, so that it has
        // arrived.
        app.Run(2.5);
        EXPECT_TRUE(isCallInSight());
    }
    // Who looks at something else meanwhile isn't taken away.
    comeBack();
    app.Run(0.2);
    // The drag comes 0.2 seconds after the return, before the map has gone on by itself, and it
    // cancels that movement for good.
    Press({-500, 0});
    Move({-450, 0});
    Move({-400, 0});
    Release({-400, 0});
    app.Run(2.5);
    EXPECT_FALSE(isCallInSight());
    // Where the call is in sight, the place stays in the middle.
    Screen::Instance().Resize(1280, 720);
    comeBack();
    app.Run(0.1);
    const float there = OnScreen("adv_room");
    EXPECT_NEAR(there, 0, 0.1);
    app.Run(2.5);
    // Compared exactly, not nearly: nothing may have moved the paper in these 2.5 seconds.
    EXPECT_EQ(OnScreen("adv_room"), there);
    EXPECT_TRUE(isCallInSight());
}

TEST_F(MapViewsTest, BehindASkillLevelsLastPlaceTheNextLevelCalls) {
    Open();
    const auto calls = [&] { return Page().object().Child("Paper/Onward/Call")->IsActive(); };
    Complete("new_user_adv");
    Complete("adv_breakfast");
    EXPECT_FALSE(calls());
    Complete("adv_room");
    // The last place of the level is done and the next level still has open ones, which is what
    // makes the call appear.
    EXPECT_TRUE(calls());
    app.Run(0.1);
    EXPECT_EQ(Page().object().Child("Paper/Onward/Call/Label/Name")->Get<Label>()->Text(),
              globals.Get<std::string>("sheet.objectives.friends.name"));
    Page().object().Child("Paper/Onward/Call/Disc")->Get<Button>()->Click();
    app.Run(0.5);
    // The click has changed the level itself, not merely the page, and the level is kept in the
    // globals.
    EXPECT_EQ(globals.Get<std::string>(Prefs::skillLevel), "explorer");
    EXPECT_THAT(Called(), ElementsAre("adv_picnic", "adv_job"));
    const auto isTold = [&] { return Page().object().Child("Title/Told")->IsActive(); };
    // The sign in the title is looked at before each of the three is completed, so it can't have
    // come too early.
    for (const char* id : {"adv_picnic", "adv_pond", "adv_job"}) {
        EXPECT_FALSE(isTold()) << id;
        Complete(id);
    }
    EXPECT_FALSE(calls()) << "there is no level behind the last one";
    EXPECT_TRUE(isTold());
    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[0]);
    app.Run(0.5);
    // The same level called for the next one before. By now the next one is done too, so there is
    // nothing to call for.
    EXPECT_FALSE(calls()) << "nor is anything left behind the first one";
}

TEST_F(MapViewsTest, ALockedPageCallsBackToWhereAPlaceIsOpen) {
    Open();
    const auto call = [&] { return Page().object().Child("Paper/Onward/Call"); };
    // Gives the name on the call, or an empty text when there is no call, after a pause in which
    // the page can follow.
    const auto name = [&] {
        app.Run(0.5);
        return call()->IsActive() ? call()->Child("Label/Name")->Get<Label>()->Text() : "";
    };
    EXPECT_EQ(name(), "");
    // No starter activity is done yet, so nothing on this level is open, and the call leads back
    // to the starter level's page.
    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[1]);
    EXPECT_EQ(name(), globals.Get<std::string>("sheet.objectives.arrival.name"));
    call()->Child("Disc")->Get<Button>()->Click();
    // The way back changes the level and then moves the paper, which takes longer than a turned
    // page.
    app.Run(3);
    EXPECT_EQ(globals.Get<std::string>(Prefs::skillLevel), "starter");
    EXPECT_THAT(map.adventures(), Contains("new_user_adv"));

    // One activity of the starter level is enough to open the first place of the next level.
    Complete("new_user_adv");
    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[1]);
    EXPECT_EQ(name(), "") << "its first place is open";
    map.NextObjective();
    EXPECT_EQ(name(), globals.Get<std::string>("sheet.objectives.arrival.name"));
}

TEST_F(MapViewsTest, ALessonOpensBehindItsOwnAdventure) {
    Open();
    // The reference may be kept here, since nothing in this test builds the page anew.
    const Object& lesson = *Place("adv_breakfast").object().Child("Face/Lesson/Pronunciation");
    Complete("new_user_adv");
    // The adventure itself is open now, but its lesson waits until the adventure has been done.
    EXPECT_FALSE(lesson.IsActive());
    EXPECT_TRUE(Place("adv_room").elements->BoughtButLocked->IsActive());
    // Sets the reward by itself, without Complete and its event, so the place has to listen to the
    // global.
    globals.Set(Progress::Resource("breakfast_done"), 1);
    EXPECT_TRUE(lesson.IsActive());
    app.Step();
    EXPECT_FALSE(lesson.Child("Done")->IsActive());
    // No step lies between this line and the checks, so the views have to change within the write
    // itself.
    globals.Set(Progress::Activities::Of("adv_breakfast_pronun") + "complete_count", 1);
    EXPECT_TRUE(lesson.Child("Done")->IsActive()) << "green, as its adventure";
    EXPECT_FALSE(Place("adv_room").elements->BoughtButLocked->IsActive()) << "at once";
}

TEST_F(MapViewsTest, APlaceThatOpenedMeanwhileShowsThatItIsBegun) {
    Open();
    const Object& sign = *Place("adv_breakfast").object().Child("Face/Begun");
    Complete("new_user_adv");
    EXPECT_FALSE(sign.IsActive());
    // One goal is reached but the adventure isn't complete, which is the state that the sign
    // stands for.
    globals.Set(Progress::Activities::Of("adv_breakfast").append(Progress::Activities::completegoals), 1);
    EXPECT_TRUE(sign.IsActive());
}

TEST_F(MapViewsTest, AnArrivalIsCelebratedAtThePlaceOfThePageThatIsShown) {
    Open();
    // Counts the effect by the name of its object among the place's direct children.
    const auto arrivals = [&](const std::string& id) {
        return std::ranges::count(Place(id).object().Children(), "Arrival", [](const Object* o) { return o->Name(); });
    };
    map.TransitionBetweenAdventures("new_user_adv", "adv_breakfast");
    EXPECT_EQ(arrivals("adv_breakfast"), 1);
    // The page is built anew.
    map.map("town_map");
    app.Run(0.5);
    EXPECT_EQ(arrivals("adv_breakfast"), 0);
    map.TransitionBetweenAdventures("new_user_adv", "adv_breakfast");
    EXPECT_EQ(arrivals("adv_breakfast"), 1);
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(MapViewsTest, TheMapStandsUpWhileThePlayerAsksForIt) {
    Open();
    // Remembers the object on the paper, to tell it from the one on the standing map: both answer
    // to the same activity.
    const Ref<Object> paper = Place("adv_breakfast").object();
    EXPECT_FALSE(Find("3DMapCamera"));
    auto& look = *Find("Stand")->Get<Button>();
    look.Click();
    app.Run(0.1);
    // The camera exists just while the map stands, so finding it by its name tells which of the
    // two maps is shown.
    ASSERT_TRUE(Find("3DMapCamera"));
    EXPECT_FALSE(Find("town_map"));
    const Object& place = MapAdventuresData::GetButton("adv_breakfast");
    // GetButton gives the place on the map that is shown at the moment, so its answer changes with
    // each click.
    EXPECT_NE(&place, paper.Get());
    EXPECT_EQ(place.Get<AdventureButtonView>()->adventure(), "adv_breakfast");
    map.FocusAdventure("adv_breakfast", false);
    // The focus works on the standing map as well and brings the place to 4.5 in front of the
    // camera.
    EXPECT_NEAR(place.Position().z, Find("3DMapCamera")->Position().z + 4.5, 0.01);

    look.Click();
    app.Run(0.1);
    EXPECT_FALSE(Find("3DMapCamera")) << "it costs nothing while nobody looks";
    EXPECT_EQ(&MapAdventuresData::GetButton("adv_breakfast"), paper.Get());

    // The player leaves for an activity, and comes back to the paper.
    look.Click();
    app.Run(0.1);
    // Switching off the map's context is what happens when an activity starts. It also lays the
    // map down, so the return begins on paper.
    map.context()->SetActive(false);
    app.Run(0.1);
    map.context()->SetActive(true);
    app.Run(0.1);
    EXPECT_FALSE(Find("3DMapCamera"));
    EXPECT_TRUE(Find("town_map"));
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(MapViewsTest, TheStandingMapMovesUnderADragThatBeginsAtAPlace) {
    Open();
    auto& stand = *World::Instance().FindAll<MapLandscapeView>().front();
    stand.Show(true);
    app.Run(0.5);
    const Object& land = *Find("Land");
    const Component& disc = *MapAdventuresData::GetButton("new_user_adv").Get<AdventureButtonView>()->elements->button;
    // The camera gives pixels from the corner, while a touch here counts from the middle, so half
    // of 1280 x 720 is taken off.
    const auto at = [&] {
        const Vec3 point = stand.object().GetBelow<Camera>()->WorldToScreen(disc.object().Position());
        return Vec2{point.x, point.y} - Vec2{640, 360};
    };
    const float before = land.Position().z;
    // Kept as the start of the drag. at() would follow the place, which moves with the land.
    const Vec2 from = at();
    Press(from);
    Move(from + Vec2{0, 30});
    Move(from + Vec2{0, 60});
    EXPECT_GT(land.Position().z, before + 0.2f);
    Release(from + Vec2{0, 60});
    // The land may glide on after the release. It has to rest before the tap, or the tap would
    // miss the place.
    app.Run(1);
    EXPECT_FALSE(Find("AdventureConfirmationPopup"));
    Tap(at());
    app.Run(0.2);
    EXPECT_TRUE(Find("AdventureConfirmationPopup"));
}

TEST_F(MapViewsTest, AnUnknownPageIsStoodInForByTheFirst) {
    Open();
    // The error names the map that was asked for, and the first page is shown in its stead. An
    // empty name, further down, is no error and shows no page at all.
    map.map("nowhere");
    app.Run(0.5);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Cannot find map: nowhere"));
    EXPECT_EQ(Page().Name(), "town_map");
    map.map("");
    app.Run(0.5);
    EXPECT_EQ(Find("Pages")->ChildCount(), 0u);
}

TEST_F(MapViewsTest, APlaceShowsItsLockItsStarsAndItsWait) {
    Open();
    auto& room = Place("adv_room");
    EXPECT_TRUE(room.elements->BoughtButLocked->IsActive());
    EXPECT_FALSE(room.elements->progress->IsActive());
    // Others find the button through this service by "map_button_" and the activity's id.
    EXPECT_EQ(WidgetService::Instance().Get("map_button_adv_room"), room.button);

    ActivityState state(*ObjectivesModel::Instance().activities.Find("adv_room"));
    PersistenceModel& save = PersistenceModel::main();
    // No accuracy stars so far. The display for them still appears once the place is done, with
    // its stars switched off.
    save.setInt("adv_room_accuracy_achievement", 0);
    // The running wait is what the corner of the place shows after the activity is completed.
    state.SetTimer(60);
    Complete("adv_breakfast");
    Complete("adv_room");
    EXPECT_FALSE(room.elements->BoughtButLocked->IsActive());
    EXPECT_TRUE(room.elements->corner->IsActive());
    EXPECT_TRUE(room.elements->AchievementDisplay->IsActive());
    EXPECT_FALSE(room.elements->accuracy1->object().IsActive()) << "no stars yet";
    state.ClearTimer();
    // Clearing the timer alone tells the views nothing. Completing another activity sends the
    // event after which the room looks at its state again.
    Complete("new_user_adv");
    EXPECT_FALSE(room.elements->corner->IsActive());
    auto& first = Place("new_user_adv");
    EXPECT_TRUE(first.elements->AchievementDisplay->IsActive());
    auto& activity = **ObjectivesModel::Instance().activities.Find("new_user_adv");
    // Changes the course's own entry. With both modifiers at "0" there is nothing to win, so the
    // display is hidden once the place looks again.
    activity.speed_mod = activity.accuracy_mod = "0";
    first.OnActivitiesChanged();
    EXPECT_FALSE(first.elements->AchievementDisplay->IsActive()) << "it has none to win";

    // A place with an activity that the course doesn't have hides itself, and comes back with a
    // known one.
    room.SetAdventure("unknown");
    EXPECT_FALSE(room.Showing());
    room.SetAdventure("adv_room");
    EXPECT_TRUE(room.Showing());
}

/// Gives each picture when the test says so.
struct SlowPictures : ITexturePool {
    static SlowPictures& Instance() { return Single<SlowPictures>(); }
    // The path is taken by value: the coroutine waits across frames, and a reference to the
    // caller's text could be gone by then. The request is noted before the wait, so a test can
    // count it at once.
    Task<TexturePtr> GetTexture(std::string path) override {
        asked.push_back(path);
        while (!ready.contains(path)) co_await Delay(0);
        // Counts what was handed out and not yet given back. A request that is still waiting isn't
        // counted.
        ++held;
        co_return ready[path];
    }
    TexturePtr GetLocalTexture(const std::string&) override { return nullptr; }
    void Release(const std::string&) override {}
    void Release(const TexturePtr&) override { --held; }
    std::vector<std::string> asked;
    // A test puts a picture in here to let the requests for that path go on. It may do so before
    // or after they are made.
    std::map<std::string, TexturePtr> ready;
    int held = 0;
};

/// The course's, from its folder.
struct CoursePictures : SlowPictures {
    // Hides the base's function, which would give a SlowPictures.
    static CoursePictures& Instance() { return Single<CoursePictures>(); }
    // Answers without waiting and notes nothing, so asked and held tell nothing with this pool. A
    // path without a file yields an empty picture.
    Task<TexturePtr> GetTexture(std::string path) override {
        // The reference stays valid while other paths are added, as a std::map doesn't move its
        // entries. A picture that was loaded once is given again.
        TexturePtr& picture = ready[path];
        const auto bytes = Files::Read(SOURCE_DIR "/assets/course/pictures/" + path + ".png");
        if (!picture && bytes) picture = Texture::FromFile(*bytes);
        co_return picture;
    }
};

/// The standing map as a player sees it.
class NearMapTest : public MapViewsTest {
public:
    NearMapTest() {
        // Has to come before Open, because the places ask for their pictures while the scene is
        // built.
        Provided<ITexturePool>::By<CoursePictures>();
        Open();
        stand().Show(true);
        // Until all stands there.
        app.Run(1.5);
    }
    MapLandscapeView& stand() { return *World::Instance().FindAll<MapLandscapeView>().front(); }
    /// Slides it along.
    void Look(float z) {
        Find("Land")->SetPosition({0, 0, z});
        // The step lets the touch areas and the camera's picture follow the land before anything
        // is read.
        app.Step();
    }
    // The scenery that answers a tap by its drawn shape, without the areas that answer in their
    // whole rectangle.
    std::vector<TouchArea*> Things() {
        auto things = stand().object().GetAllBelow<TouchArea>();
        std::erase_if(things, [](const TouchArea* area) { return !area->onlyDrawn; });
        return things;
    }

    // Members are built before the constructor's body runs, so the window is there when the map is
    // opened. Its size is the one that the tests' pixel numbers rely on.
    Window window{app, {.title = "test", .width = 1280, .height = 720, .offScreen = true}};
};

TEST_F(NearMapTest, WhatAnswersIsWhatIsSeenThere) {
    for (const float z : {5.0f, 0.0f, -5.0f}) {
        Look(z);
        std::map<Object*, std::vector<Vec2>> answers;
        // A grid of 32 by 18 points, 40 pixels apart. The points are gathered by the thing that
        // answers there.
        for (float x = 20; x < 1280; x += 40)
            for (float y = 20; y < 720; y += 40)
                if (const auto hit = TouchEvents::Instance().At({x, y}); hit && hit->object)
                    if (hit->object->Get<TouchArea>()->onlyDrawn) answers[hit->object.Get()].push_back({x, y});
        EXPECT_GE(answers.size(), 5u);
        const Screenshot before = window.TakePicture();
        for (const auto& [thing, points] : answers) {
            auto& picture = *thing->Get<TextureView>();
            picture.SetColor({1, 0, 0, 1});
            // No time passes in this step, so the clouds and the rest stand still and the red is
            // the one difference between the pictures.
            app.Step(0);
            const Screenshot reddened = window.TakePicture();
            // White again before the next thing has its turn, since all of them are compared with
            // the same first picture.
            picture.SetColor(Color::White());
            // A touch counts its rows from the bottom and the picture from the top, so 20 becomes
            // 699. Three bytes are compared, which leaves out the alpha.
            for (const Vec2 at : points)
                EXPECT_FALSE(std::ranges::equal(std::span(before.At(int(at.x), 719 - int(at.y)), 3),
                                                std::span(reddened.At(int(at.x), 719 - int(at.y)), 3)))
                    << thing->Parent()->Parent()->Name() << " at " << at.x << ", " << at.y;
        }
    }
}

TEST_F(NearMapTest, EachThingIsDrawnWhereScriptsTapIt) {
    const auto things = Things();
    EXPECT_GE(things.size(), 30u);
    // A script taps the middle of the rectangle. If the shape had a hole there, the tap would go
    // through to what lies behind.
    for (const TouchArea* thing : things)
        EXPECT_TRUE(thing->IsDrawnAt(thing->LocalRect().Center())) << thing->object().Parent()->Parent()->Name();
}

TEST_F(NearMapTest, ADragMovesEachMapAlsoFromACounter) {
    const Object* const counter = Find("coins");
    // Gives whether a drag that begins on the counter has moved the map by more than 0.1.
    const auto moves = [&](const Object& map, Vec2 way) {
        const Vec3 before = map.LocalPosition();
        const Vec2 from = *Script::Shown(*counter);
        EXPECT_EQ(TouchEvents::Instance().At(from)->object.Get(), counter) << "a tap is for nothing behind it";
        for (const auto& [phase, at] : {std::pair(Touch::Phase::Began, from),
                                        {Touch::Phase::Moved, from + way},
                                        {Touch::Phase::Ended, from + way}}) {
            Input::Instance().FeedTouch({0, phase, at});
            // A step after each phase, so that the three aren't taken together in one frame.
            app.Step(0.02);
        }
        return Distance(map.LocalPosition(), before) > 0.1f;
    };
    EXPECT_TRUE(moves(*Find("Land"), {0, -100}));
    stand().Show(false);
    app.Run(0.5);
    // The paper moves sideways, where the land moved with a drag up or down.
    EXPECT_TRUE(moves(Paper().object(), {-100, 0}));
}

TEST_F(NearMapTest, OnlyCloudsInSightMakeANewPicture) {
    // The ring round the next place grows now and then.
    Find("Places")->SetActive(false);
    // Gives in how many of ten frames the window had something new to draw.
    const auto drawn = [&] {
        int pictures = 0;
        for (int frame = 0; frame < 10; ++frame) {
            app.Step(0.02);
            pictures += window.GetRenderer().DrawChanged();
        }
        return pictures;
    };
    // Only an upright window shows the sky.
    for (const auto& [width, height, expected] : {std::tuple{1280, 720, 0}, {420, 860, 10}}) {
        window.Resize(width, height);
        Look(-7.8f);
        // The first ten frames are thrown away: the new size and the moved land need pictures of
        // their own.
        drawn();
        EXPECT_EQ(drawn(), expected) << width;
    }
    map.ShowAdventurePlayConfirm("new_user_adv");
    // The popup's own opening is still drawn anew. After it the count has to be 0, although the
    // window is upright, where the clouds gave ten of ten before.
    app.Run(1);
    drawn();
    EXPECT_EQ(drawn(), 0) << "a page lies over it";
}

TEST_F(MapViewsTest, AnIconThatComesLateDoesNotReplaceTheNextOne) {
    Provided<ITexturePool>::By<SlowPictures>();
    auto& pictures = SlowPictures::Instance();
    Open();
    auto& place = Place("adv_breakfast");
    // The place's first request, for icons/cafe, is still waiting when it is given another
    // activity. The second call with the same id must not ask again.
    place.SetAdventure("adv_room");
    place.SetAdventure("adv_room");
    EXPECT_EQ(std::ranges::count(pictures.asked, "icons/hotel"), 2) << "once for each of the two places";
    const auto hotel = std::make_shared<Texture>(), cafe = std::make_shared<Texture>();
    // The pictures arrive in the wrong order: the one that is wanted first, then the one that is
    // out of date and has to be ignored.
    pictures.ready["icons/hotel"] = hotel;
    app.Run(0.1);
    pictures.ready["icons/cafe"] = cafe;
    app.Run(0.1);
    EXPECT_EQ(place.elements->icons.front()->GetTexture(), hotel);
    dispatcher.Dispatch(MapEvent::COMMAND_QUIT);
    app.Run(0.1);
    // The late picture was handed out too, so it has to be given back although it was never shown.
    EXPECT_EQ(pictures.held, 0);
}

TEST_F(MapViewsTest, ALessonsPageShowsItsOwnPictures) {
    Provided<ITexturePool>::By<SlowPictures>();
    auto& pictures = SlowPictures::Instance();
    // Both are ready before the scene opens, so no request has to wait and a wrong path would show
    // as a missing picture.
    const auto sign = pictures.ready["icons/microphone"] = std::make_shared<Texture>();
    const auto teacher = pictures.ready["scenes/adv_breakfast_pronun"] = std::make_shared<Texture>();
    Open();
    map.ShowPronunciationPlayConfirm("adv_breakfast");
    app.Run(0.4);
    const Object* page = Find("PronunciationConfirmationPopup");
    ASSERT_TRUE(page);
    EXPECT_EQ(page->Child("Out/In/Page/Stamp/Sign")->Get<TextureView>()->GetTexture(), sign);
    EXPECT_EQ(page->Child("Out/In/Page/Photo/Picture")->Get<TextureView>()->GetTexture(), teacher);
}

TEST_F(MapViewsTest, EachSkillLevelOfTheContentCanBeChosen) {
    Open();
    // Empties the log, so that the list at the end holds the errors of the popup alone.
    TakeLog(LogLevel::Error);
    // Two bars divide the levels and one bar divides a level's text from its activity. The middle
    // entry has no activity, so it is logged and left out, and the levels around it remain.
    globals.Set("sheet.config.skill_level_info.value",
                std::string("name_starter|new_user_adv||broken||name_explorer|adv_picnic"));
    // This setting is where the "true" at the end of both commands comes from.
    globals.Set("sheet.config.open_adventure_on_skill_select.value", std::string("True"));
    PopupFactoryService::Instance().ShowPopup("SkillSelectPopup");
    app.Run(0.2);
    std::vector<std::string> commands;
    for (const auto* choice : Find("SkillSelectPopup")->GetAllBelow<CommandView>()) commands.push_back(choice->command);
    EXPECT_THAT(commands, ElementsAre("set_skill new_user_adv true", "set_skill adv_picnic true"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("A skill level needs a text and an activity: broken"));
}

}  // namespace
