/*
 * Tests a text field from the keys and text fed into Input to what its Label shows. The fixture
 * puts an InputField on a label of 200 by 40 around the origin and notes changes and submits in
 * notices, in the order they come. Input is only taken when app steps, so Type and Hit feed first
 * and step afterwards. Text, carets and selections count in bytes, while limits, bullets and
 * deleting go by letters.
 */
#include "engine/widgets/input_field.h"

#include "engine/device/device.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/key_focus.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class InputFieldTest : public WidgetsTest {
public:
    // Members are set up before this body runs, so label and field can be used here though they
    // are declared at the end. label has to stay declared before field, which is added to its
    // object.
    InputFieldTest() {
        label.object().Add<TouchArea>();
        field.onChange.Add(Bind<&InputFieldTest::Changed>(this));
        field.onSubmit.Add(Bind<&InputFieldTest::Submitted>(this));
    }
    void Changed() { notices.push_back(field.Text()); }
    void Submitted() { notices.push_back("submit"); }

    void Type(std::string_view text) {
        Input::Instance().FeedText(text);
        app.Step();
    }
    void Hit(std::initializer_list<Key> keys) {
        // The keys go down in the order given and are held together for a frame, so modifiers must
        // be listed first.
        for (const Key key : keys) Input::Instance().FeedKey(key, true);
        app.Step();
        for (const Key key : keys) Input::Instance().FeedKey(key, false);
        app.Step();
    }
    /// The carets and selections on the screen.
    float CaretX() const {
        std::vector<Widget::Shape> shapes;
        // Carets and selections are drawn without a texture and before the letters. The fourth
        // vertex from the end begins the last quad, which is the caret. -1000 lies outside the
        // label and stands for no caret.
        label.Fill(shapes, Color::White());
        return shapes.empty() || shapes[0].texture ? -1000
                                                   : shapes[0].vertices[shapes[0].vertices.size() - 4].position.x;
    }

    Label& label = Make<Label>("field", {0, 0}, 200, 40);
    InputField& field = label.object().Add<InputField>();
    std::vector<std::string> notices;
};

TEST_F(InputFieldTest, TakesTextOnceItWasTapped) {
    Type("lost");
    Tap({0, 0});
    EXPECT_TRUE(field.IsFocused());
    EXPECT_EQ(InputField::Focused(), &field);
    Type("Héllo");
    Hit({Key::Backspace});
    Hit({Key::Enter});
    field.SetText("new");
    field.SetText("new");
    // Setting the same text a second time gives no notice, and the text typed before the tap is
    // lost.
    EXPECT_THAT(notices, ElementsAre("Héllo", "Héll", "submit", "new"));
    EXPECT_EQ(label.Text(), "new");
    field.SetFocused(false);
    Type("lost");
    EXPECT_EQ(field.Text(), "new");
}

TEST_F(InputFieldTest, ASlowFrameKeepsTheOrderOfWhatWasTyped) {
    Object::New("Keys", &root).Add<KeyFocus>();
    Label& below = Make<Label>("password", {0, -100}, 200, 40);
    below.object().Add<TouchArea>();
    const InputField& password = below.object().Add<InputField>();
    field.SetFocused(true);
    const auto hit = [](Key key) {
        for (const bool isDown : {true, false}) Input::Instance().FeedKey(key, isDown);
    };
    // Everything up to the first step arrives in one frame. Shift and Left select the last a,
    // which o replaces, giving Mayo. Tab then moves on, so Backspace meets an empty password;
    // taken out of order it would shorten Mayo.
    Input::Instance().FeedText("Maya");
    hit(Key::Enter);
    Input::Instance().FeedKey(Key::Shift, true);
    hit(Key::Left);
    Input::Instance().FeedKey(Key::Shift, false);
    Input::Instance().FeedText("o");
    hit(Key::Tab);
    hit(Key::Backspace);
    Input::Instance().FeedText("secret");
    for (int i = 0; i < 4; ++i) app.Step();
    EXPECT_THAT(notices, ElementsAre("Maya", "submit", "Mayo"));
    EXPECT_EQ(password.Text(), "secret");
}

TEST_F(InputFieldTest, WhatIsTypedIsNoShortcut) {
    const Input& input = Input::Instance();
    // Tells whether the rest of the program hears a key. Held and gone down have to agree, or a
    // shortcut could see half of a key that the field has taken.
    const auto hears = [&](Key key) {
        Input::Instance().FeedKey(key, true);
        app.Step();
        const bool is = input.WentDown(key);
        EXPECT_EQ(input.IsHeld(key), is);
        Input::Instance().FeedKey(key, false);
        app.Step();
        return is;
    };
    for (const bool types : {true, false, true}) {
        field.SetFocused(types);
        for (const Key key : {Key::F, Key::Space, Key::BackQuote, Key::Left}) EXPECT_EQ(hears(key), !types) << int(key);
        for (const Key key : {Key::Escape, Key::Tab, Key::F1, Key::Shift}) EXPECT_TRUE(hears(key)) << int(key);
    }
    // A letter stays the field's until it comes up.
    Input::Instance().FeedKey(Key::W, true);
    app.Step();
    field.SetFocused(false);
    app.Step();
    EXPECT_FALSE(input.IsHeld(Key::W));
}

TEST_F(InputFieldTest, KeysMoveSelectAndDelete) {
    field.SetFocused(true);
    field.SetText("one tweé\u0301 three");
    struct Step {
        std::vector<Key> keys;
        std::string text, selection;
    };
    // The steps build on each other: the cut " twe" is what gets pasted four steps later. The last
    // two show that deleting in an empty field does nothing.
    const std::vector<Step> steps{
        {{Key::Home}, "one tweé\u0301 three", ""},
        {{Key::Delete}, "ne tweé\u0301 three", ""},
        {{Key::Control, Key::Right}, "ne tweé\u0301 three", ""},
        {{Key::Shift, Key::Control, Key::Right}, "ne tweé\u0301 three", " tweé\u0301"},
        // A letter goes with its accents.
        {{Key::Shift, Key::Left}, "ne tweé\u0301 three", " twe"},
        {{Key::Control, Key::X}, "neé\u0301 three", ""},
        {{Key::Delete}, "ne three", ""},
        {{Key::End}, "ne three", ""},
        {{Key::Control, Key::V}, "ne three twe", ""},
        {{Key::Control, Key::A}, "ne three twe", "ne three twe"},
        {{Key::Backspace}, "", ""},
        {{Key::Backspace}, "", ""},
        {{Key::Delete}, "", ""},
    };
    for (const Step& step : steps) {
        for (const Key key : step.keys) Input::Instance().FeedKey(key, true);
        app.Step();
        for (const Key key : step.keys) Input::Instance().FeedKey(key, false);
        app.Step();
        EXPECT_EQ(field.Text(), step.text);
        EXPECT_EQ(field.Selection(), step.selection);
    }
}

TEST_F(InputFieldTest, LeavesOutWhatItsKindDoesntTake) {
    struct Case {
        InputKind kind;
        const char *typed, *text;
    };
    // A minus counts only in front and a point only once. A name loses spaces at its start and
    // doubled ones, but keeps the one at its end, since another word may follow while typing.
    for (const Case& one : std::vector<Case>{{InputKind::Any, "a\nb\x07", "ab"},
                                             {InputKind::Integer, "-1-2.3x", "-123"},
                                             {InputKind::Float, "-1.5.2e", "-1.52"},
                                             {InputKind::Alphanumeric, "a b-1é", "ab1é"},
                                             {InputKind::Username, "Ann Lee_7", "annlee7"},
                                             {InputKind::Name, "  anna-maria  o'neill 3", "Anna-maria O'neill "}}) {
        field.kind = one.kind;
        field.SetText(one.typed);
        EXPECT_EQ(field.Text(), one.text) << one.typed;
    }
    field.kind = InputKind::Any;
    field.limit = 3;
    field.SetText("éèêë");
    // The limit counts letters: three of them stay, though they take six bytes.
    EXPECT_EQ(field.Text(), "éèê");
    field.SetFocused(true);
    // Bytes 0 to 2 are the first é. Replacing it leaves room for a single letter, so of xyz only x
    // gets in.
    field.Select(0, 2);
    Type("xyz");
    EXPECT_EQ(field.Text(), "xèê");
}

TEST_F(InputFieldTest, APasswordIsNeitherShownNorCopied) {
    Device::Instance().SetClipboard("before");
    field.isPassword = true;
    field.SetText("gehéim");
    EXPECT_EQ(label.Text(), "••••••");
    field.SetFocused(true);
    // Six letters but seven bytes, so 7 selects the whole text. A refused cut must not delete
    // either.
    field.Select(0, 7);
    Hit({Key::Control, Key::C});
    Hit({Key::Control, Key::X});
    EXPECT_EQ(field.Text(), "gehéim");
    EXPECT_EQ(Device::Instance().Clipboard(), "before");
}

TEST_F(InputFieldTest, ALongTextScrollsWithItsCaret) {
    field.SetFocused(true);
    const std::string text = "The beginning is far from the end";
    field.SetText(text);
    // The caret starts at the end, so the label, which reaches from -100 to 100, shows the tail of
    // the text.
    EXPECT_TRUE(text.ends_with(label.Text()));
    EXPECT_LT(label.Text().size(), text.size());
    EXPECT_LE(CaretX(), 100);
    EXPECT_GT(CaretX(), 70);
    Hit({Key::Home});
    EXPECT_TRUE(text.starts_with(label.Text()));
    EXPECT_FLOAT_EQ(CaretX(), -100);
    // The text has 33 letters, so this walks the caret from its start to its end. 25 deletions
    // then leave 8.
    for (int i = 0; i < 33; ++i) {
        Hit({Key::Right});
        EXPECT_GE(CaretX(), -100);
        EXPECT_LE(CaretX(), 100);
    }
    // Deleting at the end brings the beginning back.
    for (int i = 0; i < 25; ++i) Hit({Key::Backspace});
    EXPECT_EQ(label.Text(), "The begi");
}

TEST_F(InputFieldTest, ArabicIsKeptAsWrittenAndShownInDisplayOrder) {
    field.SetFocused(true);
    Type("سلام");
    EXPECT_EQ(field.Text(), "سلام");
    EXPECT_EQ(label.Text(), text::ToDisplayOrder("سلام"));
    // The text ends on the left.
    const float end = CaretX();
    // Right goes by the screen, which in this text is back towards its start: from byte 8 to 6, a
    // letter being two bytes.
    Hit({Key::Right});
    EXPECT_GT(CaretX(), end);
    EXPECT_EQ(field.Caret(), 6);
    Hit({Key::Home});
    EXPECT_NEAR(CaretX(), 100, 1);
}

TEST_F(InputFieldTest, ArabicLinesBreakWhereTheyAreShown) {
    const std::string text = "مرحبا! المزيد من البحيرات والمزيد من الجسور والمزيد من الأشجار في كل مكان من هذه اللعبة";
    field.isMultiline = true;
    for (int width = 150; width < 600; width += 10) {
        label.SetSize(width, 900);
        // Emptied first so that the same text counts as a change again and is broken anew for this
        // width.
        field.SetText("");
        field.SetText(text);
        // The field puts its own line breaks into the label's text. If the label broke a line once
        // more, the two counts would differ. A line's first word stands at its right end.
        const auto lines = text::Split(label.Text(), "\n");
        EXPECT_EQ(label.Layout().lines.size(), lines.size()) << "the label breaks none again at " << width;
        EXPECT_TRUE(lines[0].ends_with(text::ToDisplayOrder("مرحبا!"))) << width;
    }
}

TEST_F(InputFieldTest, SeveralLinesKeepTheCaretInSight) {
    field.isMultiline = true;
    label.SetSize(200, 70);
    field.SetFocused(true);
    field.SetText("one\ntwo\nthree\nfour");
    // Two lines fit. The first Up reaches three, which is in sight, and the second has to scroll.
    EXPECT_EQ(label.Text(), "three\nfour");
    Hit({Key::Up});
    Hit({Key::Up});
    EXPECT_EQ(label.Text(), "two\nthree");
    Hit({Key::Home});
    Hit({Key::Enter});
    EXPECT_EQ(field.Text(), "one\n\ntwo\nthree\nfour");
    // With several lines Enter adds a line break and submits nothing, so the last notice is the
    // text.
    EXPECT_EQ(notices.back(), field.Text());
}

TEST_F(InputFieldTest, AFingerSetsTheCaretAndSelects) {
    field.SetText("one two");
    const auto x = [&](int index) { return label.CaretRect(index).x; };
    Press({x(4) + 1, 0});
    EXPECT_EQ(field.Caret(), 4);
    Move({x(4) + 20, 0});
    // Beyond the last letter the selection ends with the text, at 7.
    Move({x(7) + 20, 0});
    EXPECT_EQ(field.Selection(), "two");
    Release({x(7) + 20, 0});
}

TEST_F(InputFieldTest, ShowsThePlaceholderWhileEmpty) {
    field.SetPlaceholder("Your name");
    EXPECT_EQ(StripMarkup(label.Text()), "Your name");
    field.SetText("[u]x");
    // The placeholder is shown with markup, but typed brackets must appear as they are.
    EXPECT_EQ(label.Text(), "[u]x");
    EXPECT_FALSE(label.HasMarkup());
}

class Filter : public Component {
public:
    InputField* field = nullptr;
    void Trim() {
        // Takes one letter off at a time and is called again for the change it made, until none is
        // left.
        if (field->Text().ends_with("`")) field->SetText(field->Text().substr(0, field->Text().size() - 1));
    }
    void Grow() { field->SetText(field->Text() + "x"); }
};

TEST_F(InputFieldTest, AChangeNoticeMayChangeTheText) {
    Filter& filter = root.Add<Filter>();
    filter.field = &field;
    field.onChange.Add(Bind<&Filter::Trim>(&filter));
    field.SetText("list``");
    EXPECT_EQ(field.Text(), "list");
    EXPECT_EQ(notices.back(), "list");
    // Grow changes the text at every notice and would never settle; the field has to give up and
    // log one error.
    field.onChange.Add(Bind<&Filter::Grow>(&filter));
    field.SetText("a");
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u);
}

}  // namespace
