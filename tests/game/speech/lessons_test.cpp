/*
 * Takes whole pronunciation lessons through recording, judgement, practice of single words, errors
 * and the end. A local HTTP server plays the recognizer: a test sets the reply, records with Say
 * and waits until the recorder is idle again. The recorder goes from recording to processing to
 * idle, and the verdict moves the content state, from which events such as ACK and RETRY lead on.
 * Begin puts a lesson into the store without its download, and Practise takes it to the first
 * line.
 */
#include "engine/audio/audio.h"
#include "engine/text/text.h"
#include "engine/widgets/ui_root.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/globals_lookup_x.h"
#include "game/speech/lessons/asset_loader.h"
#include "game/speech/lessons/audio_players.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/label_utils.h"
#include "game/speech/lessons/lesson_buttons.h"
#include "game/speech/lessons/lesson_screen.h"
#include "game/speech/lessons/lesson_views.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/recorder.h"
#include "game/speech/lessons/state_machine.h"
#include "game/speech/microphone_data.h"
#include "game/ui/popups/confirm_view.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/texts/string_key.h"
#include "game/ui/ui_types.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using namespace game::pronunciation;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Content = ContentStateMachine::ContentState;
using Lesson = game::pronunciation::StateMachine::State;

namespace {

/// A lesson whose content is there, with a recognizer that answers as it is told.
class LessonTest : public GameTest {
public:
    // The server's address and replies are in place before the lesson begins. The handlers read
    // the reply members at each request, so a test can change an answer between two recordings.
    LessonTest() {
        sheets.AddText("arpabet_to_ipa", "IY i\nIH ɪ\nT t\n");
        sheets.AddText("audio_timings", "{}");
        globals.Set("env.voiceServer", server.Address(""));
        globals.Set("prefs.gender", "female");
        server.On("/api", [this](const HttpServer::Request& request) {
            // Creating and deleting a recognizer go to the same path, so the body tells them
            // apart. A test can let the deletion hang without touching the creation.
            return request.body.contains("delete") ? farewell : HttpServer::Reply{.body = R"({"recognizer-id": "r1"})"};
        });
        server.On("/recognize", [this](const HttpServer::Request& request) {
            // Just the request for the result gets the prepared answer; the others get an empty
            // reply.
            return request.headers.at("event-type") == "get-result" ? result : HttpServer::Reply{};
        });
        Microphone::Instance().SetDevices({"Desk"});
        Begin();
        app.Run(0.5);
    }

    // Can be called again once a lesson has been left, with another sheet if need be. Cancel comes
    // before the sheet is loaded, so that a load begun by Start can't interfere.
    void Begin(const char* sheet = "lesson_breakfast") {
        globals.Set("runtime.pronunciation.activity", "adv_breakfast_pronun");
        root = &Object::New("Pronunciation");
        Pronunciation::Instance().Start(*root);
        AssetLoader::Instance().Cancel();
        const std::string file = Format("{}/assets/course/config/{}.json", SOURCE_DIR, sheet);
        GlobalsJSONX::LoadJSON("sheet.pronunciation", Files::Read(file).value());
        Data::Set(0);
    }
    /// To the first line that is practised.
    void Practise() {
        for (const char* event : {"INTRO_COMPLETE", "INACTIVE_MIC_ACK", "CHANGE_FOCUS_CONFIRM"}) dispatcher.Dispatch(event);
        // A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_EQ(pronunciation::StateMachine::Now(), Lesson::Gameplay);
    }
    // Returns while the recording is still being processed; the verdict is there after
    // AwaitResult.
    void Say(double seconds) {
        dispatcher.Dispatch("START_RECORDING");
        app.Run(seconds);
        dispatcher.Dispatch("STOP_RECORDING");
    }
    void AwaitResult() {
        StepUntil(app, [&] { return Now() == Recorder::State::idle; });
    }
    /// Of "A tea, please."
    void Answer(int scoreOfTea) {
        // The answer has one marked group for each of the three words, and only the middle one
        // varies: 0 makes "tea" wrong, 900 makes the whole line right.
        const auto word = [](int score) {
            return Format(R"({{"token": "<s>"}}, {{"token": "T", "score": {}, "time_end": 200}}, {{"token": "</s>"}})", score);
        };
        result.body = Format(R"({{"results": [{{"cobalt_object": "speech_verification_results", "token_correctness":
            [{}, {}, {}]}}]}})", word(900), word(scoreOfTea), word(900));
    }
    Recorder::State Now() { return globals.Get<Recorder::State>("runtime.pronunciation.recording.state"); }
    static Content At() { return ContentStateMachine::Instance().contentState(); }

    ShippedSheets sheets;
    // Declared before the server and so destroyed after it, since its handlers read both.
    HttpServer::Reply result, farewell;
    HttpServer server;
    Ref<Object> root;
};

TEST_F(LessonTest, AWrongWordIsPractisedAndARightOneLeadsOn) {
    Practise();
    EXPECT_EQ(globals.Get<std::string>("runtime.pronunciation.data.text"), "A tea, please.");
    Answer(0);
    Say(0.5);
    EXPECT_EQ(Now(), Recorder::State::processing);
    AwaitResult();
    EXPECT_EQ(At(), Content::INCORRECT_1);
    // The word to practise comes without its comma, while the statistics below keep it as written,
    // "tea,".
    EXPECT_EQ(Data::Worst(), "tea");
    dispatcher.Dispatch("ACK");
    EXPECT_EQ(At(), Content::WORD_PROMPT_1);
    EXPECT_EQ(globals.Get<std::string>("runtime.pronunciation.data.text"), "tea");
    Answer(900);
    Say(0.5);
    AwaitResult();
    EXPECT_EQ(At(), Content::CORRECT);
    dispatcher.Dispatch("ACK");
    EXPECT_EQ(At(), Content::FULL_PROMPT_1);
    EXPECT_EQ(globals.Get<int>("runtime.pronunciation.data.current"), 2);

    const Json stats = Pronunciation::Instance().GatherPronunciationStats(true);
    // The try at the line and the one at the single word are two entries.
    ASSERT_EQ(stats["pronunciation_lines"].Size(), 2u);
    EXPECT_EQ(stats["pronunciation_lines"].Items()[0]["worst_word"].Text(), "tea,");
    // Gathering with true empties the list, so a second call finds nothing.
    EXPECT_EQ(Pronunciation::Instance().GatherPronunciationStats(true)["pronunciation_lines"].Size(), 0u);
}

// The effect, the button and the source of the replay are built by hand, as no page is loaded. The
// lesson goes on by itself when both the effect and the replay are over, and a tap may come before
// that, after it or not at all.
TEST_F(LessonTest, ALineWellSaidLeadsOnOnceItsEffectIsOverAndNobodyIsHeard) {
    Object& effects = Object::New("Effects", root.Get());
    Object& bits = Object::New("Bits", &effects);
    auto& shown = effects.Add<CorrectEffects>();
    shown.parent = &bits;
    shown.fx = &bits.Add<ParticleSystem>();
    Object& next = Object::New("Next", root.Get());
    auto& button = next.Add<Button>();
    next.Add<AckButton>();
    auto& recording = Object::New("Recording", root.Get()).Add<AudioSource>();
    const auto line = [&] { return globals.Get<int>("runtime.pronunciation.data.current"); };
    Practise();
    const auto sayWell = [&] {
        ContentStateMachine::Instance().Correct();
        EXPECT_TRUE(bits.IsActive());
    };
    // Empties the log, so that the check at the end sees errors from here on.
    TakeLog(LogLevel::Error);
    // The clip holds 4 × 16000 samples at 16000 a second, thus four seconds. After 3.5 it still
    // plays and the state must not have changed.
    sayWell();
    // Whoever wants to hear themselves does so to the end.
    recording.SetClip(AudioClip::FromSamples(std::vector<float>(4 * 16000), 1, 16000, "mine"));
    recording.Play();
    app.Run(3.5);
    EXPECT_EQ(At(), Content::CORRECT);
    StepUntil(app, [&] { return At() == Content::FULL_PROMPT_1; });
    EXPECT_EQ(line(), 2);
    EXPECT_FALSE(bits.IsActive());
    // This tap was meant for the result.
    button.Click();
    EXPECT_EQ(line(), 2);

    // Whoever goes on by hand isn't led on once more, and the next result has an effect of its own.
    sayWell();
    button.Click();
    EXPECT_EQ(line(), 3);
    // If the tap had left the pending step alive, it would move the line past 3 in this time or in
    // the second after the next result.
    app.Run(1.5);
    EXPECT_EQ(line(), 3);
    sayWell();
    app.Run(1);
    EXPECT_EQ(At(), Content::CORRECT);
    // A lesson that is over stays so.
    Pronunciation::Instance().Victory();
    app.Run(3);
    EXPECT_EQ(At(), Content::CORRECT);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

// The answer would be a good one, but 0.02 seconds of recording are too short to count.
TEST_F(LessonTest, WhoeverSaysNothingIsNotRecognized) {
    Practise();
    Answer(900);
    Say(0.02);
    AwaitResult();
    EXPECT_EQ(At(), Content::UNREGOGNIZED_1);
    dispatcher.Dispatch("RETRY");
    EXPECT_EQ(At(), Content::FULL_PROMPT_2);
}

// All sounds lie between a single pair of marks, which makes one word where the line has three.
// The line then counts as not recognized and the warning names it.
TEST_F(LessonTest, AResultWithoutAMarkRoundEachWordIsLogged) {
    Practise();
    result.body = R"({"results": [{"cobalt_object": "speech_verification_results", "token_correctness":
        [{"token": "<s>"}, {"token": "T", "score": 900}, {"token": "IY", "score": 900}, {"token": "</s>"}]}]})";
    Say(0.5);
    AwaitResult();
    EXPECT_EQ(At(), Content::UNREGOGNIZED_1);
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("for each word of \"A tea, please.\"")));
}

// The first failure looks to the player like any line that wasn't recognized. The status stays
// 500, so the second try fails too and takes the whole lesson to its error state.
TEST_F(LessonTest, TwoFailuresOfTheRecognizerEndTheLesson) {
    Practise();
    result.status = 500;
    Say(0.3);
    AwaitResult();
    EXPECT_EQ(At(), Content::UNREGOGNIZED_1);
    dispatcher.Dispatch("ACK");
    Say(0.3);
    AwaitResult();
    EXPECT_EQ(pronunciation::StateMachine::Now(), Lesson::Error);
}

// Each round swaps the device in the middle of a recording. Three such rounds in a row must not
// end the lesson as two failures of the recognizer do, nor may the prepared wrong answer turn into
// INCORRECT_1.
TEST_F(LessonTest, AMicrophoneThatIsPulledOutNeitherJudgesNorEndsTheLesson) {
    Practise();
    Answer(0);
    dispatcher.Dispatch("START_RECORDING");
    for (const char* next : {"Headset", "Camera", "Desk"}) {
        app.Run(0.3);
        Microphone::Instance().SetDevices({next});
        app.Run(1);
        dispatcher.Dispatch("STOP_RECORDING");
        AwaitResult();
        // The first round ends in the first state, later ones may end in the second.
        EXPECT_TRUE(At() == Content::UNREGOGNIZED_1 || At() == Content::UNRECOGNIZED_2) << next;
        EXPECT_EQ(pronunciation::StateMachine::Now(), Lesson::Gameplay) << next;
        dispatcher.Dispatch("RETRY");
        // Starts the recording that the next round interrupts; the last one runs on to the good
        // answer below.
        dispatcher.Dispatch("START_RECORDING");
    }
    Answer(900);
    app.Run(0.5);
    dispatcher.Dispatch("STOP_RECORDING");
    AwaitResult();
    EXPECT_EQ(At(), Content::CORRECT);
}

// The deletion of the first line's recognizer gets no reply. It times out between 14 and 16
// seconds later, in the middle of the next recording, which has to go on to its own verdict.
TEST_F(LessonTest, TheErrorOfAnEarlierLineLeavesTheNextOneAlone) {
    farewell.hangs = true;
    Practise();
    Answer(0);
    Say(0.3);
    AwaitResult();
    dispatcher.Dispatch("RETRY");
    app.Run(14);
    // Clears the log here, so that the timeout is shown to fall within the following Say.
    TakeLog(LogLevel::Error);
    Answer(900);
    Say(2);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Timeout reached"));
    EXPECT_EQ(Now(), Recorder::State::processing);
    AwaitResult();
    EXPECT_EQ(At(), Content::CORRECT);
}

// Setting the scores is enough to change the word, without a frame in between. With 900 and 0 the
// wrong sound is IY, and the letters that spell it in "tea" are coloured.
TEST_F(LessonTest, TheSoundThatWentWrongIsShownInAnotherWord) {
    sheets.AddFile("speech/examples.txt", SOURCE_DIR "/assets/speech/examples.txt");
    Object& object = Object::New("Example");
    object.Add<Button>();
    auto& example = object.Add<PlayExampleButton>();
    auto& word = Object::New("Word").Add<Label>();
    example.word = &word;
    globals.Set("runtime.pronunciation.recording.phonemes", Share(Array<std::string>{"T", "IY1"}));
    globals.Set("runtime.pronunciation.recording.phonemeScores", Share(Array<float>{900, 0}));
    EXPECT_EQ(word.Text(), "t[FFFFFF]ea[-]");
    // Emptied so that the next check can't pass on the old text.
    word.SetText("");
    // Of several, the one that the lesson is about.
    globals.Set("runtime.pronunciation.recording.phonemeScores", Share(Array<float>{0, 0}));
    EXPECT_EQ(word.Text(), "t[FFFFFF]ea[-]");
    // Each sound has one.
    TakeLog(LogLevel::Error);
    const std::string symbols = Files::Read(SOURCE_DIR "/assets/course/arpabet_to_ipa").value();
    for (const std::string& line : text::Split(symbols, "\n", text::Empty::Drop)) {
        // A row of the table is a symbol, a space and its sign, so the part before the space is
        // the symbol.
        const std::string symbol = line.substr(0, line.find(' '));
        globals.Set("runtime.pronunciation.recording.phonemes", Share(Array<std::string>{symbol}));
        globals.Set("runtime.pronunciation.recording.phonemeScores", Share(Array<float>{0}));
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

// Leaves once during the recording and once while the result is awaited. Sound is muted while
// recording, so leaving has to bring the volume back as well as clear the store.
TEST_F(LessonTest, ALessonIsLeftWhileThePlayerSpeaksOrWaits) {
    for (const bool isWaiting : {false, true}) {
        Practise();
        Answer(900);
        dispatcher.Dispatch("START_RECORDING");
        app.Run(0.3);
        EXPECT_EQ(Audio::Instance().volume, 0);
        if (isWaiting) dispatcher.Dispatch("STOP_RECORDING");
        ModuleManagerService::Instance().QuitFocusedModule();
        EXPECT_EQ(Audio::Instance().volume, 1);
        app.Run(0.5);
        // The reference turns empty when the lesson's object is gone.
        EXPECT_FALSE(root);
        for (const std::string& key : GlobalsLookupX::StartsWith("runtime.pronunciation."))
            EXPECT_EQ(globals.Get<std::string>(key), "") << key;
        EXPECT_THAT(GlobalsLookupX::StartsWith("sheet.pronunciation"), IsEmpty());
        // The next one begins with nothing of it.
        Begin();
        EXPECT_EQ(Now(), Recorder::State::idle);
    }
}

// The three sheets fail in different ways: one has no entry, one has an address that ends in "..",
// one has an empty address. Each has to end the module and the loading screen, log an exception
// that names the sheet and show the message.
TEST_F(LessonTest, ALessonThatCantBeLoadedIsLeft) {
    const auto withLevel = [](const char* address) {
        return Format(R"({{"Config": [{{"id": "level_url", "value": "{}"}}]}})", address);
    };
    sheets.AddSheets({{"up", withLevel("https://example.com/..")}, {"nowhere", withLevel("")}});
    globals.Set("sheet.strings.load_failed.text", std::string("Not now."));
    UiRoot::New("UI");
    RegisterUiTypes();
    PopupFactoryService::Instance().RegisterPrefab(
        "AdvConfirmWindow", Template::Read(R"({"components": [{"type": "ConfirmView"}]})", "message"));
    for (const char* sheet : {"missing", "up", "nowhere"}) {
        // The first round uses the fixture's lesson; leaving it destroys root, so later rounds
        // begin a new one.
        if (!root) Begin();
        globals.Set("runtime.pronunciation.sheet", sheet);
        LoadingService::Instance().Show();
        AssetLoader::Instance().LoadData();
        StepUntil(app, [&] { return !ModuleManagerService::Instance().Contains(Pronunciation::kModule); });
        EXPECT_FALSE(globals.Get<bool>(LoadingService::IS_LOADING)) << sheet;
        EXPECT_THAT(TakeLog(LogLevel::Exception), Contains(HasSubstr(sheet))) << sheet;
        TakeLog(LogLevel::Error);
        // The popup is looked for one frame after the lesson has gone.
        app.Step();
        auto* popup = World::Instance().FindFirst<ConfirmView>();
        ASSERT_TRUE(popup) << sheet;
        EXPECT_EQ(popup->GivenMessage(), "Not now.");
        popup->Close();
        // Lets the closed popup go before the next round looks for one, or it could find this one
        // again.
        app.Step();
    }
}

TEST_F(LessonTest, TheMenusButtonsKeepOffTheLessonsPage) {
    const auto isPageThere = [&] { return globals.Get<bool>("runtime.adv.ui.show_conversation"); };
    Object& page = Object::New("Screen");
    // Switched off before the component is added, so that adding it doesn't already raise the
    // flag.
    page.SetActive(false);
    page.Add<LessonScreen>();
    EXPECT_FALSE(isPageThere());
    page.SetActive(true);
    EXPECT_TRUE(isPageThere());
    page.SetActive(false);
    EXPECT_FALSE(isPageThere());
}

TEST_F(LessonTest, WithoutAMicrophoneNobodyIsAskedToSpeak) {
    // Each text is its own key, which lets the checks below read as the keys.
    for (const char* id : {"lesson_intro", "no_mic_detected", "lesson_only_listen"}) globals.Set(StringKey(id), id);
    Object& page = Object::New("Screen");
    auto& screen = page.Add<LessonScreen>();
    // The screen gets objects for its parts by hand, since no template fills them in.
    for (auto* part : {&screen.intro, &screen.microphone, &screen.sound, &screen.practice, &screen.end, &screen.speak})
        *part = &Object::New("Part", &page);
    for (auto* label : {&screen.introText, &screen.instruction}) *label = &Object::New("Text", &page).Add<Label>();
    app.Run(0.1);
    EXPECT_EQ(screen.introText->Text(), "lesson_intro");
    Microphone::Instance().SetDevices({});
    // The page notices the missing microphone after a while, not at once, and then joins two texts
    // with a line break.
    app.Run(1.5);
    EXPECT_EQ(screen.introText->Text(), "no_mic_detected\nlesson_only_listen");
    // The page for choosing one would be empty.
    Object& go = Object::New("Go");
    Button& button = go.Add<Button>();
    go.Add<IntroCompleteButton>();
    button.Click();
    // With a microphone, INACTIVE_MIC_ACK lies between the intro and this state.
    EXPECT_EQ(pronunciation::StateMachine::Now(), Lesson::ChangeFocus);
}

// A button that is hidden while held gets no release, so hiding it has to stop the recording
// itself, and at once: no step runs before the last check.
TEST_F(LessonTest, AHiddenButtonEndsTheRecording) {
    Practise();
    Object& object = Object::New("Speak");
    auto& button = object.Add<Button>();
    object.Add<RecordingButton>();
    app.Step();
    button.OnPress(true);
    app.Step();
    EXPECT_EQ(Now(), Recorder::State::recording);
    object.SetActive(false);
    EXPECT_EQ(Now(), Recorder::State::processing);
}

// Skips through the lesson, confirming each change of focus on the way. Finishing it again must
// leave the count at 1 and log an error.
TEST_F(LessonTest, TheLastLineCompletesTheLessonOnce) {
    const std::string counter = "progress.activities.adv_breakfast_pronuncomplete_count";
    Practise();
    // The limit of 20 ends the loop if the lesson doesn't get to Complete.
    for (int i = 0; i < 20 && pronunciation::StateMachine::Now() != Lesson::Complete; ++i) {
        if (pronunciation::StateMachine::Now() == Lesson::ChangeFocus)
            dispatcher.Dispatch("CHANGE_FOCUS_CONFIRM");
        else
            ContentStateMachine::Instance().Skip();
    }
    EXPECT_EQ(pronunciation::StateMachine::Now(), Lesson::Complete);
    EXPECT_EQ(globals.Get<int>(counter), 1);
    EXPECT_EQ(globals.Get<std::string>("runtime.pronunciation.learned_phonemes"), "/i/ /ɪ/");
    Pronunciation::Instance().Victory();
    EXPECT_EQ(globals.Get<int>(counter), 1);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("while in the wrong state: Complete")));
}

TEST_F(LessonTest, WhoeverSpeaksIsInThePicture) {
    // The fixture has already begun the breakfast lesson, which has to be left before another can
    // start.
    ModuleManagerService::Instance().QuitFocusedModule();
    Begin("lesson_picnic");
    std::string seen;
    const auto look = [&](const std::string& id) { seen = id; };
    // Listens before Practise, so that the event for the first line isn't missed.
    dispatcher.AddListener("FOCUS_ACTOR", Callback<void(const std::string&)>::Of(look));
    Practise();
    for (int line = 1; line < 7; ++line) {
        EXPECT_EQ(seen, Data::Actor()) << globals.Get<std::string>("runtime.pronunciation.data.text");
        if (pronunciation::StateMachine::Now() == Lesson::ChangeFocus)
            dispatcher.Dispatch("CHANGE_FOCUS_CONFIRM");
        else
            ContentStateMachine::Instance().Skip();
    }
}

// The empty reply has no verdict and thus no worst word to cut out, so the replay takes the
// recording as a whole.
TEST_F(LessonTest, MyWordIsAllThatWasSaidWhereNoneIsTheWorst) {
    Object& object = Object::New("Replay");
    const auto& source = object.Add<AudioSource>();
    object.Add<AudioRepeat>();
    Practise();
    result.body = "{}";
    Microphone::Instance().Speak(std::vector<float>(8000, 0.25f), Microphone::kRate);
    Say(0.5);
    AwaitResult();
    EXPECT_EQ(At(), Content::UNREGOGNIZED_1);
    dispatcher.Dispatch("PLAY_REPEAT_WORD_AUDIO");
    ASSERT_TRUE(source.Clip());
    // The spoken samples are 0.25, so a peak above 0.2 shows that the clip holds them and not
    // silence.
    EXPECT_GT(std::ranges::max(source.Clip()->Samples()), 0.2f);
}

// No frame runs between loading and the check, so readiness must not wait for an adventure.
TEST_F(LessonTest, TheLinesOfALessonAreReadyThoughNoAdventureRuns) {
    WriteBundle(folder / "adv_breakfast_pronun.bundle", {{"a.txt", "a"}});
    BundleManager::Instance().Initialize();
    AudioManager::Instance().LoadAsync("adv_breakfast_pronun").Drop();
    EXPECT_TRUE(AudioManager::Instance().IsAudioReady());
}

// The piece sounds from 1 to 2 and the fade takes 0.2 seconds. It starts before the piece and ends
// after it: 0.9 and 2.1 are both 0.1 from an edge, half the fade, hence 0.5.
TEST_F(LessonTest, APieceLightsUpWhileItSounds) {
    auto& sprite = Object::New("Behind").Add<Sprite>();
    const Data::Timing times = {{1, 2}};
    const auto light = [&](float time, float maxTime) {
        LabelUtils::SetHighlight(time, maxTime, 0.2f, times, {&sprite}, {}, {}, Color::Black(), Color::White());
        return sprite.GetColor().r;
    };
    EXPECT_FLOAT_EQ(light(0.5f, 9), 0);
    EXPECT_NEAR(light(0.9f, 9), 0.5f, 1e-4);
    EXPECT_FLOAT_EQ(light(1.5f, 9), 1);
    EXPECT_NEAR(light(2.1f, 9), 0.5f, 1e-4);
    // The end of the line takes all light along.
    EXPECT_NEAR(light(1.5f, 1.6f), 0.5f, 1e-4);
}

// The lowered text serves to find the words, while the result keeps the capitals of the first.
// Punctuation stays outside the links, and a link with -1 stands in front.
TEST_F(LessonTest, PiecesOfATextAreLinksWithTheirColours) {
    List<LabelUtils::Indices> at;
    const std::string marked =
        LabelUtils::SetWordColor("Hello, World!", "hello, world!", {"hello", "world"}, {}, Color::White(), {}, at);
    EXPECT_EQ(marked, "[url=-1][/url][url=0][FFFFFF]Hello[-][/url], [url=1][FFFFFF]World[-][/url]!");
    ASSERT_EQ(at.size(), 2u);
    // The indices count within the marked text, and last is the final letter itself, hence the +
    // 1.
    EXPECT_EQ(marked.substr(size_t(at[1].first), size_t(at[1].last - at[1].first + 1)), "World");
}

}  // namespace
