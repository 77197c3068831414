/*
 * Checks how a bar's value is limited, announced and shown by its foreground. A plain foreground
 * is resized to cover the part up to the value, while a filled sprite keeps its size and changes
 * its fill amount. The fixture makes a bar of known size, and Front measures the foreground in the
 * bar's own space, so the expected rectangles follow from size, inset, direction and value.
 */
#include "engine/widgets/progress_bar.h"

#include "engine/widgets/sprite.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

class ProgressBarTest : public WidgetsTest {
public:
    /// 200 by 20 round the middle.
    ProgressBar& Bar() {
        Object& object = Make("bar", {}, 200, 20).object();
        ProgressBar& bar = object.Add<ProgressBar>();
        // The size of 10 by 10 doesn't matter, as the bar gives its foreground a new one.
        bar.foreground = Make("front", {}, 10, 10, &object);
        bar.inset = 10;
        return bar;
    }
    /// In the bar's space.
    static Rect Front(const ProgressBar& bar) {
        // Without bounds the result is an empty rectangle, which fails a comparison instead of
        // reading a missing value.
        return WidgetBounds(bar.foreground->object(), bar.object()).value_or(Rect{});
    }
};

void ExpectNear(const Rect& a, const Rect& b) {
    // A little more than half a unit, so that an edge rounded by half a unit still passes.
    EXPECT_NEAR(a.x, b.x, 0.51);
    EXPECT_NEAR(a.y, b.y, 0.51);
    EXPECT_NEAR(a.width, b.width, 0.51);
    EXPECT_NEAR(a.height, b.height, 0.51);
}

TEST_F(ProgressBarTest, ItsForegroundCoversThePartUpToTheValue) {
    ProgressBar& bar = Bar();
    bar.inset = 4;
    struct Case {
        BarDirection direction;
        Rect quarter;
    };
    // An inset of 4 on each side leaves 192 by 12 of the 200 by 20. A quarter is 48 wide or 3 high
    // and lies at the side where the direction begins: from the right it starts at 96 - 48 = 48.
    for (const Case& test :
         {Case{BarDirection::LeftToRight, {-96, -6, 48, 12}}, Case{BarDirection::RightToLeft, {48, -6, 48, 12}},
          Case{BarDirection::BottomToTop, {-96, -6, 192, 3}}, Case{BarDirection::TopToBottom, {-96, 3, 192, 3}}}) {
        SCOPED_TRACE(int(test.direction));
        bar.SetDirection(test.direction);
        bar.SetValue(0.25f);
        ExpectNear(Front(bar), test.quarter);
        bar.SetValue(1);
        ExpectNear(Front(bar), {-96, -6, 192, 12});
    }
    // It follows the bar's own size, without being told.
    bar.Get<Widget>()->SetWidth(408);
    // 408 less 4 on each side is 400. No value is set in between, so the new size alone has to
    // bring this about.
    ExpectNear(Front(bar), {-200, -6, 400, 12});
    bar.SetValue(0);
    // At zero the foreground is switched off rather than shrunk to nothing.
    EXPECT_FALSE(bar.foreground->IsEnabled());
}

TEST_F(ProgressBarTest, AFilledSpriteIsFilled) {
    ProgressBar& bar = Bar();
    Sprite& sprite = Make<Sprite>("filled", {}, 50, 50, &bar.object());
    sprite.SetMode(Sprite::Mode::Filled);
    bar.foreground = sprite;
    bar.SetValue(0.3f);
    EXPECT_EQ(sprite.FillAmount(), 0.3f);
    EXPECT_EQ(sprite.Width(), 50);
    // Its last part is empty or, from the right, its first.
    const auto shown = [&] {
        // Measures the vertices that the sprite really produces, since its width doesn't tell how
        // much of it is filled.
        std::vector<Widget::Shape> shapes;
        sprite.Fill(shapes, Color::White());
        Bounds bounds;
        for (const Widget::Shape& shape : shapes)
            for (const FlatVertex& vertex : shape.vertices) bounds.Add(vertex.position);
        return bounds;
    };
    sprite.SetSprite("bar");
    sprite.SetSize(100, 16);
    // Of -50 to 50 the first 30 are filled, up to -20. From the right the filled part starts at 50
    // - 30 = 20.
    EXPECT_NEAR(shown().max.x, -20, 1);
    bar.SetDirection(BarDirection::RightToLeft);
    EXPECT_NEAR(shown().min.x, 20, 1);
}

TEST_F(ProgressBarTest, KeepsItsValueAllowed) {
    ProgressBar& bar = Bar();
    struct Case {
        float set, steps, value;
    };
    // Values are held to 0 to 1, and NAN becomes 0. With 5 steps they go to the nearest fifth:
    // 0.31 * 5 = 1.55 rounds to 2, which is 0.4, and 0.29 * 5 = 1.45 rounds to 1, which is 0.2.
    for (const Case& test : {Case{1.5f, 0, 1}, Case{-2, 0, 0}, Case{NAN, 0, 0}, Case{0.31f, 5, 0.4f},
                             Case{0.29f, 5, 0.2f}, Case{0.31f, 0, 0.31f}, Case{7, 5, 1}}) {
        bar.steps = int(test.steps);
        // Starts from the middle, so that an expected 0 has to come from the set that follows.
        bar.SetValue(0.5f);
        bar.SetValue(test.set);
        EXPECT_EQ(bar.Value(), test.value) << test.set;
    }
}

TEST_F(ProgressBarTest, ASetInsideItsNoticeRaisesNoOther) {
    ProgressBar& bar = Bar();
    std::vector<float> heard;
    bar.onChange.Add(Callback<void()>::Of([&] {
        EXPECT_EQ(ProgressBar::Current(), &bar);
        heard.push_back(bar.Value());
        // This set takes effect but isn't announced. If it were, the callback would be entered
        // again from within itself.
        bar.SetValue(0.2f);
    }));
    bar.SetValue(0.7f);
    EXPECT_EQ(bar.Value(), 0.2f);
    // The value is 0.2 already, and setting what is there gives no notice.
    bar.SetValue(0.2f);
    EXPECT_THAT(heard, testing::ElementsAre(0.7f));
    bar.SetValue(0.8f);
    EXPECT_THAT(heard, testing::ElementsAre(0.7f, 0.8f));
    EXPECT_EQ(ProgressBar::Current(), nullptr);
}

}  // namespace
