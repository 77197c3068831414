/*
 * Drives the map through its start, its chapters, launches, the walk to the next place, the queue
 * of waiting actions and its text commands. Results are read from globals, logs and notes, where
 * the map's movements appear as short lines such as "focus adv_room" or "new_user_adv to
 * adv_breakfast". Take() hands over what was noted since it was last called, so the order of Run
 * and Take in a test is the timeline it checks. Tests open the map themselves, because some have
 * to change the course or the loading state first.
 */
#include "engine/core/json.h"
#include "engine/device/device.h"
#include "game/content/language_service.h"
#include "game/content/variations/variation_service.h"
#include "game/core/events/post_office.h"
#include "game/learning/activities/mini_game_data_model.h"
#include "game/learning/settings_commands.h"
#include "game/ui/popups/popup_manager_service.h"
#include "tests/game/map/map_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

TEST_F(MapTest, ItStartsOnceTheSheetIsThere) {
    LoadingService::Instance().Show();
    std::vector<std::string> order;
    // The listener records how things stand at the moment of the event. The second word is about
    // the map: "hidden" means that the loading screen still covers it. The screen may go only
    // after the event, as the check behind LoadCourse shows.
    dispatcher.AddListener("APP_READY", Callback<void()>::Of([&] {
                               order.emplace_back(globals.Get<bool>("runtime.app.ready") ? "ready" : "not ready");
                               order.emplace_back(LoadingService::Instance().visible() ? "hidden" : "shown");
                           }));
    // Somebody else is loading it.
    ObjectivesModel::Instance().loading = true;
    World::Instance().LoadAdditive("Map").Drop();
    app.Run(0.5);
    // Half a second without the sheet must not start anything, however often the map looks for it.
    EXPECT_THAT(order, IsEmpty());
    LoadCourse();
    EXPECT_THAT(order, ElementsAre("ready", "hidden"));
    EXPECT_FALSE(LoadingService::Instance().visible());
    EXPECT_EQ(globals.Get<std::string>(Prefs::skillLevel), "starter");
    EXPECT_THAT(Reports::Instance().all, Contains("map_starter"));
    EXPECT_THAT(map.adventures(), ElementsAre("new_user_adv", "adv_breakfast", "adv_room"));
    // Whatever was noted while the course loaded is dropped, so only the jump to the first place
    // is left to see.
    notes.clear();
    app.Run(0.3);
    EXPECT_THAT(Take(), ElementsAre("at once new_user_adv"));

    // A second start would add two more words to the order.
    dispatcher.Dispatch(ObjectivesModelEvents::READY);
    EXPECT_EQ(order.size(), 2u) << "it has started already";
}

TEST_F(MapTest, ItStartsAgainInTheSameRun) {
    Open();
    // A restart has to take away the module, its root object and its commands. Anything left over
    // would answer a second time once the map is opened again.
    dispatcher.Dispatch(BramblewickEvent::RESTART);
    app.Run(0.1);
    EXPECT_FALSE(modules.Contains("Map") || Find("Map_Root"));
    Command("map_focus adv_room true");
    EXPECT_THAT(Take(), IsEmpty()) << "its commands have gone too";
    dispatcher.Dispatch(MapEvent::COMMAND_QUIT);
    Open();
    EXPECT_EQ(modules.focusedName(), "Map");
    Command("map_focus adv_room true");
    // Exactly one line: a command still registered by the first map would have doubled it.
    EXPECT_THAT(Take(), ElementsAre("focus adv_room"));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(MapTest, WithoutASkillLevelThereIsNothingToShow) {
    // An empty course has to be set before the map opens. The map then reports an error and stays
    // up without throwing.
    ObjectivesModel::Instance().SetNewJSON("{}");
    Open();
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("No skill levels found. Can't load objectives"));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(MapTest, TheLastPlaceThatCanBeReachedIsHighlighted) {
    Open();
    // Sets the place played last and asks for the highlight directly, so no frames are needed
    // between the steps.
    const auto after = [&](const std::string& lastPlayed) {
        globals.Set(Progress::Effects::lastPlayed, lastPlayed);
        map.UpdateHighlight();
        return Highlighted();
    };
    EXPECT_EQ(after(""), "new_user_adv");
    Complete("new_user_adv");
    EXPECT_EQ(after("new_user_adv"), "adv_breakfast");
    EXPECT_EQ(after("elsewhere"), "adv_breakfast") << "it counts from the first one";
    Complete("adv_breakfast");
    // Counting starts at new_user_adv, but adv_breakfast is done too, so the highlight goes past
    // it to adv_room. That one isn't done, and the next line shows that the highlight then stays.
    EXPECT_EQ(after("new_user_adv"), "adv_room");
    EXPECT_EQ(after("adv_room"), "adv_room");

    Take();
    // With this setting the map also moves its view to the place played last, or to the first
    // place when there is none. Only the notes matter here, so the results of after are ignored.
    globals.Set("sheet.config.map_resume_focus.value", std::string("last_played"));
    after("");
    after("adv_room");
    EXPECT_THAT(Take(), ElementsAre("focus new_user_adv", "focus adv_room"));
}

TEST_F(MapTest, PagesTurnWithinTheSkillLevel) {
    Open();
    map.NextObjective();
    map.PreviousObjective();
    // The first level has a single chapter, so there is nowhere to turn to in either direction.
    EXPECT_EQ(map.index(), 0);
    map.IncrementSkillLevel();
    EXPECT_EQ(globals.Get<std::string>(Prefs::skillLevel), "explorer");
    // A new level also moves the place played last to the first one of that level.
    EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), "adv_picnic");
    map.IncrementSkillLevel();
    EXPECT_EQ(globals.Get<std::string>(Prefs::skillLevel), "explorer") << "there is no higher one";
    map.ChangeDifficulty();
    map.NextObjective();
    EXPECT_THAT(map.adventures(), ElementsAre("adv_job"));
    map.NextObjective();
    // The level has two chapters, 0 and 1. The second NextObjective finds none behind 1 and
    // changes nothing.
    EXPECT_EQ(map.index(), 1);
    map.PreviousObjective();
    EXPECT_THAT(map.adventures(), ElementsAre("adv_picnic", "adv_pond"));
    map.SetMap(nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Must provide an ObjectiveVO to MapSetAdventuresCommand"));
}

TEST_F(MapTest, WhatCantBeLaunchedChangesNothing) {
    Open();
    // Gives the first error of a launch, or an empty string if there was none. Earlier errors are
    // thrown away first, so each check sees its own launch only.
    const auto refused = [&](const std::string& id) {
        TakeLog(LogLevel::Error);
        map.LaunchAdventure(id);
        const auto errors = TakeLog(LogLevel::Error);
        return errors.empty() ? "" : errors.front();
    };
    EXPECT_EQ(refused(""), "Cannot launch null adventure");
    EXPECT_EQ(refused("nowhere"), "Cannot find adventure: nowhere");
    EXPECT_EQ(refused("adv_room"), "Cannot launch un-owned adventure: adv_room");
    // The refusal has to come before anything is written: no place is remembered and the focus
    // stays on the map.
    EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), "");
    EXPECT_EQ(modules.focusedName(), "Map");

    // A module that isn't there brings the player back.
    (*ObjectivesModel::Instance().activities.Find("new_user_adv"))->module = "Nowhere";
    // Once through the map directly and once through the command. Both ways have to end on the map
    // again.
    refused("new_user_adv");
    Command("map_start_adv new_user_adv");
    const ActivityState started(*ObjectivesModel::Instance().activities.Find("new_user_adv"));
    EXPECT_EQ(started.GetActiveMod(), ActivityState::ACCURACY) << "as from the place's page";
    EXPECT_EQ(modules.focusedName(), "Map");
    // A launch that fails halfway has to undo what it began, or the player would be stuck behind
    // the loading screen or counted as being in an adventure.
    EXPECT_FALSE(LoadingService::Instance().visible());
    EXPECT_FALSE(globals.Get<bool>("runtime.adv.in_adventure"));
}

TEST_F(MapTest, WhoeverHasAKeyboardReadsHowToWalkWithIt) {
    Open();
    (*ObjectivesModel::Instance().activities.Find("new_user_adv"))->module = "Nowhere";
    // The launch itself fails for want of its module, but the hint is chosen on the way and can
    // still be read afterwards. The platform has to be set before the launch.
    const auto hintOn = [&](Platform platform) {
        Device::Instance().platform = platform;
        map.LaunchAdventure("new_user_adv");
        return LoadingService::Instance().hint();
    };
    EXPECT_THAT(hintOn(Platform::Linux), HasSubstr("W, A, S"));
    EXPECT_THAT(hintOn(Platform::Ios), AllOf(HasSubstr("Tap the ground"), Not(HasSubstr("W, A, S"))));
}

TEST_F(MapTest, WhatWaitsForTheMapRunsOneAFrameWhileItHasTheFocus) {
    Open();
    modules.Add("Other", Object::New("Other"), {}, {}, {});
    const auto queue = [&](const std::string& what) {
        // The name is noted before the throw, which shows that the failing action had its turn and
        // that the ones behind it still get theirs.
        map.QueueActionForFocus(Callback<void()>::Of([this, what] {
            notes.push_back(what);
            if (what == "fails") throw std::runtime_error("a listener");
        }));
    };
    modules.LoseFocus();
    modules.Focus("Other");
    for (const char* what : {"first", "fails", "second"}) queue(what);
    app.Run(0.5);
    EXPECT_THAT(Take(), IsEmpty());
    // Some who bring the player back give the focus twice.
    modules.Focus("Map");
    // The second focus must not start a second reader of the queue, which would take two actions
    // in one frame.
    modules.Focus("Map");
    // A single frame, where Run would cover several and hide how many actions each one takes.
    app.Step(0.02);
    EXPECT_THAT(Take(), ElementsAre("first"));
    app.Step(0.02);
    EXPECT_THAT(Take(), ElementsAre("fails"));
    app.Step(0.02);
    EXPECT_THAT(Take(), ElementsAre("second"));
    // The map has the focus already, so this one runs without waiting for another change of focus.
    queue("later");
    app.Run(0.1);
    EXPECT_THAT(Take(), ElementsAre("later"));
}

TEST_F(MapTest, AMailboxWithAPageIsReadBeforeWhatWaits) {
    Open();
    modules.LoseFocus();
    // Posted before the action is queued and read first when the map gets the focus. The page it
    // opens then holds the action back.
    PostOffice::Instance().Post("map", "map_confirm new_user_adv");
    map.QueueActionForFocus(Callback<void()>::Of([this] { notes.emplace_back("action"); }));
    modules.Focus("Map");
    app.Run(0.5);
    EXPECT_TRUE(Find("AdventureConfirmationPopup"));
    EXPECT_THAT(Take(), IsEmpty());
    // The focus comes again while the page is open. The action must go on waiting for the page and
    // must not be run by a second reader.
    modules.Focus("Map");
    app.Run(0.1);
    PopupManagerService::Instance().closePopup();
    app.Run(0.5);
    EXPECT_THAT(Take(), ElementsAre("action"));
    map.QueueActionForFocus(Callback<void()>::Of([this] { notes.emplace_back("once"); }));
    app.Run(0.2);
    EXPECT_THAT(Take(), ElementsAre("once")) << "one reader is left";
}

TEST_F(MapTest, AfterAnActivityTheMapMovesOn) {
    Open();
    Complete("new_user_adv");
    const auto blocked = [] { return TutorialService::Instance().blockClicks(); };
    const auto done = Callback<void()>::Of([this] { notes.emplace_back("done"); });

    // After an adventure comes its lesson.
    map.Advance("adv_breakfast", false, done);
    // The next place is remembered at once, before the map has moved. A player who leaves during
    // the walk doesn't lose it.
    EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), "adv_breakfast_pronun");
    EXPECT_TRUE(blocked());
    app.Run(0.6);
    // The lesson belongs to the same place, so there is no "focus" line before the transition,
    // unlike on the way to another adventure below.
    EXPECT_THAT(Take(), ElementsAre("adv_breakfast to adv_breakfast_pronun"));
    app.Run(2);
    // The callback comes when the walk is over. The page is up by then too, while taps stay
    // blocked for a little longer.
    EXPECT_THAT(Take(), ElementsAre("done"));
    EXPECT_TRUE(Find("PronunciationConfirmationPopup"));
    EXPECT_TRUE(blocked()) << "a tap for what was there before doesn't start the lesson";
    app.Run(1.3);
    EXPECT_FALSE(blocked());
    PopupManagerService::Instance().closePopup();

    // After a lesson, and after the very first adventure, comes the next one.
    const std::pair<std::string, std::string> ways[] = {{"adv_breakfast", "adv_room"},
                                                        {"new_user_adv", "adv_breakfast"}};
    for (const auto& [from, to] : ways) {
        SCOPED_TRACE(from);
        // The second argument says whether the lesson was just finished. It is true for
        // adv_breakfast, whose lesson leads on to adv_room, and false for new_user_adv, which goes
        // to the next adventure without one.
        map.Advance(from, from != "new_user_adv");
        EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), to);
        app.Run(0.6);
        // First the view moves to the new place, then the way to it is drawn. The two waits of 0.6
        // and 1 second tell these steps apart.
        EXPECT_THAT(Take(), ElementsAre("focus " + to));
        app.Run(1);
        EXPECT_THAT(Take(), ElementsAre(from + " to " + to));
        app.Run(3.2);
        EXPECT_FALSE(blocked());
        EXPECT_TRUE(Find("AdventureConfirmationPopup"));
        PopupManagerService::Instance().closePopup();
        // One frame for the closed page to go, so that the next round can't find the old one.
        app.Step();
    }
}

TEST_F(MapTest, BehindAnAdventureWithoutALessonComesTheNextOne) {
    std::string course = *Files::Read(SOURCE_DIR "/assets/course/config/objectives.json");
    const std::string lesson = "adv_breakfast_pronun";
    // Replaces the first mention of the lesson only, which leaves adv_breakfast pointing to a
    // lesson that can't be found.
    course.replace(course.find(lesson), lesson.size(), "elsewhere");
    // The changed course has to be in the model before the map opens and reads it.
    ObjectivesModel::Instance().SetNewJSON(course);
    Open();
    map.Advance("adv_room", false);
    EXPECT_FALSE(TutorialService::Instance().blockClicks()) << "it is its chapter's last one";
    map.Advance("adv_breakfast", false);
    EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), "adv_room");
    app.Run(5);
    EXPECT_THAT(Take(), ElementsAre("focus adv_room", "adv_breakfast to adv_room"));
    EXPECT_TRUE(Find("AdventureConfirmationPopup"));
}

TEST_F(MapTest, ThePageOfTheNextPlaceWaitsUntilThePlayerIsBack) {
    Open();
    Complete("new_user_adv");
    modules.Add("Other", Object::New("Other"), {}, {}, {});
    const auto leave = [&] {
        modules.LoseFocus();
        modules.Focus("Other");
    };
    // The walk begins with the map in focus, and the player leaves while it is under way.
    map.Advance("new_user_adv", false);
    leave();
    app.Run(5);
    EXPECT_FALSE(Find("AdventureConfirmationPopup"));
    // Taps are free again although the page has not been shown, as the block would otherwise reach
    // into the other module.
    EXPECT_FALSE(TutorialService::Instance().blockClicks());
    // The player wants to play once more.
    map.QueueActionForFocus(Callback<void()>::Of(leave));
    modules.Focus("Map");
    app.Run(1);
    // The queued action came first and took the focus away again. The page must not open over the
    // other module, nor may it be forgotten: the next focus brings it.
    EXPECT_FALSE(Find("AdventureConfirmationPopup"));
    modules.Focus("Map");
    app.Run(1);
    EXPECT_TRUE(Find("AdventureConfirmationPopup"));
    PopupManagerService::Instance().closePopup();
    leave();
    modules.Focus("Map");
    app.Run(1);
    EXPECT_FALSE(Find("AdventureConfirmationPopup")) << "once";
}

TEST_F(MapTest, APlaceBringsItsChapterWithIt) {
    Open();
    GameConfigModel::Instance().SetSkillLevel(ObjectivesModel::Instance().skillLevels[1]);
    app.Run(0.3);
    // From adv_job to adv_pond and back the chapter changes each time. new_user_adv belongs to
    // another level, so the index stays at 1.
    const std::pair<const char*, int> places[] = {{"adv_job", 1}, {"adv_pond", 0}, {"adv_job", 1}, {"new_user_adv", 1}};
    for (const auto& [place, index] : places) {
        map.FocusAdventure(place, true);
        EXPECT_EQ(map.index(), index) << place;
        // The number counts through all levels. The first level has one chapter, so index 0 is
        // shown as 2 and index 1 as 3.
        EXPECT_EQ(Find("Title")->Child("Card/Ribbon/Number")->Get<Label>()->Text(), std::to_string(index + 2))
            << "behind the first level's one";
        // The level has two chapters, so there is a next one only from index 0.
        EXPECT_EQ(Find("Title")->Child("Next/Turn")->IsActive(), index == 0);
    }
    EXPECT_THAT(map.adventures(), ElementsAre("adv_job"));
}

TEST_F(MapTest, TestersOpenAllPlacesAtOnce) {
    Open();
    const Object& lock = *Find("town_map")->Child("Paper/Town/Market/Face/Disc/Lock");
    // The same call opens and closes: the first round unlocks, the second locks again. No frame
    // runs in between, so the lock has to follow the variable at once.
    for (const bool opens : {true, false}) {
        ToggleUnlockAll();
        EXPECT_EQ(globals.Get<bool>(Progress::Activities::Of("adv_room") + "available"), opens);
        EXPECT_NE(lock.IsActive(), opens);
    }
}

TEST_F(MapTest, BehindTheLastPlaceTheCallbackWaitsForALaterAdvance) {
    Open();
    // Without autoadvance the walk still takes place and the callback still comes, but no page
    // opens at its end.
    globals.Set("sheet.config.autoadvance.value", false);
    map.Advance("adv_room", true, Callback<void()>::Of([this] { notes.emplace_back("done"); }));
    EXPECT_FALSE(TutorialService::Instance().blockClicks());
    app.Run(5);
    EXPECT_THAT(Take(), IsEmpty());
    // This call brings no callback of its own. The "done" comes from the one that adv_room left
    // behind when it had nowhere to go.
    map.Advance("new_user_adv", false);
    app.Run(4);
    EXPECT_THAT(Take(), Contains("done"));
    EXPECT_FALSE(Find("AdventureConfirmationPopup"));
}

TEST_F(MapTest, AListenerThatFailsLeavesNobodyBlocked) {
    Open();
    dispatcher.AddListener(MapEvent::FOCUS, Callback<void()>::Of([] { throw std::runtime_error("a view"); }));
    // Here both the view and the waiting callback throw. The calls after it start while this walk
    // is still under way, and their callbacks have to come all the same.
    map.Advance("new_user_adv", false, Callback<void()>::Of([] { throw std::runtime_error("who waits"); }));
    map.Advance("new_user_adv", false, Callback<void()>::Of([this] { notes.emplace_back("done"); }));
    map.SetSkillLevel("adv_room", false, Callback<void()>::Of([this] { notes.emplace_back("there"); }));
    app.Run(5);
    EXPECT_FALSE(TutorialService::Instance().blockClicks());
    // The notes hold the map's movements as well, so only the presence of these two is asked for.
    EXPECT_THAT(Take(), testing::IsSupersetOf({"done", "there"}));
}

TEST_F(MapTest, ChoosingASkillLevelGoesToItsPlace) {
    Open();
    int calls = 0;
    const auto count = Callback<void()>::Of([&] { ++calls; });
    // The place decides the level: adv_pond belongs to explorer, so the skill level changes with
    // it.
    map.SetSkillLevel("adv_pond", false, count);
    EXPECT_EQ(globals.Get<std::string>(Prefs::skillLevel), "explorer");
    app.Run(1);
    EXPECT_THAT(Take(), ElementsAre("focus adv_pond"));
    // Before the first one has ended, the player thinks better of it.
    map.SetSkillLevel("adv_breakfast", true, {});
    app.Run(3);
    // The first callback is called once, neither lost to the second choice nor repeated at its
    // end.
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), "adv_breakfast");
    EXPECT_TRUE(Find("AdventureConfirmationPopup")) << "it was asked to open";
    EXPECT_FALSE(TutorialService::Instance().blockClicks());
}

TEST_F(MapTest, AuthorsTryASheetByItsName) {
    Open();
    VariationService::Instance().LoadVariationFile();
    LanguageService::Instance().SetLanguage("spanish");
    app.Run(0.5);
    const auto name = [&] { return globals.Get<std::string>("sheet.activities.adv_room.name"); };
    ASSERT_EQ(name(), "Cama para esta noche");
    // Holds quotes and braces on purpose. Pasted unescaped into JSON, it would end its string and
    // begin another entry with the id adv_room. It has to come back unchanged.
    const std::string hash = R"(a"},{"id":"adv_room)";
    map.LoadAdventureSpreadsheet(hash, false);
    EXPECT_EQ(globals.Get<std::string>("sheet.adventure_activities.load_adventure_spreadsheet.json_data_sheet"), hash);
    EXPECT_TRUE(ObjectivesModel::Instance().activities.Has("load_adventure_spreadsheet"));
    EXPECT_EQ(MiniGameDataModel::Instance().activity, "load_adventure_spreadsheet");
    // The second argument is isMale, and false gives "female".
    EXPECT_EQ(globals.Get<std::string>(Prefs::gender), "female");
    // Adding the sheet must not put the English names back over the language that was chosen.
    app.Run(0.5);
    EXPECT_EQ(name(), "Cama para esta noche") << "the sheet itself is English";
}

TEST_F(MapTest, CommandsTakeTheirWordsInOrderAndWaitForTheirPages) {
    Open();
    TakeLog(LogLevel::Error);
    // Each line is paired with what it notes within 0.2 seconds. "false" as the second word jumps
    // at once, "true" moves there, and without it the map notes nothing. A page for an unknown
    // place never opens, so the command behind it has nothing to wait for.
    const std::pair<const char*, std::vector<std::string>> lines[] = {
        {"map_focus adv_room false", {"at once adv_room"}},
        {"map_focus adv_room", {}},
        {"map_transition a b", {"a to b"}},
        {"map_advance adv_breakfast", {}},
        {"map_confirm nowhere\nmap_focus next true", {"focus next"}},
        {"map_coming_soon nowhere\nmap_focus next true", {"focus next"}},
    };
    for (const auto& [line, expected] : lines) {
        Command(line);
        app.Run(0.2);
        EXPECT_EQ(Take(), expected) << line;
    }
    TakeLog(LogLevel::Error);
    Command("load_adventure_spreadsheet");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("Incorrect number of args\nUsage: load_adventure_spreadsheet [spreadsheet hash] [isMale]"));

    for (const char* page : {"map_confirm new_user_adv", "map_pronun adv_breakfast", "map_coming_soon adv_room"}) {
        // The second command has to wait until the page of the first is closed. Half a second
        // passes first to show that time alone doesn't let it through.
        Command(std::string(page) + "\nmap_focus after true");
        app.Run(0.5);
        EXPECT_THAT(Take(), IsEmpty()) << page;
        PopupManagerService::Instance().closePopup();
        app.Run(0.2);
        EXPECT_THAT(Take(), ElementsAre("focus after")) << page;
    }
}

TEST_F(MapTest, APlaceOpensItsOwnPage) {
    Open();
    // Marked in the sheet, adv_room gets the ComingSoon page in place of the one that starts it.
    globals.Set("sheet.activities.adv_room.coming_soon", true);
    for (const auto& [id, page] :
         {std::pair("adv_room", "ComingSoon"), {"new_user_adv", "AdventureConfirmationPopup"}}) {
        map.SelectAdventure(id);
        app.Step();
        EXPECT_TRUE(Find(page)) << id;
        PopupManagerService::Instance().closePopup();
        app.Step();
    }
    // An unknown id is reported as an error and opens nothing.
    map.SelectPronunciation("nowhere");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Cannot select nowhere as it does not exist in data."));
}

}  // namespace
