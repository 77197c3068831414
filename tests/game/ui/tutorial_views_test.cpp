/*
 * Runs the "Tutorial" scene against highlights set in the service and checks what appears: arrows,
 * text boxes, particles, the mask and the layer that blocks clicks. A test changes highlights or
 * widgets, lets the app take a step so that the views catch up, and then reads the objects below
 * the overlay's root. Positions are compared in units from the middle of a 1280 by 720 screen, and
 * reach is tested by asking which object a touch at a point would hit. What is left in the log at
 * the end fails the test, so expected errors must be taken on the way.
 */
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/widget_types.h"
#include "game/ui/pictures/arrow_view.h"
#include "game/ui/pictures/particle_view.h"
#include "game/ui/pictures/render_queue_modifier.h"
#include "game/ui/popups/block_clicks_view.h"
#include "game/ui/popups/modal_view.h"
#include "game/ui/texts/text_view.h"
#include "game/ui/ui_types.h"
#include "game/ui/widget_service.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Size of one unit in the world: 720 units make a height of 2, so a distance of 0.5 is 180 units.
constexpr float kUnit = 2.0f / 720;

/// The scene that ships, over a widget of 400 by 100 units in the middle.
class TutorialViewsTest : public ViewsTest {
public:
    TutorialViewsTest() {
        // The types are registered before the scene that is built from them is loaded.
        RegisterRenderTypes();
        RegisterWidgetTypes();
        RegisterSpaceTypes();
        RegisterUiTypes();
        widget.SetSprite("card");
        widget.object().Add<TouchArea>();
        World::Instance().LoadAdditive("Tutorial").Drop();
        app.Run(0.1);
        overlay = World::Instance().FindByName("_Tutorial_Root");
    }
    // A test that expects a warning, an error or an exception has to take it from the log itself,
    // or it fails here.
    ~TutorialViewsTest() override {
        for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
            EXPECT_THAT(TakeLog(level), IsEmpty());
    }
    Object* Find(const std::string& path) { return overlay->Child(path); }
    /// The only effect at a depth; none when there is none.
    Object* Effect(const std::string& view, const std::string& panel = "Panel at 1") {
        // Two effects give null just as none does, so a test that gets an object also knows that
        // no second one was made.
        Object* found = Find(view + "/" + panel);
        return found && found->ChildCount() == 1 ? found->Children()[0] : nullptr;
    }
    Vec2 UnitsOf(const Object& object) { return object.Position().XY() / kUnit; }
    Object* Touched(Vec2 units) {
        // Tests count from the middle, touches from a corner: {0, 0} becomes {640, 360}. This
        // holds for a screen of 1280 by 720 only.
        const auto hit = TouchEvents::Instance().At(units + Vec2{640, 360});
        return hit ? hit->object.Get() : nullptr;
    }

    TutorialService& tutorial = TutorialService::Instance();
    Sprite& widget = Make<Sprite>("Play");
    Object* overlay = nullptr;
};

// Compares with a tolerance of a tenth of a unit, as positions went through the scale of the world
// and back.
MATCHER_P2(IsAt, x, y, "") { return (arg - Vec2{float(x), float(y)}).Length() < 0.1f; }

TEST_F(TutorialViewsTest, AnArrowFollowsItsWidget) {
    const float up = std::numbers::pi_v<float> / 2;
    // The offset counts in halves of the widget's size, 200 across and 50 up. Angle up with offset
    // 1 gives {0, 50}, the upper edge; half a turn with offset 2 gives {-400, 0}. Missing settings
    // and those of another style both act like angle 0 and offset 1.
    const struct {
        HighlightSettings settings;
        Vec2 place;
        Vec3 away;
    } cases[] = {
        {{}, {200, 0}, {1, 0, 0}},
        {ParticlesVO(), {200, 0}, {1, 0, 0}},
        {ArrowVO{0, 0}, {0, 0}, {1, 0, 0}},
        {ArrowVO{up, 1}, {0, 50}, {0, 1, 0}},
        {ArrowVO{up * 2, 2}, {-400, 0}, {-1, 0, 0}},
    };
    Object* first = nullptr;
    for (const auto& [settings, place, away] : cases) {
        tutorial.AddHighlight(HighlightStyle::ARROW, widget, settings);
        app.Step();
        Object* arrow = Effect("Arrows");
        ASSERT_NE(arrow, nullptr);
        if (!first) first = arrow;
        // New settings move the arrow that is there; they don't make another.
        EXPECT_EQ(arrow, first);
        EXPECT_THAT(UnitsOf(*arrow), IsAt(place.x, place.y));
        // The arrow's own right side points away from the widget, along the angle.
        EXPECT_LT(Distance(arrow->Right(), away), 1e-3f);
    }
    widget.object().SetActive(false);
    app.Step();
    EXPECT_FALSE(first->IsActiveSelf());
    // Moved while hidden: the arrow must be at the new place when it returns. The last settings
    // still hold, so it is 400 to the left and now 100 up.
    widget.object().SetLocalPosition({0, 100, 0});
    widget.object().SetActive(true);
    app.Step();
    EXPECT_TRUE(first->IsActiveSelf());
    EXPECT_THAT(UnitsOf(*first), IsAt(-400, 100));
}

TEST_F(TutorialViewsTest, EffectsOfOneDepthShareAPanelThatGoesWithTheLast) {
    Widget& other = Make<Sprite>("Other");
    tutorial.AddHighlight(HighlightStyle::ARROW, widget);
    tutorial.AddHighlight(HighlightStyle::ARROW, other);
    app.Step();
    ASSERT_NE(Find("Arrows/Panel at 1"), nullptr);
    // Both widgets lie at the same depth, so one panel carries both arrows.
    EXPECT_EQ(Find("Arrows/Panel at 1")->ChildCount(), 2u);
    tutorial.Remove(widget);
    app.Step();
    EXPECT_EQ(Find("Arrows/Panel at 1")->ChildCount(), 1u);
    tutorial.Remove(other);
    app.Step();
    // The panel itself must be gone too, not just stand empty.
    EXPECT_EQ(Find("Arrows")->ChildCount(), 0u);
}

TEST_F(TutorialViewsTest, ADestroyedWidgetTakesItsEffectsAndItsMaskAlong) {
    // One highlight of each style, so every view has something to clean up.
    for (const auto& [style, widgets] : tutorial.highlights()) tutorial.AddHighlight(style, widget);
    app.Step();
    ASSERT_NE(Find("Mask/Blocker"), nullptr);
    DestroyNow(&widget.object());
    // Nobody removes the highlights by hand; the running frames have to notice that the widget is
    // gone.
    app.Run(0.1);
    for (const auto& [style, widgets] : tutorial.highlights()) EXPECT_TRUE(widgets.empty()) << int(style);
    for (const char* view : {"Arrows", "Texts", "Particles", "Mask"}) EXPECT_EQ(Find(view)->ChildCount(), 0u) << view;
}

TEST_F(TutorialViewsTest, AnEffectThatFailsEndsItsWidgetsHighlightsOnly) {
    Widget& other = Make<Sprite>("Other");
    ArrowView& arrows = *Find("Arrows")->Get<ArrowView>();
    tutorial.AddHighlight(HighlightStyle::ARROW, other);
    // This step makes the arrow of the other widget before the prefab is taken away, so only the
    // next arrow fails.
    app.Step();
    arrows.arrowPrefab = nullptr;
    tutorial.AddHighlight(HighlightStyle::LABEL, widget);
    tutorial.AddHighlight(HighlightStyle::ARROW, widget);
    app.Step();
    EXPECT_FALSE(tutorial.highlights(HighlightStyle::ARROW).Has(widget));
    // The text box could have been made, but a failure ends all highlights of its widget, not just
    // the style that failed.
    EXPECT_FALSE(tutorial.highlights(HighlightStyle::LABEL).Has(widget));
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).Has(other));
    // Taken here because the fixture's destructor accepts no leftover errors. One failure leaves
    // one error and one exception, not one for each style.
    const std::vector<std::string> errors = TakeLog(LogLevel::Error);
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_THAT(errors[0], testing::StartsWith("TUTORIAL: Failed to update a highlighted object."));
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
}

TEST_F(TutorialViewsTest, ATextBoxIsTiedToItsWidget) {
    tutorial.AddHighlight(HighlightStyle::LABEL, widget);
    app.Step();
    Object* box = Effect("Texts");
    ASSERT_NE(box, nullptr);
    EXPECT_EQ(box->Child("Text")->Get<Label>()->Text(), "Test text");
    // Without settings the box stands at an angle of 2 radians and a distance of 0.5, which is 180
    // units: about {-75, 164}.
    EXPECT_THAT(UnitsOf(*box), IsAt(180 * std::cos(2.0f), 180 * std::sin(2.0f)));

    // Unlike an arrow's offset, this distance is a length in the world and doesn't depend on the
    // widget's size, hence the factor kUnit.
    tutorial.AddHighlight(HighlightStyle::LABEL, widget, TextBoxVO{"Tap here", std::numbers::pi_v<float> / 2, 200 * kUnit});
    app.Step();
    ASSERT_EQ(Effect("Texts"), box);
    EXPECT_EQ(box->Child("Text")->Get<Label>()->Text(), "Tap here");
    // From the widget's upper edge, pointing down at it, to the box's lower edge.
    const TextElements& elements = *box->Get<TextElements>();
    ASSERT_TRUE(elements.arrowTip && elements.arrowShaft);
    EXPECT_THAT(UnitsOf(*elements.arrowTip), IsAt(0, 50));
    // The picture of the tip points to its left, so its right side looks up when it points down.
    EXPECT_LT(Distance(elements.arrowTip->Right(), Vec3::Up()), 1e-3f);
    const Sprite& shaft = *elements.arrowShaft->Get<Sprite>();
    // The box's middle is 200 units up, so its lower edge is half its height less. With a box 60
    // high and a tip 20 long, edge would be 170, the shaft 170 - 50 - 20 = 100 long and its middle
    // at (170 + 50 + 20) / 2 = 120.
    const float tip = float(elements.arrowTip->Get<Sprite>()->Width()), edge = 200 - float(box->Get<Widget>()->Height()) / 2;
    EXPECT_NEAR(float(shaft.Height()), edge - 50 - tip, 1.1f);
    EXPECT_NEAR(UnitsOf(*elements.arrowShaft).y, (edge + 50 + tip) / 2, 0.1f);

    // On the widget there is no way between them; beside it, it is made anew.
    tutorial.AddHighlight(HighlightStyle::LABEL, widget, TextBoxVO{"Tap here", 0, 0});
    app.Step();
    // The box itself stays; only the two parts of its arrow are taken off, and its references to
    // them become empty.
    EXPECT_FALSE(elements.arrowTip || elements.arrowShaft);
    EXPECT_EQ(box->Child("Tip"), nullptr);
    // A distance of 1.5 is 540 units, far enough for an arrow to fit in between again.
    tutorial.AddHighlight(HighlightStyle::LABEL, widget, TextBoxVO{"Tap here", 0, 1.5f});
    app.Step();
    EXPECT_TRUE(elements.arrowTip && elements.arrowShaft);
}

TEST_F(TutorialViewsTest, ATextBoxStaysOnTheScreen) {
    widget.object().SetLocalPosition({500, 0, 0});
    for (const float angle : {0.0f, 1.0f, 2.0f, 3.0f, 4.0f, 5.0f}) {
        // A distance of 1.2 is 432 units. At angle 0 the box would be centred at 500 + 432 = 932,
        // far beyond the edge at 640, so it has to be pushed back.
        tutorial.AddHighlight(HighlightStyle::LABEL, widget, TextBoxVO{"Tap here", angle, 1.2f});
        app.Step();
        for (const Vec3 corner : Effect("Texts")->Get<Widget>()->Corners()) {
            EXPECT_LE(std::abs(corner.x / kUnit), 640) << angle;
            EXPECT_LE(std::abs(corner.y / kUnit), 360) << angle;
        }
    }
}

TEST_F(TutorialViewsTest, ParticlesCoverTheirWidgetRightAfterIt) {
    tutorial.AddHighlight(HighlightStyle::PARTICLES, widget);
    app.Step();
    Object* effect = Effect("Particles");
    ASSERT_NE(effect, nullptr);
    // Settings left out mean a rectangle's edge here, whereas the command in words starts from
    // FILL.
    EXPECT_EQ(effect->Name(), "RectEdge");
    EXPECT_LT(Distance(effect->LocalScale(), {400, 100, 1}), 0.1f);
    app.Run(0.1);
    const ParticleSystem& particles = *effect->GetBelow<ParticleSystem>();
    // A widget that isn't drawn yet has queue 0, and the comparison below would then say nothing
    // about the order.
    ASSERT_NE(widget.RenderQueue(), 0);
    EXPECT_TRUE(particles.IsEnabled());
    EXPECT_EQ(particles.queue, widget.RenderQueue() + 1);

    // The effect keeps the shape that it was made with.
    tutorial.AddHighlight(HighlightStyle::PARTICLES, widget, ParticlesVO{ParticleFill::FILL, ParticleShape::CIRCLE});
    app.Step();
    EXPECT_EQ(Effect("Particles"), effect);
    // Removed and added again without a step in between, and still the effect is made anew, now
    // with the shape asked for.
    tutorial.Remove(widget);
    tutorial.AddHighlight(HighlightStyle::PARTICLES, widget, ParticlesVO{ParticleFill::FILL, ParticleShape::CIRCLE});
    app.Step();
    EXPECT_EQ(Effect("Particles")->Name(), "CircleFill");
}

TEST_F(TutorialViewsTest, ParticlesOfAWidgetThatWasNeverDrawnStayHidden) {
    Widget& empty = Make("Empty");
    tutorial.AddHighlight(HighlightStyle::PARTICLES, empty);
    app.Run(0.1);
    // The effect exists but stays off: with nothing drawn there is no queue to place it after.
    EXPECT_FALSE(Effect("Particles")->GetBelow<ParticleSystem>()->IsEnabled());
    // A button may be made of pictures that lie below it.
    Make<Sprite>("Face", &empty.object()).SetSprite("card");
    app.Run(0.1);
    EXPECT_TRUE(Effect("Particles")->GetBelow<ParticleSystem>()->IsEnabled());
}

TEST_F(TutorialViewsTest, TheMaskLeavesOnlyTheFirstWidgetInReach) {
    Widget& other = Make<Sprite>("Other");
    other.object().Add<TouchArea>();
    other.object().SetLocalPosition({0, 200, 0});
    // A list of a menu has a panel of its own, higher than the menu's.
    Widget& row = Make<Sprite>("Row", &Object::New("List", &root));
    row.object().Parent()->Add<Panel>().SetDepth(5);
    row.object().Add<TouchArea>();
    row.object().SetLocalPosition({0, -200, 0});
    // Shows that the row can be touched before the mask comes; otherwise the check for "bottom" at
    // the same point would prove nothing.
    EXPECT_EQ(Touched({0, -200}), &row.object());

    tutorial.AddHighlight(HighlightStyle::MODAL, widget);
    tutorial.AddHighlight(HighlightStyle::MODAL, other);
    app.Step();
    EXPECT_EQ(Touched({}), &widget.object());
    // The widget reaches to 200 and 50, so this is just inside its corner; the points below start
    // just outside.
    EXPECT_EQ(Touched({199, 49}), &widget.object());
    // Above and below the widget lie "top" and "bottom"; the corners of the screen belong to
    // "left" and "right". The point {0, 200} is on the second highlighted widget, which is covered
    // all the same.
    const struct {
        Vec2 at;
        const char* name;
    } sides[] = {{{0, 52}, "top"},     {{0, 200}, "top"},     {{0, -52}, "bottom"},    {{0, -200}, "bottom"},
                 {{202, 0}, "right"},  {{639, 359}, "right"}, {{-202, 0}, "left"},     {{-639, -359}, "left"}};
    for (const auto& [at, name] : sides) {
        ASSERT_NE(Touched(at), nullptr) << name;
        EXPECT_EQ(Touched(at)->Name(), name);
    }
    const Widget& top = *Find("Mask/Blocker/top")->Get<Widget>();
    EXPECT_EQ(top.Width(), 401);
    // That is 2 * 1001 = 2002, and the left side is 101 + 4004 = 4105 high. The sides reach far
    // past the screen, so no gap opens at its border.
    EXPECT_EQ(top.Height(), 2 * (360 + 640 + 1));
    EXPECT_EQ(Find("Mask/Blocker/left")->Get<Widget>()->Height(), 101 + 4 * (360 + 640 + 1));
    // Two sides on each other would show as a darker line.
    EXPECT_NEAR(top.Corners()[2].x, widget.Corners()[2].x, 1e-5f);

    // It doesn't follow its widget, but a new screen has everything elsewhere.
    widget.object().SetLocalPosition({50, 0, 0});
    app.Step();
    // The widget now spans -150 to 250, so 230 lies on it, but the opening still ends at 200.
    EXPECT_EQ(Touched({230, 0})->Name(), "right");
    // One pixel more is enough to have the mask laid out again.
    Screen::Instance().Resize(1280, 721);
    app.Step();
    EXPECT_EQ(Touched({230, 0}), &widget.object());
    // Touched counts on half a height of 360, so the old size has to come back before the next
    // checks.
    Screen::Instance().Resize(1280, 720);

    tutorial.Remove(widget);
    app.Step();
    // With the first widget gone the opening passes to the next one in the list.
    EXPECT_EQ(Touched({0, 200}), &other.object());
    tutorial.Remove(other);
    app.Step();
    EXPECT_EQ(Find("Mask")->ChildCount(), 0u);
}

TEST_F(TutorialViewsTest, TheMaskFollowsTheRoundedCornersOfAButton) {
    // A button of several pictures lies where its face does.
    Widget& whole = Make("Whole");
    whole.SetSize(200, 100);
    Sprite& face = Make<Sprite>("Face", &whole.object());
    face.SetSize(200, 100);
    face.SetSprite("card");
    whole.object().Add<Button>().target = face;
    // The casts give both entries one type, as the list needs. The second widget has no picture
    // itself and is known by its button's target.
    for (const Widget* each : {static_cast<const Widget*>(&widget), static_cast<const Widget*>(&whole)}) {
        tutorial.AddHighlight(HighlightStyle::MODAL, *const_cast<Widget*>(each));
        app.Step();
        const Object* corners = Find("Mask/Blocker/corners");
        ASSERT_NE(corners, nullptr);
        const Sprite& shade = *corners->Get<Sprite>();
        EXPECT_NEAR(shade.Corners()[0].x, each->Corners()[0].x, 1e-5f);
        EXPECT_NEAR(shade.Corners()[2].y, each->Corners()[2].y, 1e-5f);
        const Texture& picture = *shade.GetPicture().texture;
        // Four bytes make a pixel and the last is its alpha. In a picture 8 wide, pixel {1, 2} has
        // its alpha at (2 * 8 + 1) * 4 + 3 = 71.
        const auto alpha = [&](int x, int y) { return int(picture.Pixels()[size_t(y * picture.Width() + x) * 4 + 3]); };
        // Dark in the corner and clear in the middle: the picture shades only what the rounding
        // leaves out.
        EXPECT_EQ(alpha(0, 0), 255);
        EXPECT_EQ(alpha(picture.Width() / 2, picture.Height() / 2), 0);
        tutorial.Remove(*const_cast<Widget*>(each));
        // The mask serves the first widget in the list, so this one must be gone before the next
        // round.
        app.Run(0.1);
    }
}

TEST_F(TutorialViewsTest, ParticlesLieBetweenAButtonsFaceAndItsSign) {
    Widget& whole = Make("Whole");
    Sprite& face = Make<Sprite>("Face", &whole.object());
    face.SetSprite("round");
    Sprite& colour = Make<Sprite>("Colour", &face.object());
    colour.SetSprite("disc");
    Sprite& sign = Make<Sprite>("Sign", &colour.object());
    sign.SetSprite("icons/bag");
    sign.SetSize(face.Width() / 2, face.Height() / 2);
    Label& words = Make<Label>("Words", &colour.object());
    words.SetText("Go on");
    whole.object().Add<Button>().target = face;
    tutorial.AddHighlight(HighlightStyle::PARTICLES, whole, ParticlesVO{ParticleFill::FILL, ParticleShape::CIRCLE});
    app.Run(0.1);
    const auto effects = Find("Particles")->GetAllBelow<ParticleSystem>();
    ASSERT_EQ(effects.size(), 1u);
    // The effect has to cover the coloured parts of the face but leave the sign and the words
    // readable, so its queue lies between theirs.
    EXPECT_GT(effects[0]->queue, colour.RenderQueue());
    EXPECT_LT(effects[0]->queue, sign.RenderQueue());
    EXPECT_LT(effects[0]->queue, words.RenderQueue());
}

TEST_F(TutorialViewsTest, TheMaskDarkensWhatItMakesDeadAndTheTextLiesOverIt) {
    Object& hud = Object::New("Hud", &root);
    hud.Add<Panel>().SetBand(Band::Hud);
    tutorial.AddHighlight(HighlightStyle::LABEL, widget, TextBoxVO());
    app.Step();
    EXPECT_NE(Effect("Texts"), nullptr) << "just over its widget";
    tutorial.AddHighlight(HighlightStyle::MODAL, widget);
    app.Step();
    const auto shade = Find("Mask/Blocker/top/Shade")->Get<Panel>()->GetLevel();
    EXPECT_GT(shade, hud.Get<Panel>()->GetLevel());
    const auto texts = Find("Texts")->GetAllBelow<Panel>();
    ASSERT_FALSE(texts.empty());
    // An empty list has no last element, which is why it is ruled out above. With a mask on, the
    // text moves from just over its widget to above the mask, yet stays below the dialogs.
    EXPECT_GT(texts.back()->GetLevel(), Find("Mask/Blocker/top")->Get<Panel>()->GetLevel());
    EXPECT_LT(texts.back()->GetBand(), Band::Dialogs);
}

TEST_F(TutorialViewsTest, DialogsAnswerOverTheMaskHoweverDeepTheMenuLies) {
    // However high the menu's depth, it mustn't lift the mask over the band of the dialogs.
    root.Get<Panel>()->SetDepth(500);
    tutorial.AddHighlight(HighlightStyle::MODAL, widget);
    Object& dialog = Object::New("Dialog", &root);
    dialog.Add<Panel>().SetBand(Band::Dialogs);
    Widget& answer = Make("Answer", &dialog);
    answer.object().SetLocalPosition({0, 200, 0});
    answer.object().Add<TouchArea>();
    app.Step();
    EXPECT_EQ(Touched({0, 200}), &answer.object());
    EXPECT_EQ(Touched({0, -200})->Name(), "bottom");
    // A widget on the dialog is highlighted there.
    tutorial.Remove(widget);
    tutorial.AddHighlight(HighlightStyle::MODAL, answer);
    app.Step();
    EXPECT_EQ(Touched({0, 200}), &answer.object());
    // The opening has moved up to the answer, so the middle of the screen now lies below it and is
    // covered.
    EXPECT_EQ(Touched({0, 0})->Name(), "bottom");
}

TEST_F(TutorialViewsTest, OfTwoMaskedWidgetsTheSecondIsLeftWhenBothTheOthersGo) {
    Widget& second = Make<Sprite>("Second");
    Widget& third = Make<Sprite>("Third");
    third.object().SetLocalPosition({0, 200, 0});
    third.object().Add<TouchArea>();
    for (Widget* each : {&static_cast<Widget&>(widget), &second, &third})
        tutorial.AddHighlight(HighlightStyle::MODAL, *each);
    app.Step();
    // Both go before the next frame, so the mask must pass over two dead widgets at once to find
    // the third.
    DestroyNow(&widget.object());
    DestroyNow(&second.object());
    app.Run(0.1);
    ASSERT_NE(Find("Mask/Blocker"), nullptr) << "the mask is off for good";
    EXPECT_EQ(Touched({0, 200}), &third.object());
}

TEST_F(TutorialViewsTest, BlockedClicksReachNothing) {
    EXPECT_EQ(Touched({}), &widget.object());
    tutorial.AddHighlight(HighlightStyle::MODAL, widget);
    // No step follows: the block works at once, and a single UnblockClicks undoes both calls.
    tutorial.BlockClicks();
    tutorial.BlockClicks();
    // The first point is the highlighted widget itself, so the block also covers what the mask
    // would leave open.
    for (const Vec2 at : {Vec2{}, Vec2{639, 359}, Vec2{-639, -359}}) {
        ASSERT_NE(Touched(at), nullptr);
        EXPECT_EQ(Touched(at)->Parent(), Find("Clicks"));
    }
    tutorial.UnblockClicks();
    EXPECT_EQ(Touched({}), &widget.object());
}

}  // namespace
