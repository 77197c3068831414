/*
 * Checks the views that write into labels: plain texts, expressions, formatted numbers and fonts,
 * together with the two functions that format numbers and times. A view takes its key from the
 * object's name or from a field, fills the label at the first app.Step() and then follows
 * globals.Set at once. Arabic text takes a further path, as it is put into display order, aligned
 * by a preference and wrapped so that reading starts in the top line. The format functions are
 * called directly, with tables of inputs and exact results.
 */
#include "engine/text/text.h"
#include "game/content/language_service.h"
#include "game/ui/texts/font_view.h"
#include "game/ui/texts/number_format.h"
#include "game/ui/texts/number_format_view.h"
#include "game/ui/texts/string_expression_view.h"
#include "game/ui/texts/string_view.h"
#include "game/ui/util.h"
#include "tests/game/ui/views_support.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class TextViewsTest : public ViewsTest {
public:
    // ProcessedText holds the text after wrapping, with a newline at each break. The sentence
    // below has no newline of its own, so the number of lines comes from the label's width and
    // font size.
    static std::vector<std::string> Lines(const Label& label) { return text::Split(label.ProcessedText(), "\n"); }
    static constexpr const char* kLongArabic = "أهلا وسهلا بكم في المدينة الصغيرة على شاطئ البحر حيث تبدأ رحلتنا الجديدة";
};

TEST_F(TextViewsTest, ATextFollowsTheKeyThatTheObjectsNameGives) {
    struct Case {
        const char* name;
        const char* key;
    };
    // A name without a dot is short for a row of the strings sheet, so menu_title becomes
    // sheet.strings.menu_title.text. One with a dot, such as main.title, is taken as the whole
    // key.
    for (const Case& one : {Case{"Title?text=menu_title", "sheet.strings.menu_title.text"},
                            Case{"Title?text=main.title", "main.title"}}) {
        globals.Set(one.key, "Welcome");
        auto& label = Make<Label>(one.name);
        With<StringView>(label.object());
        app.Step();
        EXPECT_EQ(label.Text(), "Welcome") << one.name;
        globals.Set(one.key, "Good evening");
        EXPECT_EQ(label.Text(), "Good evening") << one.name;
    }
}

TEST_F(TextViewsTest, AnUnsetKeyEmptiesTheLabel) {
    auto& label = Make<Label>("Title?text=menu_title");
    label.SetText("Placeholder");
    With<StringView>(label.object());
    app.Step();
    EXPECT_EQ(label.Text(), "");
}

TEST_F(TextViewsTest, AChangeWithoutNoticeShowsAfterAReset) {
    int number = 1;
    // The value is computed from number when it is read, and a change of number tells nobody. So
    // the label still says "Room 1" after a step.
    globals.Set("runtime.name", Globals::CompositeVariable::Of([&] { return Value(Format("Room {}", number)); }), false);
    auto& label = Make<Label>();
    auto& view = With<StringView>(label.object(), [](StringView& v) { v.variable = "runtime.name"; });
    app.Step();
    number = 2;
    app.Step();
    EXPECT_EQ(label.Text(), "Room 1");
    // This is a request for one refresh: the view reads the key again in the next step and clears
    // the flag itself.
    view.ResetText = true;
    app.Step();
    EXPECT_EQ(label.Text(), "Room 2");
    EXPECT_FALSE(view.ResetText);
}

TEST_F(TextViewsTest, ArabicGoesToTheSideThatThePlayersLanguageReadsFrom) {
    struct Case {
        TextAlignment own;
        int native;
        TextAlignment shown;
    };
    // The result depends on the label's own alignment and on the preference together. With 3, a
    // left label goes right but a centered one stays centered; with 2, even a right label is
    // centered. An unknown value such as 77 still sends a left label to the right.
    for (const Case& one : {Case{TextAlignment::Left, 3, TextAlignment::Right},
                            Case{TextAlignment::Left, 1, TextAlignment::Right},
                            Case{TextAlignment::Right, 2, TextAlignment::Center},
                            Case{TextAlignment::Center, 3, TextAlignment::Center},
                            Case{TextAlignment::Left, 77, TextAlignment::Right}}) {
        globals.Set("prefs.nativeTextAlignment", one.native);
        globals.Set("main.title", "مرحبا");
        auto& label = Make<Label>();
        label.SetAlignment(one.own);
        With<StringView>(label.object(), [](StringView& v) { v.variable = "main.title"; });
        app.Step();
        EXPECT_EQ(label.Alignment(), one.shown);
        EXPECT_EQ(label.Text(), text::ToDisplayOrder("مرحبا"));
        // Another language has the label as it was.
        globals.Set("main.title", "Welcome");
        // The view has to remember the alignment from before the Arabic text, or a left label
        // would stay on the right for "Welcome".
        EXPECT_EQ(label.Alignment(), one.own);
    }
}

TEST_F(TextViewsTest, LongArabicBeginsInTheFirstLineWhateverTheWidth) {
    globals.Set("main.title", kLongArabic);
    auto& label = Make<Label>();
    label.SetSize(300, 400);
    With<StringView>(label.object(), [](StringView& v) { v.variable = "main.title"; });
    app.Step();
    const auto check = [&] {
        const std::vector<std::string> lines = Lines(label);
        EXPECT_GT(lines.size(), 1u);
        // In display order a line is read from its right end, so the first word must end the top
        // line and the last word must begin the bottom one. Wrapping the text after reordering it
        // would put the opening words into the last line.
        EXPECT_TRUE(lines.front().ends_with(text::ToDisplayOrder("أهلا"))) << lines.front();
        EXPECT_TRUE(lines.back().starts_with(text::ToDisplayOrder("الجديدة"))) << lines.back();
        return lines.size();
    };
    const size_t narrow = check();
    label.SetSize(520, 400);
    app.Step();
    // More width means fewer lines, so the text must be wrapped anew from its logical order and
    // not from lines already broken for 300.
    EXPECT_LT(check(), narrow);
    label.SetFontSize(40);
    app.Step();
    EXPECT_GT(check(), 2u);
    label.SetSize(300, 60);
    app.Step();
    check();
}

TEST_F(TextViewsTest, AnExpressionFollowsTheKeysInIt) {
    globals.Set("runtime.guide.name", "Mira");
    globals.Set("runtime.stars", 3);
    auto& label = Make<Label>();
    // This gives "this." its meaning for the label: #[this.name]# reads runtime.guide.name.
    Util::SetDataProviderParent(label.object(), "runtime.guide");
    With<StringExpressionView>(label.object(),
                               [](StringExpressionView& v) { v.expression = "#[this.name]#: #[runtime.stars]#"; });
    app.Step();
    EXPECT_EQ(label.Text(), "Mira: 3");
    globals.Set("runtime.stars", 4);
    EXPECT_EQ(label.Text(), "Mira: 4");
    globals.Set("runtime.guide.name", "مرحبا");
    // The expression is filled in first and then reordered as a whole, so the colon and the 4 move
    // along with the name.
    EXPECT_EQ(label.Text(), text::ToDisplayOrder("مرحبا: 4"));
}

TEST_F(TextViewsTest, AValueThatAnExpressionCantTakeDoesntReachWhoeverSetsIt) {
    globals.Set("runtime.ready", true);
    auto& label = Make<Label>();
    // The inner key is replaced first, and its result picks a side: true gives the part after $?$,
    // false the part after $:$.
    With<StringExpressionView>(label.object(),
                               [](StringExpressionView& v) { v.expression = "#[#[runtime.ready]#$?$Go$:$Wait]#"; });
    app.Step();
    EXPECT_EQ(label.Text(), "Go");
    // "perhaps" is neither true nor false, so evaluating fails inside the view. The error is
    // logged once, the label keeps "Go", and the view goes on listening, as the change to false
    // shows.
    EXPECT_NO_THROW(globals.Set("runtime.ready", "perhaps"));
    EXPECT_EQ(label.Text(), "Go");
    EXPECT_THAT(TakeLog(LogLevel::Exception), SizeIs(1));
    globals.Set("runtime.ready", false);
    EXPECT_EQ(label.Text(), "Wait");
}

TEST_F(TextViewsTest, NumbersAreWrittenAsTheFormatSays) {
    struct Case {
        const char* format;
        double number;
        const char* text;
    };
    // Halves round away from zero by their decimal digits: 64.5 gives 65, and 2.675 gives 2.68
    // although its binary value lies slightly below. A negative that rounds to nothing loses its
    // sign, so -0.4 is "0". P and % multiply by 100, so 0.256 becomes 25.6 and then "26 %".
    // Doubled braces stand for one brace, and a format that can't be read, such as "{1} {0", comes
    // back unchanged.
    for (const Case& one : {Case{"{0}", 65.5, "65.5"},
                            Case{"{0}", 3, "3"},
                            Case{"{0}", -0.25, "-0.25"},
                            Case{"{0}", 0.1 + 0.2, "0.3"},
                            Case{"{0:F1} km", 12.345, "12.3 km"},
                            Case{"{0:N0}", 65.5, "66"},
                            Case{"{0:N0}", 64.5, "65"},
                            Case{"{0:N}", -1234567.891, "-1,234,567.89"},
                            Case{"{0:F2}", 2.675, "2.68"},
                            Case{"{0:F0}", -0.4, "0"},
                            Case{"{0:F0}", 999.5, "1000"},
                            Case{"{0:F3}", 0.0004996, "0.000"},
                            Case{"{0:P0}", 0.256, "26 %"},
                            Case{"{0:P1}", 0, "0.0 %"},
                            Case{"{0:P0}", 0.07, "7 %"},
                            Case{"{0:0.#%}", 0.0714, "7.1%"},
                            Case{"{0:D3}", 7, "007"},
                            Case{"{0:0.0}", 7, "7.0"},
                            Case{"{0:#,##0.##}", 12345.6, "12,345.6"},
                            Case{"{0:0%}", 0.5, "50%"},
                            Case{"{0:00}:{0:F0}", 5, "05:5"},
                            Case{"{{{0}}}", 5, "{5}"},
                            Case{"{1} {0", 5, "{1} {0"},
                            Case{"", 5, ""},
                            Case{"{0:F1}", NAN, "NaN"}})
        EXPECT_EQ(FormatNumber(one.format, one.number), one.text) << one.format;
    // The largest double has 309 digits before the point, and a percentage adds two more, so the
    // output must not depend on a short fixed buffer.
    for (const char* format : {"{0:P}", "{0:0%}", "{0:N}", "{0:F}"})
        EXPECT_GT(FormatNumber(format, std::numeric_limits<double>::max()).size(), 300u) << format;
}

TEST_F(TextViewsTest, SecondsAreWrittenAsATime) {
    struct Case {
        const char* format;
        double seconds;
        const char* text;
    };
    // Days go before a point: 90061 is 86400 + 3600 + 60 + 1, hence 1.01:01:01. A single f cuts,
    // so 65.26 shows .2, yet 59.9999 becomes 01:00 because the seconds are rounded finely before
    // they are split into fields. NaN counts as zero, and a format ending in a lone backslash
    // comes back as it is.
    for (const Case& one : {Case{"{0}", 65.5, "00:01:05.5000000"},
                            Case{"{0}", 3600, "01:00:00"},
                            Case{"{0}", -90061, "-1.01:01:01"},
                            Case{R"({0:mm\:ss})", 65, "01:05"},
                            Case{R"({0:m\:ss\.f})", 65.26, "1:05.2"},
                            Case{"{0:h' h 'mm}", 7500, "2 h 05"},
                            Case{"{0:%m}", 125, "2"},
                            Case{R"({0:mm\:ss})", 59.9999, "01:00"},
                            Case{R"({0:mm\:ss})", NAN, "00:00"},
                            Case{R"({0:mm\)", 65, R"({0:mm\)"}})
        EXPECT_EQ(FormatInterval(one.format, one.seconds), one.text) << one.format;
}

TEST_F(TextViewsTest, ANumberFollowsItsKeyAndItsFormat) {
    globals.Set("runtime.distance", 12.345);
    globals.Set("sheet.strings.distance.text", "{0:F1} km");
    auto& label = Make<Label>();
    With<NumberFormatView>(label.object(), [](NumberFormatView& v) {
        v.variable = "runtime.distance";
        // With formatFromVariable set, this is the key of the format and not the format itself.
        // The view therefore follows two keys, and a change of either one rewrites the label.
        v.format = "sheet.strings.distance.text";
        v.formatFromVariable = true;
    });
    app.Step();
    EXPECT_EQ(label.Text(), "12.3 km");
    globals.Set("sheet.strings.distance.text", "noch {0:F0} km");
    EXPECT_EQ(label.Text(), "noch 12 km");
    globals.Set("runtime.distance", "far away");
    // A text that is no number counts as 0. Unlike the progress bar, this view doesn't keep its
    // last good value.
    EXPECT_EQ(label.Text(), "noch 0 km");
}

TEST_F(TextViewsTest, ALabelTakesTheFontOfThePlayersLanguageAndItsOwnBack) {
    ShippedSheets shipped;
    for (const std::string font : {"BrambleSans-Medium.ttf", "BrambleSans-ExtraBold.ttf", "NotoSansKR-Regular.otf"})
        shipped.AddFile("Fonts/" + font, SOURCE_DIR "/assets/Fonts/" + font);
    shipped.AddText("language_data", R"([{"id": "korean", "code": "ko", "customFont": "NotoSansKR-Regular"},
                                         {"id": "spanish", "code": "es"}])");
    // The fonts and the language rows are put in place first, so that they are there when the
    // service starts.
    LanguageService::Instance().Init();
    const auto name = [](const Label& label) { return label.GetFont()->Name(); };
    auto& free = Make<Label>("Title?text=menu_title");
    With<StringView>(free.object());
    auto& fixed = Make<Label>();
    With<FontView>(fixed.object(), [](FontView& v) { v.font = "BrambleSans-ExtraBold"; });
    auto& unknown = Make<Label>();
    // A name that matches no font leaves the label with the one it had.
    With<FontView>(unknown.object(), [](FontView& v) { v.font = "../../secret"; });
    app.Step();
    // The names are copied before the language changes, as the free label's font is about to be
    // replaced.
    const std::string own = name(free), forced = name(fixed);
    EXPECT_NE(own, forced);
    EXPECT_EQ(name(unknown), own);

    globals.Set("prefs.nativeLanguage", "korean");
    EXPECT_THAT(name(free), testing::HasSubstr("KR"));
    EXPECT_EQ(name(fixed), forced);
    globals.Set("prefs.nativeLanguage", "spanish");
    // Spanish has no customFont in its row, so the view must bring back the font that the label
    // had before Korean. The label with a FontView kept its own throughout.
    EXPECT_EQ(name(free), own);
}

}  // namespace
