/*
 * Drives a label that holds markup and a link with simulated touches and keys, and checks what
 * gets selected, copied and opened. The helpers turn a word into a point on the screen by its
 * index in the label's raw text, and the touches go there. Each touch or key also advances the
 * app, so the view has reacted by the time a test looks.
 */
#include "game/ui/input/url_check.h"

#include "engine/device/device.h"
#include "engine/device/host_page.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class UrlCheckTest : public ViewsTest {
public:
    UrlCheckTest() {
        label.SetAlignment(TextAlignment::Left);
        label.SetText("Meet me [FF0000]at the[-] [url=https://example.org/a]station[/url]");
        label.object().Add<TouchArea>();
        app.Step();
    }
    Vec2 MiddleOf(std::string_view word) const {
        // The index counts markup too, and the word has to occur in the text, since the result is
        // used unchecked.
        return label.CharacterRect(int(label.Text().find(word)))->Center();
    }
    /// Just before a word's first letter.
    Vec2 Before(std::string_view word) const {
        const Rect rect = *label.CharacterRect(int(label.Text().find(word)));
        // One unit inside the letter's left edge, so the drag takes in the whole letter.
        return {rect.x + 1, rect.Center().y};
    }
    void Drag(Vec2 from, Vec2 to) {
        Press(from);
        Move(from + (to - from) * 0.5f);
        Move(to);
        Release(to);
    }
    void Copy() {
        // A known text goes in first, so a copy that didn't happen can be told from one that did.
        Device::Instance().SetClipboard("nothing");
        Input::Instance().FeedKey(Key::Control, true);
        // The alias below hides the inherited method Key, so both names are spelled out.
        ViewsTest::Key(engine::Key::C);
        Input::Instance().FeedKey(Key::Control, false);
        app.Step();
    }
    using Key = engine::Key;

    Label& label = Make<Label>();
    URL_Check& view = With<URL_Check>(label.object());
};

TEST_F(UrlCheckTest, DraggedTextIsCopiedWithoutMarkupWhicheverWayItWasDragged) {
    for (const bool isForward : {true, false}) {
        const Vec2 from = Before("me "), to = Before("station");
        isForward ? Drag(from, to) : Drag(to, from);
        EXPECT_EQ(view.selection, "me at the ");
        // C without Control must leave the clipboard alone.
        view.OnKey(Key::C);
        EXPECT_NE(Device::Instance().Clipboard(), "me at the ");
        Copy();
        EXPECT_EQ(Device::Instance().Clipboard(), "me at the ");
        Device::Instance().SetClipboard("");
    }
    Tap(MiddleOf("Meet"));
    Copy();
    EXPECT_EQ(Device::Instance().Clipboard(), "");
}

TEST_F(UrlCheckTest, ADoubleClickSelectsTheWordUnderIt) {
    struct Case {
        const char* at;
        const char* word;
    };
    label.SetText("Où est-ce, s’il vous plaît?");
    // The selection's ends are byte offsets, so accented letters of two bytes must not be cut.
    // Hyphens, apostrophes and the mark that follows belong to the word.
    for (const Case& one : {Case{"ù", "Où"}, Case{"st-ce", "est-ce,"}, Case{"’il", "s’il"}, Case{"aît", "plaît?"}}) {
        for (int i = 0; i < 2; ++i) Tap(MiddleOf(one.at));
        EXPECT_EQ(label.Text().substr(size_t(view.SelectionStart()), size_t(view.SelectionEnd() - view.SelectionStart())),
                  one.word);
        EXPECT_EQ(view.selection, "");
        // The pause keeps the next case's first tap from counting as part of this double click.
        app.Run(1);
    }
}

TEST_F(UrlCheckTest, ALinkGoesToThePageThatHoldsTheGame) {
    std::vector<std::string> opened;
    Tap(MiddleOf("station"));
    HostPage::Instance().openWindow =
        Callback<void(const std::string&)>::Of([&](const std::string& address) { opened.push_back(address); });
    Tap(MiddleOf("Meet"));
    EXPECT_THAT(opened, IsEmpty());
    Tap(MiddleOf("station"));
    EXPECT_THAT(opened, ElementsAre("https://example.org/a"));
}

}  // namespace
