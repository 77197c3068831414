/*
 * Checks how a text label wraps, sizes, aligns, colours and hit-tests its text. The tests build
 * labels through a shared fixture, change them with setters, and read the result back from the
 * computed layout, the processed text or the shapes and batches meant for drawing. Positions
 * within the text are byte offsets into the source string, markup included, while rectangles are
 * measured from the middle of the label. Several expectations depend on the font size a label
 * starts with, so changing that default moves line breaks and heights here.
 */
#include "engine/widgets/label.h"

#include "engine/text/text.h"
#include "engine/widgets/widget_types.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class LabelTest : public WidgetsTest {
public:
    // The overflow is set on every label, so a test that names none runs with Shrink. The
    // reference points into the scene and ends with the label's object.
    Label& Add(std::string_view text, int width, int height, TextOverflow overflow = TextOverflow::Shrink) {
        Label& label = Make<Label>("label", {0, 0}, width, height);
        label.SetOverflow(overflow);
        label.SetText(text);
        return label;
    }
    // The processed text carries a newline at each wrap as well as at the breaks in the source, so
    // splitting it gives the lines as laid out. An empty text gives one empty line, not none.
    static std::vector<std::string> Lines(const Label& label) { return text::Split(label.ProcessedText(), "\n"); }
    // Measured from the left edge of the label, unlike CharacterRect: a left-aligned line starts
    // at 0 here, but at -250 there for a label 500 wide.
    static float LineX(const Label& label, size_t line) { return label.Layout().lines[line].x; }
};

TEST_F(LabelTest, BreaksLinesAtSpacesAndCutsLongWords) {
    struct Case {
        const char* text;
        int width;
        std::vector<std::string> lines;
    };
    // Japanese breaks between phrases and keeps closing punctuation with its word; only a word too
    // wide for the line, as さようなら at 120, is cut inside. Dots after a space take the word before
    // them along, hence "know ..." on the second line, unless that word fills the line alone. A
    // no-break space holds "a" and "b" together even at width 30. Its literal is split in two
    // because the b would otherwise be read as another hex digit of the escape.
    const std::vector<Case> cases{
        {"Where is the station?", 500, {"Where is the station?"}},
        {"Where is the station?", 170, {"Where is the", "station?"}},
        {"one\n\ntwo\n", 500, {"one", "", "two", ""}},
        {"駅はどこですか。", 200, {"駅は", "どこですか。"}},
        {"駅はどこですか。", 100, {"駅は", "どこで", "すか。"}},
        {"お約束はありますか？", 230, {"お約束は", "ありますか？"}},
        {"鳥ではなくて、「beard」ですか？", 280, {"鳥ではなくて、", "「beard」ですか？"}},
        {"めがねをかけて、はがきを書きました。", 400, {"めがねをかけて、はがきを", "書きました。"}},
        {"名前 なまえ", 120, {"名前", "なまえ"}},
        {"さようなら", 120, {"さよう", "なら"}},
        {"안녕하세요 감사합니다", 180, {"안녕하세요", "감사합니다"}},
        {"We know ...", 125, {"We", "know ..."}},
        {"Answering ...", 125, {"Answering", "..."}},
        {"a\xC2\xA0"
         "b c",
         30,
         {"a\xC2\xA0"
          "b",
          "c"}},
        {"", 500, {""}},
    };
    for (const Case& one : cases) {
        Label& label = Add(one.text, one.width, 400);
        EXPECT_EQ(Lines(label), one.lines) << one.text;
    }
    // Clamp keeps the font size, so the word has to be cut; Shrink would make it smaller instead.
    // Joining the pieces must give the word back, which shows that cutting neither loses a letter
    // nor adds a hyphen.
    Label& cut = Add("Incomprehensibilities", 100, 400, TextOverflow::Clamp);
    EXPECT_GT(Lines(cut).size(), 2u);
    EXPECT_EQ(text::Join(Lines(cut), ""), "Incomprehensibilities");
}

TEST_F(LabelTest, NothingMakesItLoopOrCrash) {
    // Empty and blank texts, lone combining marks, joiners, invalid UTF-8, unfinished or unopened
    // tags, and several scripts. The entry with a null byte needs its explicit length, or the
    // string would end before its first character.
    const std::vector<std::string> texts{"",
                                         " ",
                                         "\n",
                                         "\r\n\t",
                                         "W",
                                         "WW WW",
                                         "e\u0301\u0301\u0301",
                                         "\u0301",
                                         "😀👩‍👩‍👧",
                                         "\u200D\u200B\uFE0F",
                                         "\xFF\xC3",
                                         "[",
                                         "[]",
                                         "[url=",
                                         "[u]",
                                         "[-][-][/u][/url]",
                                         "駅駅",
                                         "مرحبا",
                                         std::string("\0a", 2),
                                         "\uFDFD",
                                         "ไทย",
                                         "가각 \u1100\u1161\u11A8"};
    for (const TextOverflow overflow :
         {TextOverflow::Shrink, TextOverflow::Clamp, TextOverflow::Resize, TextOverflow::ResizeHeight})
        for (const TextAlignment alignment :
             {TextAlignment::Automatic, TextAlignment::Center, TextAlignment::Justified})
            for (const std::string& text : texts) {
                // A box of 2 by 2 is smaller than a letter, so wrapping has to get ahead even when
                // nothing fits on a line.
                Label& label = Add(text, 2, 2, overflow);
                label.SetAlignment(alignment);
                label.SetMaxLines(overflow == TextOverflow::Clamp ? 1 : 0);
                label.SetEllipsis(true);
                label.ProcessedText();
                // Runs from one before the text to one past its end, and through the middle of
                // multi-byte letters. The cast matters: compared with an unsigned size, -1 would
                // become a huge number and the loop would not run at all.
                for (int i = -1; i <= int(text.size()) + 1; ++i) {
                    (void)label.CharacterRect(i);
                    (void)label.CaretRect(i);
                    (void)label.SelectionRects(0, i);
                }
                const int at = label.CaretAt({1000, -1000});
                // A point far outside the label must still give a caret position within the text,
                // both ends included.
                EXPECT_TRUE(at >= 0 && at <= int(text.size())) << text;
                (void)label.CharacterAt({-1000, 1000});
                std::vector<Widget::Shape> shapes;
                label.Fill(shapes, Color::White());
                // Must stay last in the loop, since the label reference is dead afterwards. It
                // also keeps the 264 labels of all combinations from piling up.
                DestroyNow(&label.object());
            }
}

TEST_F(LabelTest, ReadsMarkupAndLeavesWhatIsNone) {
    Label& label = Add("a[FF0000]b[-]c", 500, 50);
    const TextLayout& layout = label.Layout();
    ASSERT_EQ(layout.letters.size(), 3u);
    EXPECT_EQ(layout.looks[size_t(layout.letters[1].look)].color, Color::Hex(0xFF0000));
    // Compares the index and not just the colour: [-] returns to the very look that was in force
    // before the tag.
    EXPECT_EQ(layout.letters[2].look, layout.letters[0].look);
    // Offsets count the markup: "a" is byte 0 and the tag fills bytes 1 to 8, so "b" begins at 9.
    EXPECT_EQ(layout.letters[1].begin, 9);

    // A colour of its own keeps the label's alpha.
    std::vector<Widget::Shape> shapes;
    label.Fill(shapes, Color(0, 0, 1, 0.5f));
    ASSERT_EQ(shapes.size(), 1u);
    // Four vertices for each of the three letters, so vertex 4 is the first of "b" and vertex 8
    // the first of "c".
    ASSERT_EQ(shapes[0].vertices.size(), 12u);
    EXPECT_EQ(shapes[0].vertices[4].color, Color(1, 0, 0, 0.5f));
    EXPECT_EQ(shapes[0].vertices[8].color, Color(0, 0, 1, 0.5f));

    // Near misses of markup stay as written. They are plain ASCII, so the count of letters must
    // equal the count of bytes. "\\n" is a backslash and an n, two letters and no line break.
    for (const char* text : {"[GG0000]", "[FF00]", "[url=", "[ url=x]", "\\n", "[", "[b]"}) {
        label.SetText(text);
        EXPECT_EQ(label.Layout().letters.size(), std::string_view(text).size()) << text;
        EXPECT_EQ(StripMarkup(text), text);
    }
    EXPECT_EQ(StripMarkup("[url=1][FF0000][u]word[/u][-][/url] [x]"), "word [x]");
    label.SetMarkup(false);
    label.SetText("[u]");
    EXPECT_EQ(label.Layout().letters.size(), 3u);
}

TEST_F(LabelTest, SaysWhereEachCharacterIs) {
    const std::string text = "[u]dé[/u]jà vu";
    Label& label = Add(text, 500, 100);
    // The opening tag takes bytes 0 to 2, so "d" is byte 3 and "é" is bytes 4 and 5.
    const auto first = label.CharacterRect(3), second = label.CharacterRect(4);
    ASSERT_TRUE(first && second);
    EXPECT_FLOAT_EQ(first->x, -250);
    EXPECT_FLOAT_EQ(first->Right(), second->x);
    // The second byte of the same letter.
    EXPECT_EQ(label.CharacterRect(5), second);
    // Bytes 0 and 6 belong to the tags, which draw nothing; the other two lie just outside the
    // text.
    for (const int none : {-1, 0, 6, int(text.size())}) EXPECT_EQ(label.CharacterRect(none), std::nullopt) << none;

    EXPECT_EQ(label.CharacterAt(second->Center()), 4);
    EXPECT_EQ(label.CharacterAtWorld(label.object().ToWorld(second->Center())), 4);
    EXPECT_EQ(label.CaretAt({second->x + 1, 0}), 4);
    EXPECT_EQ(label.CaretAt({249, 0}), int(text.size()));
    EXPECT_FLOAT_EQ(label.CaretRect(4).x, second->x);

    // Two lines, from the middle of the first to the middle of the second, in either direction.
    label.SetText("one two\nthree four");
    // Given backwards, 13 to 4 covers bytes 4 to 12: "two" on the first line and "three" on the
    // second. The space at 13 is left out.
    const std::vector<Rect> rects = label.SelectionRects(13, 4);
    ASSERT_EQ(rects.size(), 2u);
    EXPECT_FLOAT_EQ(rects[0].x, label.CharacterRect(4)->x);
    EXPECT_FLOAT_EQ(rects[0].Right(), label.CharacterRect(6)->Right());
    EXPECT_FLOAT_EQ(rects[1].x, -250);
    EXPECT_FLOAT_EQ(rects[1].Right(), label.CharacterRect(12)->Right());
    // Y grows upwards, so the lower line has the smaller values; its top may reach less than one
    // unit above the bottom of the line before.
    EXPECT_LT(rects[1].Top(), rects[0].y + 1);
}

TEST_F(LabelTest, FindsTheLinkRightUnderAPoint) {
    Label& label = Add("go [url=shop]to the shop[/url] or [url=2]home[/url]", 160, 200);
    // Gives the world position of the middle of the word's first letter. The word must start on a
    // drawn letter, because a byte inside a tag has no rectangle to dereference.
    const auto at = [&](std::string_view word) {
        return label.object().ToWorld(label.CharacterRect(int(label.Text().rfind(word)))->Center());
    };
    EXPECT_EQ(label.UrlAt(at("to the")), "shop");
    // With the bracket, this finds the end of the visible word and not the same letters inside the
    // opening tag.
    EXPECT_EQ(label.UrlAt(at("op[")), "shop");
    EXPECT_EQ(label.UrlAt(at("home")), "2");
    EXPECT_EQ(label.UrlAt(at("go ")), "");
    // One unit inside the lower right corner: within the label, but away from its words.
    EXPECT_EQ(label.UrlAt(label.object().ToWorld({79, -99, 0})), "");
}

TEST_F(LabelTest, TextThatIsTooLongFollowsTheOverflow) {
    const char* text = "A long text that never fits into its small box";
    Label& shrunk = Add("Overflowing text that shrinks", 300, 60);
    shrunk.SetFontSize(44);
    EXPECT_LT(shrunk.Layout().size, 44);
    EXPECT_GE(shrunk.Layout().size, 24);
    EXPECT_FALSE(shrunk.Layout().isCut);
    // A word is rather made smaller than cut.
    shrunk.SetText("Neighbourhood");
    shrunk.SetSize(200, 60);
    EXPECT_EQ(Lines(shrunk).size(), 1u);
    shrunk.SetText(text);
    shrunk.SetSize(100, 30);
    // Shrinking stops at 24 even though the text still does not fit.
    EXPECT_EQ(shrunk.Layout().size, 24);

    Label& clamped = Add(text, 200, 70, TextOverflow::Clamp);
    EXPECT_EQ(Lines(clamped).size(), 2u);
    EXPECT_TRUE(clamped.Layout().isCut);
    clamped.SetEllipsis(true);
    EXPECT_TRUE(clamped.ProcessedText().ends_with("…"));
    // The ellipsis must fit within the width too; the tenth allows for rounding.
    for (const TextLayout::Line& line : clamped.Layout().lines) EXPECT_LE(line.width, 200.1f);
    clamped.SetMaxLines(1);
    EXPECT_EQ(Lines(clamped).size(), 1u);

    Label& free = Add(text, 10, 10, TextOverflow::Resize);
    EXPECT_EQ(Lines(free).size(), 1u);
    const int width = free.Width();
    // Widths are whole numbers, so the natural width is rounded up; rounded down, the box would be
    // narrower than its text.
    EXPECT_EQ(width, int(std::ceil(free.NaturalSize().x)));
    free.SetText("short");
    EXPECT_LT(free.Width(), width);

    Label& tall = Add(text, 200, 10, TextOverflow::ResizeHeight);
    EXPECT_EQ(tall.Width(), 200);
    // 28 is the font size of a label that was given none. The small subtraction keeps a float
    // error just above a whole number from rounding up to one unit more.
    EXPECT_EQ(tall.Height(), int(std::ceil(float(Lines(tall).size()) * 28 * Font::kLineHeight - 0.01f)));
    const int height = tall.Height();
    tall.SetWidth(400);
    EXPECT_LT(tall.Height(), height);
}

TEST_F(LabelTest, HeightFollowsTheWidthThatAnchorsGive) {
    Widget& box = Make("box", {0, 0}, 400, 100);
    Label& label = Make<Label>("label", {0, 0}, 10, 10, &box.object());
    label.SetOverflow(TextOverflow::ResizeHeight);
    label.SetText("A text that takes one line or several");
    label.leftAnchor = {&box.object(), 0, 0};
    label.rightAnchor = {&box.object(), 1, 0};
    // Read while the box is still 400 wide. Narrowing it to 150 must then change both width and
    // height, without a frame in between.
    const int before = label.Height();
    box.SetWidth(150);
    EXPECT_EQ(label.Width(), 150);
    EXPECT_GT(label.Height(), before);
}

TEST_F(LabelTest, AlignsItsLines) {
    Label& label = Add("one\nlonger one", 400, 100);
    const float width = label.Layout().lines[0].width;
    EXPECT_FLOAT_EQ(LineX(label, 0), 0);
    label.SetAlignment(TextAlignment::Center);
    // The space left over is shared equally, so the line starts at half of it.
    EXPECT_FLOAT_EQ(LineX(label, 0), (400 - width) / 2);
    label.SetAlignment(TextAlignment::Right);
    EXPECT_FLOAT_EQ(LineX(label, 0), 400 - width);

    label.SetAlignment(TextAlignment::Automatic);
    // The text is already in display order here, and the label must still recognise it as
    // right-to-left and put it at the right edge.
    label.SetText(text::ToDisplayOrder("أين المحطة OK؟"));
    EXPECT_NEAR(LineX(label, 0) + label.Layout().lines[0].width, 400, 0.01);
    // A page in two languages has each at its own side.
    label.SetText("Where is the station?\n\n" + text::ToDisplayOrder("أين المحطة؟"));
    EXPECT_FLOAT_EQ(LineX(label, 0), 0);
    // Index 2, because the empty line between the two languages counts as a line.
    EXPECT_NEAR(LineX(label, 2) + label.Layout().lines[2].width, 400, 0.01);

    label.SetText("A text that goes over more than one line, of which the last is short");
    label.SetAlignment(TextAlignment::Justified);
    const std::vector<TextLayout::Line>& lines = label.Layout().lines;
    ASSERT_GT(lines.size(), 1u);
    EXPECT_NEAR(lines.front().width, 400, 0.01);
    // Justifying stretches the lines to the full width except the last, which keeps its own.
    EXPECT_LT(lines.back().width, 399);
}

TEST_F(LabelTest, LinesBreakAlikeOnEveryScreen) {
    Label& label = Add("The same words stand in the same lines wherever they are read", 300, 200);
    const std::vector<std::string> before = Lines(label);
    Screen::Instance().Resize(3840, 2160);
    app.Step();
    // Emptied first so that setting the same words again is a real change and the lines are broken
    // anew on the larger screen.
    label.SetText("");
    label.SetText("The same words stand in the same lines wherever they are read");
    EXPECT_EQ(Lines(label), before);
}

TEST_F(LabelTest, LettersAreDrawnAfreshForALargerScreenButNotWhileTheyGrow) {
    Label& label = Add("H", 200, 50);
    // Steps one frame, collects what the camera would draw, and measures how much of the texture
    // the letter spans across. A wider span means the letter was drawn in finer detail.
    const auto detail = [&] {
        std::vector<const FlatBatch*> batches;
        app.Step();
        PanelList::Instance().Collect(*root.GetBelow<Camera>(), batches);
        return batches.at(0)->vertices.at(2).uv.x - batches.at(0)->vertices.at(0).uv.x;
    };
    label.object().SetLocalScale({0.1f, 0.1f, 1});
    const float before = detail();
    label.object().SetLocalScale({1, 1, 1});
    // Growing from a tenth to full scale must leave the letter as it was drawn; only the larger
    // screen below calls for a new one.
    EXPECT_EQ(detail(), before);
    Screen::Instance().Resize(2560, 1440);
    EXPECT_GT(detail(), before);
}

TEST_F(LabelTest, ComesFromSceneData) {
    // Comes before reading the template, which names its component type by the string "Label".
    RegisterWidgetTypes();
    const auto made = Template::Read(
        R"({"name": "l", "components": [{"type": "Label", "text": "Hello", "font": "Fonts/BrambleSans-ExtraBold",
        "fontSize": 32, "alignment": "Center", "overflow": "Resize"}]})",
        "l");
    Label& label = *made->Instantiate(&root).Get<Label>();
    EXPECT_EQ(label.GetFont()->Name().find("ExtraBold") != std::string::npos, true);
    EXPECT_EQ(label.Alignment(), TextAlignment::Center);
    EXPECT_EQ(label.Width(), int(std::ceil(label.NaturalSize().x)));
    EXPECT_TRUE(TakeLog(LogLevel::Error).empty());
}

TEST_F(LabelTest, ABoxGrowsWithItsTextOnlySoFar) {
    Label& label = Make<Label>("label", {}, 300, 40);
    label.SetOverflow(TextOverflow::ResizeHeight);
    label.SetFontSize(36);
    label.SetMostHeight(200);
    // Sets that many words and returns the resulting height. Each call replaces the text, so the
    // size and cut checks below belong to the latest call.
    const auto write = [&](int words) {
        std::string text;
        for (int i = 0; i < words; ++i) text += "word ";
        label.SetText(text);
        return label.Height();
    };
    const int one = write(1), several = write(12);
    EXPECT_GT(several, one);
    EXPECT_EQ(label.Layout().size, 36);
    // From here the limits act in order: the box grows to its most height, then the font shrinks,
    // and only at the least font size is text cut. 25 words need just the shrinking, 500 need the
    // cut as well. The 10 is leeway over the limit of 200.
    EXPECT_LE(write(25), 200 + 10);
    EXPECT_LT(label.Layout().size, 36);
    EXPECT_FALSE(label.Layout().isCut);
    EXPECT_LE(write(500), 200 + 10);
    EXPECT_EQ(label.Layout().size, label.LeastFontSize());
    EXPECT_TRUE(label.Layout().isCut);
}

}  // namespace
