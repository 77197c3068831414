/*
 * Checks the displays that lie over the scene: subtitles and their popup, hints, word counter and
 * meter, play mode bars, touch tags, and some helpers such as ambient sound, teleporters and
 * cages. Screen() and Prompt() load the real templates under the root; a test then changes the
 * model, the global store or sends an event, as the game would, and reads what the widgets show.
 * Displays that answer to the store or an event are checked at once, while those that move, fade
 * or are laid out get some frames first. Several tests also resize the window, because the layout
 * depends on its shape.
 */
#include "engine/assets/resources.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/audio_types.h"
#include "engine/models/space_types.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/panel.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/string_table.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/progress.h"
#include "game/learning/prefs.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/place/cage_view.h"
#include "game/presentation/displays/place/object_scale_service.h"
#include "game/presentation/displays/place/teleport_view.h"
#include "game/presentation/displays/results/speed_accuracy_mod_view.h"
#include "game/presentation/displays/search_view.h"
#include "game/presentation/displays/sound/ambient_audio_view.h"
#include "game/presentation/displays/sound/subtitle_view.h"
#include "game/presentation/displays/words/touch_tag_list_view.h"
#include "game/presentation/displays/words/touch_tag_view.h"
#include "game/presentation/displays/words/word_counter_view.h"
#include "game/presentation/displays/words/word_meter_word_list_view.h"
#include "tests/game/adventure/place_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class HeadUpDisplaysTest : public PlaceTest {
public:
    // The types are registered before any test loads a template or adds such a component. Voice
    // and sound effects are switched on here so that a test which is about one of them can switch
    // it off.
    HeadUpDisplaysTest() {
        RegisterAudioTypes();
        RegisterSpaceTypes();
        globals.Set(Prefs::voiceEnabled, true);
        globals.Set(Prefs::sfxEnabled, true);
    }
    /// The popup of a line that waits until the player confirms it.
    Object& Prompt(const std::string& message) {
        // The parameters are handed over after the template was instantiated and no frame runs
        // here. Tests that read the layout have to let the popup come in first, for example with
        // app.Run(0.5).
        const auto parameters = std::make_shared<ConfirmParameters>();
        parameters->message = message;
        Object& prompt = Resources::Instance().LoadTemplate("Popups/SubtitlePromptPopup")->Instantiate(&root);
        prompt.Get<ConfirmView>()->SetParams(parameters);
        return prompt;
    }
    // Loads a template from the adventure folder and runs one frame, so the caller gets a display
    // that has started. Inside these tests the name hides engine's Screen, which is why the window
    // is reached with engine::Screen.
    Object& Screen(const char* name) {
        Object& screen = Resources::Instance().LoadTemplate(Format("adventure/{}", name))->Instantiate(&root);
        app.Step();
        return screen;
    }
};

// Follows one line through the things that may take its box away: the place of the face, open
// prompts and a question on its page. There are no frames in between, so the view must answer each
// change directly.
TEST_F(HeadUpDisplaysTest, ALineIsShownWhereItLeavesTheFaceFree) {
    const auto& view = *Screen("Subtitle").Get<SubtitleView>();
    const Object& box = *view.subtitles[0].go;
    const Object& replay = *view.subtitles[0].replayAudioObj;
    EXPECT_FALSE(box.IsActive()) << "nothing is said";
    model.SetSubtitle("Hello!");
    EXPECT_TRUE(box.IsActive());
    EXPECT_EQ(box.GetBelow<Label>()->Text(), "Hello!");
    EXPECT_FALSE(replay.IsActive());
    model.SetShowReplay(true);
    EXPECT_TRUE(replay.IsActive());
    // The replay button needs both the model's switch and the player's voice setting, and comes
    // back by itself when the voice is on again.
    globals.Set(Prefs::voiceEnabled, false);
    EXPECT_FALSE(replay.IsActive());
    globals.Set(Prefs::voiceEnabled, true);
    EXPECT_TRUE(replay.IsActive());

    // A line that the player confirms stands in the popup.
    model.SetFaceCamPosition(0, 0);
    EXPECT_FALSE(box.IsActive());
    model.SetFaceCamPosition(-1, 0);
    EXPECT_FALSE(box.IsActive()) << "the border doesn't belong to it";
    // Of the three places tried for the face, only this one, a little to the left, leaves the box;
    // at 0 and at -1 it is gone.
    model.SetFaceCamPosition(-0.18f, 0);
    EXPECT_TRUE(box.IsActive());
    globals.Set(ExploringView::PROMPTS, 1);
    EXPECT_FALSE(box.IsActive()) << "with a face at the side as well";
    globals.Set(ExploringView::PROMPTS, 0);
    EXPECT_TRUE(box.IsActive());
    // So does a question on its page.
    dispatcher.Dispatch(AdvEvent::SHOW_CONVERSATION_UI, std::make_shared<ConversationUIParams>());
    EXPECT_FALSE(box.IsActive());
    dispatcher.Dispatch(AdvEvent::HIDE_CONVERSATION_UI);
    EXPECT_TRUE(box.IsActive());
    model.ClearSubtitle();
    EXPECT_FALSE(box.IsActive());
}

// The line's box and the popup's bubble have to behave alike, so the same steps run on both with
// the names of their children passed in.
TEST_F(HeadUpDisplaysTest, ATapTranslatesWhatIsSaidAndAnotherSaysItAgain) {
    int replays = 0;
    dispatcher.AddListener(AdvEvent::PLAY_LAST_AUDIO, Callback<void()>::Of([&] { ++replays; }));
    SubtitleVO line;
    line.text = "Here I am!";
    // Clears the line before it is set again. The English text is the same each time, so without
    // that a new translation could be taken for the line that is already there.
    const auto say = [&](const std::string& translation) {
        line.translation = translation;
        model.ClearSubtitle();
        model.SetSubtitleVoice(line);
        app.Step();
    };
    // Goes from English to the translation and back with the same button, then tries an empty
    // translation and one equal to the line. In both of these the button must be gone. The ASSERT
    // in here only leaves the lambda, not the whole test.
    const auto check = [&](const Object& bubble, const char* message, const char* replay) {
        const Object &button = *bubble.Child("Translate"), &translation = *bubble.Child("Translation");
        say("¡Aquí estoy!");
        ASSERT_TRUE(button.IsActive());
        EXPECT_FALSE(translation.IsActive());
        button.Get<Button>()->Click();
        EXPECT_TRUE(translation.IsActive());
        EXPECT_EQ(translation.Get<Label>()->Text(), "¡Aquí estoy!");
        button.Get<Button>()->Click();
        EXPECT_TRUE(bubble.Child(message)->IsActive() && !translation.IsActive());
        for (const char* same : {"", "Here I am!"}) {
            say(same);
            EXPECT_FALSE(button.IsActive()) << "there is nothing to translate: " << same;
        }
        model.SetShowReplay(true);
        bubble.Child(replay)->Get<Button>()->Click();
        // Reads the count and sets it back to 0 in one go, so the second bubble starts from
        // nothing.
        EXPECT_EQ(std::exchange(replays, 0), 1);
    };
    check(*Screen("Subtitle").Child("Line"), "Text", "Replay");

    const Object& prompt = Prompt(line.text);
    // Time for the popup to come in before its buttons are used.
    app.Run(0.5);
    check(*prompt.Child("Out/In/Bubble"), "Message", "Sound/Replay");
}

// The translation can change while it is being read. The bubble takes over the new words without
// another tap, and if they equal the English line, both the words and the button go.
TEST_F(HeadUpDisplaysTest, ALinesTranslationFollowsThePlayersLanguage) {
    const Object& bubble = *Screen("Subtitle").Child("Line");
    SubtitleVO line;
    line.text = "Here I am!";
    line.translation = "¡Aquí estoy!";
    model.SetSubtitleVoice(line);
    app.Step();
    const Object &button = *bubble.Child("Translate"), &translation = *bubble.Child("Translation");
    button.Get<Button>()->Click();
    globals.Set(Vars::Adventure::Current::TRANSLATION, std::string("Me voilà !"));
    EXPECT_TRUE(translation.IsActive());
    EXPECT_EQ(translation.Get<Label>()->Text(), "Me voilà !");
    globals.Set(Vars::Adventure::Current::TRANSLATION, line.text);
    EXPECT_FALSE(translation.IsActive() || button.IsActive()) << "there is nothing to translate";
    line.text = "Where are you?";
    // The last line was being read in translation. That choice belongs to the line and must not
    // carry over to the next one.
    model.SetSubtitleVoice(line);
    EXPECT_TRUE(button.IsActive() && !translation.IsActive()) << "the next line is read in English first";
}

// Here nobody taps: the popup keeps its English message, and the subtitle's text stands below it
// whenever the two differ.
TEST_F(HeadUpDisplaysTest, WhatTheGameItselfSaysStandsThereInBothLanguages) {
    const std::string english = "Look around!";
    const Object& prompt = Prompt(english);
    app.Run(0.5);
    const Object& translation = *prompt.Child("Out/In/Bubble/Translation");
    for (const char* text : {"¡Mira!", "Look around!", "Regarde !"}) {
        model.SetSubtitleText(text);
        // One side is a std::string, so the characters are compared and not the pointers.
        EXPECT_EQ(translation.IsActive(), text != english) << text;
    }
    EXPECT_EQ(translation.Get<Label>()->Text(), "Regarde !");
}

// A player who confirms line after line shouldn't have to look for the button. For each window and
// reading direction, a short and a long line are each measured with and without their translation,
// which makes four measurements that must all give the same place.
TEST_F(HeadUpDisplaysTest, TheNextLinesButtonIsWhereTheLastOneWas) {
    const char* const lines[] = {"Hello!",
                                 "Walk with the keys W, A, S and D, or tap the ground. Turn with the arrow keys. "
                                 "Look on the benches near the fountain, and then in the café."};
    SubtitleVO line;
    line.translation =
        "Marche avec les touches Z, Q, S et D, ou touche le sol. Tourne avec les flèches. Regarde sur les "
        "bancs, près de la fontaine.";
    for (const TextAlignment alignment : {TextAlignment::Left, TextAlignment::Right})
        for (const auto& [width, height] : {std::pair{1280, 720}, {960, 720}, {640, 1100}}) {
            globals.Set(Prefs::nativeTextAlignment, int(alignment));
            engine::Screen::Instance().Resize(width, height);
            // Begins empty for every window, since the place may differ from one size to another.
            // As a set it keeps equal places only once, so a size of 1 means the button didn't
            // move.
            std::set<std::pair<int, int>> places;
            for (const char* text : lines) {
                line.text = text;
                Object& prompt = Prompt(text);
                model.ClearSubtitle();
                model.SetSubtitleVoice(line);
                // The first pass measures the line in English and then taps Translate; the second
                // measures it with the translation shown. Its own tap at the end has no effect on
                // the result.
                for (int tap = 0; tap < 2; ++tap) {
                    app.Run(0.5);
                    const Vec3 place = prompt.Get<ConfirmView>()->confirmButton->Get<Widget>()->WorldCenter();
                    const Vec3 inUnits = root.ToLocal(place);
                    // Rounded to whole units, so that tiny differences in the layout's arithmetic
                    // don't count as a move.
                    places.emplace(int(std::lround(inUnits.x)), int(std::lround(inUnits.y)));
                    prompt.Child("Out/In/Bubble/Translate")->Get<Button>()->Click();
                }
                // The popup goes before the next one is made, so that only one is ever laid out.
                DestroyNow(&prompt);
            }
            EXPECT_EQ(places.size(), 1) << width;
        }
}

// The text that is set contains no line breaks, so any found in the label were put in when it was
// fitted to the bubble. One sentence has to fit without a break, while twice the sentence must be
// broken.
TEST_F(HeadUpDisplaysTest, ALineInArabicIsAsWideAsItsBubble) {
    const std::string line = "الكلمات التي تصبح خضراء صحيحة الآن.";
    const Object& prompt = Prompt(line);
    app.Run(0.5);
    EXPECT_EQ(std::ranges::count(prompt.Get<ConfirmView>()->message->Text(), '\n'), 0);
    prompt.Get<ConfirmView>()->SetMessage(line + " " + line);
    app.Run(0.5);
    EXPECT_GT(std::ranges::count(prompt.Get<ConfirmView>()->message->Text(), '\n'), 0);
}

TEST_F(HeadUpDisplaysTest, TheFlagsArrowPointsTheWayThatThePlayerReads) {
    // Set before the template is loaded, so the badge meets the right-to-left setting from the
    // start.
    globals.Set("prefs.nativeTextAlignment", int(TextAlignment::Right));
    Object& badge = *Screen("QuestIcons").Child("Bar/Templates/Icon/Badges/Updated");
    // Taken out of the templates and switched on by hand, since no quest has been updated that
    // would show one.
    badge.SetParent(&root);
    badge.SetActive(true);
    app.Step();
    EXPECT_EQ(badge.Child("Sign")->Get<Sprite>()->GetFlip(), Sprite::Flip::Horizontal);
}

// A hint lasts for more than 4 and at most 6. Shown again at 4, it is still there at 8, which is 4
// after the second call, and is gone at 10.
TEST_F(HeadUpDisplaysTest, AHintStaysForAMoment) {
    globals.Set("runtime.adv.ui.exploring", true);
    globals.Set(StringTable::KeyOf("how"), "Like this.");
    const auto& view = *Screen("Hint").Get<HintView>();
    HintView::Show("how");
    EXPECT_TRUE(view.card->IsActive());
    EXPECT_EQ(view.label->Text(), "Like this.");
    app.Run(4);
    HintView::Show("how");
    app.Run(4);
    EXPECT_TRUE(view.card->IsActive()) << "it began anew";
    app.Run(2);
    EXPECT_FALSE(view.card->IsActive());
    // Exploring stops and starts again, as it does around a talk. That must not bring back a hint
    // whose time is over.
    for (const bool isFree : {false, true}) globals.Set("runtime.adv.ui.exploring", isFree);
    EXPECT_FALSE(view.card->IsActive()) << "there is none after a talk";
}

// When the tags are switched off, only the hint that speaks about them is cleared; one about
// something else stays.
TEST_F(HeadUpDisplaysTest, TheHintAboutTheTagGoesWithIt) {
    Screen("TouchTags");
    for (const auto& [hint, left] : {std::pair{"tags_end", ""}, {"how_to_look", "how_to_look"}}) {
        globals.Set("runtime.touchtag.enabled", true);
        HintView::Show(hint);
        globals.Set("runtime.touchtag.enabled", false);
        EXPECT_EQ(globals.Get<std::string>(HintView::HINT), left);
    }
}

TEST_F(HeadUpDisplaysTest, AHintLeavesTheButtonsFree) {
    globals.Set("runtime.adv.ui.exploring", true);
    // The buttons need a tag to look for and the tag system switched on in the config; with either
    // missing there could be nothing for the hint to avoid.
    globals.Set("runtime.adv.available_tags", Share(Set<std::string>{"tree"}));
    globals.Set("sheet.config.show_tag_system.value", true);
    for (const char* buttons : {"WordSwitch", "TouchTags"}) Screen(buttons);
    const Widget& card = *Screen("Hint").Get<HintView>()->card->Get<Widget>();
    HintView::Show("how");
    for (const auto& [width, height] : {std::pair{1280, 720}, {960, 720}, {640, 1100}}) {
        engine::Screen::Instance().Resize(width, height);
        app.Step();
        // Just the two buttons count as places. The hint's own card must not be among them, or it
        // would be found to lie under itself.
        EXPECT_EQ(HudPart::Places().size(), 2);
        EXPECT_FALSE(HudPart::Hides(HudPart::Places(), card)) << width << " x " << height;
    }
}

// Brings up the displays that can be there together during a search, in six windows from wide to
// tall, and checks each against all the others.
TEST_F(HeadUpDisplaysTest, NothingLiesOnAnotherWhileThePlayerLooksForAThing) {
    LoadGoals({Row{{"action_name", "delay"}, {"param1", "1"}}}, "PLAYER(player_spot)", "ACCURACY");
    globals.Set("runtime.adv.ui.exploring", true);
    globals.Set("runtime.adv.available_tags", Share(Set<std::string>{"tree"}));
    globals.Set("sheet.config.show_tag_system.value", true);
    Screen("PlayModes").Add<SpeedAccuracyModView>();
    for (const char* part : {"WordMeter", "WordSwitch", "TouchTags", "Search"}) Screen(part);
    const Widget& hint = *Screen("Hint").Get<HintView>()->card->Get<Widget>();
    // The play mode's bar isn't shown before the model has been loaded, so without this event it
    // would be left out of the check.
    dispatcher.Dispatch(AdvEvent::MODEL_LOAD_COMPLETE);
    globals.Set("runtime.touchtag.enabled", true);
    globals.Set(SearchView::SOUGHT, std::string("Trouve ton portefeuille"));
    HintView::Show("how");
    for (const auto& [width, height] :
         {std::pair{1600, 720}, {1280, 720}, {1024, 768}, {960, 720}, {640, 1100}, {420, 860}}) {
        engine::Screen::Instance().Resize(width, height);
        app.Run(0.1);
        const auto parts = root.GetAllBelow<HudPart>();
        EXPECT_GE(parts.size(), 6);
        EXPECT_FALSE(HudPart::Hides(HudPart::Places(), hint)) << width;
        for (const HudPart* part : parts) {
            // A part is switched off while it is checked, because it would otherwise be among the
            // places and hide itself. It is switched on again for the turn of the next one.
            part->object().SetActive(false);
            EXPECT_FALSE(HudPart::Hides(HudPart::Places(), *part->Get<Widget>())) << part->Name() << " at " << width;
            part->object().SetActive(true);
        }
    }
}

// The counter must not run ahead of the words: it stays at the old number while they float and
// changes when they arrive. The numbers go 2, then 5 after three words, 6 after one more, 8 after
// two and 9 after the last.
TEST_F(HeadUpDisplaysTest, NewWordsFloatToTheCounterAndAreCounted) {
    const auto counted = Share(Dictionary<std::string, int>{{"a", 1}, {"b", 1}});
    globals.Set(Progress::Words::dict, counted);
    // The meter has two counters, and this switch decides which of them is on. The one found below
    // is the one for when the indicators are off; the test looks for the other at its end.
    model.SetShowGoalIndicators(false);
    Object& meter = Screen("WordMeter");
    const auto& counter = *meter.GetBelow<WordCounterView>();
    EXPECT_EQ(counter.currentCount, 2);
    // Does what a finished task does: adds the words to the saved dictionary, names the new ones
    // in the list and starts the show. The dictionary is a shared one changed in place, so it is
    // set again to announce the change.
    const auto play = [&](const List<std::string>& words) {
        for (const std::string& word : words) ++(*counted)[word];
        globals.Set(Progress::Words::list, Share(words));
        globals.Set(Progress::Words::dict, counted);
        WordMeter::Instance().PlayWordList();
    };
    play({"c", "d", "e"});
    EXPECT_TRUE(meter.GetBelow<WordMeterWordListView>()->wordGrid->object().Child("d"));
    app.Run(0.1);
    // Shortly after the start the words are on their way, so the state is ADDING and the count is
    // still the old one.
    EXPECT_EQ(globals.Get<WordMeter::State>(Progress::Words::state), WordMeter::State::ADDING);
    EXPECT_EQ(counter.currentCount, 2);
    app.Run(5);
    EXPECT_EQ(counter.currentCount, 5);
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty()) << "each was counted when it came";

    // The second ones come before the first ones have gone, and wait no less.
    play({"f"});
    app.Run(1.3);
    play({"g", "h"});
    EXPECT_EQ(counter.currentCount, 6);
    // This is 1.8 after "f" but only 0.5 after "g" and "h". They need their own full time and must
    // not be counted along with the earlier word.
    app.Run(0.5);
    EXPECT_EQ(counter.currentCount, 6);
    app.Run(5.5);
    EXPECT_EQ(counter.currentCount, 8);
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
    const Object& line = meter.GetBelow<WordMeterWordListView>()->wordGrid->object();
    // Words that have been counted are removed, otherwise the line would grow with every show.
    EXPECT_EQ(line.ChildCount(), 0);
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());

    // In a window that was turned they come where they did.
    const Vec3 place = line.LocalPosition();
    engine::Screen::Instance().Resize(640, 1100);
    play({"i"});
    app.Run(5);
    EXPECT_EQ(counter.currentCount, 9);
    EXPECT_EQ(line.LocalPosition(), place);

    // The other counter was off meanwhile.
    model.SetShowGoalIndicators(true);
    app.Run(1);
    // Looked up anew, since the switch has changed which counter is on. It missed all the words
    // and must still show the saved total.
    EXPECT_EQ(meter.GetBelow<WordCounterView>()->currentCount, 9);
}

TEST_F(HeadUpDisplaysTest, TheCounterShowsFourDigits) {
    auto& counter = *Screen("WordCounter").Get<WordCounterView>();
    // Each digit is a strip that is moved by 48 units per number, so the position tells what can
    // be read: at y = 336 it is 336 / 48 = 7. The strips are read from thousands to ones.
    const auto shown = [&] {
        std::string digits;
        for (const auto& digit :
             {counter.thousandsCounter, counter.hundredsCounter, counter.tensCounter, counter.onesCounter})
            digits += std::to_string(std::lround(digit->object().LocalPosition().y / 48) % 10);
        return digits;
    };
    // Smaller numbers are filled up with zeros, and of a larger one only the last four digits are
    // left: 12345 reads 2345.
    for (const auto& [count, digits] : {std::pair(7, "0007"), std::pair(1234, "1234"), std::pair(12345, "2345")}) {
        counter.SetScore(count);
        app.Run(3);
        EXPECT_EQ(shown(), digits) << count;
    }
}

// Goes through the accuracy bar first and then through the speed bar. Their stars work the
// opposite way: right answers earn them, and passing time takes them away.
TEST_F(HeadUpDisplaysTest, APlayModeHasItsBar) {
    LoadGoals({Row{{"action_name", "delay"}, {"param1", "1"}}}, "PLAYER(player_spot)", "ACCURACY");
    Object& modes = Screen("PlayModes");
    auto& view = modes.Add<SpeedAccuracyModView>();
    const auto& e = *modes.Get<AdventureModElements>();
    app.Step();
    globals.Set("runtime.adv.ui.exploring", true);
    EXPECT_FALSE(e.accuracyContainer->IsActive());
    ActivityState& state = *model.activityState;
    state.SetNumberOfQuestions(10);
    // Five of ten fill half the bar. The second star stands at that half and is just reached, the
    // third at nine tenths isn't.
    for (int i = 0; i < 5; ++i) state.IncTotalCorrect();
    dispatcher.Dispatch(AdvEvent::MODEL_LOAD_COMPLETE);
    EXPECT_TRUE(e.accuracyContainer->IsActive());
    EXPECT_FALSE(e.speedContainer->IsActive());
    EXPECT_EQ(e.accuracyLabel->Text(), "5/10");
    EXPECT_EQ(e.accuracybar->Value(), 0.5f);
    EXPECT_TRUE(e.accStar2->IsEnabled());
    EXPECT_FALSE(e.accStar3->IsEnabled());
    // The bar is 371 wide and begins at 59, so its half is at 59 + 185.5 = 244.5.
    EXPECT_NEAR(e.accStar2->object().LocalPosition().x, 59 + 185.5f, 0.01f);
    app.Step();
    // A bar that fills from the right has its stars there too, whichever way the window is turned.
    const auto along = [&](const Ref<Sprite>& star) {
        const auto bar = e.accuracybar->Get<Widget>()->Corners();
        return (star->WorldCenter().x - bar[0].x) / (bar[3].x - bar[0].x);
    };
    // The mirrored round comes first, so the bars are left filling from the left, which the later
    // check of the third speed star's place relies on.
    for (const bool isMirrored : {true, false}) {
        globals.Set("prefs.nativeTextAlignment", isMirrored ? 3 : 1);
        EXPECT_EQ(e.accuracybar->Direction(), isMirrored ? BarDirection::RightToLeft : BarDirection::LeftToRight);
        // Returns to the first size at the end, to see that turning the window back also puts the
        // stars back.
        for (const auto& [width, height] : {std::pair{1280, 720}, {640, 1100}, {1280, 720}}) {
            engine::Screen::Instance().Resize(width, height);
            app.Run(0.1);
            EXPECT_NEAR(along(e.accStar1), isMirrored ? 0.9f : 0.1f, 0.001f) << width;
            EXPECT_NEAR(along(e.accStar3), isMirrored ? 0.1f : 0.9f, 0.001f) << width;
        }
    }

    // One star takes a tenth of these, which is less than one.
    state.clearModState();
    state.SetNumberOfQuestions(6);
    view.UpdateStars();
    // A tenth of six is 0.6. If that were cut down to 0, no right answer at all would earn a star;
    // the first right answer is more than 0.6 and does.
    EXPECT_FALSE(e.accStar1->IsEnabled());
    state.IncTotalCorrect();
    view.UpdateStars();
    EXPECT_TRUE(e.accStar1->IsEnabled());

    state.SetActiveMod("SPEED");
    // The limits in minutes for three, two and one star. They are set before the state is handed
    // to the view, which places the stars by them.
    state.speedMods = {1, 2, 3};
    state.StartSpeedTimer();
    view.setState(model.activityState);
    EXPECT_TRUE(e.speedContainer->IsActive());
    const auto row = [](const Object& bar) { return bar.Get<Widget>()->WorldCenter().y; };
    EXPECT_EQ(row(*e.speedContainer), row(*e.accuracyContainer)) << "above it would be an empty one";
    // The bar runs empty over the 3 minutes of the last limit. The third star is lost after 1
    // minute, when two thirds are left, so it stands at 59 + 371 * 2 / 3, about 306.3.
    EXPECT_NEAR(e.speedStar3->object().LocalPosition().x, 59 + 371 * 2 / 3.f, 0.01f);
    *state.measuredSince -= 61;
    // Moving the start of the clock back saves waiting: 61 seconds is just past the first limit,
    // so the third star is gone and the second is still there.
    view.UpdateStars();
    EXPECT_FALSE(e.speedStar3->IsEnabled());
    EXPECT_TRUE(e.speedStar2->IsEnabled());
    EXPECT_EQ(e.speedLabel->Text(), "01:01");
    *state.measuredSince -= 120;
    // Now 61 + 120 = 181 seconds have gone by, one more than the last limit of 180. The last star
    // is lost and the bar must stop at 0 and not go below it.
    view.UpdateStars();
    EXPECT_FALSE(e.speedStar1->IsEnabled());
    EXPECT_EQ(e.speedBar->Value(), 0);
}

// Three things act on the volume: ducking, loading and the player's setting. Ducking is a factor,
// 0.8 * 0.5 = 0.4, while the volume for loading is taken as it stands, 0.1 and not 0.08. The
// setting goes before both.
TEST_F(HeadUpDisplaysTest, AmbientSoundsKeepToThePlayersSettings) {
    model.configValues.loading_ambient_volume = 0.1f;
    model.configValues.ducked_ambient_volume = 0.5f;
    Object& birds = Object::New("birds");
    auto& source = birds.Add<AudioSource>();
    source.volume = 0.8f;
    birds.Add<AmbientAudioView>().fadeTime = 1;
    // Runs longer than the fade time of 1, so what it returns is the volume at which the sound
    // comes to rest.
    const auto settled = [&] {
        app.Run(1.2, 0.02);
        return source.volume;
    };
    EXPECT_FLOAT_EQ(settled(), 0.8f);
    dispatcher.Dispatch(AdvEvent::FADE_OUT_AMBIENT);
    app.Run(0.1, 0.02);
    // The speed is that of a fade through the whole 0.8 in 1 second, so 0.1 seconds take 0.08
    // away. Had the way to 0.4 been spread over the second, it would be 0.04, which is outside the
    // tolerance.
    EXPECT_NEAR(source.volume, 0.8f - 0.08f, 0.02f);
    EXPECT_FLOAT_EQ(settled(), 0.4f);
    dispatcher.Dispatch(AdvEvent::FADE_IN_AMBIENT);
    EXPECT_FLOAT_EQ(settled(), 0.8f);

    LoadingService::Instance().Show();
    EXPECT_FLOAT_EQ(settled(), 0.1f);
    LoadingService::Instance().Hide();
    EXPECT_FLOAT_EQ(settled(), 0.8f);
    globals.Set(Prefs::sfxEnabled, false);
    EXPECT_EQ(settled(), 0);
    LoadingService::Instance().Show();
    EXPECT_EQ(settled(), 0);
    LoadingService::Instance().Hide();
    EXPECT_EQ(settled(), 0) << "the player wants none";
    // Ducked while it is silent. Nothing can be heard of it yet, but it has to be remembered, so
    // that the sound comes back at 0.4 and not at 0.8.
    dispatcher.Dispatch(AdvEvent::FADE_OUT_AMBIENT);
    EXPECT_EQ(settled(), 0);
    globals.Set(Prefs::sfxEnabled, true);
    EXPECT_FLOAT_EQ(settled(), 0.4f);
}

// The word follows a point in the scene. It leaves the picture when the point is behind the
// camera, stays readable at the upper edge, and steps aside for other parts of the display.
TEST_F(HeadUpDisplaysTest, ATouchedThingsWordStandsOverTheTouch) {
    Object& eye = Object::New("Camera");
    eye.SetTag("MainCamera");
    eye.Add<Camera>();
    // The last two parts of this key are the id and the state that are set below; together they
    // choose the word that is shown.
    globals.Set("sheet.lexicon.tree.w", std::string("tree"));
    Object& tags = Screen("TouchTags");
    // The word is still switched off at this point, and passing true lets the search find it all
    // the same.
    Object& word = tags.GetBelow<TouchTagView>(true)->object();
    globals.Set("runtime.touchtag.enabled", true);
    EXPECT_FALSE(word.IsActive());
    globals.Set("runtime.touchtag.state", std::string("w"));
    globals.Set("runtime.touchtag.id", std::string("tree"));
    dispatcher.Dispatch("SHOW_TOUCH_TAG");
    globals.Set("runtime.touchtag.3dpos", Vec3(0, 0, 5));
    app.Step();
    EXPECT_TRUE(word.IsActive());
    EXPECT_NEAR(word.LocalPosition().x, 0, 1);
    EXPECT_EQ(word.GetBelow<Label>()->Text(), "tree");
    eye.SetLocalEuler({0, 180, 0});
    app.Step();
    EXPECT_LT(word.LocalPosition().x, -640) << "it is behind the camera";
    eye.SetLocalEuler({});
    app.Step();
    EXPECT_NEAR(word.LocalPosition().x, 0, 1);
    eye.SetLocalEuler({29, 0, 0});
    app.Step();
    const UiRoot& screen = *word.GetAbove<UiRoot>();
    // Looking down moves the point towards the upper edge. The word stops there with its top at
    // the screen's top and isn't cut off.
    EXPECT_NEAR(WidgetBounds(word, screen.object())->Top(), screen.LocalRect().Top(), 1) << "high up, it is still read";

    eye.SetLocalEuler({});
    auto& card = Object::New("card", &tags).Add<Widget>();
    card.object().Add<HudPart>();
    card.SetSize(200, 100);
    const auto& shown = *word.GetBelow<Button>()->Get<Widget>();
    const auto placeOf = [&](const Widget& one) { return *WidgetBounds(one.object(), screen.object()); };
    // The card reaches from x = 0 to 200 and from y = 10 to 110, so it covers the word from above
    // and the short way out is down. At y = -5 it reaches from -55 to 45, and the word goes to the
    // left instead.
    card.object().SetLocalPosition({100, 60, 0});
    app.Step();
    EXPECT_LE(placeOf(shown).Top(), placeOf(card).y + 1) << "it goes down from behind a card above";
    card.object().SetLocalPosition({100, -5, 0});
    app.Step();
    EXPECT_LE(placeOf(shown).Right(), placeOf(card).x + 1) << "and to the left from behind one below";
    // On a screen 1280 wide the card is 1080 wide and reaches from -590 to 490. That leaves 50 on
    // the left, too little for the word, and 150 on the right, where it has to go.
    card.SetSize(int(screen.Width()) - 200, 100);
    card.object().SetLocalPosition({-50, -5, 0});
    app.Step();
    EXPECT_GE(placeOf(shown).x, placeOf(card).Right() - 1) << "but not out of the picture";
    globals.Set("runtime.touchtag.enabled", false);
    EXPECT_FALSE(word.IsActive());
}

// The same button switches the tags on and off, and the list's own Close button switches them off
// too. The store's flag is what both change, so that is what is read.
TEST_F(HeadUpDisplaysTest, TheTagButtonSwitchesOnAndOff) {
    Enter();
    globals.Set("runtime.adv.ui.exploring", true);
    globals.Set("runtime.adv.available_tags", Share(Set<std::string>{"tree"}));
    const Object& tags = Screen("TouchTags");
    const auto isOn = [this] { return globals.Get<bool>("runtime.touchtag.enabled"); };
    const auto press = [&](const char* button) {
        tags.Child(button)->Get<Button>()->Click();
        app.Run(0.1);
    };
    press("Exploring/Button");
    EXPECT_TRUE(isOn());
    press("Exploring/Button");
    EXPECT_FALSE(isOn());
    press("Exploring/Button");
    press("Exploring/List/Close");
    EXPECT_FALSE(isOn());
}

// Each find is kept under the name of the level and of the tag, here
// progress.exploreit.park.tree.found, and goes into the saved progress as soon as it is set in the
// store.
TEST_F(HeadUpDisplaysTest, WhatWasFoundIsSavedForEachPlace) {
    Object& tags = Screen("TouchTags");
    const Object& list = tags.Get<TouchTagListView>()->ListGrid->object();
    const auto items = [&] {
        std::vector<std::string> names;
        for (const Object* item : tags.Get<TouchTagListView>()->ListGrid->Sorted()) names.push_back(item->Name());
        return names;
    };
    globals.Set("runtime.adv.level_name", std::string("park"));
    globals.Set("runtime.adv.available_tags", Share(Set<std::string>{"tree", "bench"}));
    // Given as tree and bench, but listed by name.
    EXPECT_THAT(items(), ElementsAre("bench", "tree"));
    globals.Set("progress.exploreit.park.tree.found", true);
    EXPECT_TRUE(PersistenceModel::main().hasValue("progress.exploreit.park.tree.found"));
    const Object& button = *tags.Child("Exploring/Button");
    // Exploring hasn't been switched on yet, so only the button's own switch is asked and not
    // whether everything above it is on.
    EXPECT_TRUE(button.IsActiveSelf());
    globals.Set("runtime.adv.ui.exploring", true);
    globals.Set("runtime.touchtag.enabled", true);
    Set<std::string> many;
    // With 26 items the list is longer than its window, so there is something to scroll.
    for (char letter = 'a'; letter <= 'z'; ++letter) many.Add(std::string(1, letter));
    globals.Set("runtime.adv.available_tags", Share(std::move(many)));
    const auto* scroll = list.GetAbove<ScrollView>();
    app.Step(0.1);
    EXPECT_NEAR(scroll->Offset().y, 0, 1) << "it begins with the first";
    for (const auto& [found, offset] : {std::pair{"z", 1}, {"a", 0}}) {
        globals.Set("runtime.touchtag.id", std::string(found));
        app.Run(2, 0.05);
        // The offset in the pair stands for a bool: 1 means scrolled far down, as for "z", and 0
        // near the top, as for "a". Going back up shows that the list follows in both directions.
        EXPECT_EQ(scroll->Offset().y > 400, offset) << found << " is in sight: " << scroll->Offset().y;
    }
    globals.Set("runtime.adv.available_tags", Share(Set<std::string>()));
    EXPECT_EQ(list.ChildCount(), 0);
    EXPECT_FALSE(button.IsActiveSelf()) << "there is nothing to look for";
}

// The player is taken only if a destination is registered, it really is the player, and the way
// they are on leads into the area. Each of these is missing in turn before the journey works;
// fades counts the journeys begun.
TEST_F(HeadUpDisplaysTest, ATeleporterLetsThePlayerOutAtItsDestination) {
    LoadGoals({Row{{"action_name", "delay"}, {"param1", "1"}}});
    Object& player = *model.getActorByID("PLAYER")->sceneObject;
    player.SetTag("Player");
    auto& area = Object::New("area").Add<BoxCollider>();
    area.isTrigger = true;
    area.center = {0, 0.5f, 0};
    auto& teleporter = area.object().Add<TeleportView>();
    teleporter.teleportTag = "up";
    const auto goTo = [&](Vec3 place) { model.MoveTo({.actorID = "PLAYER", .position = place}); };
    goTo({0, 1, -0.7f});
    // The collider's callbacks are called by hand, so the test doesn't depend on the physics
    // finding the contact.
    teleporter.OnEnter(*player.Get<Collider>());
    EXPECT_EQ(fades, 0) << "there is nowhere to go";
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1);

    auto& spot = Object::New("up").Add<ArtCodeContract>();
    // The id has to equal the teleporter's tag. Label and id are set before Register(), which
    // enters the spot under them.
    spot.label = ArtLabels::TeleporterDestination;
    spot.id = "up";
    spot.object().SetPosition({4, 1, 9});
    spot.Register();
    teleporter.OnEnter(*model.getActorByID("TOM")->sceneObject->Get<Collider>());
    EXPECT_EQ(fades, 0) << "only the player is taken";
    for (const Vec3& place : {Vec3(0, 0, 0.3f), Vec3(0, 1, 3), Vec3(0, 9, 0)}) {
        goTo(place);
        teleporter.OnEnter(*player.Get<Collider>());
        EXPECT_EQ(fades, 0) << "the way only leads past it, or ends on the floor before it";
    }
    // One may have stood there already.
    goTo({0, 1, -0.7f});
    // Being inside is enough, without having entered just now. This is reported again and again
    // while the player stands there, so the second call must not begin another journey.
    teleporter.OnInside(*player.Get<Collider>());
    teleporter.OnInside(*player.Get<Collider>());
    EXPECT_EQ(fades, 1);
    // The player is moved in the course of the fade, so the new place is checked only after it and
    // one more frame.
    Fade();
    app.Step(0.05);
    EXPECT_NEAR(player.Position().x, 4, 0.1f);
    EXPECT_NEAR(player.Position().z, 9, 0.1f);
}

TEST_F(HeadUpDisplaysTest, ACageGoesWithTheFirstGoalThatNamesIt) {
    Object& cage = Object::New("cage");
    cage.Add<CageView>().id = "gate";
    app.Step();
    const auto goal = std::make_shared<GoalVO>();
    // The event can come without a goal. The empty pointer has the goal's type, so that listeners
    // get the kind of argument they expect.
    dispatcher.Dispatch(AdvEvent::MODEL_GOAL_COMPLETED, std::shared_ptr<GoalVO>());
    // This goal has no boundary yet. It mustn't open the cage, and only naming the cage's id in
    // the next step does.
    dispatcher.Dispatch(AdvEvent::MODEL_GOAL_COMPLETED, goal);
    EXPECT_TRUE(cage.IsActive());
    goal->boundary = "gate";
    dispatcher.Dispatch(AdvEvent::MODEL_GOAL_COMPLETED, goal);
    EXPECT_FALSE(cage.IsActive());
}

// The scale is the one with which the largest side fits the target: a box of 2 x 4 x 1 in a cube
// of 1 gets 1 / 4 = 0.25.
TEST_F(HeadUpDisplaysTest, ThingsOfAnySizeFit) {
    const auto fit = [&](Vec3 size, Vec3 target = Vec3::One()) {
        Object& thing = Object::New("thing");
        thing.SetPosition({3, 4, 5});
        auto& mesh = thing.Add<MeshRenderer>();
        mesh.mesh = Mesh::Box(size);
        const auto [scale, offset] = ObjectScaleService::GetScale(target, thing);
        // Measuring the thing must leave it where it was.
        EXPECT_EQ(thing.Position(), Vec3(3, 4, 5));
        return scale.x;
    };
    EXPECT_FLOAT_EQ(fit({2, 4, 1}), 0.25f);
    // A side of 0 is left out, as dividing by it would give no usable scale. The largest of the
    // others is 2, so the result is 1 / 2.
    EXPECT_FLOAT_EQ(fit({2, 0, 1}), 0.5f) << "a flat one goes by its other sides";
    // With no mesh there is nothing to measure, and the scale stays at 1.
    EXPECT_EQ(ObjectScaleService::GetScale(Vec3::One(), Object::New("nothing")).scale, Vec3::One());
}

}  // namespace
