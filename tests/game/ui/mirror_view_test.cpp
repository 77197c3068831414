/*
 * Checks how MirrorView turns a page round when prefs.nativeTextAlignment goes from 1 to 3, and
 * back again. Each test builds a small tree below a page, adds the view, changes the globals and
 * compares positions or alignments. The exceptions are tested too: parts that keep their order,
 * labels that don't take part, and a part that follows a language of its own.
 */
#include "game/ui/pictures/mirror_view.h"

#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/sprite.h"
#include "game/ui/texts/label_text.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;

namespace {

TEST_F(ViewsTest, EverythingBelowAMirroredPageChangesSides) {
    Object& page = Make("page").object();
    std::vector<Widget*> widgets;
    // Notes the widget in the list that places() measures, so whatever is added this way is
    // checked for its mirrored place too.
    const auto add = [&](Object& parent, Vec2 place, Pivot pivot) -> Widget& {
        auto& widget = Make<Sprite>("widget", &parent);
        widget.SetSize(40, 20);
        widget.SetPivot(pivot);
        widget.object().SetLocalPosition(place);
        widgets.push_back(&widget);
        return widget;
    };
    Widget& left = add(page, {-150, 10}, Pivot::TopLeft);
    add(left.object(), {30, 0}, Pivot::Right);
    Widget& anchored = add(page, {}, Pivot::Center);
    // Both edges hang on the page here, so turning this widget means exchanging its two anchors,
    // not just negating a position.
    anchored.leftAnchor = {page, 0.25f, 10};
    anchored.rightAnchor = {page, 0.5f, -5};
    Widget& after = add(page, {}, Pivot::Bottom);
    // This one hangs on its neighbour instead of the page, so it comes out right only if both of
    // them are turned.
    after.leftAnchor = {anchored.object(), 1, 8};
    Object& list = Object::New("list", &page);
    list.SetLocalPosition({-100, 0, 0});
    Grid& grid = list.Add<Grid>();
    grid.cellWidth = 50;
    for (int i = 0; i < 3; ++i) add(list, {}, Pivot::Center);
    auto& scroll = list.Add<ScrollView>();
    auto& bar = left.object().Add<ProgressBar>();
    bar.foreground = add(left.object(), {}, Pivot::Center);
    bar.SetValue(0.25f);
    auto& arrow = dynamic_cast<Sprite&>(anchored);
    arrow.SetSprite("icons/next");
    page.Add<MirrorView>();
    app.Step();

    // Two numbers for a widget, the x of two opposite corners, measured in the root so that nested
    // widgets can be compared with the others.
    const auto places = [&] {
        std::vector<float> all;
        for (const Widget* widget : widgets) {
            const auto corners = widget->Corners();
            all.push_back(root.ToLocal(corners[0]).x);
            all.push_back(root.ToLocal(corners[2]).x);
        }
        return all;
    };
    const std::vector<float> before = places();
    globals.Set("prefs.nativeTextAlignment", "3");
    app.Step();
    const std::vector<float> mirrored = places();
    // Left and right change roles in a mirror: a widget that reached from -150 to -110 must now
    // reach from 110 to 150, so its new left edge is the old right one negated.
    for (size_t i = 0; i < before.size(); i += 2) {
        EXPECT_NEAR(mirrored[i], -before[i + 1], 0.01) << "widget " << i / 2;
        EXPECT_NEAR(mirrored[i + 1], -before[i], 0.01) << "widget " << i / 2;
    }
    EXPECT_EQ(bar.Direction(), BarDirection::RightToLeft);
    EXPECT_EQ(scroll.start, Pivot::TopRight);
    EXPECT_EQ(arrow.GetFlip(), Sprite::Flip::Horizontal);

    globals.Set("prefs.nativeTextAlignment", "1");
    app.Step();
    // Exact equality, with no tolerance: turning the page back must leave no rounding behind.
    EXPECT_EQ(places(), before);
    EXPECT_EQ(arrow.GetFlip(), Sprite::Flip::None);
}

TEST_F(ViewsTest, DigitsKeepTheirOrderOnAMirroredPage) {
    Object& page = Make("page").object();
    auto& digits = Make<Widget>("digits", &page);
    digits.object().SetLocalPosition({-100, 0, 0});
    digits.object().Add<KeepsOrder>();
    auto& ones = Make<Label>("ones", &digits.object());
    ones.object().SetLocalPosition({20, 0, 0});
    auto &word = Make<Label>("word", &page), &plain = Make<Label>("plain", &page);
    word.object().Add<MirroredText>();
    word.SetAlignment(TextAlignment::Left);
    plain.SetAlignment(TextAlignment::Left);
    page.Add<MirrorView>();
    globals.Set("prefs.nativeTextAlignment", "3");
    app.Step();
    // The group as a whole changes sides, from -100 to 100, while the label inside it keeps its
    // 20. Mirroring that one as well would put the digits in reverse.
    EXPECT_EQ(digits.object().LocalPosition().x, 100);
    EXPECT_EQ(ones.object().LocalPosition().x, 20);
    // Both labels began at the left; the one with MirroredText is turned, the other is left alone.
    EXPECT_EQ(word.Alignment(), TextAlignment::Right);
    EXPECT_EQ(plain.Alignment(), TextAlignment::Left);
}

TEST_F(ViewsTest, ARightToLeftTextStaysAtItsSideWhenThePageIsMirroredAfterIt) {
    Object& page = Make("page").object();
    auto& label = Make<Label>("label", &page);
    label.object().Add<MirroredText>();
    label.SetAlignment(TextAlignment::Left);
    globals.Set("prefs.nativeTextAlignment", "3");
    // The text is shown before the page has its MirrorView. The label must end at the right all
    // the same, and not be turned a second time when the view arrives.
    LabelText().Show(&label, "\u0645\u0631\u062D\u0628\u0627");
    page.Add<MirrorView>();
    app.Step();
    EXPECT_EQ(label.Alignment(), TextAlignment::Right);
    // A left-to-right text doesn't bring the label back, since the page is still mirrored.
    LabelText().Show(&label, "Hello");
    EXPECT_EQ(label.Alignment(), TextAlignment::Right);
    globals.Set("prefs.nativeTextAlignment", "1");
    app.Step();
    EXPECT_EQ(label.Alignment(), TextAlignment::Left);
}

TEST_F(ViewsTest, APartInAnotherLanguageKeepsToThatOnesDirection) {
    Object& page = Make("page").object();
    Object& part = Make("part", &page).object();
    Object& arrow = Make("arrow", &part).object();
    arrow.SetLocalPosition({50, 0, 0});
    page.Add<MirrorView>();
    part.Add<MirrorView>().language = "choice";
    // Only "ar" is marked here; "es" has no mark in this test and counts as left-to-right.
    globals.Set("languages.ar.isRightToLeft", true);
    app.Step();
    // The player's language, the part's, and the side where the arrow stands.
    for (const auto& [player, chosen, side] : {std::tuple(1, "es", 50), {1, "ar", -50}, {3, "ar", -50}, {3, "es", 50}}) {
        globals.Set("prefs.nativeTextAlignment", player);
        globals.Set("choice", std::string(chosen));
        // Read without a step in between, so the part must answer as soon as the globals are set.
        // The position is relative to the part: in the last case the page is mirrored, the part is
        // not, and the arrow stays at 50.
        EXPECT_EQ(arrow.LocalPosition().x, side) << player << chosen;
    }
}

}  // namespace
