/*
 * Plays a real video file through VideoPlayer and checks its times, notices, picture and sound. A
 * player and a TextureView share one object, and the player's notices are gathered in one string,
 * so a test sees which came and in what order. The app's clock is driven by hand with Step and
 * Run, which makes playing time exact and fast. Broken, cut and damaged files are made from the
 * same intro in the test's folder. The last test covers FullScreenVideo, which lies over the whole
 * app and silences other sound.
 */
#include <random>

#include "engine/audio/audio.h"
#include "engine/audio/audio_source.h"
#include "engine/device/screen.h"
#include "engine/text/query.h"
#include "engine/video/full_screen_video.h"
#include "engine/widgets/touch/touch_events.h"
#include "tests/support/engine_test.h"
#include "tests/support/http_server.h"

using namespace engine;

namespace {

const std::string kIntro = SOURCE_DIR "/assets/videos/intro.mp4";
constexpr double kLength = 12;

class VideoTest : public EngineTest {
public:
    // The members declared further down are initialised before this body runs, so player already
    // refers to the new component here.
    VideoTest() {
        player.onPrepared.Add(Bind<&VideoTest::OnPrepared>(this));
        player.onEnded.Add(Bind<&VideoTest::OnEnded>(this));
        player.onError.Add(Bind<&VideoTest::OnError>(this));
    }

    void OnPrepared(VideoPlayer&) { notices += "prepared "; }
    void OnEnded(VideoPlayer&) { notices += "ended "; }
    void OnError(VideoPlayer&, const std::string& why) {
        notices += "error ";
        error = why;
    }

    /// The mean colour of what shows, 0..255.
    Vec3 MeanColor() const {
        // Needs a picture to show: it reads Picture() without asking whether there is one.
        Vec3 sum;
        const std::vector<uint8_t>& pixels = player.Picture()->Pixels();
        for (size_t i = 0; i < pixels.size(); i += 4)
            sum = sum + Vec3{float(pixels[i]), float(pixels[i + 1]), float(pixels[i + 2])};
        // A pixel has four bytes, so there are size / 4 pixels, and dividing by that is
        // multiplying by 4 / size. At 1280 x 720 that is 3,686,400 bytes and 921,600 pixels. The
        // fourth byte is left out of the mean.
        return sum * (4.0f / float(pixels.size()));
    }

    // Must stay above view, which is added to this player's object; members are initialised in the
    // order of their declaration.
    VideoPlayer& player = Object::New("Player").Add<VideoPlayer>();
    TextureView& view = player.object().Add<TextureView>();
    std::string notices, error;
};

}  // namespace

TEST_F(VideoTest, AVideoPlaysFromPrepareToEndInItsOwnTime) {
    player.SetSource(kIntro);
    player.Prepare();
    EXPECT_EQ(notices, "") << "never inside the call";
    // The length is known only once the video is prepared, and until then it reads 0.
    EXPECT_EQ(player.Length(), 0);
    app.Step();
    EXPECT_EQ(notices, "prepared ");
    EXPECT_NEAR(player.Length(), kLength, 0.05);
    ASSERT_TRUE(view.GetTexture());
    EXPECT_EQ(view.GetTexture()->Width(), 1280);
    EXPECT_EQ(view.GetTexture()->Height(), 720);

    // Kept to show that playing fills the same texture with new pixels and doesn't make a new one
    // for each picture.
    const auto texture = player.Picture();
    player.Play();
    EXPECT_TRUE(player.IsPlaying());
    const Vec3 first = MeanColor();
    app.Run(5, 0.1);
    EXPECT_NEAR(player.Time(), 5, 0.05);
    EXPECT_EQ(player.Picture(), texture) << "updated in place";
    EXPECT_GT((MeanColor() - first).Length(), 10) << "another picture shows";
    // 5 + 6.8 = 11.8 seconds is just short of the 12 of the video; the 0.4 after it leads to 12.2
    // and so past the end.
    app.Run(6.8, 0.1);
    EXPECT_TRUE(player.IsPlaying());
    app.Run(0.4, 0.1);
    EXPECT_EQ(notices, "prepared ended ");
    EXPECT_FALSE(player.IsPlaying());

    player.Play();
    app.Step(0.1);
    EXPECT_NEAR(player.Time(), 0.1, 0.01) << "after the end it begins again";
}

TEST_F(VideoTest, ItsSoundIsHeardInStepWithIt) {
    Audio::Instance().KeepMix();
    player.SetSource(kIntro);
    // Play without a Prepare before it prepares the video too. The slack of 0.15 below leaves room
    // for one step of 0.1 that doesn't count as playing.
    player.Play();
    app.Run(2, 0.1);
    EXPECT_NEAR(player.Time(), 2, 0.15);
    const auto isLoud = [](const std::vector<float>& mix) {
        return std::ranges::any_of(mix, [](float sample) { return std::abs(sample) > 0.02f; });
    };
    EXPECT_TRUE(isLoud(Audio::Instance().TakeMix()));
    // TakeMix also empties what was kept, so the next one holds only the sound made since the
    // pause.
    player.Pause();
    app.Run(1, 0.1);
    EXPECT_FALSE(isLoud(Audio::Instance().TakeMix()));
    // Playing goes on from where the pause left it: one more second must give this time plus 1.
    const double time = player.Time();
    player.Play();
    app.Run(1, 0.1);
    EXPECT_TRUE(isLoud(Audio::Instance().TakeMix()));
    EXPECT_NEAR(player.Time(), time + 1, 0.01);
    player.volume = 0;
    app.Run(0.2, 0.1);
    // Thrown away, since the sound may take a moment to follow the volume. Only the half second
    // after it has to be silent.
    Audio::Instance().TakeMix();
    app.Run(0.5, 0.1);
    EXPECT_FALSE(isLoud(Audio::Instance().TakeMix()));
}

TEST_F(VideoTest, AnotherTimeShowsThePictureOfThatTime) {
    // Set while there is no source, this time must not carry over: the picture after Prepare is
    // compared below with the one at time 0.
    player.SetTime(7);
    player.SetSource(kIntro);
    player.Prepare();
    app.Step();
    const Vec3 first = MeanColor();
    player.SetTime(10);
    app.Step();
    EXPECT_NEAR(player.Time(), 10, 0.001);
    const Vec3 late = MeanColor();
    EXPECT_GT((late - first).Length(), 10);
    player.SetTime(0);
    app.Step();
    EXPECT_LT((MeanColor() - first).Length(), 1);
    player.Play();
    // Comes close to 10 by playing, then jumps the last tenth. The picture must match the one that
    // the jump from 0 to 10 gave above; the limit is 3 and not 1 as the step moves on by 0.01.
    app.Run(9.9, 0.1);
    player.SetTime(10);
    app.Step(0.01);
    EXPECT_LT((MeanColor() - late).Length(), 3) << "played or sought, it is the same picture";
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(VideoTest, EveryCallIsLegalInAnyOrder) {
    // The calls include those that make little sense, such as playing without a source or stepping
    // while the object is off. "off" switches the object over, so calling it twice brings it back.
    const std::vector<std::pair<const char*, std::function<void()>>> calls{
        {"play", [&] { player.Play(); }},
        {"pause", [&] { player.Pause(); }},
        {"stop", [&] { player.Stop(); }},
        {"prepare", [&] { player.Prepare(); }},
        {"time", [&] { player.SetTime(11.9); }},
        {"source", [&] { player.SetSource(kIntro); }},
        {"no source", [&] { player.SetSource(""); }},
        {"off", [&] { player.object().SetActive(!player.object().IsActive()); }},
        {"step", [&] { app.Step(0.1); }},
    };
    // The fixed seed gives the same sequence in each run, and last spells out the calls so far, so
    // a failure can be followed.
    std::minstd_rand random(7);
    std::string last;
    for (int i = 0; i < 400; ++i) {
        const auto& [name, call] = calls[random() % calls.size()];
        last += std::string(" ") + name;
        call();
        ASSERT_FALSE(player.IsPlaying() && !player.IsPrepared()) << last;
        // SetTime may ask for 11.9 while nothing is prepared and the length is still 0, so the
        // larger of the two is the limit.
        ASSERT_LE(player.Time(), std::max(player.Length(), 11.9) + 0.001) << last;
    }
    EXPECT_EQ(error, "");
    // The random calls may have left the object off, the source empty or the player stopped. From
    // any such state the usual calls must lead to a playing video.
    player.object().SetActive(true);
    player.SetSource(kIntro);
    player.Play();
    app.Step();
    app.Step();
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(VideoTest, StopGoesBackToTheStartWithoutAPicture) {
    player.SetSource(kIntro);
    player.Play();
    app.Run(1, 0.1);
    player.Stop();
    // Time passes after the stop to show that the video really stands still and doesn't begin
    // again.
    app.Run(1, 0.1);
    EXPECT_EQ(player.Time(), 0);
    EXPECT_EQ(view.GetTexture(), nullptr);
    EXPECT_NEAR(player.Length(), kLength, 0.05) << "it stays prepared";
    player.Play();
    app.Step();
    EXPECT_TRUE(view.GetTexture());

    // Setting the source again makes it unprepared. Play and Stop both come before a step, so the
    // preparing is dropped and no "prepared" may follow.
    player.SetSource(kIntro);
    player.Play();
    player.Stop();
    notices.clear();
    app.Run(1, 0.1);
    EXPECT_EQ(notices, "") << "what was being prepared is given up";
}

TEST_F(VideoTest, WhatIsNoVideoGivesAnErrorAndHarmsNothing) {
    const std::string whole = *Files::Read(kIntro);
    Files::Write(folder / "text.mp4", "This is no video, whatever its name says.");
    Files::Write(folder / "empty.mp4", "");
    // A true beginning of a video with the rest missing: here 3000 bytes are too few to prepare
    // it.
    Files::Write(folder / "head.mp4", whole.substr(0, 3000));
    // A playlist that names the good video. It must fail like the others, so the player may not
    // follow it to the file inside.
    Files::Write(folder / "list.mp4",
                 "#EXTM3U\n#EXT-X-TARGETDURATION:5\n#EXTINF:5,\nfile://" + kIntro + "\n#EXT-X-ENDLIST\n");
    // Writing a file into it makes "folder" a directory, which is then tried as a source.
    Files::Write(folder / "folder/x", "");
    for (const char* name : {"text.mp4", "empty.mp4", "head.mp4", "list.mp4", "missing.mp4", "folder"}) {
        SCOPED_TRACE(name);
        notices.clear();
        player.SetSource(folder / name);
        player.Play();
        app.Run(0.5, 0.1);
        // Exactly one error, and no "prepared" before it, even though Play was called and five
        // steps went by.
        EXPECT_EQ(notices, "error ");
        EXPECT_TRUE(error.contains(name)) << error;
        EXPECT_FALSE(player.IsPlaying());
    }
    // The same player, after six failures, still plays a good file.
    player.SetSource(kIntro);
    player.Play();
    app.Step();
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(VideoTest, ACutOffVideoPlaysUpToTheCutAndThenGivesAnError) {
    const std::string whole = *Files::Read(kIntro);
    // Half of the bytes are enough to prepare it and to play the first seconds. At the cut there
    // must be an error and not "ended", or a broken file would pass for a finished one.
    Files::Write(folder / "cut.mp4", whole.substr(0, whole.size() / 2));
    player.SetSource(folder / "cut.mp4");
    player.Play();
    app.Run(2, 0.1);
    EXPECT_TRUE(player.IsPlaying());
    app.Run(10, 0.1);
    EXPECT_EQ(notices, "prepared error ");
    EXPECT_TRUE(error.contains("cut off")) << error;
}

TEST_F(VideoTest, DamagedBytesNeverHarm) {
    const std::string whole = *Files::Read(kIntro);
    std::minstd_rand random(3);
    for (int round = 0; round < 6; ++round) {
        std::string damaged = whole.substr(0, 300'000);
        // The first three rounds put their 300 hits into the first 12,000 bytes, about one in 40;
        // the others spread them over 300,000, about one in 1,000. So both the front of the file
        // and its later data are damaged.
        for (int i = 0; i < 300; ++i) damaged[random() % (round < 3 ? 12'000 : damaged.size())] = char(random());
        Files::Write(folder / "damaged.mp4", damaged);
        player.SetSource(folder / "damaged.mp4");
        player.Play();
        // Nothing is expected of the result, since a damaged file may play or fail. The test fails
        // if the process crashes or hangs.
        app.Run(1, 0.25);
    }
}

TEST_F(VideoTest, AddressesOfFilesAndOfTheWebWork) {
    Files::Write(folder / "with blank.mp4", *Files::Read(kIntro));
    HttpServer server;
    server.On("/intro.mp4", {.body = *Files::Read(kIntro)});
    // The first address writes the blank as %20 while the file on disk has a real one, so the
    // player has to decode it.
    for (const std::string& source : {"file://" + folder / "with%20blank.mp4", server.Address("/intro.mp4")}) {
        notices.clear();
        player.SetSource(source);
        player.Prepare();
        // A download takes an unknown number of steps, so this waits for a notice and not for a
        // fixed time.
        StepUntil(app, [&] { return !notices.empty(); });
        EXPECT_EQ(notices, "prepared ") << source << error;
    }
    // In the player's own folder, and only for as long as it is played.
    EXPECT_EQ(Files::List(folder / "videos").size(), 1u);
    // Giving up the source must also remove the downloaded file.
    player.SetSource("");
    EXPECT_TRUE(Files::List(folder / "videos").empty());
    notices.clear();
    player.SetSource(server.Address("/missing.mp4"));
    player.Prepare();
    StepUntil(app, [&] { return !notices.empty(); });
    EXPECT_EQ(notices, "error ");
    EXPECT_TRUE(error.contains("404")) << error;
}

TEST_F(VideoTest, TheFullScreenVideoCoversAndSilencesAllUntilItIsOver) {
    Files::Instance().SetBuiltIn(SOURCE_DIR "/assets");
    auto& music = Object::New("Music").Add<AudioSource>();
    // A constant 0.9 is easy to find in the mix: a sample under 0.5 can't hold this music, and one
    // over 0.8 at the end shows that it is back. Its 60 seconds outlast the video, so it can't end
    // by itself.
    music.SetClip(AudioClip::FromSamples(std::vector<float>(44100 * 60, 0.9f), 1, 44100));
    music.Play();
    app.Step(0.1);
    const auto isThere = [] { return World::Instance().FindFirst<FullScreenVideo>() != nullptr; };

    FullScreenVideo::Play("videos/intro.mp4");
    app.Run(0.5, 0.1);
    Audio::Instance().KeepMix();
    app.Step(0.05);
    for (const float sample : Audio::Instance().TakeMix()) ASSERT_LT(std::abs(sample), 0.5f) << "the music is silent";
    // The music is only muted. It keeps playing underneath, so it is heard again without a new
    // Play.
    EXPECT_TRUE(music.Playing());
    const std::vector<ScreenPicture*> pictures = ScreenPicture::All();
    ASSERT_EQ(pictures.size(), 2u);
    EXPECT_EQ(pictures[1]->picture->Width(), 1280);
    // The picture at the back covers the full width of the screen, and the video lies in front of
    // it.
    EXPECT_EQ(pictures[0]->PixelRect().width, float(Screen::Instance().Width()));

    // Near a corner too the cover takes the touch, so nothing below it can be pressed.
    const auto hit = TouchEvents::Instance().At({5, 5});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->object->Name(), "FullScreenVideo");
    app.Run(kLength, 0.1);
    EXPECT_FALSE(isThere());
    app.Step(0.05);
    app.Step(0.05);
    // The mix still holds the sound of the whole video, so only its last sample tells what is
    // heard now.
    EXPECT_GT(Audio::Instance().TakeMix().back(), 0.8f);

    // A tap and the Escape key both end the video early.
    for (const bool byKey : {false, true}) {
        FullScreenVideo::Play("videos/intro.mp4");
        app.Step();
        EXPECT_TRUE(isThere());
        if (byKey) {
            Input::Instance().FeedKey(Key::Escape, true);
        } else {
            Input::Instance().FeedTouch({0, Touch::Phase::Began, {400, 300}});
            app.Step();
            Input::Instance().FeedTouch({0, Touch::Phase::Ended, {400, 300}});
        }
        app.Step();
        EXPECT_FALSE(isThere());
    }
    // A path that can't be played must not leave the cover standing: it goes by itself and logs
    // one error.
    FullScreenVideo::Play("../videos/intro.mp4");
    app.Run(0.2, 0.1);
    EXPECT_FALSE(isThere());
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u);
}
