/*
 * Plays a short video through a view that is steered and read by keys under a base name, here
 * mostly "intro". A test calls Begin to build the view, sets the source and the play key, and
 * advances the app in fixed steps; the view answers in keys such as ".time" and ".error", in
 * dispatched events and in analytics reports. The Reports service collects those reports and
 * checks that each names the expected source, so SetSource must tell it the source before the key
 * changes. Local files and a small HTTP server supply other videos and subtitles.
 */
#include "game/ui/video/video_view.h"

#include <future>

#include "engine/core/instances.h"
#include "engine/net/web.h"
#include "game/content/language_service.h"
#include "game/core/store/provided.h"
#include "game/ui/data/ui_data_provider_parent.h"
#include "game/ui/texts/string_view.h"
#include "game/ui/video/srt_parser.h"
#include "tests/game/ui/views_support.h"
#include "tests/support/http_server.h"
#include "tests/support/silent_analytics.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Block = SRTParser::SubtitleBlock;

// Keeps the actions that were reported, in order, until a test takes them. It is a single instance
// shared by all tests, so what is left over from one would show up in the next.
class Reports : public SilentAnalytics {
public:
    static Reports& Instance() { return engine::Single<Reports>(); }

    void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t,
                  const Parameters&) override {
        EXPECT_EQ(category, "Video");
        // Checked at the time of the report, so the source must be up to date before anything can
        // cause one.
        EXPECT_EQ(label, source);
        actions.push_back(action);
    }

    // Hands the list over and leaves an empty one, so each check sees just what came since the
    // last.
    std::vector<std::string> Take() { return std::exchange(actions, {}); }
    std::string source;
    std::vector<std::string> actions;
};

class VideoViewTest : public ViewsTest {
public:
    VideoViewTest() {
        Provided<IAnalyticsService>::By<Reports>();
        // Counts the event, which a test can compare with the "stopped" action in the reports.
        dispatcher.AddListener("intro.stopped", engine::Bind<&VideoViewTest::OnStopped>(this));
    }
    void OnStopped() { ++stops; }

    /// Starts the view; with a label below it, it has subtitles.
    void Begin(bool withSubtitles = false) {
        screen.SetSize(640, 360);
        // The player has to be there before the view, which takes it up as its own when it starts.
        screen.object().Add<engine::VideoPlayer>();
        if (withSubtitles) Make<engine::Label>("line", &screen.object()).object().Add<StringView>();
        // The base variable is set before the step below starts the view, since its keys are named
        // after it.
        view = &With<VideoView>(screen.object(), [](VideoView& v) { v.baseVariable = "intro"; });
        app.Step();
        player = view->player;
        // What the start itself reported is dropped, so tests count from a clean list.
        reports.actions.clear();
    }
    void SetSource(const std::string& source) {
        // Comes first because the key's listeners run as it is set and may report under the new
        // source at once.
        reports.source = source;
        globals.Set("intro.src", source);
    }
    template <class T>
    Held<T> Read(const std::string& key) {
        return globals.Get<T>("intro" + key);
    }

    engine::TextureView& screen = Make<engine::TextureView>("screen");
    Reports& reports = Reports::Instance();
    engine::Ref<VideoView> view;
    engine::Ref<engine::VideoPlayer> player;
    int stops = 0;
};

const std::string kIntro = "#streaming#/videos/intro.mp4";

}  // namespace

TEST_F(VideoViewTest, AVideoPlaysUnderItsKeysAndTellsHowItGoes) {
    Begin();
    // NaN rather than 0, so whoever reads this key must be ready for it.
    EXPECT_TRUE(std::isnan(Read<double>(".progress"))) << "there is no video yet";
    EXPECT_EQ(Read<bool>(".subtitles.current_line.visible"), false);
    SetSource(kIntro);
    app.Step();
    EXPECT_NEAR(Read<double>(".length"), 12, 0.05);
    EXPECT_EQ(Read<double>(".progress"), 0);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_THAT(reports.Take(), ElementsAre("setup", "setup"));

    globals.Set("intro.play", true);
    // Three seconds in steps of a quarter; of a video of 12 seconds that is a progress of 3 / 12 =
    // 0.25.
    app.Run(3, 0.25);
    EXPECT_NEAR(Read<double>(".time"), 3, 0.1);
    EXPECT_NEAR(Read<double>(".progress"), 0.25, 0.01);
    EXPECT_TRUE(screen.GetTexture());
    globals.Set("intro.play", false);
    // A whole second passes while paused, and the time must stay at 3.
    app.Step(1);
    EXPECT_NEAR(Read<double>(".time"), 3, 0.1);
    EXPECT_THAT(reports.Take(), ElementsAre());
    // The space bar flips the play key, which is false here, so the video goes on.
    Key(engine::Key::Space);
    EXPECT_TRUE(Read<bool>(".play"));
    EXPECT_THAT(reports.Take(), ElementsAre("setup")) << "it goes on";

    // Starting at 3, ten more seconds pass the end at 12. Finishing also counts as stopping, so
    // both actions come, in this order.
    app.Run(10, 0.25);
    EXPECT_THAT(reports.Take(), ElementsAre("finished", "stopped"));
    EXPECT_TRUE(Read<bool>(".finished"));
    EXPECT_TRUE(Read<bool>(".stopped"));
    EXPECT_EQ(stops, 1);
    EXPECT_EQ(screen.GetTexture(), nullptr);

    // Playing again after the end begins at 0 rather than at 12, and clears the stopped key.
    globals.Set("intro.play", true);
    app.Run(0.5, 0.25);
    EXPECT_FALSE(Read<bool>(".stopped"));
    EXPECT_NEAR(Read<double>(".time"), 0.5, 0.1) << "once more";
}

TEST_F(VideoViewTest, HoweverOftenTheSourceChangesTheEndComesOnce) {
    Begin();
    // Three spellings of one file: as texts they differ, so each counts as a change of source, yet
    // the same video plays.
    for (const char* source :
         {"#streaming#/videos/intro.mp4", "#streaming#//videos/intro.mp4", "#streaming#/videos//intro.mp4"})
        SetSource(source);
    globals.Set("intro.play", true);
    app.Step();
    reports.actions.clear();
    // One second more than the video lasts, so an end that came twice would be seen.
    app.Run(13, 0.25);
    EXPECT_THAT(reports.Take(), ElementsAre("finished", "stopped"));
    EXPECT_EQ(stops, 1);
    SetSource(reports.source);
    EXPECT_THAT(reports.Take(), ElementsAre()) << "the same one again changes nothing";
}

TEST_F(VideoViewTest, TheNextVideoMayBeSetWhenTheLastOneEnds) {
    Begin();
    SetSource(kIntro);
    globals.Set("intro.play", true);
    // The doubled slash makes this a different text for the same file; an equal one would not
    // count as a change.
    const std::string next = "#streaming#//videos/intro.mp4";
    globals.AddListener("intro.finished", engine::Callback<void(bool)>::Of([&](bool isFinished) {
                            // The report's source moves on before the key is set, since the new
                            // video may report from inside that call. The listener also hears the
                            // key turn false, which must change nothing.
                            reports.source = isFinished ? next : reports.source;
                            if (isFinished) globals.Set("intro.src", next);
                        }));
    StepUntil(app, [&] { return globals.Get<std::string>("intro.src") == next; }, 20, 0.25);
    // A source set from within the end takes the place of the stop: no event is sent, and the
    // finished key is false again.
    EXPECT_EQ(stops, 0);
    EXPECT_FALSE(Read<bool>(".finished"));
    app.Run(2, 0.25);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_NEAR(Read<double>(".time"), 2, 0.5);
    EXPECT_THAT(TakeLog(engine::LogLevel::Exception), ElementsAre());
}

TEST_F(VideoViewTest, StopAndSkipWorkAlsoWithoutAVideo) {
    Begin();
    // Only true is a request to stop.
    globals.Set("intro.stop", false);
    EXPECT_EQ(stops, 0);
    globals.Set("intro.stop", true);
    EXPECT_THAT(reports.Take(), ElementsAre("stopped"));
    EXPECT_TRUE(Read<bool>(".stopped"));
    // Skipping stops as well, so it reports two actions and raises the count of stops to 2.
    dispatcher.Dispatch("intro.skipped");
    EXPECT_THAT(reports.Take(), ElementsAre("skipped", "stopped"));
    EXPECT_EQ(stops, 2);
}

TEST_F(VideoViewTest, SubtitlesShowBetweenTheirTimes) {
    Begin(true);
    // Each block has a number, a start, an end and a text. The list is shared with the view, which
    // removes blocks from its front once they are over, so the test can watch it shrink.
    const auto blocks =
        Share(List<Block>{{1, 0.2, 0.5, "gone"}, {2, 0.3, 0.6, "gone too"}, {3, 1, 2, "one"}, {4, 3, 4, "two"}});
    SetSource(kIntro);
    globals.Set("intro.play", true);
    app.Step();
    globals.Set("intro.subtitles", blocks);
    player->SetTime(0.7);
    const auto line = [&](double time) {
        // The step of 0.01 that follows brings the video to the time asked for, in exactly one
        // frame.
        player->SetTime(time - 0.01);
        app.Step(0.01);
        const std::string text = Read<std::string>(".subtitles.current_line.text");
        EXPECT_EQ(Read<bool>(".subtitles.current_line.visible"), !text.empty());
        return text;
    };
    // Both early blocks are over by now, but a frame removes just one, so 4 become 3 here and 2
    // after the next call.
    EXPECT_EQ(line(0.8), "");
    EXPECT_EQ(blocks->size(), 3u) << "one a frame";
    EXPECT_EQ(line(0.85), "");
    EXPECT_EQ(blocks->size(), 2u);
    EXPECT_EQ(line(0.9), "");
    EXPECT_EQ(line(1.5), "one");
    EXPECT_EQ(line(2.5), "");
    EXPECT_EQ(line(3.5), "two");
    EXPECT_EQ(line(4.5), "");
    EXPECT_TRUE(blocks->empty());
}

TEST_F(VideoViewTest, SourcesNameFoldersAndLanguages) {
    using engine::Files;
    const std::string video = *Files::Read(SOURCE_DIR "/assets/videos/intro.mp4"), line = "1\n00:00:00 --> 00:00:09\n";
    // Two videos and two subtitle files lie side by side. A source without the language mark takes
    // the file named by the language alone, "es.srt"; one with the mark takes the file named like
    // the video, "intro_es.srt".
    Files::Write(folder / "my videos/intro.mp4", video);
    Files::Write(folder / "my videos/intro_es.mp4", video);
    Files::Write(folder / "my videos/es.srt", line + "plain");
    Files::Write(folder / "my videos/intro_es.srt", line + "by language");
    HttpServer server;
    server.Serve(folder / "my videos", "/web/");
    // The language has to be set before Init, which reads it; Spanish gives the "es" in the names
    // above.
    globals.Set("prefs.nativeLanguage", "spanish");
    LanguageService::Instance().Init();
    Begin(true);
    struct Case {
        std::string source, address, subtitle;
    };
    for (const Case& c :
         {Case{"#persistent#/my videos/intro.mp4", folder / "my videos/intro.mp4", "plain"},
          Case{"#persistent#//my videos/intro_#lang#.mp4", folder / "my videos/intro_es.mp4", "by language"},
          Case{server.Address("/web/intro_#lang#.mp4"), server.Address("/web/intro_es.mp4"), "by language"}}) {
        SCOPED_TRACE(c.source);
        // Without an empty list here, the wait below could end at once on the subtitles of the
        // case before.
        globals.Set("intro.subtitles", Share(List<Block>()));
        SetSource(c.source);
        EXPECT_EQ(player->Source(), c.address);
        StepUntil(app, [&] { return player->IsPrepared() && !Read<List<Block>>(".subtitles")->empty(); });
        EXPECT_EQ(Read<List<Block>>(".subtitles")->front().Text, c.subtitle);
    }
}

TEST_F(VideoViewTest, SubtitlesThatComeAfterTheNextVideoArentShownWithIt) {
    HttpServer server;
    // Holds back the server's answer until the test lets it go, so the subtitles of the first
    // video are sure to be late.
    std::promise<void> next;
    server.On("/es.srt", [shown = next.get_future().share()](const HttpServer::Request&) {
        shown.wait();
        return HttpServer::Reply{.body = "1\n00:00:00 --> 00:00:09\nlate"};
    });
    server.On("/later", {.delay = 0.1});
    globals.Set("prefs.nativeLanguage", "spanish");
    LanguageService::Instance().Init();
    Begin(true);
    // The second source follows at once, while the request for the first one's subtitles is still
    // open.
    SetSource(server.Address("/intro.mp4"));
    SetSource(kIntro);
    const auto line = [&] { return Read<List<Block>>(".subtitles")->at(0).Text; };
    StepUntil(app, [&] { return !Read<List<Block>>(".subtitles")->empty(); });
    const std::string first = line();
    next.set_value();
    // This answer is delayed by 0.1 seconds, which gives the late subtitles time to arrive before
    // the list is looked at again.
    Await(app, engine::Web::Instance().Get(server.Address("/later")));
    EXPECT_EQ(line(), first);
}

TEST_F(VideoViewTest, ASourceStaysInsideOfItsFolder) {
    Begin();
    engine::Files::Write(folder / "secret.mp4", *engine::Files::Read(SOURCE_DIR "/assets/videos/intro.mp4"));
    // With the folder moved one level down, "secret.mp4" lies just above it and exists, so a
    // refusal can't be put down to a missing file.
    engine::Files::Instance().SetPersistent(folder / "own");
    // The last source shows that the check must follow the replacement of the language mark: with
    // nothing in its place, ".#lang#." becomes "..".
    for (const char* source :
         {"#persistent#/../secret.mp4", "#streaming#/videos/../../LICENSE", "#persistent#/.#lang#./secret.mp4"}) {
        SetSource(source);
        app.Step();
        EXPECT_FALSE(player->IsPrepared());
        EXPECT_THAT(Read<std::string>(".error"), HasSubstr("outside of its folder"));
        // No "setup" comes first, so the source is turned down before it is set up.
        EXPECT_THAT(reports.Take(), ElementsAre("error", "stopped"));
    }
}

TEST_F(VideoViewTest, WhatIsNoVideoTellsWhyAndTheNextOnePlays) {
    Begin();
    // The file exists but holds subtitles, so it fails as a video and not as a missing file.
    SetSource("#streaming#/videos/es.srt");
    globals.Set("intro.play", true);
    app.Step();
    EXPECT_THAT(Read<std::string>(".error"), HasSubstr("it is no video"));
    EXPECT_THAT(TakeLog(engine::LogLevel::Error), ElementsAre("Video error: " + Read<std::string>(".error")));
    EXPECT_THAT(reports.Take(), ElementsAre("setup", "error", "stopped"));
    SetSource(kIntro);
    app.Step();
    // The failure left the play key true, so the next source starts without being told to.
    EXPECT_TRUE(player->IsPlaying()) << "its key still says so";
}

TEST_F(VideoViewTest, ItsScopeAndItsClicksAreThoseOfAnyView) {
    screen.object().Add<UIDataProviderParent>().SetPath("popups.help");
    screen.object().Add<engine::VideoPlayer>();
    screen.object().Add<engine::TouchArea>();
    With<VideoView>(screen.object(), [](VideoView& v) { v.baseVariable = "this.video"; });
    app.Step();
    reports.source = kIntro;
    // The view listens to "this.video.src", where "this" stands for the path of the parent, so the
    // source is set under "popups.help". What the view writes and dispatches keeps the literal
    // "this".
    globals.Set("popups.help.video.src", kIntro);
    app.Step();
    EXPECT_NEAR(globals.Get<double>("this.video.length"), 12, 0.05) << "what it tells has no scope";

    int touches = 0;
    dispatcher.AddListener("this.video.touched", engine::Callback<void()>::Of([&] { ++touches; }));
    Tap({0, 0});
    EXPECT_EQ(touches, 1);
}
