/*
 * Opens the result popups of an adventure and checks what they show over time and where their
 * buttons lead. The fixture enters an adventure with one goal, registers the pages and records
 * replay events; the tests then open a page with chosen parameters, run the app for a set time and
 * read the view. Leaving is judged from outside the page, by whether the adventure module is still
 * there, by the flag that asks for a reset, and by the reports sent. Since much of the page
 * appears step by step, the lengths of the runs are part of what is tested.
 */
#include <set>

#include "engine/assets/resources.h"
#include "engine/audio/audio_types.h"
#include "engine/models/space_types.h"
#include "game/learning/config_data_service.h"
#include "game/learning/resources/resource_model.h"
#include "game/presentation/conversation/tag_translation.h"
#include "game/presentation/displays/results/adventure_reward_popup_view.h"
#include "game/presentation/displays/results/result_popup_view.h"
#include "game/presentation/displays/words/new_words_view.h"
#include "tests/game/adventure/place_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// The pages that ship with the game.
class ResultsPageTest : public PlaceTest {
public:
    ResultsPageTest() {
        RegisterAudioTypes();
        RegisterSpaceTypes();
        LoadGoals({Row{{"action_name", "delay"}, {"param1", "1"}}});
        Enter();
        for (const char* page : {"AdventureRewardPage", "AdventureFailPage", "AdvGoalResultsWindow"})
            popups.RegisterResource(page);
        ConfigDataService::Instance().Add("adv_energy_replay", "1");
        ResourceModel::Instance().createResource(std::make_shared<ResourceVO>("SOFT"));
        dispatcher.AddListener(AdventureRewardPopupView::REPLAY_PRESSED, Bind<&ResultsPageTest::OnReplay>(this));
        // Cleared last, so that reports sent while entering don't count in a test.
        reports->all.clear();
    }
    AdventureRewardPopupView& Open(bool failed = false, float lifetime = -1, int stars = 0) {
        AdventureRewardPopupParameters parameters;
        parameters.failed = failed;
        parameters.showAccuracy = true;
        parameters.accuracyStarsCount = stars;
        const char* page = failed ? "AdventureFailPage" : "AdventureRewardPage";
        Object* popup = popups.createAndAddPopup(page, Share(parameters), false);
        if (!popup) throw std::logic_error("there is no such page");
        auto& view = *popup->Get<AdventureRewardPopupView>();
        // Set after the popup is made but before its first step. The default of -1 leaves the page
        // open until something closes it.
        view.lifetime = lifetime;
        app.Step();
        return view;
    }
    bool IsPlaying() const { return ModuleManagerService::Instance().Contains("Adventure"); }
    bool IsToBeReplayed() const { return globals.Get<bool>("runtime.activities.adv.reset_on_start"); }

    std::vector<std::string> replays;

private:
    void OnReplay(const std::string& mode) { replays.push_back(mode); }
};

// Reads which star objects are active, not whether the stars have landed: two stars give "**-" as
// soon as the page opens, while the star components are still disabled.
std::string Lit(const AdventureRewardPopupView& page) {
    std::string stars;
    for (const auto& star : {page.accuracyStar1, page.accuracyStar2, page.accuracyStar3})
        stars += star->object().IsActive() ? '*' : '-';
    return stars;
}

TEST_F(ResultsPageTest, StarsLandOneAfterTheOther) {
    for (const int stars : {0, 2, 3, 5}) {
        auto& page = Open(false, -1, stars);
        // Five stars are more than the page has, so the count is cut to 3 and "***" is expected.
        const size_t won = size_t(std::min(stars, 3));
        EXPECT_EQ(Lit(page), std::string(won, '*') + std::string(3 - won, '-'));
        EXPECT_TRUE(page.scoreSection->IsActive()) << "it tells why, also for no star";
        EXPECT_FALSE(page.accuracyStar1->IsEnabled()) << "it has yet to come";
        // By now the first star has landed but the third hasn't, which shows that they come in
        // turn. The next run of one second brings the rest.
        app.Run(0.4);
        EXPECT_EQ(page.accuracyStar1->IsEnabled(), stars > 0);
        EXPECT_FALSE(page.accuracyStar3->IsEnabled());
        app.Run(1);
        EXPECT_EQ(page.accuracyStar3->IsEnabled(), stars > 2);
        page.Close();
        app.Run(0.5);
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(ResultsPageTest, TheWayToTheMapComesByItselfOrWithTwoTaps) {
    auto& waits = Open();
    EXPECT_FALSE(waits.returnToMapButton->object().IsActive());
    app.Run(1.2);
    EXPECT_TRUE(waits.returnToMapButton->object().IsActive());
    waits.Close();
    app.Run(0.5);

    auto& skips = Open();
    // The first tap alone must not bring the button. The second does, well before the 1.2 seconds
    // that the page above was given.
    skips.onSkipAll();
    app.Run(0.1);
    EXPECT_FALSE(skips.returnToMapButton->object().IsActive());
    skips.onSkipAll();
    app.Run(0.1);
    EXPECT_TRUE(skips.returnToMapButton->object().IsActive());
    skips.onSkipAll();
    app.Run(0.1);
    EXPECT_TRUE(skips.returnToMapButton->object().IsActive()) << "nothing starts again";
}

TEST_F(ResultsPageTest, OnlyWhatCountsHasItsPlace) {
    for (const bool isTimed : {false, true}) {
        AdventureRewardPopupParameters parameters;
        // Accuracy is the opposite of the other three, so each pass shows one group of sections
        // and proves the other hidden.
        parameters.showSpeed = parameters.showTrophy = parameters.showMods = isTimed;
        parameters.showAccuracy = !isTimed;
        parameters.speedElapsedTime = "2:31";
        parameters.speedStarsCount = 2;
        parameters.trophyLevel = 3;
        Object* popup = popups.createAndAddPopup("AdventureRewardPage", Share(parameters), false);
        const auto& page = *popup->Get<AdventureRewardPopupView>();
        app.Run(1.1);
        for (const auto& section : {page.speedSection, page.trophySection, page.modsSection, page.stampSection})
            EXPECT_EQ(section->IsActive(), isTimed) << section->Name();
        EXPECT_EQ(page.accuracySection->IsActive(), !isTimed);
        // The text is filled in even when its section is hidden, so this holds in both passes.
        EXPECT_EQ(page.elapsedTimeLabel->Text(), "2:31");
        EXPECT_EQ(page.speedStar2->object().IsActive(), isTimed);
        EXPECT_FALSE(page.speedStar3->object().IsActive());
        // Level 3 lights gold and leaves bronze dark.
        EXPECT_EQ(page.trophyGold->object().IsActive(), isTimed);
        EXPECT_FALSE(page.trophyBronze->object().IsActive());
        DestroyNow(popup);
    }
}

// One row of the test below: which page to open, what to press on it, and what must follow. The
// lambdas capture nothing, so they fit a plain function pointer.
struct Answers {
    const char* name;
    bool failed;
    void (*give)(AdventureRewardPopupView&);
    bool replays;
    /// Of the next run.
    const char* mode = "ACCURACY";
};
class ResultsAnswerTest : public ResultsPageTest, public testing::WithParamInterface<Answers> {};

TEST_P(ResultsAnswerTest, OnlyTheFirstOneLeadsOut) {
    const auto& [name, failed, give, isReplay, mode] = GetParam();
    const auto state = model.activityState;
    state->SetActiveMod("ACCURACY");
    state->IncTotalCorrect();
    // About 0.4 seconds of the lifetime are left after the run of 1.1, so it runs out during the
    // later run of one second, when an answer has already been given. That must not lead out a
    // second time.
    auto& page = Open(failed, 1.5f);
    app.Run(1.1);
    reports->all.clear();
    give(page);
    EXPECT_FALSE(IsPlaying());
    EXPECT_EQ(IsToBeReplayed(), isReplay);
    EXPECT_EQ(replays.size(), isReplay ? 1 : 0);
    EXPECT_EQ(state->GetActiveMod(), mode);
    // The run was counted under this mode, and a replay may have switched to another, such as
    // "SPEED", so the mode is put back before the total is read.
    state->SetActiveMod("ACCURACY");
    EXPECT_EQ(state->GetTotalCorrect(), 0) << "the run that has ended is cleared";
    // Its time ends while it closes.
    app.Run(1);
    EXPECT_EQ(Reported("MAP/CLICK_OUT"), isReplay ? 0 : 1);
    EXPECT_EQ(Reported("ADVENTURE/"), 1) << "there is one way out";
}

// In the rows with two clicks the second one must change nothing: quick and then accuracy still
// gives "SPEED". The last lambda names each case, and GoogleTest needs these names to be unique.
INSTANTIATE_TEST_SUITE_P(
    , ResultsAnswerTest,
    testing::Values(
        Answers{"MapTwice", false,
                [](auto& page) { page.returnToMapButton->Click(), page.returnToMapButton->Click(); }, false},
        Answers{"AgainThenMap", false,
                [](auto& page) { page.replayAccuracyButton->Click(), page.returnToMapButton->Click(); }, true},
        Answers{"QuickThenAgain", false,
                [](auto& page) { page.replaySpeedButton->Click(), page.replayAccuracyButton->Click(); }, true, "SPEED"},
        Answers{"Both", false, [](auto& page) { page.onReplayBoth(); }, true, "DUAL"},
        Answers{"FailedMapThenAgain", true,
                [](auto& page) { page.returnToMapButton->Click(), page.replayActivityButton->Click(); }, false},
        Answers{"FailedAgainTwice", true,
                [](auto& page) { page.replayActivityButton->Click(), page.replayActivityButton->Click(); }, true}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(ResultsPageTest, ItGoesBackByItselfOnlyWhenItHasATime) {
    // The row with a real lifetime must come last, because it ends the adventure that the others
    // expect to be running. At 0.4 of its 0.5 seconds the adventure still plays; the run after
    // that passes the end.
    for (const auto& [lifetime, seconds] : {std::pair(-1.f, 20.), std::pair(0.f, 20.), std::pair(0.5f, 0.4)}) {
        auto& page = Open(false, lifetime);
        app.Run(seconds, 0.1);
        EXPECT_TRUE(IsPlaying()) << lifetime;
        // Closing by hand doesn't leave the adventure, as the next row finds it still playing.
        if (lifetime <= 0) page.Close();
        app.Run(0.5, 0.1);
    }
    EXPECT_FALSE(IsPlaying());
}

TEST_F(ResultsPageTest, APriceThatIsNoNumberIsNone) {
    auto& page = Open(true);
    for (const char* price : {"cheap", "1.5", ""}) {
        // Removes the price set before, so each pass reads only its own.
        ConfigDataService::Instance().Clear();
        ConfigDataService::Instance().Add("adv_energy_replay", price);
        EXPECT_EQ(page.GetCost(), 0) << price;
    }
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1) << "it is said once";
    // A price that counts as 0 doesn't block the replay.
    page.replayActivityButton->Click();
    EXPECT_TRUE(IsToBeReplayed());
}

TEST_F(ResultsPageTest, ARewardIsShownForAWhile) {
    const auto reward = std::make_shared<ResultPopupParameters>();
    reward->message = "Tom says thank you.";
    reward->reward = std::make_shared<ResourceRequirement>();
    reward->reward->amount = 30;
    Object* popup = popups.createAndAddPopup("AdvGoalResultsWindow", reward, false);
    ASSERT_TRUE(popup);
    // A Ref rather than a plain reference, because the view goes away during the test and the last
    // check asks whether it has. It still shows after 2.8 seconds and is gone by 3.3.
    const Ref view = popup->Get<ResultPopupView>();
    EXPECT_EQ(view->count->Text(), "30");
    EXPECT_EQ(view->message->Text(), "Tom says thank you.");
    app.Run(2.8);
    EXPECT_TRUE(view->Showing());
    app.Run(0.5);
    EXPECT_FALSE(view);
}

TEST_F(ResultsPageTest, NewWordsAreReadInTheLanguageThatThePlayerHasNow) {
    model.activity->words_learned["cup"] = {"cup", "cup", "cup", ""};
    // The translation on the tag must come from this entry, so it is set before the page opens.
    globals.Set("sheet.practice_words.cup.native", "taza");
    const auto* words = Open().object().GetBelow<NewWordsView>(true);
    app.Run(2);
    const Object* tag = words->line->object().Children().front();
    EXPECT_EQ(tag->Child("Text")->Get<Label>()->Text(), "cup");
    EXPECT_EQ(tag->Child("Translation")->Get<Label>()->Text(), "taza");
}

TEST_F(ResultsPageTest, ShortWordsHaveRoomForALongTranslation) {
    model.activity->words_learned["hello"] = {"hello", "hello", "hello", ""};
    model.activity->words_learned["job"] = {"job", "job", "job", ""};
    globals.Set("sheet.practice_words.hello.native", "こんにちは");
    globals.Set("sheet.practice_words.job.native", "trabajo");
    const auto* words = Open().object().GetBelow<NewWordsView>(true);
    app.Run(2);
    const auto tags = words->line->object().Children();
    for (const size_t at : {0, 1}) tags[at]->Get<TagTranslation>()->OnClick();
    app.Run(0.1);
    for (const auto& [at, text] : {std::pair(0, "こんにちは"), {1, "trabajo"}}) {
        const auto* translation = tags[at]->Child("Translation")->Get<Label>();
        ASSERT_TRUE(translation->object().IsActive());
        // Compares the text after layout with the plain one: a line break put in to make it fit
        // would make them differ.
        EXPECT_EQ(translation->ProcessedText(), text) << "in one line";
    }
}

TEST_F(ResultsPageTest, ATapShowsTheWordsThatHadNoRoom) {
    for (const std::string word :
         {"appointment", "breakfast", "chocolate", "dictionary", "elephant", "football", "garden"})
        model.activity->words_learned[word] = {word, word, word, ""};
    const auto& words = *Open().object().GetBelow<NewWordsView>(true);
    app.Run(2);
    // A set, because the line may show a word again on a later turn. Four turns together must have
    // shown all seven.
    std::set<std::string> seen;
    for (int turn = 0; turn < 4; ++turn) {
        ASSERT_TRUE(words.rest->object().IsActive());
        for (const Object* tag : words.line->object().Children())
            if (const Object* text = tag->Child("Text")) seen.insert(text->Get<Label>()->Text());
        words.rest->Get<Button>()->Click();
        // Gives the line a step to change its tags before the next turn reads them.
        app.Step();
    }
    EXPECT_EQ(seen.size(), 7);
}

TEST_F(ResultsPageTest, CountsStayInOneRowInNarrowWindows) {
    for (const int width : {1600, 960}) {
        // Resized before the page is made, so the page is laid out for this width from the start.
        Screen::Instance().Resize(width, 720);
        AdventureRewardPopupParameters parameters;
        parameters.newWordsNum = 6;
        Object& page = *popups.createAndAddPopup("AdventureRewardPage", Share(parameters), false);
        app.Step();
        const Object& line = *page.Child("Out/In/Page/Counts/Line");
        for (const Object* count : line.Children())
            count->Child("Texts/Words")->Get<Label>()->SetText("so many wonderful conversations");
        // The long texts have just replaced the ones the line was laid out with, so it has to be
        // arranged anew before positions are read.
        line.Get<Layout>()->RepositionSoon();
        app.Run(0.5);
        for (const char* count : {"Words", "Talks"})
            EXPECT_NEAR(line.Child(count)->LocalPosition().y, -46, 20) << width << count;
        DestroyNow(&page);
    }
}

}  // namespace
