/*
 * Checks the page of a pronunciation lesson as its scene lays it out: which buttons and cards are
 * present, whether they fit the window, and where taps and keys lead. The fixture starts a lesson,
 * puts its sheet into the store by hand, builds the page from the scene and sends the events that
 * lead to the first line. The tests then set a content state, dispatch an event or feed input, let
 * the app run for a moment and read the widgets. Lesson, screen and input are shared instances, so
 * the order of these steps counts.
 */
#include "engine/app/script.h"
#include "engine/audio/audio_types.h"
#include "engine/audio/microphone.h"
#include "engine/core/json.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/files/files.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/string_table.h"
#include "game/speech/lessons/asset_loader.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/lesson_buttons.h"
#include "game/speech/lessons/lesson_views.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/state_machine.h"
#include "game/ui/ui_types.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using namespace game::pronunciation;
using Content = ContentStateMachine::ContentState;
using Lesson = game::pronunciation::StateMachine::State;

namespace {

/// The lesson's page with its first line. Nobody listens.
class LessonPageTest : public GameTest {
public:
    // The types are registered before the template is read, as the scene names its components by
    // type. Cancel stops whatever load Start has begun, so that the sheet read from disk is the
    // one that stays. Data::Set comes after the sheet whose lines it picks from.
    LessonPageTest() {
        // It is there before any page.
        UiRoot::New("UI").Add<KeyFocus>();
        RegisterAudioTypes();
        RegisterRenderTypes();
        RegisterSpaceTypes();
        RegisterWidgetTypes();
        RegisterUiTypes();
        Microphone::Instance().SetDevices({"Desk"});
        globals.Set("runtime.pronunciation.activity", "adv_breakfast_pronun");
        Object& root = Object::New("Pronunciation");
        Pronunciation::Instance().Start(root);
        AssetLoader::Instance().Cancel();
        GlobalsJSONX::LoadJSON("sheet.pronunciation", Read("course/config/lesson_breakfast"));
        Data::Set(0);
        // Just the child named "Screen" of the scene's first object is built; its siblings stay
        // JSON.
        const Json scene = Json::Parse(Read("scenes/Pronunciation"));
        for (const Json& part : scene["objects"].Items()[0]["children"].Items())
            if (part["name"].Text() == "Screen") page = Template::Read(part.Dump(), "Screen")->Instantiate(&root);
        app.Run(0.5);
        // These go in the order of the lesson's stages: intro, microphone, focus. After the third
        // the first line is up.
        for (const char* event : {"INTRO_COMPLETE", "INACTIVE_MIC_ACK", "CHANGE_FOCUS_CONFIRM"})
            dispatcher.Dispatch(event);
        app.Step();
    }
    // Takes a path below assets without its extension: "scenes/Pronunciation" reads
    // assets/scenes/Pronunciation.json under SOURCE_DIR.
    static std::string Read(const std::string& name) {
        return Files::Read(Format("{}/assets/{}.json", SOURCE_DIR, name)).value();
    }

    // Time passes after the key goes down and again after it comes up, so the app sees both
    // changes and not a key that is down and up at once.
    void Press(Key key) {
        for (const bool isDown : {true, false}) {
            Input::Instance().FeedKey(key, isDown);
            app.Run(0.05);
        }
    }
    // Finds parts that are switched off too, which IsThere depends on. The result is dereferenced
    // unchecked, so T has to be somewhere on the page.
    template <class T>
    T& Part() {
        return *page->GetBelow<T>(true);
    }
    template <class T>
    bool IsThere() {
        return Part<T>().object().IsActive();
    }
    // Corner 0 has the smallest x and y, corner 2 the largest. Shared edges still count as within.
    static bool IsWithin(const Widget& inner, const Widget& outer) {
        const auto in = inner.Corners(), out = outer.Corners();
        return in[0].x >= out[0].x && in[0].y >= out[0].y && in[2].x <= out[2].x && in[2].y <= out[2].y;
    }
    // Here shared edges don't count: spans of 0 to 10 and 10 to 20 fail at 10 < 10, so neighbours
    // may touch.
    static bool Meet(const Widget& one, const Widget& other) {
        const auto a = one.Corners(), b = other.Corners();
        return a[0].x < b[2].x && b[0].x < a[2].x && a[0].y < b[2].y && b[0].y < a[2].y;
    }

    ContentStateMachine& content = ContentStateMachine::Instance();
    Ref<Object> page;
};

// Tries words of 2, 7, 9, 10 and 14 sounds in wide and in narrow windows. The label holds the
// sounds as links, with a card behind each, and the two have to agree on where a sound is.
TEST_F(LessonPageTest, AllSoundsOfALongWordCanBeTapped) {
    globals.Set("runtime.pronunciation.recording.worst", 0);
    // A French text takes the place of the English one, and the check of "AsIn" below asks whether
    // it still fits.
    globals.Set(StringTable::KeyOf("lesson_as_in"), "comme dans");
    for (const Array<std::string>& word : {Array<std::string>{"T", "IY"},
                                           {"S", "AE", "N", "D", "W", "IH", "CH"},
                                           {"S", "T", "R", "AO", "B", "EH", "R", "IY", "Z"},
                                           {"R", "IH", "F", "R", "IH", "JH", "ER", "EY", "T", "ER"},
                                           {"R", "IH", "S", "P", "AA", "N", "S", "AH", "B", "IH", "L", "AH", "T",
                                            "IY"}}) {
        globals.Set("runtime.pronunciation.recording.phonemes", Share(Array<std::string>(word)));
        globals.Set("runtime.pronunciation.recording.phonemeScores", Share(Array<float>(word.size(), 0.0f)));
        content.contentState(Content::INCORRECT_1);
        for (const auto& [width, height] : {std::pair{1280, 720}, {1200, 700}, {960, 720}, {640, 1100}, {420, 860}}) {
            SCOPED_TRACE(Format("{} sounds at {} x {}", word.size(), width, height));
            // The layout follows the new size while the app runs, so positions are read after
            // that.
            Screen::Instance().Resize(width, height);
            app.Run(0.2);
            const auto& sounds = Part<Phonemes>();
            const auto& label = *sounds.Get<Label>();
            const Object& panel = *sounds.object().Parent();
            size_t seen = 0;
            for (const auto* behind : sounds.object().GetAllBelow<LabelBackground>()) {
                const auto& card = *behind->Get<Widget>();
                // The link's address is the index of the sound, so the middle of the third card
                // must hit link "2". seen is the index here and, after the loop, the count that
                // shows no card is lacking.
                EXPECT_EQ(label.UrlAt(card.WorldCenter()), std::to_string(seen++));
                // The card itself must be what a finger hits at its middle; anything lying on top
                // would take the tap.
                EXPECT_EQ(TouchEvents::Instance().At(*Script::Shown(behind->object()))->object, &behind->object());
                EXPECT_TRUE(IsWithin(card, *panel.Get<Widget>()));
                // The cards hang below the sounds' own object, so that one is left out of the
                // search for overlaps.
                for (const Object* other : panel.Children())
                    EXPECT_FALSE(other != &sounds.object() && Meet(card, *other->Get<Widget>())) << other->Name();
            }
            EXPECT_FALSE(panel.Child("AsIn")->Get<Label>()->Layout().isCut);
            EXPECT_EQ(seen, word.size());
            // The text may shrink to fit a long word, but not below 24.
            EXPECT_GE(label.Layout().size, 24);
        }
    }
}

// A prompt offers no retry, and a first failure to recognize offers nothing but that. From the
// second failure on, or after a wrong word, both ways are open.
TEST_F(LessonPageTest, NextIsThereWhereItLeadsOn) {
    struct Case {
        Content state;
        bool canRetry, canGoOn;
    };
    for (const auto& [state, canRetry, canGoOn] : {Case{Content::FULL_PROMPT_2, false, true},
                                                   {Content::UNREGOGNIZED_1, true, false},
                                                   {Content::UNRECOGNIZED_2, true, true},
                                                   {Content::INCORRECT_1, true, true},
                                                   {Content::WORD_PROMPT_1, false, true},
                                                   {Content::UNRECOGNIZED_WORD_1, true, false},
                                                   {Content::INCORRECT_2, true, true},
                                                   {Content::CORRECT, false, true}}) {
        // No frame runs before the checks, so the buttons have to follow the state at once.
        content.contentState(state);
        EXPECT_EQ(IsThere<RetryButton>(), canRetry) << int(state);
        EXPECT_EQ(IsThere<AckButton>(), canGoOn) << int(state);
    }
}

// The Tab at the start makes this a player who uses keys before the first result comes. From then
// on the selection has to land on the microphone whenever there is something to say.
TEST_F(LessonPageTest, WhoGoesOnByKeysComesToTheMicrophone) {
    Press(Key::Tab);
    content.Unrecognized();
    app.Run(0.1);
    content.Retry();
    app.Run(0.5);
    const Object& microphone = Part<RecordingButton>().object();
    EXPECT_EQ(TouchEvents::Instance().Selected(), &microphone);

    // A line that is passed over leads to the next one's.
    const auto text = [&] { return globals.Get<std::string>("runtime.pronunciation.data.text"); };
    const std::string before = text();
    TouchEvents::Instance().Select(&Part<AckButton>().object());
    app.Run(0.3);
    Press(Key::Enter);
    EXPECT_NE(text(), before);
    EXPECT_EQ(TouchEvents::Instance().Selected(), &microphone);

    // One that comes back brings no other line.
    TouchEvents::Instance().Select(&Part<AckButton>().object());
    // First the microphone is gone for three seconds, then it is back for three. The selection has
    // to stay where the player left it through both.
    for (const auto& devices : std::vector<std::vector<std::string>>{{}, {"Desk"}}) {
        Microphone::Instance().SetDevices(devices);
        app.Run(3);
    }
    EXPECT_EQ(TouchEvents::Instance().Selected(), &Part<AckButton>().object());
}

// played gathers the sounds over the whole test, so each check lists the earlier ones again. "IY1"
// is played as "IY", without its stress digit.
TEST_F(LessonPageTest, ASoundIsPlayedByFingerAndByKeys) {
    globals.Set("runtime.pronunciation.recording.worst", 0);
    globals.Set("runtime.pronunciation.recording.phonemes", Share(Array<std::string>{"T", "IY1"}));
    globals.Set("runtime.pronunciation.recording.phonemeScores", Share(Array<float>{0, 0}));
    content.contentState(Content::INCORRECT_1);
    app.Run(0.1);
    std::vector<std::string> played;
    const auto note = Callback<void(std::string)>::Of([&](const std::string& sound) { played.push_back(sound); });
    dispatcher.AddListener("PLAY_PHONEME_AUDIO", note);
    // Index 1 is the card of "IY1", so the finger plays the second sound first.
    const Vec2 second = *Script::Shown(Part<Phonemes>().object().GetAllBelow<PlaySound>()[1]->object());
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) Input::Instance().FeedTouch({0, phase, second});
    app.Run(0.1);
    Press(Key::Tab);
    // Left leads from the second sound to the first, hence the "T".
    Press(Key::Left);
    Press(Key::Enter);
    EXPECT_THAT(played, testing::ElementsAre("IY", "T"));
    // In a window of another size it is still the same one, and English is read from the left on each page.
    Screen::Instance().Resize(1400, 720);
    app.Run(0.5);
    Press(Key::Enter);
    // Tab still goes from "T" on to "IY", although the reading direction is now reversed.
    World::Instance().FindFirst<KeyFocus>()->rightToLeft = true;
    Press(Key::Tab);
    Press(Key::Enter);
    EXPECT_THAT(played, testing::ElementsAre("IY", "T", "T", "IY"));
}

TEST_F(LessonPageTest, TheFirstFourLinesTellForAMomentHowTheyAreSaid) {
    for (int line = 1; line <= 6; ++line) {
        // Skip may end at a change of focus instead of a line, and that has to be confirmed before
        // the next line starts.
        if (pronunciation::StateMachine::Now() == Lesson::ChangeFocus) {
            EXPECT_FALSE(IsThere<Instructions>());
            dispatcher.Dispatch("CHANGE_FOCUS_CONFIRM");
        }
        app.Run(2.5);
        EXPECT_EQ(IsThere<Instructions>(), line <= 4) << line;
        app.Run(1);
        EXPECT_FALSE(IsThere<Instructions>()) << line;
        // Another try at the same line is no new one.
        content.Unrecognized();
        content.Retry();
        app.Step();
        EXPECT_FALSE(IsThere<Instructions>()) << line;
        content.Skip();
    }
}

TEST_F(LessonPageTest, TheRewardCoversTheLineThatWasSaid) {
    for (const auto& [width, height] : {std::pair{1280, 720}, {420, 860}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.2);
        dispatcher.Dispatch("CORRECT");
        // The tiny step leaves the bits about where they were released, before they can fly off.
        app.Step(0.001);
        const auto corners = Part<Prompt>().Get<Widget>()->Corners();
        const auto bits = Part<ParticleSystem>().Positions();
        // Without any bits the loop would check nothing and left and right would stay infinite.
        ASSERT_FALSE(bits.empty());
        float left = INFINITY, right = -INFINITY;
        for (const Vec3& bit : bits) {
            EXPECT_TRUE(bit.y > corners[0].y && bit.y < corners[2].y) << width;
            left = std::min(left, bit.x);
            right = std::max(right, bit.x);
        }
        EXPECT_TRUE(left > corners[0].x && right < corners[2].x) << width;
        // Being inside isn't enough, as a single heap would be too: over a prompt 500 wide the
        // bits must span more than 350.
        EXPECT_GT(right - left, (corners[2].x - corners[0].x) * 0.7f) << width;
        app.Run(4);
    }
}

}  // namespace
