/*
 * Drives the tutorial's highlights through direct calls, lists of words, the widget registry and
 * console commands, and checks what they leave behind. The fixture listens to six events of the
 * dispatcher and notes their names in the order they come, so a test acts, takes the list and
 * compares it. Taking empties the list, which is why tests take it once more after their
 * preparations. A failure shows up either as a line in the log or as an exception, and the tests
 * tell the two apart.
 */
#include "game/ui/tutorial/tutorial_service.h"

#include "game/core/console/console_service.h"
#include "game/core/console/shell.h"
#include "game/core/modules/loading_service.h"
#include "game/ui/input/button_press_view.h"
#include "game/ui/tutorial/tutorial_model.h"
#include "game/ui/tutorial/tutorial_service_event.h"
#include "game/ui/widget_service.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class TutorialServiceTest : public ViewsTest {
public:
    using Args = TutorialService::Args;
    template <class T>
    using Ref = engine::Ref<T>;

    TutorialServiceTest() {
        // The callback outlives the loop, so it copies the view; the view points at a string
        // literal and stays valid.
        for (const std::string_view event :
             {"ARROW", "PARTICLES", "MODAL", "LABEL", "PRESS", "BLOCK_CLICKS_CHANGED"})
            dispatcher.AddListener(event, Callback<void()>::Of([this, event] { events.emplace_back(event); }));
        // ClearOnPress needs this area: a widget without one gets an error and no press view, as
        // the end of the press test shows.
        widget.object().Add<TouchArea>();
        // The id is "play" while the object is called "Play", so a test can tell an id from a
        // name.
        registry.Add("play", widget);
    }
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }
    template <class Settings>
    const Settings* SettingsOf(HighlightStyle style) {
        // Null stands for two cases: the widget has no highlight of this style, or its settings
        // hold another type than the one asked for.
        const HighlightSettings* settings = tutorial.highlights(style).Find(widget);
        return settings ? std::get_if<Settings>(settings) : nullptr;
    }

    std::vector<std::string> events;
    TutorialService& tutorial = TutorialService::Instance();
    WidgetService& registry = WidgetService::Instance();
    Widget& widget = Make("Play");
};

TEST_F(TutorialServiceTest, AnIdLetsGoOfItsWidgetAndItsHighlights) {
    Widget& other = Make("Other");
    tutorial.AddHighlight(HighlightStyle::ARROW, widget);
    tutorial.AddHighlight(HighlightStyle::LABEL, widget);
    // Empties the list so that the checks below see only what a removal raises.
    TakeEvents();

    // Neither call may do anything: the first names a widget that doesn't own the id, the second
    // an id that differs in its capital letter.
    registry.Remove("play", other);
    registry.Remove("Play");
    EXPECT_EQ(registry.Get("play"), &widget);
    EXPECT_THAT(TakeEvents(), IsEmpty());

    // With the right owner the id goes and takes the widget's highlights along. One event comes
    // for each style that held it, ARROW before LABEL, and none for the other styles.
    registry.Remove("play", widget);
    EXPECT_FALSE(registry.Contains("play"));
    EXPECT_THAT(TakeEvents(), ElementsAre("ARROW", "LABEL"));

    // Who is replaced keeps its highlights, and so does everybody when all ids go.
    registry.Add("play", widget);
    tutorial.AddHighlight(HighlightStyle::ARROW, widget);
    registry.Add("play", other);
    EXPECT_EQ(registry.Get("play"), &other);
    registry.Clear();
    EXPECT_FALSE(registry.Get("play").IsSet());
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).Has(widget));
}

TEST_F(TutorialServiceTest, ADestroyedWidgetCanStillBeRemoved) {
    tutorial.AddHighlight(HighlightStyle::MODAL, widget);
    // Made while the widget lives, so that a handle to a destroyed widget can be passed in further
    // down.
    const engine::Ref<Widget> gone = widget;
    DestroyNow(&widget.object());
    TakeEvents();
    // The id outlives the object. Removing it has to drop the highlight of a widget that is
    // already destroyed, and the MODAL event shows that this happens here, since earlier events
    // were taken just before.
    registry.Remove("play");
    EXPECT_THAT(TakeEvents(), ElementsAre("MODAL"));
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::MODAL).empty());

    // A handle to a destroyed widget counts as null: both calls log the same error and raise no
    // event.
    tutorial.AddHighlight(HighlightStyle::MODAL, gone);
    tutorial.AddHighlight(HighlightStyle::MODAL, nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Trying to highlight null widget", "Trying to highlight null widget"));
    EXPECT_THAT(TakeEvents(), IsEmpty());
}

TEST_F(TutorialServiceTest, AListenerThatFailsKeepsNoHighlightAndNoBlockedClicks) {
    Widget& other = Make("Other");
    registry.Add("other", other);
    // The trouble starts at ARROW; PRESS is there to show that the other style is cleaned up as
    // well.
    for (const HighlightStyle style : {HighlightStyle::ARROW, HighlightStyle::PRESS}) {
        tutorial.AddHighlight(style, widget);
        tutorial.AddHighlight(style, other);
    }
    // A menu that closes inside the event takes its widget away: raising the event again fails.
    dispatcher.AddListener("ARROW", Callback<void()>::Of([this] { registry.Remove("other"); }));
    // Remove raises ARROW, the listener removes "other", and that removal needs ARROW again while
    // it is still running, which throws. Afterwards both widgets must be out of both lists, the
    // one removed here and the one the listener took.
    EXPECT_ANY_THROW(tutorial.Remove(widget));
    EXPECT_FALSE(registry.Contains("other"));
    for (const HighlightStyle style : {HighlightStyle::ARROW, HighlightStyle::PRESS})
        EXPECT_TRUE(tutorial.highlights(style).empty());

    tutorial.BlockClicks();
    // Clear raises MODAL before BLOCK_CLICKS_CHANGED, as the next test shows, so this exception
    // comes before the clicks' turn. The flag must be off all the same.
    dispatcher.AddListener("MODAL", Callback<void()>::Of([] { throw std::runtime_error("broken"); }));
    EXPECT_ANY_THROW(tutorial.Clear());
    EXPECT_FALSE(tutorial.blockClicks());
}

TEST_F(TutorialServiceTest, ClearAnnouncesEverythingAndUnblocks) {
    tutorial.BlockClicks();
    // Blocking isn't counted: the second call raises the event again, yet a single Clear ends it.
    tutorial.BlockClicks();
    EXPECT_THAT(TakeEvents(), ElementsAre("BLOCK_CLICKS_CHANGED", "BLOCK_CLICKS_CHANGED"));
    // No highlight was added, and still the events of the styles are raised, in this order, with
    // the one for the clicks last.
    tutorial.Clear();
    EXPECT_THAT(TakeEvents(), ElementsAre("ARROW", "PARTICLES", "MODAL", "LABEL", "PRESS", "BLOCK_CLICKS_CHANGED"));
    EXPECT_FALSE(tutorial.blockClicks());
}

TEST_F(TutorialServiceTest, ScriptsGiveSettingsInWords) {
    // The first word is the command itself, the second the widget's id. Angle and offset may be
    // left out, and the offset is then 0.
    tutorial.Arrow(Args{"highlight", "play"});
    EXPECT_EQ(SettingsOf<ArrowVO>(HighlightStyle::ARROW)->offset, 0);
    tutorial.Arrow(Args{"highlight", "play", "90", "1.5"});
    // Words give degrees, settings keep radians: "90" becomes 90 * 0.017453292, about 1.5708.
    EXPECT_FLOAT_EQ(SettingsOf<ArrowVO>(HighlightStyle::ARROW)->angle, 90 * 0.017453292f);
    EXPECT_EQ(SettingsOf<ArrowVO>(HighlightStyle::ARROW)->offset, 1.5f);
    // Highlighting the same widget again replaces its settings instead of adding a second entry.
    EXPECT_EQ(tutorial.highlights(HighlightStyle::ARROW).size(), 1u);

    tutorial.Particles(Args{"highlight", "play"});
    EXPECT_EQ(SettingsOf<ParticlesVO>(HighlightStyle::PARTICLES)->fill, ParticleFill::FILL);
    tutorial.Particles(Args{"highlight", "play", "EDGE", "CIRCLE"});
    EXPECT_EQ(SettingsOf<ParticlesVO>(HighlightStyle::PARTICLES)->fill, ParticleFill::EDGE);
    EXPECT_EQ(SettingsOf<ParticlesVO>(HighlightStyle::PARTICLES)->shape, ParticleShape::CIRCLE);

    tutorial.Text(Args{"highlight", "play", "45"});
    EXPECT_EQ(SettingsOf<TextBoxVO>(HighlightStyle::LABEL)->text, "<Empty>");
    tutorial.Text(Args{"highlight", "play", "0", "0", "Tap", "here"});
    // Every word is followed by a space, so the joined text ends in one too.
    EXPECT_EQ(SettingsOf<TextBoxVO>(HighlightStyle::LABEL)->text, "Tap here ");
}

TEST_F(TutorialServiceTest, WrongWordsHighlightNothing) {
    using Form = void (TutorialService::*)(const Args&);
    // A wrong number of words is logged with a usage line that repeats the first word; an empty
    // list has no such word and gets a message of its own. A word that can't be read, such as "up"
    // for an angle or "edge" in small letters for a fill, throws instead.
    const struct {
        // Modal and Clear are also called with a bare id below; this pointer type picks the
        // overload that takes Args.
        Form form;
        Args args;
        /// Empty for a failure that reaches the caller.
        std::string error;
    } cases[] = {
        {&TutorialService::Arrow, {}, "TutorialService: Must provide args for arrow"},
        {&TutorialService::Arrow, {"a"}, "Incorrect number of args\nUsage: a [widget name] [angle degrees] [offset]"},
        {&TutorialService::Arrow, {"a", "play", "1", "2", "3"}, "Incorrect number of args\nUsage: a [widget name] [angle degrees] [offset]"},
        {&TutorialService::Arrow, {"a", "play", "up"}, ""},
        {&TutorialService::Arrow, {"a", "play", "1", "far"}, ""},
        {&TutorialService::Particles, {}, "Must provide args to TARN.QRT.Tutorial.TutorialService"},
        {&TutorialService::Particles, {"p", "play", "edge"}, ""},
        {&TutorialService::Particles, {"p", "play", "1"}, ""},
        {&TutorialService::Text, {"t"}, "Incorrect number of args\nUsage: t [widget name] [angle degrees] [offset] [string]"},
        {&TutorialService::Text, {"t", "play", "x", "0", "Tap"}, ""},
        {&TutorialService::Modal, {"m", "play", "play"}, "Incorrect number of args\nUsage: m [widget name]"},
        {&TutorialService::Clear, {}, "TutorialService: Must provide args to clear"},
        {&TutorialService::ShowMenu, {"s", "a", "b"}, "Incorrect number of args\nUsage: s [menu name]"},
        {&TutorialService::ShowMenu, {}, "Must provide args to show menu"},
        {&TutorialService::Arrow, {"a", "nobody"}, "Trying to highlight null widget"},
    };
    for (const auto& [form, args, error] : cases) {
        SCOPED_TRACE(testing::PrintToString(args));
        if (error.empty()) {
            EXPECT_THROW((tutorial.*form)(args), std::invalid_argument);
        } else {
            (tutorial.*form)(args);
            EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(error));
        }
    }
    EXPECT_THAT(TakeEvents(), IsEmpty());
    // An unknown id given directly is a warning, not an error. Three calls leave two warnings, so
    // one of them passes over it in silence.
    tutorial.Modal("nobody");
    tutorial.ClearOnPress("nobody");
    tutorial.Clear("nobody");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Could not find widget: nobody", "Could not find widget: nobody"));
}

TEST_F(TutorialServiceTest, TheFirstPressTakesAllHighlightsAway) {
    tutorial.AddHighlight(HighlightStyle::ARROW, widget);
    // The second call only warns. The tap below raises PRESS beside ARROW although only ARROW was
    // added by hand, so ClearOnPress keeps a highlight of its own.
    tutorial.ClearOnPress("play");
    tutorial.ClearOnPress("play");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Already added the button listener to: play"));
    app.Step();
    TakeEvents();

    Press({});
    EXPECT_THAT(TakeEvents(), IsEmpty());
    // Let go beside it, it isn't pressed.
    Release({600, 300});
    EXPECT_THAT(TakeEvents(), IsEmpty());
    Press({});
    // Switching the widget off forgets the press that has begun, so a release on the same spot
    // doesn't count as a tap.
    widget.object().SetActive(false);
    widget.object().SetActive(true);
    Release({});
    EXPECT_THAT(TakeEvents(), IsEmpty());

    Tap({});
    EXPECT_THAT(TakeEvents(), ElementsAre("ARROW", "PRESS"));
    EXPECT_EQ(widget.Get<ButtonPressView>(), nullptr);

    Widget& untouchable = Make("Untouchable");
    registry.Add("sign", untouchable);
    tutorial.ClearOnPress("sign");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("There is no collider on the widget: sign we can't listen for a press on it!!!"));
    EXPECT_EQ(untouchable.Get<ButtonPressView>(), nullptr);
}

TEST_F(TutorialServiceTest, TheModuleBringsItsCommands) {
    // Shown first, so that Start can be seen to hide it.
    LoadingService::Instance().Show();
    TutorialModel::Instance().Start();
    EXPECT_FALSE(LoadingService::Instance().visible());

    Shell::New()->Queue("tut_arrow play\ntut_particles play EDGE\ntut_text play 0 0 Tap\ntut_modal play\ntut_clear_on_press play\ntut_block_input TRUE");
    // Five of the six lines fill one style each; the sixth blocks the clicks.
    for (const auto& [style, widgets] : tutorial.highlights()) EXPECT_TRUE(widgets.Has(widget)) << int(style);
    EXPECT_TRUE(tutorial.blockClicks());
    // A missing word and one that is no truth value log an error each and leave the block as it
    // was.
    Shell::New()->Queue("tut_block_input\ntut_block_input maybe");
    EXPECT_TRUE(tutorial.blockClicks());
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 2u);
    Shell::New()->Queue("tut_clear play");
    for (const auto& [style, widgets] : tutorial.highlights()) EXPECT_TRUE(widgets.empty()) << int(style);

    // After Quit the line that worked above adds nothing any more.
    TutorialModel::Instance().Quit();
    Shell::New()->Queue("tut_arrow play");
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).empty());
}

}  // namespace
