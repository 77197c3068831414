/*
 * Tests how the adventure model shows a line, plays its recording and moves the speaker's face,
 * and how it plays answers, notes the talk down and fades ambient sounds in. The fixture writes
 * one bundle of recordings and one of face animations, then counts two events, one for lines and
 * one for answers. The tests call the model and read those counters, the model's state, the face
 * players and the log. Some effects come only once the app has run on, so those are checked after
 * a step.
 */
#include "engine/animation/lip_sync_player.h"
#include "engine/audio/audio_types.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/learning/prefs.h"
#include "game/presentation/displays/sound/ambient_audio_initial_ramp.h"
#include "game/presentation/displays/sound/sound_properties.h"
#include "game/presentation/displays/sound/voice_clip_view.h"
#include "game/spots/art_code_contract.h"
#include "tests/game/adventure/script_support.h"
#include "tests/support/bundle_files.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class AdvVoiceTest : public ScriptTest {
public:
    AdvVoiceTest() {
        RegisterAudioTypes();
        const std::string sound = *Files::Read(SOURCE_DIR "/assets/sound/effects/tap.ogg");
        // The bundle is named like the model's id, set below. Both recordings hold the same sound,
        // so only their names and clip objects tell them apart.
        WriteBundle(folder / "adv.bundle", {{"hello.ogg", sound}, {"bye.ogg", sound}});
        Files::Instance().SetBuiltIn(shipped.Path());
        // hello.txt has two spans, 0 to 0.5 and 0.5 to 1, while broken.txt has nothing that reads
        // as a span. There is no animation for "bye".
        WriteBundle(shipped / "bundles/face_animations.bundle",
                    {{"hello.txt", "0 0.5 HH\n0.5 1 AH0\n"}, {"broken.txt", "?"}});
        BundleManager::Instance().Initialize();
        model.id = "adv";
        globals.Set(Prefs::voiceEnabled, true);
        dispatcher.AddListener(AdvEvent::PLAY_AUDIO_FOR_SUBTITLE, Bind<&AdvVoiceTest::OnPlay>(this));
        dispatcher.AddListener(AdvEvent::RESPONSE_AUDIO_COMPLETE, Bind<&AdvVoiceTest::OnComplete>(this));
    }
    // The face player sits on a child of the body, so Face() searches below it. Face()
    // dereferences what it finds: call it only for an actor made with a face.
    std::shared_ptr<ActorVO> Actor(const char* id, bool hasFace = true) {
        auto actor = std::make_shared<ActorVO>();
        actor->SetId(id);
        Object& body = Object::New(id);
        if (hasFace) Object::New("face", &body).Add<LipSyncPlayer>();
        actor->sceneObject = &body;
        return actor;
    }
    static LipSyncPlayer& Face(const ActorVO& actor) { return *actor.sceneObject->GetBelow<LipSyncPlayer>(); }

    // Running totals: they grow over a whole test unless the test sets them back.
    int plays = 0, completions = 0;
    // Plays the part of the built-in files. As a member it exists before the constructor's body
    // needs its path.
    TemporaryFolder shipped;

private:
    void OnPlay() { ++plays; }
    void OnComplete() { ++completions; }
};

TEST_F(AdvVoiceTest, ALineIsShownSaidAndSpokenByItsFace) {
    const auto max = Actor("MAX"), eva = Actor("EVA");
    model.SetSubtitleVoice(SubtitleVO{"Hello!", "hello", max, "hello"});
    EXPECT_EQ(model.subtitle(), "Hello!");
    EXPECT_EQ(model.faceCameraPosition(), Vec2(-0.18f, 0));
    EXPECT_TRUE(model.showReplay());
    EXPECT_EQ(model.lastFaceAnimActor, max);
    EXPECT_TRUE(Face(*max).IsPlaying());
    // While a face speaks the line, no play event is sent. The next line names no animation, and
    // that one raises the count to 1.
    EXPECT_EQ(plays, 0);

    // Somebody without a recorded face speaks all the same, and alone.
    model.SetSubtitleVoice(SubtitleVO{"Bye!", "bye", eva, ""});
    EXPECT_EQ(plays, 1);
    EXPECT_FALSE(Face(*max).IsPlaying());
    EXPECT_FALSE(model.lastFaceAnimActor);

    model.SetSubtitleVoice(SubtitleVO{"Hello!", "hello", max, "hello"});
    model.ClearSubtitle();
    // One expectation for three things: the face rests, no replay is offered and no recording is
    // kept.
    EXPECT_FALSE(Face(*max).IsPlaying() || model.showReplay() || model.lastAudio);
    EXPECT_EQ(model.subtitle(), "");
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(AdvVoiceTest, WhatIsMissingCostsALineOnlyThat) {
    const auto max = Actor("MAX");
    // The line, then: is it said, and can it be said again?
    const struct {
        SubtitleVO line;
        // Play events that this line alone may cause, which is why the counter returns to 0 before
        // each case.
        int plays;
        bool replay;
    } cases[] = {{{"Nobody says so.", "hello", nullptr, "hello"}, 1, true},
                 {{"Without a face.", "hello", Actor("DOOR", false), "hello"}, 1, true},
                 {{"Without a voice.", "gone", max, "hello"}, 0, false},
                 {{"Silence.", "", max, ""}, 0, false},
                 {{"Nonsense.", "hello", max, "broken"}, 0, true}};
    // Replay depends on the recording alone: "hello" can be said again even when its animation is
    // unreadable and no play event was sent. The text is shown in every case.
    for (const auto& [line, said, replay] : cases) {
        plays = 0;
        model.SetSubtitleVoice(line);
        EXPECT_EQ(model.subtitle(), line.text);
        EXPECT_EQ(plays, said) << line.text;
        EXPECT_EQ(model.showReplay(), replay) << line.text;
    }
}

TEST_F(AdvVoiceTest, TheSameLineAgainKeepsItsSound) {
    model.SetSubtitleVoice(SubtitleVO{"Hello!", "hello", nullptr, ""});
    const auto hello = model.lastAudio;
    // Asking for the samples loads them. Without that, the checks below couldn't tell a sound that
    // was kept from one that was let go.
    hello->Samples();
    model.SetSubtitleVoice(SubtitleVO{"Hello!", "hello", nullptr, ""});
    EXPECT_TRUE(hello->HasSamples());
    model.SetSubtitleVoice(SubtitleVO{"Bye!", "bye", nullptr, ""});
    EXPECT_FALSE(hello->HasSamples());
}

TEST_F(AdvVoiceTest, WhoWantsNoVoicesHearsNone) {
    // Overrides what the constructor has set. The face still moves, so the preference silences the
    // sound and not the line.
    globals.Set(Prefs::voiceEnabled, false);
    const auto max = Actor("MAX");
    model.SetSubtitleVoice(SubtitleVO{"Hello!", "hello", max, "hello"});
    EXPECT_TRUE(Face(*max).IsPlaying());
    app.Step();
    for (const AudioSource* source : max->sceneObject->GetAllBelow<AudioSource>(true)) EXPECT_FALSE(source->Playing());
}

TEST_F(AdvVoiceTest, AnAnswerTellsWhenItHasBeenSaid) {
    // The second answer has to play to its end, so this test needs a voice view in the scene.
    Object::New("Voice").Add<VoiceClipView>();
    app.Step();
    model.PlayAudio("gone");
    EXPECT_EQ(completions, 1) << "at once, when there is nothing to say";
    model.PlayAudio("hello");
    // The count stays at 1 while the recording plays; it reaches 2 only after the app has run on.
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(model.showReplay());
    app.Run(3);
    EXPECT_EQ(completions, 2);
    model.PlayAudio("");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Url cannot be empty"));
}

/// Says another line as soon as one is said, and another answer as soon as one is over.
struct Interrupter {
    void OnPlay() {
        // The counter drops before the nested call, so the event of the second line finds 0 and
        // stops there. With lines = 1, one line is added.
        if (lines-- > 0) AdvModel::Instance().SetSubtitleVoice(SubtitleVO{"Bye!", "bye", nullptr, ""});
    }
    void OnComplete() {
        // "gone" has no recording, so this answer is over at once as well. Only the counter ends
        // the chain.
        if (answers-- > 0) AdvModel::Instance().PlayAudio("gone");
    }
    int lines = 1, answers = 1;
};

TEST_F(AdvVoiceTest, ALineThatFollowsFromAnotherIsSaidRightAfterIt) {
    // The listeners hold its address, so it must live until the last event of this test.
    Interrupter interrupter;
    dispatcher.AddListener(AdvEvent::PLAY_AUDIO_FOR_SUBTITLE, Bind<&Interrupter::OnPlay>(&interrupter));
    dispatcher.AddListener(AdvEvent::RESPONSE_AUDIO_COMPLETE, Bind<&Interrupter::OnComplete>(&interrupter));
    model.SetSubtitleVoice(SubtitleVO{"Hello!", "hello", nullptr, ""});
    // The second line was asked for from within the first one's event, yet it has to wait: 1 now,
    // 2 after the app has run. Answers go the same way.
    EXPECT_EQ(plays, 1);
    model.PlayAudio("gone");
    EXPECT_EQ(completions, 1);
    app.Run(0.1);
    EXPECT_EQ(plays, 2);
    EXPECT_EQ(completions, 2);
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(AdvVoiceTest, TheTalkIsWrittenDown) {
    model.AddToHistory("You", "Hello");
    model.AddToHistory("Eva", "Hi");
    model.AddToHistory("", "Later");
    // Without a name the colon goes too, but the colour marks stay.
    EXPECT_THAT(TakeNotes(), ElementsAre("[e54b00]You[-]: Hello", "[1188d5]Eva[-]: Hi", "[1188d5][-]Later"));
}

TEST_F(AdvVoiceTest, TheFacesOfNativeLinesAreFoundByTheirRecordings) {
    const auto path = &AdvModel::NativeAnimPath;
    EXPECT_EQ(path("assets/media/voice/es/adventure/"), "assets/media/animation/es/adventure/");
    // The first path lacks the adventure folder, the next two have nothing else and the last is
    // empty. Each falls back to the configured prefix.
    for (const char* other : {"assets/media/voice/es", "/adventure", "adventure/", ""})
        EXPECT_EQ(path(other), Configs().face_anim_url_prefix_native) << other;
}

TEST_F(AdvVoiceTest, AmbientSoundsBeginInSilence) {
    model.configValues.loading_ambient_volume = 0.2f;
    // The object is switched off once it is furnished, so no ramp can run before the test switches
    // it on.
    const auto sound = [this](const char* label) -> AudioSource& {
        Object& object = Object::New(label, &context);
        object.Add<ArtCodeContract>().label = label;
        object.Add<AudioSource>().volume = 0.8f;
        object.SetActive(false);
        return *object.Get<AudioSource>();
    };
    AudioSource& birds = sound("AmbientAudio");
    AudioSource& radio = sound("vocab");
    model.SetAmbientAudioLevels();
    // Only the ambient label is touched. For that sound the 0.8 is stored in its properties before
    // the volume drops to 0.
    EXPECT_EQ(radio.volume, 0.8f);
    EXPECT_EQ(birds.volume, 0);
    EXPECT_EQ(birds.Get<SoundProperties>()->originalVolume, 0.8f);

    birds.object().SetActive(true);
    app.Run(2);
    // The ramp ends at the configured 0.2, not at the stored 0.8, and then its component is gone.
    EXPECT_FLOAT_EQ(birds.volume, 0.2f);
    EXPECT_FALSE(birds.Get<AmbientAudioInitialRamp>());
}

}  // namespace
