/*
 * Opens the page that asks before a place is started and checks what it shows, which ways to start
 * it offers and how it closes. OpenPage brings the page up through the map, and the callback it
 * hands over writes "closed" to notes, where Take() finds it. Progress, network and sheet values
 * are set before the page is opened. A page fades when it is left, so tests run the app for half a
 * second before they open the next one or expect the callback.
 */
#include "engine/device/device.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/content/language_service.h"
#include "game/core/store/vars.h"
#include "game/map/places/map_confirm_view.h"
#include "tests/game/map/map_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class MapConfirmTest : public MapTest {
public:
    // Runs before each test, so the tests here start with an open map and don't call Open
    // themselves.
    MapConfirmTest() {
        Open();
        // Its pictures would have to be packed.
        for (auto& [id, activity] : ObjectivesModel::Instance().activities)
            activity->iconURL = activity->loadingImage = "";
    }
    // The reference points into the live popup and is good only until that page has gone. A test
    // that closes the page calls OpenPage again for a new one.
    MapConfirmView& OpenPage(const std::string& activity) {
        map.ShowAdventurePlayConfirm(activity, Callback<void()>::Of([this] { notes.emplace_back("closed"); }));
        app.Run(0.4);
        return *Find("AdventureConfirmationPopup")->Get<MapConfirmView>();
    }
    // The words come in the order of the grid's children, so an index here is also the index into
    // Children(). The translation test relies on that when it clicks child 2 and reads word 2.
    std::vector<std::string> Words(const MapConfirmView& page) {
        std::vector<std::string> words;
        for (const Object* tag : page.vocabGrid->object().Children()) words.push_back(tag->GetBelow<Label>()->Text());
        return words;
    }
    // True after a start from the beginning, false after a run that is continued.
    bool ResetsOnStart(const std::string& id) {
        return globals.Get<bool>("runtime.activities." + id + ".reset_on_start");
    }
    // Each call builds a new ActivityState over the model's entry. What is set through one must
    // therefore be readable through the next. The id has to exist in the model, as the result of
    // Find is dereferenced.
    ActivityState State(const std::string& id) {
        return ActivityState(*ObjectivesModel::Instance().activities.Find(id));
    }
};

// The same place is opened three times: not yet played, done with an accuracy only, and done with
// an accuracy and a time.
TEST_F(MapConfirmTest, ANewPlaceShowsItsWordsAndADoneOneItsModes) {
    Complete("new_user_adv");
    {
        const auto& page = OpenPage("adv_breakfast");
        EXPECT_TRUE(page.previous_played);
        EXPECT_EQ(page.title->Text(), "Breakfast for two");
        EXPECT_EQ(page.chapter->Text(), "Arrival · 2");
        EXPECT_FALSE(page.Mods->IsActive());
        EXPECT_THAT(Words(page), ElementsAre("breakfast", "coffee", "sandwich", "wallet", "pound", "delicious"));
        EXPECT_THAT(Reports::Instance().all, Contains("adv_prelaunch_adv_breakfast_go"));
        // Escape has to close the page as a button would, callback included.
        Key(Key::Escape);
        app.Run(0.5);
        EXPECT_THAT(Take(), ElementsAre("closed"));
    }
    Complete("adv_breakfast");
    State("adv_breakfast").SetAccuracyPerc(75);
    {
        const auto& page = OpenPage("adv_breakfast");
        // The parent is looked at because the caption hangs there beside the value. With no time
        // recorded, the whole pair has to go, not just the number.
        EXPECT_TRUE(page.accPercentage->object().Parent()->IsActive());
        EXPECT_FALSE(page.speedResult->object().Parent()->IsActive()) << "a caption over nothing";
        Key(Key::Escape);
        app.Run(0.5);
    }
    // 3725 seconds are 3600 + 2 * 60 + 5, so the page has to show 01:02:05.
    State("adv_breakfast").SetRecordedTime(3725);
    const auto& page = OpenPage("adv_breakfast");
    EXPECT_TRUE(page.Mods->IsActive());
    EXPECT_FALSE(page.vocabBox->IsActive());
    EXPECT_EQ(page.accPercentage->Text(), "75%");
    EXPECT_EQ(page.speedResult->Text(), "01:02:05");
    // The report has another name once the page offers modes. The string has to match letter for
    // letter, odd spelling included.
    EXPECT_THAT(Reports::Instance().all, Contains("adv_prelaunch_adv_breakfast_speed_acuracy_domninion_go"));
}

TEST_F(MapConfirmTest, WhoeverPressesEnterGoesOnAndLosesNothing) {
    Object::New("Keys").Add<KeyFocus>();
    globals.Set("progress.activities.new_user_adv.cancontinue", true);
    const auto& page = OpenPage("new_user_adv");
    // The first Enter only moves the focus to Continue, and the second one presses it. Somebody
    // who hits Enter twice without looking thus keeps the run that was left.
    Key(Key::Enter);
    app.Run(0.1);
    const Object* focused = TouchEvents::Instance().Selected();
    ASSERT_TRUE(focused);
    EXPECT_EQ(focused->Parent()->Name(), "Continue");
    // The map behind has things to select too, so it matters that the focus is inside this page.
    EXPECT_TRUE(focused->IsBelow(page.object()));
    Key(Key::Enter);
    EXPECT_FALSE(ResetsOnStart("new_user_adv"));
}

// Nobody presses anything here: the variable alone has to close the page, and the opener still
// gets its callback.
TEST_F(MapConfirmTest, ThePageGoesWhenAnAdventureStartsBehindIt) {
    OpenPage("new_user_adv");
    globals.Set(Vars::Adventure::IN_ADVENTURE, true);
    app.Run(0.5);
    EXPECT_THAT(Take(), ElementsAre("closed"));
}

TEST_F(MapConfirmTest, AWordTurnsIntoItsTranslationAndBack) {
    globals.Set("sheet.practice_words.hello.native", std::string("hola"));
    globals.Set("sheet.practice_words.bus.native", std::string());
    const auto& page = OpenPage("new_user_adv");
    Object& hello = *page.vocabGrid->object().Children()[0];
    auto& button = *hello.GetBelow<Button>();
    // Both colors are compared as a pair. The check for a difference holds as soon as one of them
    // changes, while the check after the second tap needs both of them back.
    const auto colors = [&] { return std::pair(button.normal, button.contentNormal); };
    const auto first = colors();
    button.Click();
    EXPECT_EQ(Words(page)[0], "hola");
    EXPECT_NE(colors(), first);
    button.Click();
    EXPECT_EQ(Words(page)[0], "hello");
    EXPECT_EQ(colors(), first);

    // Older warnings are dropped, so that the exact match below sees only the one from this click.
    TakeLog(LogLevel::Warning);
    // Child 2 is "bus", whose translation is empty. The word has to stay as it is instead of
    // turning into an empty label.
    page.vocabGrid->object().Children()[2]->GetBelow<Button>()->Click();
    EXPECT_EQ(Words(page)[2], "bus");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("No native translation supplied - bus"));
}

TEST_F(MapConfirmTest, EachWayToStartSetsItsModeAndOnlyTheFirstTapCounts) {
    Complete("new_user_adv");
    Complete("adv_breakfast");
    struct Way {
        // A plain function pointer, so the lambdas in the table can't capture anything and get the
        // page as their argument.
        void (*choose)(MapConfirmView&);
        std::string mode;
        bool resets;
    };
    // The order of the rows matters. The last one continues and sets no mode of its own, so it has
    // to find the DUAL that the row before has left.
    const Way ways[] = {
        {[](MapConfirmView& page) { page.playButton->Click(); }, "ACCURACY", true},
        {[](MapConfirmView& page) { page.SpeedMod->Click(); }, "SPEED", true},
        {[](MapConfirmView& page) { page.dualMod->Click(); }, "DUAL", true},
        {[](MapConfirmView&) { Dispatcher::Instance().Dispatch(MapConfirmView::CONTINUE_ADV); }, "DUAL", false},
    };
    // There is nothing to load here, and the player stays.
    (*ObjectivesModel::Instance().activities.Find("adv_breakfast"))->module = "Nowhere";
    for (const Way& way : ways) {
        SCOPED_TRACE(way.mode);
        // Emptied in each round, as otherwise the value from the row before would satisfy the
        // check below.
        globals.Set(Progress::Effects::lastPlayed, std::string());
        auto& page = OpenPage("adv_breakfast");
        way.choose(page);
        EXPECT_EQ(State("adv_breakfast").GetActiveMod(), way.mode);
        EXPECT_EQ(ResetsOnStart("adv_breakfast"), way.resets);
        EXPECT_EQ(globals.Get<std::string>(Progress::Effects::lastPlayed), "adv_breakfast");
        // The page is still fading.
        page.OnPlayAccuracy();
        page.OnContinue();
        page.OnExit();
        // Had a later tap counted, the SPEED and DUAL rows would now say ACCURACY.
        EXPECT_EQ(State("adv_breakfast").GetActiveMod(), way.mode);
        app.Run(0.5);
        // Exactly one "closed", although OnExit was called on a page that was closing already.
        EXPECT_THAT(Take(), ElementsAre("closed"));
    }
}

TEST_F(MapConfirmTest, ARunThatWasLeftIsTakenUpInItsMode) {
    Complete("new_user_adv");
    Complete("adv_breakfast");
    (*ObjectivesModel::Instance().activities.Find("adv_breakfast"))->module = "Nowhere";
    const auto continues = [](MapConfirmView&) { Dispatcher::Instance().Dispatch(MapConfirmView::CONTINUE_ADV); };
    // SPEED stands in two rows: continuing keeps the run, while choosing the same mode again
    // starts it anew. Only the reset flag tells the two apart.
    const struct {
        void (*choose)(MapConfirmView&);
        std::string mode;
        bool resets;
    } ways[] = {
        {continues, "SPEED", false},
        {[](MapConfirmView& page) { page.SpeedMod->Click(); }, "SPEED", true},
        {[](MapConfirmView& page) { page.AccuracyMod->Click(); }, "ACCURACY", true},
        {[](MapConfirmView& page) { page.replayButton->Click(); }, "ACCURACY", true},
    };
    for (const auto& way : ways) {
        // The row before may have changed the mode, so each round sets up the same unfinished
        // SPEED run with two goals done.
        State("adv_breakfast").SetActiveMod("SPEED");
        State("adv_breakfast").SetGoalsCompleted(2);
        way.choose(OpenPage("adv_breakfast"));
        EXPECT_EQ(State("adv_breakfast").GetActiveMod(), way.mode);
        EXPECT_EQ(ResetsOnStart("adv_breakfast"), way.resets) << way.mode;
        app.Run(0.5);
    }
}

TEST_F(MapConfirmTest, ManyWordsBecomeSmallerRatherThanLieUnderTheButtons) {
    // Corner 0 is used as the lower edge and corner 1 as the upper one, with y growing upwards.
    // The search starts at 1, which is also the result for an empty grid.
    const auto lowest = [](const Object& words) {
        float y = 1;
        for (const Object* word : words.Children()) y = std::min(y, word->Get<Widget>()->Corners()[0].y);
        return y;
    };
    // A reference into the model, so the words added in the second round are there when the page
    // is opened again.
    auto& words = (*ObjectivesModel::Instance().activities.Find("new_user_adv"))->words_learned;
    for (const bool many : {false, true}) {
        if (many)
            for (const char* id : {"interview", "coffee_machine", "appointment", "journal", "office", "delicious"})
                words[id].id = id;
        auto& page = OpenPage("new_user_adv");
        EXPECT_GT(lowest(page.vocabGrid->object()), page.playButton->Get<Widget>()->Corners()[1].y) << many;
        // The comparison yields a bool that has to equal many: with few words they are no smaller
        // than the label, with many they are.
        EXPECT_EQ(page.vocabGrid->object().Children()[0]->LocalScale().x < page.vocabLabel->LocalScale().x, many);
        page.OnExit();
        app.Run(0.5);
    }
}

TEST_F(MapConfirmTest, OnAFinishedPlacesPageNothingLiesOnTheResults) {
    const std::vector<std::string> places = {"new_user_adv", "adv_breakfast", "adv_room",
                                             "adv_picnic",   "adv_pond",      "adv_job"};
    for (const std::string& id : places) {
        // Done, with an accuracy and a time, so that the results take up their room on the page.
        Complete(id);
        State(id).SetAccuracyPerc(100);
        State(id).SetRecordedTime(725);
    }
    // The parts that follow each other downwards.
    const std::vector<std::string> parts = {"Title", "Description", "Grammar/Text", "Line", "Modes/Right/Value",
                                            "Modes/Anew", "Modes/Careful", "Buttons"};
    for (const std::string language : {"en", "es", "pt", "fr", "ar", "ko", "ja"}) {
        const auto texts =
            Json::Parse(*Files::Read(SOURCE_DIR "/assets/course/config/" + language + "_objectives.json"));
        // The texts are written straight into the sheet's strings before the page is opened. Long
        // and short languages thus go through the same layout.
        for (const Json& text : texts["strings"].Items())
            globals.Set("sheet.strings." + text["id"].Text() + ".text", text["text"].Text());
        for (const std::string& id : places) {
            auto& page = OpenPage(id);
            for (const auto& [width, height] : {std::pair{1280, 720}, {960, 720}, {640, 1100}, {420, 860}}) {
                // The page stays open while the screen changes, so the layout has to follow a
                // resize and not just be right when it is built.
                Screen::Instance().Resize(width, height);
                app.Run(0.1);
                const Object& text = *page.object().Child("Out/In/Page/Text");
                // Corners are in screen measures. Divided by the root's scale they become the
                // page's own units, and the tolerance means the same at each size.
                const float unit = page.object().GetAbove<UiRoot>()->object().Scale().y;
                // Each part is compared with the one before it in the list, so the list has to run
                // from top to bottom.
                for (size_t i = 1; i < parts.size(); ++i) {
                    const float above = text.Child(parts[i - 1])->Get<Widget>()->Corners()[0].y;
                    const float below = text.Child(parts[i])->Get<Widget>()->Corners()[1].y;
                    // An overlap of up to one unit passes. With a scale of 0.5, an upper part
                    // ending at 100 and a lower one starting at 100.4 give -0.8, which is fine; a
                    // start at 100.6 gives -1.2 and fails.
                    EXPECT_GE((above - below) / unit, -1)
                        << parts[i] << " of " << id << " in " << language << " at " << width << " x " << height;
                }
            }
            page.OnExit();
            app.Run(0.5);
        }
    }
}

TEST_F(MapConfirmTest, WordsStandAlikeWhetherAFingerOrAKeyOpenedThePage) {
    const auto places = [&](const MapConfirmView& page) {
        std::vector<Vec3> all;
        for (const Object* word : page.vocabGrid->object().Children()) all.push_back(word->LocalPosition());
        return all;
    };
    auto& tapped = OpenPage("new_user_adv");
    // Copied by value, since the page they were read from is closed next.
    const auto expected = places(tapped);
    tapped.OnExit();
    app.Run(0.5);
    // Keys are looked at when the frame's own work is done.
    struct Late : Component {
        std::function<void()> call;
        void LateFrame() override {
            // The function is taken out before it is called. LateFrame comes again in later
            // frames, and the page must open only once.
            if (call) std::exchange(call, nullptr)();
        }
    };
    Object::New("Key").Add<Late>().call = [this] { map.ShowAdventurePlayConfirm("new_user_adv", {}); };
    app.Run(0.4);
    // The positions have to be equal exactly, without a tolerance.
    EXPECT_EQ(places(*Find("AdventureConfirmationPopup")->Get<MapConfirmView>()), expected);
}

TEST_F(MapConfirmTest, PlayersSeeThemselvesInThePicture) {
    // The fixture has emptied the names of the pictures, and loading the course again brings them
    // back.
    LoadCourse();
    const auto& activity = **ObjectivesModel::Instance().activities.Find("new_user_adv");
    for (const char* gender : {"male", "female"}) {
        // The gender changes while the activity stays the same, so LoadingImage has to read it at
        // each call.
        globals.Set(Prefs::gender, std::string(gender));
        EXPECT_EQ(activity.LoadingImage(), std::string("scenes/new_user_adv_") + gender);
    }
}

TEST_F(MapConfirmTest, OnCarrierDataThePlayerIsTold) {
    // No network at all warns as well; only the local one keeps the page quiet.
    for (const auto& [network, warns] : {std::pair(Reachability::Carrier, true), {Reachability::LocalArea, false},
                                         {Reachability::None, true}}) {
        Device::Instance().SetNetwork(network);
        auto& page = OpenPage("new_user_adv");
        EXPECT_EQ(page.connectionWarning->IsActive(), warns);
        page.OnExit();
        app.Run(0.5);
    }
}

TEST_F(MapConfirmTest, TheFirstPlaceNeedsNothingBeforeIt) {
    EXPECT_TRUE(OpenPage("new_user_adv").previous_played);
    Find("AdventureConfirmationPopup")->Get<MapConfirmView>()->OnExit();
    app.Run(0.5);
    // Nothing is completed here. adv_job is alone in its chapter, so the place before it has to be
    // looked for beyond the chapter's start. The page opens in spite of the warning.
    for (const char* id : {"adv_room", "adv_job"}) {
        TakeLog(LogLevel::Warning);
        auto& page = OpenPage(id);
        EXPECT_FALSE(page.previous_played) << id;
        EXPECT_THAT(TakeLog(LogLevel::Warning),
                    Contains("Player is trying to enter a level before playing the previous one"));
        page.OnExit();
        app.Run(0.5);
    }
}

TEST_F(MapConfirmTest, TheLessonsPageStartsTheLesson) {
    Complete("new_user_adv");
    Complete("adv_breakfast");
    globals.Set("progress.activities.adv_breakfast.complete_count", 1);
    map.ShowPronunciationPlayConfirm("adv_breakfast");
    app.Run(0.4);
    const Object* page = Find("PronunciationConfirmationPopup");
    ASSERT_TRUE(page);
    EXPECT_FALSE(page->Child("Out/In/Page/Stamp/Postmark")->IsActive()) << "that is for the lesson, not the place";
    // The page is open and no frame runs before the next check, so the postmark has to follow the
    // variable at once.
    globals.Set("progress.activities.adv_breakfast_pronun.complete_count", 1);
    EXPECT_TRUE(page->Child("Out/In/Page/Stamp/Postmark")->IsActive());
    EXPECT_EQ(page->Child("Out/In/Page/Text/Title")->Get<Label>()->Text(), "Tea or tin?");
    page->Child("Out/In/Page/Text/Buttons/Start/Ticket")->Get<Button>()->Click();
    app.Run(0.1);
    // The lesson is started under the adventure's id, without the "_pronun" its own progress is
    // kept under.
    EXPECT_EQ(globals.Get<std::string>("runtime.pronunciation.activity"), "adv_breakfast");
}

}  // namespace
