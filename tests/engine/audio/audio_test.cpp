/*
 * Plays clips through audio sources and checks their timing, mixing, position and decoding. Tests
 * advance the application by chosen frame times, then compare the source's own time or the samples
 * collected between KeepMix and TakeMix, which hold left and right in turn. Many clips have one
 * constant level, so a sample of the mix is simply the product of the volumes, or the sum of such
 * products. One source on the object "Radio" is ready for every test of the fixture.
 */
#include "engine/audio/audio.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "engine/assets/resources.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/audio_types.h"
#include "engine/audio/resample.h"
#include "tests/engine/audio/sound_files.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

constexpr int kRate = Audio::kRate;

/// The loudest sample of one side of a mix.
float Peak(const std::vector<float>& mix, size_t side, size_t from = 0) {
    float peak = 0;
    // The start is counted in frames of two samples: from 10 on side 1 begins at index 21. An
    // empty mix gives 0.
    for (size_t i = from * 2 + side; i < mix.size(); i += 2) peak = std::max(peak, std::abs(mix[i]));
    return peak;
}

// A mono clip of one constant value. The length is cut down to whole samples.
std::shared_ptr<AudioClip> Level(float level, double seconds, int rate = kRate) {
    return AudioClip::FromSamples(std::vector<float>(size_t(seconds * rate), level), 1, rate);
}

class AudioTest : public EngineTest {
public:
    // Members are initialised before this body runs, so the source already exists. The
    // registration serves the test that names AudioSource in JSON.
    AudioTest() { RegisterAudioTypes(); }

    AudioSource& source = Object::New("Radio").Add<AudioSource>();
    Audio& audio = Audio::Instance();
};

}  // namespace

TEST_F(AudioTest, AClipPlaysForAsLongAsItIs) {
    struct Case {
        const char* what;
        double seconds;
        int rate;
        float pitch;
        double frame;
        double lasts;
    };
    // The expected duration is the clip's seconds divided by the pitch, so 1 s at pitch 2 lasts
    // 0.5 s. The sample rate doesn't enter into it.
    for (const Case& c :
         {Case{"plain", 1, kRate, 1, 0.02, 1}, Case{"another rate", 1, 16000, 1, 0.02, 1},
          Case{"fast", 1, kRate, 2, 0.02, 0.5}, Case{"slow", 1, kRate, 0.5, 0.02, 2},
          Case{"long frames", 3, kRate, 1, 0.75, 3}, Case{"longer than what waits", 5, 8000, 1, 0.1, 5}}) {
        SCOPED_TRACE(c.what);
        source.SetClip(Level(0.5f, c.seconds, c.rate));
        source.pitch = c.pitch;
        source.Play();
        EXPECT_TRUE(source.Playing());
        double passed = 0;
        // The limit of 10 s makes a clip that doesn't end fail the test instead of hanging it.
        for (; source.Playing() && passed < 10; passed += c.frame) {
            // Time is counted within the clip: at pitch 2, after 0.1 s have passed, it is 0.2.
            EXPECT_NEAR(source.Time(), passed * c.pitch, 0.002);
            app.Step(c.frame);
        }
        // The end is noticed at a step, so the result may be off by one frame, plus a little for
        // rounding.
        EXPECT_NEAR(passed, c.lasts, c.frame * 1.01);
        EXPECT_EQ(source.Time(), 0);
    }
}

TEST_F(AudioTest, PlayBeginsAtATimeSetWhileStoppedElseAtTheStart) {
    source.SetClip(Level(0.5f, 3));
    source.SetTime(2);
    EXPECT_EQ(source.Time(), 2);
    source.Play();
    app.Step(0.5);
    EXPECT_NEAR(source.Time(), 2.5, 0.01);
    // Play on a playing source starts over, and the time set earlier has been used up.
    source.Play();
    EXPECT_NEAR(source.Time(), 0, 0.01);
    source.SetTime(1);
    app.Step(0.5);
    EXPECT_NEAR(source.Time(), 1.5, 0.01);
    // Stop forgets the position of 1.5 s. A time counts for the next Play if it is set after
    // stopping, as at the top.
    source.Stop();
    EXPECT_FALSE(source.Playing());
    source.Play();
    EXPECT_NEAR(source.Time(), 0, 0.01);
}

TEST_F(AudioTest, ALoopHasNoSeamAndEndsOnceItIsNoneAnyMore) {
    // A whole number of waves: played on and on it is one long wave.
    std::vector<float> wave(kRate / 10);
    // 100 waves a second over a tenth of a second make 10 whole waves, so the last sample leads
    // smoothly into the first.
    for (size_t i = 0; i < wave.size(); ++i) wave[i] = float(std::sin(double(i) * 2 * std::numbers::pi * 100 / kRate));
    source.SetClip(AudioClip::FromSamples(wave, 1, kRate));
    source.loop = true;
    audio.KeepMix();
    source.Play();
    // Ten rounds of 0.1 s and half of another, hence the time of 0.05 below.
    app.Run(1.05, 0.05);
    const std::vector<float> mix = audio.TakeMix();
    ASSERT_GE(mix.size(), size_t(kRate * 2));
    // The clip is mono, and its samples must appear on the left side unchanged. The first 100
    // frames are left out of the comparison.
    for (size_t i = 100; i < size_t(kRate); ++i) ASSERT_NEAR(mix[i * 2], wave[i % wave.size()], 0.001) << "at " << i;
    EXPECT_NEAR(source.Time(), 0.05, 0.002);

    // The round under way is still played out: the source sounds at 0.06 s and has passed the end
    // of 0.1 s after 0.06 s more.
    source.loop = false;
    app.Step(0.01);
    EXPECT_TRUE(source.Playing());
    app.Run(0.06, 0.01);
    EXPECT_FALSE(source.Playing());
}

TEST_F(AudioTest, OverwrittenSamplesAreHeardAtOnceWhereTheClipPlays) {
    const auto clip = Level(0.5f, 2);
    source.SetClip(clip);
    source.Play();
    app.Step(0.1);
    audio.KeepMix();
    // Five seconds written from 0.5 s on reach far past the end of a 2 s clip. The clip must not
    // grow, and the rest must not wrap round to the beginning, or 0.25 would be heard at 0.3 s.
    clip->SetSamples(kRate / 2, std::vector<float>(kRate * 5, 0.25f));
    app.Step(0.02);
    app.Run(0.8, 0.1);
    const std::vector<float> mix = audio.TakeMix();
    // Turns a time in the clip into an index of the mix, which began when the clip was at 0.1 s:
    // 0.3 s is frame 0.2 * kRate, doubled for two sides.
    const auto at = [&](double seconds) { return mix[size_t((seconds - 0.1) * kRate) * 2]; };
    EXPECT_NEAR(at(0.3), 0.5, 0.01);
    EXPECT_NEAR(at(0.49), 0.5, 0.01);
    EXPECT_NEAR(at(0.54), 0.25, 0.01);
    EXPECT_EQ(clip->Count(), kRate * 2);
}

TEST_F(AudioTest, VolumesMultiplyAndSoundsAddUp) {
    source.SetClip(Level(0.5f, 1));
    source.volume = 0.5f;
    audio.volume = 0.5f;
    audio.KeepMix();
    source.Play();
    source.PlayOnce(Level(0.4f, 0.1), 0.5f);
    app.Step(0.05);
    // The clip gives 0.5 and the single sound 0.4 * 0.5 = 0.2. Both are then halved by the source
    // and again by the whole, which makes 0.175. So the source's volume also applies to PlayOnce.
    EXPECT_NEAR(audio.TakeMix().back(), (0.5f + 0.2f) * 0.25f, 0.01);
    app.Step(0.1);
    app.Step(0.1);
    EXPECT_NEAR(audio.TakeMix().back(), 0.125, 0.01) << "the short one is over";
    EXPECT_TRUE(source.Playing());
}

TEST_F(AudioTest, WhateverSoundsWhileSomebodySpeaksIsQuietSoonAndLoudAgainSlowly) {
    AudioSource& speaker = Object::New("Speaker").Add<AudioSource>();
    speaker.isSpeech = true;
    // The line itself is silent, so whatever is measured comes from the other source. It counts as
    // speech because it plays, not because it is loud.
    speaker.SetClip(Level(0, 1));
    source.SetClip(Level(0.4f, 20));
    audio.KeepMix();
    source.Play();
    // Returns the last sample relative to the clip's level: 1 is undamped, 0.2 is damped.
    const auto hear = [&](double seconds) {
        app.Run(seconds, 0.02);
        return audio.TakeMix().back() / 0.4f;
    };
    EXPECT_NEAR(hear(0.2), 1, 0.01);
    speaker.Play();
    EXPECT_LE(hear(0.1), 0.25f) << "12 dB";
    source.Stop();
    source.PlayOnce(Level(0.4f, 20));
    EXPECT_LE(hear(0.04), 0.25f) << "what begins now";
    // A looping sound isn't damped, so its full 1 adds to the 0.2 of the single sound that still
    // goes on.
    source.loop = true;
    source.Play();
    EXPECT_NEAR(hear(0.04), 0.2f + 1, 0.01) << "what goes on behind all lines stays as it is";
    // Ends the loop but not the PlayOnce sound, which is what the following lines measure as it
    // returns to 1.
    source.Stop();
    // A line that is cut off.
    speaker.Stop();
    EXPECT_LE(hear(0.1), 0.4f) << "the next line may come at once";
    EXPECT_NEAR(hear(1), 1, 0.01);
    // One that isn't heard.
    speaker.SetClip(nullptr);
    speaker.Play();
    EXPECT_NEAR(hear(0.2), 1, 0.01);
    speaker.SetClip(Level(0.4f, 1));
    speaker.Play();
    // The speech gives 1 and the damped sound 0.2.
    EXPECT_NEAR(hear(0.2), 1 + 0.2f, 0.01) << "speech itself is as loud as ever";
}

TEST_F(AudioTest, ASoundInTheSceneComesFromItsPlace) {
    Object& ears = Object::New("Ears");
    ears.Add<AudioListener>();
    source.SetClip(Level(0.5f, 100));
    source.in3D = true;
    source.farDistance = 11;
    audio.KeepMix();
    source.Play();
    const auto hear = [&](Vec3 place, float degrees) {
        source.object().SetPosition(place);
        ears.SetLocalEuler({0, degrees, 0});
        app.Step(0.1);
        app.Step(0.1);
        app.Step(0.1);
        const std::vector<float> mix = audio.TakeMix();
        // Only the last 2000 frames are judged, so the change from the previous place has died
        // away. The sizes are unsigned, so the steps above must yield at least that many frames.
        return std::pair(Peak(mix, 0, mix.size() / 2 - 2000), Peak(mix, 1, mix.size() / 2 - 2000));
    };
    const auto right = hear({3, 0, 0}, 0);
    EXPECT_GT(right.second, right.first * 1.5f);
    // Turning the listener halfway round swaps the sides without moving the source.
    const auto left = hear({3, 0, 0}, 180);
    EXPECT_GT(left.first, left.second * 1.5f);
    const auto far = hear({6, 0, 0}, 0);
    EXPECT_LT(far.second, right.second * 0.8f);
    EXPECT_GT(far.second, 0.01f);
    // At 12 the source lies beyond its farDistance of 11 and must be silent.
    EXPECT_NEAR(hear({12, 0, 0}, 0).second, 0, 0.0001);
}

TEST_F(AudioTest, ASourcePlaysOnlyWhileItIsOn) {
    Object& object = Object::NewInactive("Fountain");
    AudioSource& fountain = object.Add<AudioSource>();
    fountain.SetClip(Level(0.5f, 1));
    // The object is inactive, so Play has no effect, and it isn't made up for later: playOnLoad is
    // what starts the sound on activation.
    fountain.Play();
    EXPECT_FALSE(fountain.Playing());
    fountain.playOnLoad = true;
    object.SetActive(true);
    EXPECT_TRUE(fountain.Playing());
    app.Step(0.5);
    object.SetActive(false);
    EXPECT_FALSE(fountain.Playing());
    object.SetActive(true);
    // Switched on again, it begins anew instead of going on at 0.5 s.
    EXPECT_NEAR(fountain.Time(), 0, 0.01);
    EXPECT_TRUE(fountain.Playing());
    DestroyNow(&object);
    audio.KeepMix();
    app.Step(0.1);
    EXPECT_EQ(Peak(audio.TakeMix(), 0), 0);
}

TEST_F(AudioTest, NothingIsHeardWhileTheApplicationIsInTheBackground) {
    source.SetClip(Level(0.5f, 1));
    source.Play();
    app.Step(0.5);
    app.Pause(true);
    // These five seconds must not count: the clip lasts 1 s and would be over.
    app.Step(5);
    EXPECT_NEAR(source.Time(), 0.5, 0.01);
    app.Pause(false);
    app.Step(0.25);
    EXPECT_NEAR(source.Time(), 0.75, 0.01);
}

TEST_F(AudioTest, AClipOfAFileHasTheSamplesOfTheFile) {
    // Two channels with different tones that fade slowly, so swapped channels or a piece from the
    // wrong place would be noticed.
    std::vector<float> samples(size_t(kRate) * 3 * 2);
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = 0.5f * float(std::sin(double(i / 2) * (i % 2 ? 0.02 : 0.03)) * std::exp(-double(i) / 2e5));
    for (const SoundFormat format : {SoundFormat::Ogg, SoundFormat::Wav}) {
        SCOPED_TRACE(format == SoundFormat::Ogg ? "ogg" : "wav");
        const auto clip = AudioClip::FromFile(SoundFileOf(samples, 2, kRate, format), "wave");
        ASSERT_TRUE(clip);
        EXPECT_EQ(clip->Channels(), 2);
        EXPECT_EQ(clip->Rate(), kRate);
        EXPECT_EQ(clip->Count(), kRate * 3);

        // Pieces read out of order are the same as the whole.
        ClipReader reader(clip);
        std::vector<float> piece(2000);
        // Positions count frames: 2000 values are 1000 frames of two channels, and a jump
        // backwards must not disturb the decoder.
        for (const int64_t from : {100000, 500, 131000, 0}) {
            ASSERT_EQ(reader.Read(from, piece), 1000u);
            for (size_t i = 0; i < piece.size(); ++i)
                ASSERT_NEAR(piece[i], samples[size_t(from) * 2 + i], 0.05) << from << " and " << i;
        }
        // Ten frames before the end, a read returns just those ten. None of these reads makes the
        // clip keep its samples; Samples() below does.
        EXPECT_EQ(reader.Read(kRate * 3 - 10, piece), 10u);
        EXPECT_FALSE(clip->HasSamples());

        ASSERT_EQ(clip->Samples().size(), samples.size());
        // Twenty values from frame 10 on fill indices 20 to 39, so index 25 is among them. Release
        // then discards the change.
        clip->SetSamples(10, std::vector<float>(20, 1.0f));
        EXPECT_EQ(clip->Samples()[25], 1.0f);
        clip->Release();
        EXPECT_FALSE(clip->HasSamples());
        EXPECT_NEAR(clip->Samples()[25], samples[25], 0.05) << "they come back as the file has them";
    }
}

TEST_F(AudioTest, DamagedFilesHarmNothing) {
    const std::vector<float> samples(size_t(kRate) * 2, 0.5f);
    const std::string ogg = SoundFileOf(samples, 1, kRate, SoundFormat::Ogg);
    EXPECT_EQ(AudioClip::FromFile(""), nullptr);
    EXPECT_EQ(AudioClip::FromFile("no sound at all, but long enough to be looked at by every reader there is"),
              nullptr);
    for (size_t part = 1; part < 16; ++part) {
        // Growing parts of the file, up to its full length, with a byte altered every 997 from 200
        // * part on. The reader may refuse the result, but a clip it does return must play to an
        // end.
        std::string damaged = ogg.substr(0, ogg.size() * part / 15);
        for (size_t i = 200 * part; i < damaged.size(); i += 997) damaged[i] = char(damaged[i] + 1);
        const auto clip = AudioClip::FromFile(damaged);
        if (!clip) continue;
        source.SetClip(clip);
        source.Play();
        app.Run(clip->Seconds() + 0.2, 0.1);
        EXPECT_FALSE(source.Playing());
    }
}

TEST_F(AudioTest, AnotherRateKeepsWhatItCanHold) {
    for (const double frequency : {300.0, 12'000.0}) {
        std::vector<float> tone(kRate / 2);
        for (size_t i = 0; i < tone.size(); ++i)
            tone[i] = float(std::sin(2 * std::numbers::pi * frequency * double(i) / kRate));
        const std::vector<float> resampled = Resampled(tone, kRate, 16'000);
        ASSERT_EQ(resampled.size(), 8000u);
        // Skips 100 samples at both ends, where the tone starts and breaks off abruptly.
        const float loudest = std::ranges::max(std::span(resampled).subspan(100, 7800));
        // Half the rate is the highest tone.
        EXPECT_NEAR(loudest, frequency < 8000 ? 1 : 0, 0.03f) << frequency;
    }
}

TEST_F(AudioTest, ScenesNameClipsByResource) {
    Files::Write(folder / "assets/sound/tap.ogg",
                 SoundFileOf(std::vector<float>(kRate / 2, 0.1f), 1, kRate, SoundFormat::Ogg));
    Files::Instance().SetBuiltIn(folder / "assets");
    const auto made = Template::Read(R"({"name": "Tap", "components": [
        {"type": "AudioSource", "clip": "sound/tap", "volume": 0.5, "playOnLoad": true}]})",
                                     "test");
    const AudioSource* tap = made->Instantiate().Get<AudioSource>();
    EXPECT_TRUE(tap->Playing());
    EXPECT_NEAR(tap->Clip()->Seconds(), 0.5, 0.01);
    // The same pointer: the source's clip is the shared resource, not a copy.
    EXPECT_EQ(Resources::Instance().LoadClip("sound/tap"), tap->Clip());
}
