/*
 * Exercises the loading screen service: its count of shows and hides, screen timing, hint,
 * progress, background pictures and caption. The fixture records dispatched events and analytics
 * calls as strings, and tests take those lists at chosen points to see what happened since the
 * last take. Picture tests mostly swap in a pool that answers on demand, so a picture can arrive
 * late, or not at all; one uses the real pool to check its bookkeeping. After an answer, app.Step
 * must run before the result is looked at.
 */
#include "game/core/modules/loading_service.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/content/bundles/texture_pool_service.h"
#include "game/core/env_model.h"
#include "game/core/store/provided.h"
#include "game/services/all_analytics_services.h"
#include "tests/support/game_test.h"
#include "tests/support/silent_analytics.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Flattens each screen and timing call into one string, so that a single list shows both their
// values and their order.
class HeardAnalytics : public SilentAnalytics {
public:
    void LogScreen(const std::string& title, const Parameters&) override { heard.push_back("screen " + title); }
    void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name, const std::string& label,
                   const Parameters&) override {
        heard.push_back(Format("{} {} {} {}", category, milliseconds, name, label));
    }
    std::vector<std::string> heard;
};

/// Pictures come when the test says so.
class SlowPool : public ITexturePool {
public:
    static SlowPool& Instance() { return Single<SlowPool>(); }

    Task<TexturePtr> GetTexture(std::string path) override {
        // The unfinished task is kept beside its path. Its position in the list is the number that
        // Answer takes, so requests count from 0 in the order they were made, and asking twice for
        // one path gives two entries.
        requests.emplace_back(path, TaskSource<TexturePtr>());
        return requests.back().second.Task();
    }
    TexturePtr GetLocalTexture(const std::string&) override { return nullptr; }
    void Release(const std::string& path) override { released.push_back(path); }
    // Both overloads write to the same list; a texture is entered under the name that Answer gave
    // it, which is the path asked for.
    void Release(const TexturePtr& texture) override { released.push_back(texture->name); }

    // With found set to false the task still finishes, but with a null texture, which stands for a
    // picture that does not exist.
    void Answer(size_t request, bool found = true) {
        TexturePtr texture;
        if (found) {
            texture = Texture::FromPixels(1, 1, {0, 0, 0, 0});
            texture->name = requests[request].first;
        }
        requests[request].second.Finish(texture);
    }
    std::vector<std::pair<std::string, TaskSource<TexturePtr>>> requests;
    std::vector<std::string> released;
};

class LoadingServiceTest : public GameTest {
public:
    LoadingServiceTest() {
        Clock::Instance().SetWallClock(DateTime::From({.year = 2024}));
        // EnvModel is created before the flag is set, so nothing it may write on creation can
        // replace the test's value.
        EnvModel::Instance();
        globals.Set("env.useAnalytics", true);
        AllAnalyticsServices::Instance().analyticsWeb = analytics;
        // Listeners store just the event, in order of arrival, so tests can check both how many
        // were sent and which came first.
        for (const auto event : {LoadingScreenEvents::VISIBILITY_CHANGED, LoadingScreenEvents::BACKGROUND_CHANGED,
                                 LoadingScreenEvents::HINT_CHANGED, LoadingScreenEvents::LEARN_ENGLISH_CHANGED})
            dispatcher.AddListener(event, Globals::BlindOnChange::Of([this, event] { events.emplace_back(event); }));
    }
    // Empties the list as it returns it, so the next take holds only newer events.
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }
    std::vector<std::string> TakeAnalytics() { return std::exchange(analytics->heard, {}); }

    std::vector<std::string> events;
    std::shared_ptr<HeardAnalytics> analytics = std::make_shared<HeardAnalytics>();
    // Member initialisers run before the constructor body, so the service already exists when the
    // clock, the flag and the listeners are set up.
    LoadingService& loading = LoadingService::Instance();
};

TEST_F(LoadingServiceTest, TheScreenGoesWithTheLastHide) {
    loading.Hide();
    EXPECT_THAT(TakeEvents(), IsEmpty());
    loading.Show();
    loading.Show();
    EXPECT_TRUE(globals.Get<bool>("runtime.loading"));
    loading.Hide();
    EXPECT_TRUE(loading.visible());
    EXPECT_THAT(TakeEvents(), ElementsAre("Loading.VISIBILITY_CHANGED"));
    loading.Hide();
    EXPECT_FALSE(loading.visible());
    EXPECT_FALSE(globals.Get<bool>("runtime.loading"));
    // A hide with nothing shown must not push the count below zero. If it went to -1 here, the
    // next Show would only bring it back to 0 and the screen would stay hidden.
    loading.Hide();
    EXPECT_THAT(TakeEvents(), ElementsAre("Loading.VISIBILITY_CHANGED"));
    loading.Show();
    EXPECT_TRUE(loading.visible());
}

TEST_F(LoadingServiceTest, EachScreenNameIsTimedOnceWhileTheScreenIsShown) {
    loading.SetDataAndShow("start", "", "");
    app.Step(0.25);
    loading.SetDataAndShow("map", "", "");
    app.Step(0.25);
    // Showing start again does not restart its timer: it runs from 0 to 0.5 s and gives 500, while
    // map runs from 0.25 s and gives 250. Timings are sent only when the third hide closes the
    // screen.
    loading.SetDataAndShow("start", "", "");
    EXPECT_THAT(TakeAnalytics(), ElementsAre("screen L_start"));
    for (int i = 0; i < 3; ++i) loading.Hide();
    EXPECT_THAT(TakeAnalytics(), ElementsAre("LOADING 500 LOADING_SCREEN start", "LOADING 250 LOADING_SCREEN map"));
    // Without a name the screen is reported as L_loading and no timing follows.
    loading.Show();
    loading.Hide();
    EXPECT_THAT(TakeAnalytics(), ElementsAre("screen L_loading"));

    globals.Set("env.useAnalytics", false);
    loading.Show();
    EXPECT_THAT(TakeAnalytics(), IsEmpty());
}

TEST_F(LoadingServiceTest, AnEmptyHintLeavesTheOneBefore) {
    loading.SetDataAndShow("a", "Say it aloud.", "");
    loading.SetDataAndShow("b", "", "");
    EXPECT_EQ(loading.hint(), "Say it aloud.");
    // The second screen adds no event at all: the screen was already visible, and its empty hint
    // changes nothing.
    EXPECT_THAT(TakeEvents(), ElementsAre("Loading.VISIBILITY_CHANGED", "Loading.HINT_CHANGED"));
}

TEST_F(LoadingServiceTest, ProgressCountsFreedTokensAndEndsWithTheScreen) {
    EXPECT_EQ(loading.Progress(), 1);
    loading.Show();
    EXPECT_EQ(loading.Progress(), 0);
    // Tokens freed before any are allocated are not carried over; otherwise the count below would
    // be 38 instead of 35.
    loading.FreeToken(3);
    EXPECT_EQ(loading.Progress(), 0);
    loading.AllocateTokens(140);
    loading.AllocateTokens(20);
    LoadingService::FreeTokenS(35);
    // The later 20 does not add to the 140, and the divisor is one more than the total, hence 141.
    EXPECT_FLOAT_EQ(loading.Progress(), 35.0f / 141);
    loading.FreeToken(200);
    // Freed tokens are capped at the total of 140, so even freeing too many leaves progress short
    // of 1 while the screen is open.
    EXPECT_FLOAT_EQ(loading.Progress(), 140.0f / 141);
    loading.Clear();
    loading.AllocateTokens(1);
    loading.FreeToken(1);
    // Clear drops the old counts, so one token of one gives 1 / (1 + 1).
    EXPECT_EQ(loading.Progress(), 0.5f);
}

TEST_F(LoadingServiceTest, EachPictureThatWasGivenIsReleasedOnce) {
    SlowPool& pool = SlowPool::Instance();
    // The service was made before this switch, so the test also relies on the pool not being fixed
    // at the service's creation.
    Provided<ITexturePool>::By<SlowPool>();
    loading.SetBackground("early");
    loading.Show();
    for (const char* address : {"a", "a"}) loading.SetBackground(address);
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("IGNORED!!!! Setting the background url when the loading screen is not open."));
    // The address set before Show made no request, while the repeated one made two, so the service
    // holds two pictures to give back.
    ASSERT_EQ(pool.requests.size(), 2u);
    TakeEvents();
    pool.Answer(0);
    pool.Answer(1);
    app.Step();
    ASSERT_TRUE(loading.background());
    EXPECT_EQ(loading.background()->name, "a");
    loading.SetBackground("none");
    pool.Answer(2, false);
    app.Step();
    EXPECT_FALSE(loading.background());
    EXPECT_EQ(TakeEvents().size(), 3u);

    loading.CleanupTextures();
    // Cleaning up while the screen is open releases nothing and only warns. Once hidden, both
    // holds on a are released, the missing picture adds none, and a second cleanup finds nothing
    // left.
    EXPECT_THAT(pool.released, IsEmpty());
    loading.Hide();
    loading.CleanupTextures();
    loading.CleanupTextures();
    EXPECT_THAT(pool.released, ElementsAre("a", "a"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Can't cleanup textures while loading screen is visible."));
}

TEST_F(LoadingServiceTest, APictureThatComesAfterItsScreenIsGivenBackUnseen) {
    SlowPool& pool = SlowPool::Instance();
    Provided<ITexturePool>::By<SlowPool>();
    loading.SetDataAndShow("a", "", "old");
    loading.Hide();
    loading.CleanupTextures();
    // The screen is open again when the old picture arrives, so visibility alone cannot tell that
    // it is stale. It must be tied to the showing that asked for it, and is released without
    // another cleanup.
    loading.Show();
    pool.Answer(0);
    app.Step();
    EXPECT_FALSE(loading.background());
    EXPECT_THAT(pool.released, ElementsAre("old"));
}

TEST_F(LoadingServiceTest, CleaningUpLeavesThePictureThatAnotherViewShows) {
    TexturePoolService& pool = TexturePoolService::Instance();
    Files::Instance().SetBuiltIn(folder / "assets");
    std::filesystem::create_directories(folder / "assets/a");
    std::filesystem::copy_file(SOURCE_DIR "/assets/theme/sprites/card.png", folder / "assets/a/town.png");
    const auto shown = pool.GetLocalTexture("a/town.png");
    ASSERT_TRUE(shown);
    loading.SetDataAndShow("a", "", "a/town");
    app.Step();
    // The same texture is now held twice, once by the test and once by the loading screen, though
    // one path has the extension and the other does not.
    EXPECT_EQ(loading.background(), shown);
    loading.Hide();
    loading.CleanupTextures();
    // Cleanup must give back only the screen's own hold, so this release of the test's hold still
    // succeeds. The two releases after it find nothing registered and log errors.
    pool.Release(shown);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    pool.Release("a/town.png");
    pool.Release(shown);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Trying to free a url that is not registered: a/town",
                                                      "Trying to free a texture that is not registered"));
}

TEST_F(LoadingServiceTest, ItsCaptionFollowsTheLanguage) {
    EXPECT_EQ(loading.learnEnglish(), "Learn English");
    // This setter changes the caption silently, unlike learnEnglish with an argument, whose three
    // calls below give three events, even though the last leaves the text as it was.
    loading.SetLearnEnglish("ChineseTraditional");
    EXPECT_EQ(loading.learnEnglish(), "學習英語");
    EXPECT_THAT(TakeEvents(), IsEmpty());
    loading.learnEnglish("Arabic");
    EXPECT_EQ(loading.learnEnglish(), text::ToDisplayOrder("اللغة العربية"));
    // An empty language falls back to English without a warning; an unknown one such as Dutch
    // falls back too, but warns.
    loading.learnEnglish("");
    EXPECT_EQ(loading.learnEnglish(), "Learn English");
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
    loading.learnEnglish("Dutch");
    EXPECT_EQ(loading.learnEnglish(), "Learn English");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("\"Learn English\" not translated for dutch"));
    EXPECT_EQ(TakeEvents().size(), 3u);
}

}  // namespace
