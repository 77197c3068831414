/*
 * Tests how keys move a focus among widgets and press them. The fixture adds a KeyFocus with its
 * frame; AddButton makes buttons that note their clicks in clicked, and InFocus names the selected
 * object while the frame shows. A key is fed to Input, and the app steps once with it down and
 * once with it up. Timing matters: Enter or Space pressed right after the focus has moved by
 * itself does nothing, so Key waits first and KeyAtOnce doesn't. FocusStart, FocusEnd, BackKey and
 * Entrance on the objects influence where the focus goes.
 */
#include "engine/widgets/touch/key_focus.h"

#include "engine/widgets/button.h"
#include "engine/widgets/entrance.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/layout/wheel.h"
#include "engine/widgets/toggle.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class KeyFocusTest : public WidgetsTest {
public:
    KeyFocusTest() {
        // focus is declared further down but already exists here, as member initialisers run
        // before the constructor's body.
        Object& object = Object::New("Focus", &root);
        object.Add<Panel>();
        focus.frame = Make("Frame", {0, 0}, 10, 10, &object);
    }
    Button& AddButton(const std::string& name, Vec2 place, Object* parent = nullptr) {
        // Without a parent the button comes under root, where tests find it again with root.Child.
        Object& object = Make(name, place, 100, 50, parent).object();
        object.Add<TouchArea>();
        Button& button = object.Add<Button>();
        button.onClick.Add(Callback<void()>::Of([this, name] { clicked.push_back(name); }));
        return button;
    }
    /// A page over the whole screen.
    Object& AddPage(const std::string& name) {
        Object& page = Object::New(name, &root);
        page.Add<Panel>().SetBand(Band::Dialogs);
        // The ground takes the touches over the whole screen, so the buttons below the page can't
        // be reached while it is there.
        Make("Ground", {0, 0}, 1280, 720, &page).object().Add<TouchArea>();
        return page;
    }
    /// Once the player has seen what is in focus.
    void Key(engine::Key key) {
        // 0.3 seconds is longer than the pause in which a press is ignored; 0.15 is already enough
        // in a test below. Within the class Key means this method, so the type has to be written
        // engine::Key. In front of :: functions are passed over, which is why the tests can still
        // write Key::Tab.
        if (key == engine::Key::Enter || key == engine::Key::Space) app.Run(0.3f);
        KeyAtOnce(key);
    }
    void KeyAtOnce(engine::Key key) {
        Input::Instance().FeedKey(key, true);
        // Down and up need a frame each, since a click comes when the key is let go.
        app.Step(0.02);
        Input::Instance().FeedKey(key, false);
        app.Step(0.02);
    }
    /// The names in focus after each of some presses of a key.
    std::vector<std::string> After(engine::Key key, int times) {
        std::vector<std::string> names;
        for (int i = 0; i < times; ++i) {
            Key(key);
            names.push_back(InFocus());
        }
        return names;
    }
    std::string InFocus() const {
        const Object* selected = TouchEvents::Instance().Selected();
        // An object can stay selected while no frame is shown, as after a tap. That counts as no
        // focus here.
        return selected && focus.frame->object().IsActive() ? selected->Name() : "";
    }

    KeyFocus& focus = Object::New("Keys", &root).Add<KeyFocus>();
    std::vector<std::string> clicked;
};

/// Behind all widgets, as where the player goes about.
class SceneWithKeys : public Component, public TouchTarget {
public:
    static SceneWithKeys& New() {
        auto& scene = Object::New("scene").Add<SceneWithKeys>();
        // As the fallback it is asked for its use of the keys when no widget claims them. With Own
        // the arrows are the scene's, with None nobody walks.
        TouchEvents::Instance().fallback = scene.object();
        return scene;
    }
    KeyUse UseOfKeys() const override { return use; }

    KeyUse use = KeyUse::Own;
};

TEST_F(KeyFocusTest, TabGoesRoundAsThePageIsRead) {
    // Another screen's buttons belong to the same round.
    Object& other = Object::New("Other screen");
    other.SetLayer(Layers::kUI);
    other.Add<UiRoot>();
    AddButton("c", {-200, 0});
    AddButton("b", {200, 205});
    AddButton("a", {-200, 200}, &other);
    AddButton("off", {200, 0}).SetEnabled(false);
    app.Step();
    // b stands 5 higher than a but in the same row, so a, further left, is read first. The
    // disabled button is left out, and after c the round begins again.
    EXPECT_THAT(After(Key::Tab, 4), ElementsAre("a", "b", "c", "a"));
    EXPECT_THAT(After(Key::Right, 1), ElementsAre("b"));
    // The second press finds nothing further down and stays; arrows don't go round as Tab does.
    EXPECT_THAT(After(Key::Down, 2), ElementsAre("c", "c"));
    Input::Instance().FeedKey(Key::Shift, true);
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("b", "a"));
    Input::Instance().FeedKey(Key::Shift, false);
    focus.rightToLeft = true;
    // Read from the right, the order is b, a, c, so Tab goes from a to c and from there round to
    // b.
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("c"));
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("b"));
    Tap({600, -300});
    EXPECT_EQ(InFocus(), "") << "a finger needs no frame";
}

TEST_F(KeyFocusTest, TheSceneHasTheArrowsUntilTabBringsTheFocus) {
    SceneWithKeys::New();
    Button& menu = AddButton("menu", {-500, 300});
    app.Step();
    EXPECT_TRUE(KeyFocus::IsSceneOpen());
    // An arrow alone brings no focus here because the scene uses it for walking. Tab brings it,
    // and Escape gives the arrows back to the scene.
    EXPECT_THAT(After(Key::Right, 1), ElementsAre(""));
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("menu"));
    EXPECT_THAT(After(Key::Space, 1), ElementsAre("menu"));
    EXPECT_THAT(clicked, ElementsAre("menu"));
    EXPECT_THAT(After(Key::Escape, 1), ElementsAre(""));
    // Left isn't let go before the page opens. The next press fed below is therefore a repeat of a
    // key that began as walking, and must not carry the focus from answer to left.
    Input::Instance().FeedKey(Key::Left, true);
    app.Step();
    EXPECT_EQ(InFocus(), "");

    Object& page = AddPage("page");
    AddButton("answer", {0, 0}, &page).object().Add<FocusStart>();
    AddButton("left", {-300, 0}, &page);
    app.Step();
    Input::Instance().FeedKey(Key::Left, true);
    app.Step();
    Input::Instance().FeedKey(Key::Left, false);
    EXPECT_FALSE(KeyFocus::IsSceneOpen());
    EXPECT_EQ(InFocus(), "answer");
    // A page covers the scene, so there is nothing for Escape to give the keys back to.
    Key(Key::Escape);
    EXPECT_EQ(InFocus(), "answer");
    // The button that had it before has gone as well.
    menu.object().SetActive(false);
    AddButton("bag", {-500, 200});
    Destroy(&page);
    // With the page gone and menu hidden, the focus could fall to bag. As the scene has the keys
    // again, it goes nowhere.
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "") << "the player goes about again";
    AddButton("next answer", {0, 0}).object().Add<FocusStart>();
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "next answer");
}

TEST_F(KeyFocusTest, WhoPressesTooEarlyIsWaitingForWhatBegins) {
    SceneWithKeys& scene = SceneWithKeys::New();
    AddButton("menu", {-500, 300});
    Ref<Object> line;
    const auto speak = [&] {
        // Held as a Ref so that fallSilent can destroy whichever line came last. Before the first
        // line it is empty.
        line = AddButton("line", {0, 0}).object();
        line->Add<FocusStart>();
        app.Run(0.1);
        return InFocus();
    };
    const auto fallSilent = [&](bool isTalking) {
        // None means somebody is talking and the next line will come; Own means the player can
        // walk. Enter brings the focus to menu only in the second case.
        scene.use = isTalking ? TouchTarget::KeyUse::None : TouchTarget::KeyUse::Own;
        Destroy(line.Get());
        app.Run(0.1);
    };
    app.Step();
    fallSilent(true);
    // Pressing on through a silence must not put menu into focus, or the next press would open it.
    EXPECT_THAT(After(Key::Enter, 3), ElementsAre("", "", "")) << "a talk is about to begin";
    EXPECT_EQ(speak(), "line");
    fallSilent(true);
    EXPECT_THAT(After(Key::Space, 2), ElementsAre("", "")) << "between two lines";
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("menu")) << "wanted there";
    // The focus was on menu only because nothing else was there, so the new line takes it.
    EXPECT_EQ(speak(), "line");

    fallSilent(false);
    EXPECT_THAT(After(Key::Enter, 1), ElementsAre("menu")) << "the player goes about";
    fallSilent(true);
    EXPECT_THAT(After(Key::Enter, 2), ElementsAre("", "")) << "and has come to somebody who talks";
    EXPECT_EQ(speak(), "line");
    EXPECT_THAT(clicked, IsEmpty());

    // Led there, it stays.
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("menu"));
    // Here the player left a line that was still standing. That choice outlasts the silence, and
    // the next line doesn't take the focus.
    fallSilent(true);
    EXPECT_EQ(speak(), "menu");
}

TEST_F(KeyFocusTest, WhereAViewLeadsItTheFocusStaysAndIsPressed) {
    AddButton("menu", {-500, 300});
    Object& line = AddButton("line", {0, 0}).object();
    line.Add<FocusStart>();
    Key(Key::Tab);
    Destroy(&line);
    // The focus falls to menu on its own, so it is free to be moved again.
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "menu");
    // Selecting from code counts as leading it there: a later FocusStart doesn't take it away, and
    // Enter presses the microphone.
    TouchEvents::Instance().Select(&AddButton("microphone", {0, 0}).object());
    AddButton("next", {300, 0}).object().Add<FocusStart>();
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "microphone");
    Key(Key::Enter);
    EXPECT_THAT(clicked, ElementsAre("microphone"));
}

TEST_F(KeyFocusTest, WhileAPageComesInNothingBesideItHasTheFocus) {
    AddButton("menu", {-500, 300});
    Object& page = Object::New("page", &root);
    page.Add<Panel>();
    AddButton("answer", {0, 0}, &page).object().Add<FocusStart>();
    auto& tween = page.Add<TweenAlpha>();
    tween.from = 0;
    tween.duration = 0.5f;
    page.Add<Entrance>();
    app.Step(0.02);
    // The page can't have the focus before it has come in, and menu beside it must not get it
    // instead. Presses in that time reach neither of them.
    EXPECT_THAT(After(Key::Enter, 2), ElementsAre("", ""));
    app.Run(1);
    EXPECT_EQ(InFocus(), "answer");
    EXPECT_THAT(clicked, IsEmpty());
}

TEST_F(KeyFocusTest, ArrowsToTheSideStayInTheRow) {
    for (const auto& [name, place] : {std::pair{"above", Vec2{20, 60}}, {"left", {0, 0}}, {"right", {200, 0}}})
        AddButton(name, place);
    app.Step();
    // above stands 20 to the right of left, so by its middle alone it would lie to the right too.
    // Its lower edge is at 35 and the row's upper edge at 25, so it is in another row, and Right
    // passes it over.
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("above", "left"));
    EXPECT_THAT(After(Key::Right, 1), ElementsAre("right"));
    EXPECT_THAT(After(Key::Left, 2), ElementsAre("left", "left"));
    EXPECT_THAT(After(Key::Up, 1), ElementsAre("above"));
}

TEST_F(KeyFocusTest, AnArrowLeadsToWhatStandsNearestThere) {
    // Says under which object a thing is made. The parents stand at the origin, so places can be
    // compared directly; what differs is whether a thing belongs to a scrolled grid, a line of
    // words, a panel of its own, or is the way back.
    enum class In { Page, Corners, Cells, Words, Signs, WayOut };
    struct Thing {
        const char* name;
        Vec2 place;
        int width = 100, height = 50;
        In parent = In::Page;
    };
    // A case passes when one press of key leads from the thing named from to next. Where next is
    // from itself, the focus has to stay.
    struct Case {
        const char* what;
        std::vector<Thing> things;
        engine::Key key;
        const char* next;
    };
    // What overlaps in the direction of the arrow goes before what is nearer but aside. In the
    // second case from spans x 50 to 150; the cell ends at -60 and is 10 further down, the button
    // begins at -10 and is 85 down, and the button wins. In the third an overlap of 10 is enough.
    // Distance still counts: the switch is 22 away and 22 too low, far is 545 away in line, and
    // the switch wins.
    const Case cases[] = {
        {"the microphone beside, not what stands above and nearer",
         {{"from", {467, -273}, 237, 88},
          {"above", {208, 46}, 206, 79},
          {"far above", {0, 46}, 206, 79},
          {"beside", {-541, -266}, 118, 123, In::Corners}},
         Key::Left,
         "beside"},
        {"the button right below, not the cell below to the side",
         {{"from", {100, 0}, 100, 50, In::Cells},
          {"cell", {-110, -60}, 100, 50, In::Cells},
          {"button", {90, -150}, 200, 80}},
         Key::Down,
         "button"},
        {"the button below that it only just touches, not the cell below to the side",
         {{"from", {0, 20}, 180, 60, In::Cells},
          {"cell", {-190, -50}, 180, 60, In::Cells},
          {"button", {170, -130}, 180, 60}},
         Key::Down,
         "button"},
        {"the cell below to the side, where nothing else is",
         {{"from", {0, 20}, 180, 60, In::Cells}, {"cell", {-190, -50}, 180, 60, In::Cells}},
         Key::Down,
         "cell"},
        {"the button at the row's other end, not a sign below the row",
         {{"from", {-500, 300}, 80, 80}, {"sign", {0, 170}, 84, 112, In::Signs}, {"button", {500, 300}, 80, 80}},
         Key::Right,
         "button"},
        {"the title between two corners",
         {{"from", {-500, -300}, 80, 80, In::Corners},
          {"title", {0, -290}, 300, 60},
          {"corner", {500, -300}, 160, 60, In::Corners}},
         Key::Right,
         "title"},
        {"nothing, where something only stands far above",
         {{"from", {0, -60}}, {"above", {120, 250}}},
         Key::Right,
         "from"},
        {"the row that a list hides as yet, not what stands below the list",
         {{"from", {0, -50}, 100, 50, In::Cells},
          {"hidden", {0, -130}, 100, 50, In::Cells},
          {"below", {0, -110}, 300, 40}},
         Key::Down,
         "hidden"},
        {"what is near and a little aside, not what stands far above",
         {{"from", {0, 0}, 100, 50, In::Cells}, {"near", {-120, 120}}, {"far", {0, 320}}},
         Key::Up,
         "near"},
        {"the switch right beside, if a little lower, not what stands in line and far away",
         {{"from", {-500, 300}, 78, 60}, {"switch", {-295, 218}, 288, 60}, {"far", {120, 280}, 72, 75}},
         Key::Right,
         "switch"},
        {"no way out at the other end of the picture",
         {{"from", {-100, 40}}, {"out", {-570, 290}, 76, 80, In::WayOut}},
         Key::Up,
         "from"},
        {"nor to the side", {{"from", {0, 140}}, {"out", {-570, 290}, 76, 80, In::WayOut}}, Key::Left, "from"},
        {"the way out right above", {{"from", {-540, 40}}, {"out", {-570, 290}, 76, 80, In::WayOut}}, Key::Up, "out"},
        {"the line of words, not the button below its other end",
         {{"from", {-250, 120}}, {"word", {200, 0}, 100, 50, In::Words}, {"button", {-250, -110}}},
         Key::Down,
         "word"},
        {"the row in sight, not a hidden one behind",
         {{"from", {0, -250}, 300, 50},
          {"seen", {0, -50}, 100, 50, In::Cells},
          {"hidden", {0, -190}, 100, 50, In::Cells}},
         Key::Up,
         "seen"},
    };
    for (const Case& tried : cases) {
        SCOPED_TRACE(tried.what);
        Object& page = Object::New("page", &root);
        page.Add<Panel>();
        Object& list = Object::New("list", &page);
        Panel& view = list.Add<Panel>();
        // The list shows y from -80 to 80. The hidden rows at -130 and -190 lie outside it: from
        // within the list one leads on to them, from outside they are passed over.
        view.clips = true;
        view.SetSize(600, 160);
        list.Add<ScrollView>();
        Object& cells = Object::New("cells", &list);
        // Switched off, the grid and the table leave the buttons where the case puts them, but the
        // focus still finds them as parents and can tell cells and words from loose buttons.
        cells.Add<Grid>().SetEnabled(false);
        Object& words = Object::New("words", &list);
        words.Add<Table>().SetEnabled(false);
        Object& corners = Object::New("corners", &page);
        Object& signs = Object::New("signs", &page);
        signs.Add<Panel>();
        for (const Thing& thing : tried.things) {
            const std::map<In, Object*> parents{{In::Page, &page},
                                                {In::Corners, &corners},
                                                {In::Cells, &cells},
                                                {In::Words, &words},
                                                {In::Signs, &signs},
                                                {In::WayOut, &page}};
            Button& button = AddButton(thing.name, thing.place, parents.at(thing.parent));
            button.Get<Widget>()->SetSize(thing.width, thing.height);
            // A way back is reached by an arrow only when it lies right in its path: out spans x
            // -608 to -532, which meets a button at -540 but not one at -100.
            if (thing.parent == In::WayOut) button.object().Add<BackKey>();
        }
        app.Step();
        // Where the round begins depends on the case, so Tab is pressed until from has the focus;
        // no case has more than four things.
        for (int i = 0; InFocus() != "from" && i < 4; ++i) Key(Key::Tab);
        EXPECT_THAT(After(tried.key, 1), ElementsAre(tried.next));
        Destroy(&page);
        app.Run(0.1);
        // A tap on empty ground takes the frame away, so the next case starts without a focus left
        // from this one.
        Tap({600, 300});
    }
}

TEST_F(KeyFocusTest, EnterAndSpacePressOnce) {
    AddButton("a", {0, 0});
    Key(Key::Enter);
    // With nothing in focus, Enter only shows where the focus is. A press that acted on something
    // not yet marked would surprise the player.
    EXPECT_THAT(clicked, IsEmpty());
    EXPECT_EQ(InFocus(), "a") << "the next one presses it";
    Key(Key::Enter);
    Key(Key::Space);
    EXPECT_THAT(clicked, ElementsAre("a", "a"));
    Object& object = Make("switch", {0, 200}, 100, 50).object();
    object.Add<TouchArea>();
    Toggle& toggle = object.Add<Toggle>();
    Key(Key::Up);
    Key(Key::Enter);
    EXPECT_TRUE(toggle.IsSet());
}

TEST_F(KeyFocusTest, WhatAPressHasBroughtIntoFocusWaitsForANewOne) {
    // As the last word of a sentence, behind which it is checked.
    Button& check = AddButton("check", {0, -100});
    // Being inactive, check isn't available until the click on word shows it. From then on its
    // FocusStart draws the focus.
    check.object().Add<FocusStart>();
    check.object().SetActive(false);
    AddButton("word", {0, 0}).onClick.Add(Callback<void()>::Of([&] {
        root.Child("word")->SetActive(false);
        check.object().SetActive(true);
    }));
    Key(Key::Tab);
    // Gives the number of clicks after a pause and a quick press, so the calls below continue from
    // each other.
    const auto pressAfter = [&](float pause) {
        app.Run(pause);
        KeyAtOnce(Key::Enter);
        return clicked.size();
    };
    EXPECT_EQ(pressAfter(0), 1) << "who leads the focus there needs no look";
    EXPECT_EQ(InFocus(), "check");
    // However long that takes to be drawn.
    app.Step(0.5f);
    // The long frame was a single one, and the player can't have seen check before it ended. If
    // its half second counted as time to look, a double press would click check as well.
    EXPECT_EQ(pressAfter(0), 1) << "pressed twice";
    EXPECT_EQ(pressAfter(0.15f), 2) << "and seen by now";
    // The press before has already acted on check, so no further wait is needed.
    EXPECT_EQ(pressAfter(0), 3) << "the same again";
}

TEST_F(KeyFocusTest, ASwitchThatHasJustComeIntoFocusWaitsForANewPress) {
    Object& page = AddPage("page");
    Object& ok = AddButton("ok", {0, 0}, &page).object();
    // Closing the page moves the focus to the switch although no key led it there, so the next
    // quick press has to be ignored. A toggle must keep to this as a button does, since turning it
    // by mistake would go unnoticed.
    ok.Get<Button>()->onClick.Add(Callback<void()>::Of([&] { Destroy(&page); }));
    Object& object = Make("switch", {0, 200}, 100, 50).object();
    object.Add<TouchArea>();
    const Toggle& toggle = object.Add<Toggle>();
    Key(Key::Tab);
    KeyAtOnce(Key::Enter);
    app.Step(0.02);
    EXPECT_EQ(InFocus(), "switch");
    KeyAtOnce(Key::Enter);
    EXPECT_FALSE(toggle.IsSet());
    Key(Key::Enter);
    EXPECT_TRUE(toggle.IsSet());
}

TEST_F(KeyFocusTest, ASwitchThatWasClickedTurnsWithEachPressHoweverFast) {
    Object& object = Make("switch", {0, 200}, 100, 50).object();
    object.Add<TouchArea>();
    const Toggle& toggle = object.Add<Toggle>();
    app.Step();
    Tap({0, 200});
    // The tap has already turned it on, so the first press turns it off. As the player chose it
    // with the finger, no press is lost to the pause.
    for (const bool isOn : {false, true, false, true}) {
        KeyAtOnce(Key::Space);
        EXPECT_EQ(toggle.IsSet(), isOn);
    }
    EXPECT_EQ(InFocus(), "switch");
}

TEST_F(KeyFocusTest, AHeldKeyClicksWhereAFingerWould) {
    AddButton("thing", {0, 0});
    AddButton("other", {200, 0});
    struct Case {
        const char* what;
        std::function<void()> meanwhile;
        std::vector<std::string> clicks;
    };
    // A click needs the key let go over the same thing that it went down on. A repeat or a second
    // key adds no click, while moving the focus or covering the button cancels it. The page of the
    // last case is never removed, so that case has to stay last.
    const Case cases[] = {
        {"repeated", [] { Input::Instance().FeedKey(Key::Enter, true); }, {"thing"}},
        {"with the space bar", [this] { Key(Key::Space); }, {"thing"}},
        {"led on", [this] { Key(Key::Right); }, {}},
        {"covered", [this] { AddPage("page"); }, {}},
    };
    for (const Case& tried : cases) {
        SCOPED_TRACE(tried.what);
        clicked.clear();
        // After the case that leads on, the focus is on other and has to be brought back first.
        for (int i = 0; InFocus() != "thing" && i < 3; ++i) Key(Key::Tab);
        Input::Instance().FeedKey(Key::Enter, true);
        app.Step(0.02);
        EXPECT_EQ(root.Child("thing")->Get<Button>()->GetState(), Button::State::Pressed);
        tried.meanwhile();
        app.Step(0.02);
        Input::Instance().FeedKey(Key::Enter, false);
        app.Step(0.02);
        EXPECT_EQ(clicked, tried.clicks);
        // However the press ended, the button must not be left looking pressed.
        EXPECT_EQ(root.Child("thing")->Get<Button>()->GetState(), Button::State::Normal);
    }
}

TEST_F(KeyFocusTest, TheChosenOneLeadsToWhatIsDoneWithIt) {
    // As the languages, of which one is chosen, and the button that goes on.
    Object& list = Object::New("list", &root);
    list.Add<Panel>();
    std::vector<Object*> signs;
    for (const char* name : {"a", "b", "c"}) {
        // The letters give the places: a is 1 before b and stands at -100, c at 100.
        Button& card = AddButton(name, {100.0f * float(*name - 'b'), 0}, &list);
        Object& sign = Object::New("chosen", &card.object());
        sign.Add<FocusStart>();
        // The sign is a child of the card, and its FocusStart counts for the card above it while
        // the sign is active. So the round begins with b.
        sign.SetActive(*name == 'b');
        signs.push_back(&sign);
        card.onClick.Add(Callback<void()>::Of([&] {
            for (Object* one : signs) one->SetActive(one == &sign);
        }));
    }
    AddButton("go", {0, -100}).object().Add<FocusEnd>();
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("b"));
    EXPECT_THAT(After(Key::Right, 1), ElementsAre("c"));
    // The first press chooses c and the focus goes on to go, which has FocusEnd. The second comes
    // too soon after that and must not press go unseen.
    Key(Key::Enter);
    KeyAtOnce(Key::Enter);
    app.Run(1);
    EXPECT_EQ(InFocus(), "go");
    EXPECT_THAT(clicked, ElementsAre("c"));
}

TEST_F(KeyFocusTest, WhereOneGoesThereAndBackTheFocusStays) {
    // As the button that changes between two looks at a map, each with its next place.
    Object& look = Object::New("look", &root);
    look.Add<Panel>();
    Object& near = AddButton("near place", {0, 0}, &look).object();
    Object& far = AddButton("far place", {0, 0}, &look).object();
    for (Object* place : {&near, &far}) place->Add<FocusStart>();
    near.SetActive(false);
    Button& eye = AddButton("eye", {500, 200});
    eye.object().Add<BackKey>();
    eye.onClick.Add(Callback<void()>::Of([&] {
        // The order matters, as the second line reads what the first has set. With near off, far
        // goes off and near on; the next time far goes on and near off.
        far.SetActive(near.IsActive());
        near.SetActive(!far.IsActive());
    }));
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("far place", "eye"));
    // A place with FocusStart appears at each press, but the focus stays on eye, so that pressing
    // again goes back.
    for (const char* place : {"near place", "far place"}) {
        Key(Key::Enter);
        app.Run(1);
        EXPECT_EQ(InFocus(), "eye") << place;
    }
}

TEST_F(KeyFocusTest, APageHoldsTheFocusAndGivesItBack) {
    AddButton("a", {0, 0});
    AddButton("b", {0, -100});
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("a", "b"));
    Object& page = AddPage("page");
    AddButton("first", {0, 100}, &page);
    AddButton("main", {0, 0}, &page).object().Add<FocusStart>();
    app.Step();
    EXPECT_EQ(InFocus(), "main");
    // Tab goes round within the page: a and b below it are left out until it is gone.
    EXPECT_THAT(After(Key::Tab, 3), ElementsAre("first", "main", "first"));
    Destroy(&page);
    // The page took the focus from b, so b gets it back, not the first button of the round.
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "b");
}

TEST_F(KeyFocusTest, APageThatAMenuOpenedGivesTheFocusBackToTheMenusButton) {
    AddButton("next place", {0, 0}).object().Add<FocusStart>();
    Button& open = AddButton("menu", {500, 300});
    Object& menu = Object::New("menu page", &root);
    menu.Add<Panel>().SetBand(Band::Hud);
    Button& settings = AddButton("settings", {500, 200}, &menu);
    settings.object().Add<FocusStart>();
    menu.SetActive(false);
    Object& page = AddPage("page");
    AddButton("close", {0, 0}, &page).onClick.Add(Callback<void()>::Of([&] { page.SetActive(false); }));
    page.SetActive(false);
    // The same button opens and closes the menu, which matters for the last presses below.
    open.onClick.Add(Callback<void()>::Of([&] { menu.SetActive(!menu.IsActive()); }));
    settings.onClick.Add(Callback<void()>::Of([&] {
        menu.SetActive(false);
        page.SetActive(true);
    }));
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("next place", "menu"));
    const auto press = [&] {
        Key(Key::Enter);
        app.Run(0.1);
        return InFocus();
    };
    // settings closes the menu it stands in. When the page closes in turn, the button that had the
    // focus before is hidden, so the focus goes back one step further, to the button that opened
    // the menu.
    EXPECT_EQ(press(), "settings");
    EXPECT_EQ(press(), "close");
    EXPECT_EQ(press(), "menu");
    EXPECT_EQ(press(), "settings");
    // Closed without a choice, the menu gives the focus back in the same way.
    menu.SetActive(false);
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "menu") << "nothing was chosen";
}

TEST_F(KeyFocusTest, WhatBeginsNextHasTheFocusOnceTheLastIsGone) {
    AddButton("menu", {0, 200});
    const auto addLine = [&](const char* name) -> Object& {
        Object& line = AddButton(name, {0, 0}).object();
        line.Add<FocusStart>();
        return line;
    };
    Object* line = &addLine("line");
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("line"));
    // Plays the silence between two lines: the old one goes, the focus falls to menu, Enter is
    // pressed there, and the new line comes.
    const auto next = [&](const char* name) {
        Destroy(line);
        app.Run(0.1);
        EXPECT_EQ(InFocus(), "menu");
        Key(Key::Enter);
        line = &addLine(name);
        app.Run(0.1);
    };
    next("next line");
    // The press on menu is held back, as the focus had only fallen there. Since a new line then
    // begins, it is dropped and the line takes the focus.
    EXPECT_THAT(clicked, IsEmpty()) << "somebody only goes on pressing";
    EXPECT_EQ(InFocus(), "next line");
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("menu"));
    // This time Tab led to menu before the line went, so the same press clicks at once and the
    // third line leaves the focus alone.
    next("third line");
    EXPECT_THAT(clicked, ElementsAre("menu")) << "the player has gone there";
    EXPECT_EQ(InFocus(), "menu");
    EXPECT_THAT(After(Key::Tab, 1), ElementsAre("third line"));
    Destroy(line);
    // After six seconds without a new line, the focus that fell to menu is taken as it stands, and
    // Enter presses it.
    app.Run(6);
    Key(Key::Enter);
    EXPECT_THAT(clicked, ElementsAre("menu", "menu")) << "nothing has begun";
}

TEST_F(KeyFocusTest, WhatAPressBringsHasTheFocus) {
    // As the reply to a wrong thing from the bag, which stays open.
    Object& reply = Object::New("Reply", &root);
    reply.Add<Panel>();
    AddButton("go on", {0, -200}, &reply).object().Add<FocusStart>();
    reply.SetActive(false);
    AddButton("other thing", {-200, 0}).object().Add<FocusStart>();
    AddButton("thing", {0, 0}).onClick.Add(Callback<void()>::Of([&] { reply.SetActive(true); }));
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("other thing", "thing"));
    // The press that opens reply also allows it to take the focus, though thing is still there.
    // Once the player has gone back up, reply doesn't take it a second time.
    Key(Key::Enter);
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "go on");
    EXPECT_THAT(After(Key::Up, 1), ElementsAre("thing")) << "the player goes where they like";
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "thing");
    reply.SetActive(false);
    app.Step(0.02);
    // Both halves of the press arrive before the next step. It still has to click, and reply still
    // has to get the focus for it.
    Input::Instance().FeedKey(Key::Enter, true);
    Input::Instance().FeedKey(Key::Enter, false);
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "go on") << "pressed and let go within a frame";
}

TEST_F(KeyFocusTest, PressedTwiceAThingStillLeadsToWhatItBrings) {
    Object& reply = Object::New("Reply", &root);
    reply.Add<Panel>();
    // The reply has a FocusStart of its own, under which say it again would come first in reading
    // order. The one on go on lies deeper and wins.
    reply.Add<FocusStart>();
    AddButton("say it again", {-200, -200}, &reply);
    AddButton("go on", {0, -200}, &reply).object().Add<FocusStart>();
    auto& tween = reply.Add<TweenAlpha>();
    tween.from = 0;
    tween.duration = 0.3f;
    reply.Add<Entrance>();
    reply.SetActive(false);
    AddButton("thing", {0, 0}).onClick.Add(Callback<void()>::Of([&] { reply.SetActive(true); }));
    Key(Key::Tab);
    // The second press comes while reply is still fading in. It clicks thing again and must not
    // undo the wait for reply.
    EXPECT_THAT(After(Key::Enter, 2), ElementsAre("thing", "thing"));
    app.Run(1);
    EXPECT_EQ(InFocus(), "go on") << "where the innermost beginning is";
}

TEST_F(KeyFocusTest, WhatComesAfterAPageHasClosedHasTheFocus) {
    // A thing from the bag is given while a line stands there, and somebody answers a moment later.
    const auto speak = [&](const char* line, Vec2 place) {
        Object& talk = Object::New("Talk", &root);
        // This band is not the page's Band::Dialogs, so talk and page stand in different layers.
        talk.Add<Panel>().SetBand(Band::Menus);
        AddButton(line, place, &talk).object().Add<FocusStart>();
    };
    speak("line", {0, -200});
    Object& page = AddPage("page");
    page.SetActive(false);
    AddButton("bag", {0, 300}).onClick.Add(Callback<void()>::Of([&] { page.SetActive(true); }));
    AddButton("apple", {0, 0}, &page).onClick.Add(Callback<void()>::Of([&] { page.SetActive(false); }));
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("line", "bag"));
    Key(Key::Enter);
    // The page has no entrance, so the two short frames within Key are enough for it to take the
    // focus.
    EXPECT_EQ(InFocus(), "apple");
    Key(Key::Enter);
    app.Run(0.1);
    // The bag has the focus back because the page closed, not because the player went there again.
    // That is why the answer below may take it.
    EXPECT_EQ(InFocus(), "bag");
    speak("thank you", {0, 0});
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "thank you");
}

TEST_F(KeyFocusTest, APageGivesTheFocusBackWhereThePlayerGoesAbout) {
    SceneWithKeys::New();
    AddButton("thing", {0, 0}).object().Add<FocusStart>();
    AddButton("menu", {0, -100});
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("thing", "menu"));
    Object& page = AddPage("page");
    AddButton("close", {0, 0}, &page);
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "close");
    Destroy(&page);
    app.Run(0.1);
    // The scene has the keys, but menu was in focus when the page came, so it gets the focus back
    // rather than nobody.
    EXPECT_EQ(InFocus(), "menu");
}

TEST_F(KeyFocusTest, AHeldKeyLeadsOnWhatItHasBegunToLead) {
    const auto hold = [&](engine::Key key) {
        for (int i = 0; i < 3; ++i) {
            // Pressed again without being let go, a key counts as held and repeating.
            Input::Instance().FeedKey(key, true);
            app.Step(0.02);
        }
    };
    SceneWithKeys::New();
    for (const char* name : {"a", "b", "c"}) AddButton(name, {100.0f * float(*name - 'b'), 0});
    hold(Key::Tab);
    Input::Instance().FeedKey(Key::Tab, false);
    // Tab began by moving the focus, so its repeats move it on: a, b, c.
    EXPECT_EQ(InFocus(), "c");
    Key(Key::Escape);
    hold(Key::Left);
    EXPECT_EQ(InFocus(), "") << "the player walks";
    Object& page = AddPage("page");
    AddButton("leave", {-200, 0}, &page);
    TouchEvents::Instance().Select(&AddButton("microphone", {0, 0}, &page).object());
    app.Step(0.02);
    // Left has been down since the player walked. Its repeats belong to that walk, so the focus
    // doesn't go on to leave.
    hold(Key::Left);
    EXPECT_EQ(InFocus(), "microphone") << "and has come to somebody who asks";
}

TEST_F(KeyFocusTest, WhatStandsInBetweenTwoQuestionsHasTheFocusNoMore) {
    AddButton("leave", {-500, 300});
    Object& talk = Object::New("Talk", &root);
    talk.Add<Panel>().SetBand(Band::Menus);
    Object& line = AddButton("line", {0, 0}, &talk).object();
    line.Add<FocusStart>();
    Key(Key::Tab);
    Key(Key::Enter);
    Destroy(&line);
    app.Run(0.1);
    // With the line gone, leave is the only button there is. The focus rests there but isn't taken
    // as the player's wish.
    EXPECT_EQ(InFocus(), "leave");
    Object& answers = Object::New("Answers", &talk);
    // The FocusStart is on the parent, so a button that is put under it later counts as a
    // beginning too. next answer gets the focus that way, without one of its own.
    answers.Add<FocusStart>();
    Object& answer = AddButton("answer", {0, 0}, &answers).object();
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "answer");
    Key(Key::Enter);
    Destroy(&answer);
    app.Run(0.1);
    AddButton("next answer", {0, 0}, &answers);
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "next answer");
}

TEST_F(KeyFocusTest, OfTwoThatAPressBringsOneKeepsTheFocus) {
    std::vector<Object*> pages;
    for (const char* name : {"bag", "reply"}) {
        pages.push_back(&Object::New(name, &root));
        pages.back()->Add<Panel>();
        // The page is already in the list here, so the two buttons stand at y 100 and 200.
        AddButton(name, {0, pages.size() * 100.0f}, pages.back()).object().Add<FocusStart>();
        pages.back()->SetActive(false);
    }
    AddButton("open", {0, 0}).onClick.Add(Callback<void()>::Of([&] {
        for (Object* page : pages) page->SetActive(true);
    }));
    Key(Key::Tab);
    Key(Key::Enter);
    app.Step(0.02);
    // Which of the two gets the focus is left open. What matters is that they don't take it from
    // each other frame after frame.
    const std::string first = InFocus();
    EXPECT_NE(first, "open");
    for (int frame = 0; frame < 5; ++frame) {
        app.Step(0.02);
        EXPECT_EQ(InFocus(), first) << frame;
    }
}

TEST_F(KeyFocusTest, NobodyAnswersAPageThatIsOnItsWay) {
    AddButton("a", {0, 0});
    Key(Key::Tab);
    Object& page = AddPage("page");
    AddButton("answer", {0, 0}, &page);
    auto& tween = page.Add<TweenAlpha>();
    tween.from = 0;
    tween.duration = 0.3f;
    page.Add<Entrance>();
    Key(Key::Enter);
    // Neither the page, which is still fading in, nor the button below it may be clicked in that
    // time.
    EXPECT_THAT(clicked, IsEmpty());
    app.Run(0.7);
    EXPECT_EQ(InFocus(), "answer");
}

TEST_F(KeyFocusTest, AListComesAlong) {
    Object& list = Object::New("list", &root);
    Panel& view = list.Add<Panel>();
    view.clips = true;
    view.SetSize(400, 150);
    list.Add<ScrollView>();
    // The view shows y from -75 to 75, while the rows go down from 50 to -250. From row 3 on they
    // lie wholly outside.
    for (int i = 0; i < 6; ++i) AddButton(Format("row {}", i), {0, 50 - 60.0f * float(i)}, &list);
    AddButton("beside", {400, 0});
    // Hidden rows belong to the round as well, and the rows come before beside although it stands
    // higher than most of them.
    EXPECT_THAT(After(Key::Tab, 8),
                ElementsAre("row 0", "row 1", "row 2", "row 3", "row 4", "row 5", "beside", "row 0"));
    app.Run(1);
    After(Key::Tab, 5);
    // The list needs time to scroll to its last row. Enter then has to click a row that is really
    // in view.
    app.Run(1);
    Key(Key::Enter);
    EXPECT_THAT(clicked, ElementsAre("row 5"));
    EXPECT_TRUE(view.Shows(TouchEvents::Instance().Selected()->Position()));
}

TEST_F(KeyFocusTest, WordsAreGoneThroughAsTheyAreRead) {
    // English words on a page that is read from the right. The list's second line is shorter than its first.
    focus.rightToLeft = true;
    Object& list = Object::New("list", &root);
    Panel& view = list.Add<Panel>();
    view.clips = true;
    view.SetSize(600, 150);
    list.Add<ScrollView>();
    Object& words = Object::New("words", &list);
    // The table marks the words as a text of their own, read from the left even where the page is
    // read from the right. Switched off, it doesn't move them.
    words.Add<Table>().SetEnabled(false);
    Object& sentence = Object::New("sentence", &root);
    // Made in another order than they stand.
    for (const auto& [word, place] :
         {std::pair{"old", Vec2{200, 50}}, {"How", {-200, 50}}, {"you?", {-200, -10}}, {"are", {0, 50}}}) {
        Button& button = AddButton(word, place, &words);
        // A click moves the word out of the list, so the focus has to find its next place from
        // where the word stood. tile is bound in the capture because button ends with this turn of
        // the loop.
        button.onClick.Add(Callback<void()>::Of([&, &tile = button.object()] { tile.SetParent(&sentence); }));
    }
    AddButton("clear", {200, -120});
    AddButton("check", {-200, -120}).object().Add<FocusEnd>();
    app.Step();
    // The words go from left to right and line by line, while the two buttons below them, at 200
    // and -200, go from the right.
    EXPECT_THAT(After(Key::Tab, 6), ElementsAre("How", "are", "old", "you?", "clear", "check"));
    EXPECT_THAT(After(Key::Tab, 3), ElementsAre("How", "are", "old"));
    EXPECT_THAT(After(Key::Right, 1), ElementsAre("old")) << "the end of the line";
    // The line below has a single word, at the far left. Down from old still goes to it and
    // doesn't skip to the buttons.
    EXPECT_THAT(After(Key::Down, 2), ElementsAre("you?", "check"));
    EXPECT_THAT(After(Key::Right, 1), ElementsAre("clear"));
    EXPECT_THAT(After(Key::Left, 1), ElementsAre("check"));
    EXPECT_THAT(After(Key::Up, 2), ElementsAre("you?", "How"));
    // Each press takes a word away and the focus moves to the next one. After the last it goes to
    // check, which has FocusEnd.
    EXPECT_THAT(After(Key::Enter, 4), ElementsAre("are", "old", "you?", "check"));
    EXPECT_THAT(clicked, ElementsAre("How", "are", "old", "you?"));
    root.Child("check")->SetActive(false);
    AddButton("only word", {0, 0}, &words).onClick.Add(Callback<void()>::Of([&] {
        Object& tile = Button::Current()->object();
        // The word goes to the sentence at the first click and would come back at a second, so a
        // doubled press would seem to do nothing.
        tile.SetParent(tile.Parent() == &words ? &sentence : &words);
    }));
    for (int i = 0; InFocus() != "only word" && i < 9; ++i) Key(Key::Tab);
    clicked.clear();
    Key(Key::Enter);
    KeyAtOnce(Key::Enter);
    EXPECT_THAT(clicked, ElementsAre("only word")) << "it doesn't come back at once";
}

TEST_F(KeyFocusTest, EnterAfterAFingerGoesToWhatMakesItCount) {
    AddButton("word", {0, 0});
    AddButton("spare", {200, 0});
    AddButton("check", {0, -100}).object().Add<FocusEnd>();
    for (const auto& [key, next] : {std::pair{Key::Enter, "check"}, {Key::Space, "check"}, {Key::Right, "word"}}) {
        Tap({0, 0});
        // The finger left no frame. Enter and Space bring it to the button with FocusEnd without
        // pressing it, while an arrow first shows it on the word that was tapped and doesn't go on
        // to spare.
        EXPECT_THAT(After(key, 1), ElementsAre(next));
    }
    EXPECT_THAT(clicked, ElementsAre("word", "word", "word")) << "it only shows where the focus is";
}

TEST_F(KeyFocusTest, AWindowOfAnotherSizeLeavesTheFocusWhereItIs) {
    AddButton("first", {0, 200});
    Button& answer = AddButton("answer", {0, 0});
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("first", "answer"));
    // Its page lies elsewhere until it has taken the new size in.
    Screen::Instance().Resize(640, 1100);
    // For two frames the button lies far outside the window. The focus must wait for it to return
    // and not jump to first.
    answer.object().SetLocalPosition({3000, 0, 0});
    app.Step(0.02);
    app.Step(0.02);
    answer.object().SetLocalPosition({0, 0, 0});
    app.Run(1);
    EXPECT_EQ(InFocus(), "answer");
}

TEST_F(KeyFocusTest, BeginsWithWhatShowsThatItIsNext) {
    AddButton("locked", {-200, 0});
    Button& next = AddButton("next", {0, 0});
    for (const char* sign : {"locked", "next"}) {
        Object& call = Object::New("call", root.Child(sign));
        call.Add<FocusStart>();
        // Both buttons carry a sign, but only the one on next is active. An inactive FocusStart
        // must not draw the focus, or it would begin with locked, which is read first.
        call.SetActive(&next.object() == call.Parent());
    }
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("next", "locked"));
}

TEST_F(KeyFocusTest, AWheelIsTurnedByTheKeysUpAndDown) {
    Object& hours = Make("hours", {-100, 0}, 100, 120).object();
    hours.Add<TouchArea>();
    Object& view = Object::New("view", &hours);
    view.Add<Panel>().clips = true;
    Wheel& wheel = view.Add<Wheel>();
    Object& items = Object::New("items", &view);
    for (int hour = 1; hour <= 3; ++hour) Make(Format("{}", hour), {0, -40.0f * float(hour)}, 100, 40, &items);
    // The ground is what takes the focus and the touches. It passes Up and Down on to the wheel in
    // its view, which needs no touch area of its own.
    hours.Add<WheelGround>().view = wheel;
    AddButton("later", {-200, -200});
    AddButton("set", {0, -200}).object().Add<FocusEnd>();
    const auto chosenAfter = [&](engine::Key key) {
        Key(key);
        // The wheel turns over some frames, so its middle is looked at after it has come to rest.
        app.Run(1);
        return wheel.Centered()->Name();
    };
    Key(Key::Tab);
    EXPECT_EQ(InFocus(), "hours");
    EXPECT_EQ(chosenAfter(Key::Down), "2");
    EXPECT_EQ(chosenAfter(Key::Down), "3");
    // At its last item the wheel stays, and the key still belongs to it: the focus doesn't leave
    // for a button below. Left and Right are free to do that.
    EXPECT_EQ(chosenAfter(Key::Down), "3");
    EXPECT_EQ(chosenAfter(Key::Up), "2");
    EXPECT_EQ(InFocus(), "hours");
    EXPECT_THAT(After(Key::Right, 1), ElementsAre("set"));
}

TEST_F(KeyFocusTest, TabStaysInAFieldThatHasItsOwnUseForIt) {
    AddButton("send", {200, 0});
    Object& field = Make("field", {0, 0}, 100, 50).object();
    field.Add<TouchArea>();
    field.Add<InputField>();
    TouchEvents::Instance().Select(&field);
    app.Step();
    Key(Key::Tab);
    // The selection is read directly here, so the check doesn't depend on whether a frame is shown
    // around a field.
    EXPECT_EQ(TouchEvents::Instance().Selected()->Name(), "send");
    // With this on the field, Tab is left to it and no longer leads away.
    field.Add<OwnTab>();
    TouchEvents::Instance().Select(&field);
    app.Step();
    Key(Key::Tab);
    EXPECT_EQ(TouchEvents::Instance().Selected()->Name(), "field");
}

TEST_F(KeyFocusTest, WhoTypesStaysInTheField) {
    Object& field = Make("field", {0, 0}, 100, 50).object();
    field.Add<TouchArea>();
    field.Add<InputField>();
    // The click itself selects the field, so the focus has to stay where the callback put it.
    AddButton("write", {200, 0}).onClick.Add(Callback<void()>::Of([&] { TouchEvents::Instance().Select(&field); }));
    EXPECT_THAT(After(Key::Tab, 2), ElementsAre("field", "write"));
    EXPECT_THAT(After(Key::Enter, 1), ElementsAre("field"));
    Key(Key::A);
    Object& hint = Object::New("Hint", &root);
    hint.Add<Panel>();
    AddButton("hint", {-200, 0}, &hint).object().Add<FocusStart>();
    // The hint has a FocusStart and would otherwise draw the focus. The text being typed must not
    // end up somewhere else.
    app.Run(0.1);
    EXPECT_EQ(InFocus(), "field");
}

TEST_F(KeyFocusTest, EscapeGoesBackOnePage) {
    AddButton("leave", {0, 0}).object().Add<BackKey>();
    Object& page = AddPage("page");
    Button& close = AddButton("close", {0, 0}, &page);
    close.object().Add<BackKey>();
    close.onClick.Add(Callback<void()>::Of([&] { page.SetActive(false); }));
    // Both buttons answer Escape and stand on the same spot. The one on the page lies on top and
    // is clicked; once the page is closed, the next press reaches leave.
    Key(Key::Escape);
    EXPECT_THAT(clicked, ElementsAre("close"));
    Key(Key::Escape);
    EXPECT_THAT(clicked, ElementsAre("close", "leave"));
}

TEST_F(KeyFocusTest, EscapeClosesAPageThatLiesOverTheMiddleOfItsGround) {
    Object& page = AddPage("page");
    Object& ground = *page.Child("Ground");
    ground.Add<BackKey>();
    ground.Add<Button>();
    // The card covers the middle of the ground. A check of that one point would find the card and
    // take the ground for covered, but it still has to answer.
    AddButton("card", {0, 0}, &page);
    app.Step();
    EXPECT_EQ(BackKey::Answering(), ground.Get<Button>());
    AddPage("another page over it");
    app.Step();
    // The upper page has nothing that answers Escape. The key must then do nothing, and not close
    // the page below it unseen.
    EXPECT_EQ(BackKey::Answering(), nullptr);
}

}  // namespace
