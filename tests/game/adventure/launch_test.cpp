/*
 * Runs the whole game from its loader on, starts adventures from the map and leaves them by
 * quitting, stopping, failing or closing the window. The fixture brings the game up to the map; a
 * test then calls Launch, which only begins a load, and steps frames with RunUntil until IsPlaying
 * or IsOnMap holds. Afterwards the tests look at what remains: scene objects, keys of the store,
 * memory and the log. Taking the log also empties it, so each check sees just the lines since the
 * last one.
 */
#include <malloc.h>
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include <cstdlib>
#include <filesystem>

#include "engine/render/camera.h"
#include "engine/vendor/mobile_analytics.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/content/downloads/content_manifest.h"
#include "game/core/console/qrt_log.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_model.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/map/map_model.h"
#include "game/spots/art_labels.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/popups/confirm_view.h"
#include "tests/game/loader/loader_support.h"
#include "tests/support/bundle_files.h"

using namespace engine;
using namespace game;
using testing::AnyOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

/// The whole game with a returning player on the map, who has the course on the device and may play all of it.
class LaunchTest : public LoaderTest {
public:
    /// What is to be changed about the game comes before its start.
    explicit LaunchTest(void (*change)(const std::string& folder) = nullptr) {
        // The bundles are copied to where the game keeps its downloads before the Loader scene
        // starts, so the course is already there. `change` runs ahead of that, while the game
        // hasn't begun to read its files.
        const std::string downloads = Format("{}/downloads/{}/", Files::Instance().Generated(),
                                             ContentManifest::platformString());
        if (change) change(changed.Path());
        for (const auto& [id, record] : ContentManifest::Instance().manifest()->bundles)
            std::filesystem::copy_file(downloads + record.file, folder.Path() + "/" + record.file);
        // These answers have to be saved before the Loader scene is loaded, as the player counts
        // as a returning one by them.
        PersistenceModel& save = PersistenceModel::main();
        save.setString("prefs.nativeLanguage", "spanish");
        save.setString("prefs.gender", "female");
        save.setString("prefs.skillLevel", "starter");
        save.setString("persist.permissions.anonymized_data.stop_asking", "True");
        save.saveImmediate();
        save.reset();
        World::Instance().LoadSingle("Loader").Drop();
        app.Run(1);
        EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
        for (const char* done : {"welcome", "breakfast_done", "picnic_done", "pond_done"})
            globals.Set(Progress::Resource(done), 1);
        // What sounds comes with the first sound, which may be a pigeon's, and stays.
        EffectSounds::Instance().PlayBeside("page goes");
        app.Step();
        // What the start has logged is dropped, since some tests expect an exact list of
        // exceptions.
        TakeLog(LogLevel::Error);
        TakeLog(LogLevel::Exception);
    }

    // The focus alone isn't enough: the loading screen has to be gone too, or a test would go on
    // while the load is still ending.
    bool IsOnMap() const { return !loading.visible() && modules.focusedName() == "Map"; }
    bool IsPlaying() const { return !loading.visible() && modules.focusedName() == "Adventure"; }
    // Returns before the adventure is there; the caller has to run frames until it is.
    void Launch(const std::string& adventure) { MapModel::Instance().LaunchAdventure(adventure); }
    /// The adventure's load has failed: the player is on the map, and reads why.
    void ExpectAWord() {
        EXPECT_TRUE(RunUntil([&] { return IsOnMap() && Find("AdvConfirmWindow"); }));
        EXPECT_FALSE(modules.Contains("Adventure"));
        // The window is closed here so that the next launch of the same test starts from a bare
        // map, and a window found later is a new one.
        Command("close_popup");
        app.Run(0.5);
        EXPECT_FALSE(Find("AdvConfirmWindow"));
    }
    /// Runs once, when the sheet has been read and before anything else is loaded.
    void WhenSheetIsRead(std::function<void()> change) { Once(AdvEvent::MODEL_TRANSLATES_CHANGED, std::move(change)); }
    // The listener stays registered for good, and the flag makes it deaf after its first event.
    // The flag is set before the call, so a call that throws is spent as well and can't break the
    // next launch.
    void Once(std::string_view event, std::function<void()> call) {
        dispatcher.AddListener(event, Callback<void()>::Of([call = std::move(call), done = false]() mutable {
            if (!std::exchange(done, true)) call();
        }));
    }

    /// What there is in the store and in the scenes.
    std::map<std::string, int> Inventory() {
        // Objects are counted by name over all scenes and keys are entered once each, so a second
        // object of the same name shows as 2 instead of 1.
        std::map<std::string, int> all;
        for (const std::string& key : globals.List())
            // Each activity has keys of its own, which stay, as does what the player has found.
            if (!key.starts_with("events.") && !key.starts_with("progress.") && !key.contains(".activities."))
                ++all["key " + key];
        const std::function<void(const Object&)> count = [&](const Object& object) {
            ++all["object " + object.Name()];
            for (const Object* child : object.Children()) count(*child);
        };
        for (const Object* root : World::Instance().AllRoots()) count(*root);
        return all;
    }

    /// Fills the lines that the game keeps of its log, and forgets what was noted for tests.
    void SettleNotes() {
        // Once the kept log is full of equal lines it takes the same room after each round, and a
        // comparison of memory isn't blurred by it.
        for (size_t i = 0; i < QRTLog::MAX_ENTRIES; ++i) Log::Info("a line like any other");
        for (const LogLevel level : {LogLevel::Info, LogLevel::Warning, LogLevel::Error}) TakeLog(level);
        TakeReports();
        MobileAnalytics::StandIn().events.clear();
    }

    // Has to live as long as the fixture, because a changed game goes on reading its files from
    // here after its start.
    TemporaryFolder changed;
    /// Bytes that are in use.
    static size_t Memory() {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
        // A sanitizer puts its own allocator in place of the C library's, so mallinfo2 would not
        // see these bytes.
        return __sanitizer_get_current_allocated_bytes();
#else
        return mallinfo2().uordblks;
#endif
    }

    AdvModel& model = AdvModel::Instance();
    LoadingService& loading = LoadingService::Instance();
    ModuleManagerService& modules = ModuleManagerService::Instance();
};

// The adventures differ in cast and place, and adv_job comes both first and last, so it is also
// loaded after others have been there.
TEST_F(LaunchTest, AdventuresComeInAnyOrderAndLeaveNothing) {
    // What waits by the clock on the wall is over when the frames are, and lets go what it holds.
    Clock::Instance().SetWallClock(Clock::Instance().UtcNow());
    std::map<std::string, int> before;
    for (const std::string adventure : {"adv_job", "adv_pond", "new_user_adv", "adv_job"}) {
        SCOPED_TRACE(adventure);
        TakeLog(LogLevel::Warning);
        // Stands for an adventure that was played to its end before; the load has to take it back.
        model.complete = true;
        Launch(adventure);
        float progress = 0;
        ASSERT_TRUE(RunUntil([&] {
            // The exchange gives the progress of the frame before and keeps the present one, so
            // the bar may stand still but not go back: 0.4 after 0.5 would fail.
            EXPECT_GE(loading.Progress(), std::exchange(progress, loading.Progress()));
            return IsPlaying();
        }));
        EXPECT_THAT(TakeLog(LogLevel::Warning), Each(Not(AnyOf(HasSubstr("timing event"), HasSubstr("timer record")))));
        EXPECT_EQ(model.id, adventure);
        EXPECT_FALSE(model.complete) << "that was an earlier one";
        EXPECT_TRUE(model.IsAdventureDataLoaded());
        // The physics put them there in their next step.
        app.Run(0.2);
        for (const auto& actor : model.actors) {
            ASSERT_TRUE(actor->sceneObject) << actor->id();
            EXPECT_NE(actor->sceneObject->Position(), Vec3()) << actor->id();
        }
        const Camera* camera = Camera::Main();
        ASSERT_TRUE(camera);
        EXPECT_LT((camera->object().Position() - model.getActorByID("PLAYER")->sceneObject->Position()).Length(), 8);
        EXPECT_EQ(globals.Get<std::string>("runtime.adv.level_name"), model.configValues.level_name);

        Command("quit_adventure false");
        EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
        // The count waits for another 1.5 seconds of frames, so that what ends a little after the
        // quit isn't taken for something left behind.
        app.Run(1.5);
        const auto after = Inventory();
        // The first adventure gives the measure and each later one is compared with the one before
        // it. A name that wasn't there before counts as 0, so a single new object or key fails the
        // test.
        if (before.empty()) before = after;
        for (const auto& [what, count] : after) EXPECT_EQ(count, before[what]) << what;
        before = after;
    }
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// ADVENTURE_ROUNDS=10 plays so many.
TEST_F(LaunchTest, PlayedAndLeftAgainAndAgainItTakesNoMoreRoom) {
    // Inventories are compared from the third round on, and the memory is read from the middle and
    // the end of the list, so the number should be 3 or more.
    const char* asked = std::getenv("ADVENTURE_ROUNDS");
    const int rounds = asked ? std::atoi(asked) : 9;
    // As above.
    Clock::Instance().SetWallClock(Clock::Instance().UtcNow());
    std::map<std::string, int> before;
    std::vector<size_t> memory;
    for (int round = 0; round < rounds; ++round) {
        SCOPED_TRACE(round);
        // Set in each round, since a load uses it up; without it a later round might go on where
        // the earlier one stopped, and the rounds wouldn't be alike.
        globals.Set("runtime.activities.new_user_adv.reset_on_start", true);
        Launch("new_user_adv");
        ASSERT_TRUE(RunUntil([&] { return IsPlaying(); }));
        model.StartGoal("hello");
        // The lines before the question are closed as soon as they show, until the active element
        // is one that waits for an answer.
        ASSERT_TRUE(RunUntil([&] {
            for (ConfirmView* line : World::Instance().FindAll<ConfirmView>()) line->Close();
            return model.activeScriptElement() && model.activeScriptElement()->actionIsInput();
        }));
        // The answer is sent as the event itself, so no button has to be found and tapped.
        dispatcher.Dispatch(AdvEvent::ANSWER_CHOSEN, ScriptActionInputBase::CORRECT);
        app.Run(3);
        Command("quit_adventure false");
        ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
        app.Run(2);
        // The order matters: first the notes are brought to their usual size, then the memory is
        // read, and only then is this round's inventory built, which needs memory of its own.
        SettleNotes();
        memory.push_back(Memory());
        const auto after = Inventory();
        if (round > 1)
            for (const auto& [what, count] : after) EXPECT_EQ(count, before[what]) << what;
        before = after;
    }
    // The first rounds fill what is kept for the next ones.
    const size_t settled = memory[size_t(rounds) / 2];
    // With 9 rounds the fifth is the measure, memory[4], and the last may use less than 100,000
    // bytes more. Over the four rounds between them, a leak of 25,000 bytes a round would be
    // found.
    EXPECT_LT(memory.back(), settled + 100'000) << testing::PrintToString(memory);
}

// Each pass launches anew and leaves three frames later than the one before: after 0, 3, 6 and so
// on. The loop ends by itself when the load is complete within the frames given.
TEST_F(LaunchTest, ItCanBeLeftAtAnyMomentOfTheLoad) {
    for (int frames = 0;; frames += 3) {
        SCOPED_TRACE(frames);
        Launch("adv_breakfast");
        ASSERT_TRUE(RunUntil([&] { return modules.Contains("Adventure"); }));
        // Work in the background is waited for after each frame, so a number of frames means the
        // same stage of the load whatever the speed of the machine.
        for (int i = 0; i < frames; ++i) {
            app.Step();
            while (Workers::IsBusy()) std::this_thread::yield();
        }
        if (IsPlaying()) break;
        model.QuitAdventure(false);
        EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
        app.Run(0.5);
        EXPECT_FALSE(Find("Adventure_Root"));
        EXPECT_FALSE(Find("Quest_Root"));
        EXPECT_FALSE(Find("Avatar Models"));
        EXPECT_FALSE(Find("AdvConfirmWindow")) << "the player wanted to leave";
    }
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(LaunchTest, ALoadThatFailsBringsThePlayerBackWithAWord) {
    const auto fail = [] { throw std::runtime_error("broken content"); };
    for (const char* level : {"levels/nowhere", "levels/..", "levels\\"}) {
        // The listeners of earlier passes are still registered but spent, so they neither put
        // their level back nor touch the loop variable they refer to, which is gone by then.
        WhenSheetIsRead([&] { model.configValues.level_url = level; });
        Launch("adv_breakfast");
        ExpectAWord();
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("World url did not point to AssetBundle Url: ")));
    }
    // A bundle that is no place.
    WhenSheetIsRead([&] { model.configValues.level_url = "sheets"; });
    Launch("adv_breakfast");
    ExpectAWord();
    // This name does lead to a bundle, so it gets past the check of the url and fails a step
    // later, when the scene is looked for in it.
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("AssetBundle doesn't contain scene: sheets"));

    // The three events come at different stages of the load. An exception from a listener has to
    // end the load in the same way at each of them, and be logged exactly once.
    for (const std::string_view event : {AdvEvent::MODEL_TRANSLATES_CHANGED, AdvEvent::LOAD_COMPLETE_CHECK_RULES,
                                         AdvEvent::MODEL_LOAD_COMPLETE}) {
        SCOPED_TRACE(event);
        Once(event, fail);
        Launch("adv_breakfast");
        ExpectAWord();
        EXPECT_THAT(TakeLog(LogLevel::Exception), ElementsAre(HasSubstr("broken content")));
    }
    // The last launch has no fault put in, which shows that the failed ones left nothing that
    // stops the next.
    Launch("adv_breakfast");
    EXPECT_TRUE(RunUntil([&] { return IsPlaying(); }));
    EXPECT_TRUE(model.saveOnExit) << "the failures before don't count";
}

/// The looks of all people are cut in the middle of a row.
class CutLooksTest : public LaunchTest {
public:
    // The base constructor starts the game, so the change is handed to it instead of being made
    // here, where it would come too late. It is a static function because this class isn't
    // constructed yet when it runs.
    CutLooksTest() : LaunchTest(CutLooks) {}

    static void CutLooks(const std::string& folder) {
        const std::string shipped = Files::Instance().Generated() + "/bundles/avatars.bundle";
        // Mirrors both asset folders in one. The built-in one goes first and a file that is
        // already there is skipped, so it wins where both have the same path.
        for (const std::string& part : {Files::Instance().BuiltIn(), Files::Instance().Generated()})
            for (const auto& entry : std::filesystem::recursive_directory_iterator(part)) {
                const auto twin = folder / std::filesystem::relative(entry, part);
                // Directories are made for real, so files from both parts can meet in them; the
                // files are only linked, which saves copying the assets.
                if (entry.is_directory())
                    std::filesystem::create_directories(twin);
                else if (!std::filesystem::exists(twin))
                    std::filesystem::create_symlink(entry, twin);
            }
        // The bundle is built again from its texts, without the pictures. Each look gets one more
        // row that stops after two fields, so the fields that should follow, "index" among them,
        // are missing.
        std::vector<std::pair<std::string, std::string>> files;
        const auto bundle = Bundle::Open(shipped);
        for (const std::string& name : bundle->Names())
            if (const auto text = name.ends_with(".png") ? std::nullopt : bundle->Load<std::string>(name))
                files.emplace_back(name, name.contains("/looks/") ? *text + "f_head,diffuse" : *text);
        // The link goes first, as writing through it could change the shipped bundle that other
        // tests use.
        Files::Remove(folder + "/bundles/avatars.bundle");
        WriteBundle(folder + "/bundles/avatars.bundle", files);
        // Comes last, because the loop above still has to read from the former built-in folder.
        Files::Instance().SetBuiltIn(folder);
    }
};

TEST_F(CutLooksTest, TheLoadEndsWithAWord) {
    Launch("adv_breakfast");
    ExpectAWord();
    // The looks of all people are cut, yet a single exception is expected: the first one ends the
    // load.
    EXPECT_THAT(TakeLog(LogLevel::Exception), ElementsAre(HasSubstr("of a look has no \"index\"")));
    EXPECT_FALSE(Find("Avatar Models"));
    EXPECT_FALSE(Find("Actor")) << "who was half dressed is gone";
}

TEST_F(LaunchTest, ASheetThatCantBePlayedBringsThePlayerBackWithAWord) {
    const Json sheet = Json::Parse(*Files::Read(SOURCE_DIR "/assets/course/config/adv_breakfast.json"));
    Json withoutGoals = sheet, withoutNumber = sheet;
    // One copy lacks a whole page; the other has all pages but a word where a number belongs. The
    // first is noticed by the page that is missing, the second when the configs are read.
    withoutGoals.IfObject()->Erase("Goals");
    for (Json& row : *withoutNumber.At("Config").If<Json::Array>())
        if (row["id"].Text() == "hint_count") row.At("value") = "three";
    for (const auto& [wrong, message] : {std::pair(&withoutGoals, "Missing Goals page in spreadsheet"),
                                         std::pair(&withoutNumber, "Configs failed to load")}) {
        Launch("adv_breakfast");
        ASSERT_TRUE(RunUntil([&] { return modules.Contains("Adventure"); }));
        // The wrong sheet is handed to the model while the load is under way, so the course on the
        // device can stay as it is.
        model.ParseSheet(wrong->Dump());
        ExpectAWord();
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(message));
    }
}

// The faults are put in between the reading of the sheet and the loading of the rest, which then
// meets a goal without elements, a position that doesn't exist, a person without looks and an id
// without recordings.
TEST_F(LaunchTest, SmallFaultsOfAnAdventureAreLoggedAndItIsPlayed) {
    WhenSheetIsRead([&] {
        model.getGoalByID("ask_leo")->scriptElements.clear();
        model.getActorByID("TOM")->currentPosition = "nowhere";
        model.getActorByID("RAJ")->appearance.clear();
        // Nobody has spoken its lines.
        model.id = "adv_silent";
    });
    Launch("adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return IsPlaying(); }));
    const auto errors = TakeLog(LogLevel::Error);
    EXPECT_THAT(errors, Contains("Could not find position: nowhere for Actor: TOM"));
    EXPECT_THAT(errors, Contains(HasSubstr("defaulting to caucasian_male1")));
    EXPECT_TRUE(model.getActorByID("RAJ")->sceneObject);

    // There is nothing to talk about, and the player goes on.
    model.StartGoal("ask_leo");
    // Free navigation has to go away first, which shows that the goal has begun. Without this wait
    // the next one could be fulfilled by the state before the start.
    EXPECT_TRUE(RunUntil([&] { return !model.freeNavEnabled(); }));
    EXPECT_TRUE(RunUntil([&] { return !model.activeGoal() && model.freeNavEnabled(); }));
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("The goal ask_leo has no script element 0"));
}

TEST_F(LaunchTest, TwoTapsStartOneAdventure) {
    Launch("adv_breakfast");
    Launch("adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return IsPlaying(); }));
    // A second start that had only been put off would show itself in this half second. After that
    // one quit has to be enough to reach the map.
    app.Run(0.5);
    EXPECT_TRUE(IsPlaying());
    Command("quit_adventure false");
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
}

TEST_F(LaunchTest, WhoPlaysIsntDisturbedByAnotherStart) {
    const auto disturb = [&](const char* module) {
        // Counts the roots of the three modules. A root that isn't there is entered as 0, so both
        // a second one and a lost one change the result.
        const auto roots = [this] {
            auto all = Inventory();
            return std::array{all["object Map_Root"], all["object Adventure_Root"], all["object Pronunciation"]};
        };
        const auto seen = roots();
        // "start Map" has to stay the first line: on the map the loop stops after it, because the
        // other lines would rightly start something there.
        for (const char* line : {"start Map", "start Adventure", "start Pronunciation", "map_start_adv adv_picnic",
                                 "start_pronun adv_breakfast"}) {
            if (std::string_view(module) == "Map" && std::string_view(line) != "start Map") break;
            Command(line);
            app.Run(0.5);
            EXPECT_FALSE(loading.visible()) << line;
            EXPECT_EQ(modules.focusedName(), module) << line;
            EXPECT_TRUE(modules.focused()->IsActive()) << line;
        }
        EXPECT_EQ(roots(), seen);
    };
    disturb("Map");
    Launch("adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return IsPlaying(); }));
    app.Run(2);
    disturb("Adventure");
    EXPECT_EQ(model.id, "adv_breakfast");
    Command("stop Adventure");
    ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
    Command("start_pronun adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return !loading.visible() && modules.focusedName() == "Pronunciation"; }));
    disturb("Pronunciation");
    Command("stop Pronunciation");
    ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));

    // Both before either is there.
    Launch("adv_breakfast");
    // The adventure was asked for first and is the one that comes; the second request is dropped
    // and not kept for later.
    Command("start_pronun adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return IsPlaying(); }));
    Command("stop Adventure");
    ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
    Launch("adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return modules.Contains("Adventure"); }));
    // The module is already known but its load isn't over, and stopping it has to lead back to the
    // map as it does in play.
    Command("stop Adventure");
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); })) << "while it loaded";
}

TEST_F(LaunchTest, WhoClosesTheWindowKeepsTheTime) {
    // A second state of the same activity, used to switch on the timed mode before the launch and
    // to read the saved time after the quit.
    ActivityState state(ObjectivesModel::Instance().activities["adv_breakfast"]);
    state.SetActiveMod(std::string(ActivityState::SPEED));
    Launch("adv_breakfast");
    ASSERT_TRUE(RunUntil([&] { return IsPlaying(); }));
    *model.activityState->measuredSince -= 30;
    World::Instance().SendQuit();
    // At least 30, since the frames run after the timer began may add to it.
    EXPECT_GE(state.GetTimeSpent(), 30);
}

TEST_F(LaunchTest, ABarrierStandsUntilAGoalThatNamesItIsComplete) {
    // Launches and tells whether any barrier is still named. The second call gives false only if
    // no open goal names another one.
    const auto stands = [&] {
        Launch("adv_breakfast");
        EXPECT_TRUE(RunUntil([&] { return IsPlaying(); }));
        return !model.referencedBoundaries.empty();
    };
    ASSERT_TRUE(stands());
    const std::string barrier = *model.referencedBoundaries.begin();
    // The barrier's name has to belong to one of the goals, as the result of the search is used at
    // once.
    const auto goal = *std::ranges::find(model.goals, barrier, &GoalVO::boundary);
    EXPECT_TRUE(Find("boundaries__" + barrier));
    // The event alone takes the barrier out of the scene. It doesn't mark the goal, so that is
    // done by hand below for the next run to find.
    dispatcher.Dispatch(AdvEvent::MODEL_GOAL_COMPLETED, goal);
    EXPECT_FALSE(Find("boundaries__" + barrier));
    goal->SetIsComplete(true);
    Command("quit_adventure false");
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
    EXPECT_FALSE(stands()) << "it was taken away in an earlier run";
    EXPECT_FALSE(Find("boundaries__" + barrier));
}

}  // namespace
